// DynamicSetup.h: what the middle of the top strip shows: a title, or a row of items of which the player chooses one.
#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/Callback.h"
#include "engine/Ref.h"
#include "ui/framework/element/UINotifyCounts.h"

class UIControl;
class XUIButtonTopStripCarouselItem;

struct TopStripItem {
    std::int64_t uid = 0; ///< by which its owner knows it
    std::string text = {};
    std::optional<UINotifyCounts> notify = {};
    Ref<XUIButtonTopStripCarouselItem> ui = {}; ///< while it's shown
};

/// Everything shown there belongs to an owner, such as a screen: who isn't it can't change it.
struct DynamicSetup {
    enum class Usage { None, Carousel, Title };
    using Action = Callback<void(UIControl& control)>;

    Usage usage = Usage::None;
    std::string ownerID = {};
    std::vector<TopStripItem> items = {}; ///< a title has one
    bool itemsCycle = false;              ///< before the first one comes the last
    bool usesTitleState = false;          ///< the title has a second line
    std::string state = {};
    std::int32_t selectedIndex = -1;
    bool usesTitleRank = false;
    std::string rank = {};
    std::string rankValue = {};
    Action actionPrevious = {};
    Action actionCurrent = {};
    Action actionCurrentInfo = {};
    Action actionNext = {};

    /// Null if there is none.
    TopStripItem* FindItem(std::int64_t uid)
    {
        const auto found = std::ranges::find(items, uid, &TopStripItem::uid);
        return found == items.end() ? nullptr : &*found;
    }
};
