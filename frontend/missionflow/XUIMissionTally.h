// XUIMissionTally.h: the cash that a mission of the campaign has brought: a row for each reason, which come one by one, and their sum.
#pragma once

#include <cstdint>
#include <string>

#include "timeline/TimelineCallbacks.h"
#include "ui/framework/lookup/Widget.h"

class MissionInstance;
class TimelineController;
class UIElement;
class UITextBlock;
class XUIBuffedIcon;

struct MissionReward {
    std::string prompt; ///< the key of a text
    std::int64_t cash = 0;
    std::int64_t bonus = 0;  ///< by how much buffs have raised it
    bool isVIP = false;      ///< for being one
    std::string others = {}; ///< what else came with it: "5", with a diamond
};
/// What the first victory brings, as "commodityXP:20". A boost doubles the experience.
std::vector<std::string> GetFirstRewards(const MissionInstance& mission);
/// Their sum is what the server gives, but for the crown that doubles it.
std::vector<MissionReward> GetMissionRewards(const MissionInstance& mission);
/// Their sum as the player gets it, with the crown.
std::int64_t GetMissionCash(const std::vector<MissionReward>& rewards);

class XUIMissionReward final : public Widget
{
    REFLECTED_OBJECT(XUIMissionReward)

public:
    void Show(const MissionReward& reward);
    void Hide();

    Ref<UITextBlock> uiTextBlockPrompt;
    Ref<UITextBlock> uiTextBlockOthers; ///< beside cash
    Ref<UITextBlock> uiTextBlockCommodity;
    Ref<XUIBuffedIcon> buffedIcon;
    Ref<UIElement> uiNormalBG;
    Ref<UIElement> uiVipBG;
};

class XUIMissionTally final : public Widget
{
    REFLECTED_OBJECT(XUIMissionTally)

public:
    void Populate(const MissionInstance& mission);
    /// Ends when all rows are there, and are counted.
    Task<> Play();

    std::vector<Ref<XUIMissionReward>> rewardBonuses;
    Ref<UIElement> uiElementTotalDivider;
    Ref<UITextBlock> uiTextBlockTotalCash;
    MARKED(SafeUIAttribute) Ref<XUIBuffedIcon> rosetteCash; ///< the crown doubles it
    /// Its range "Play" has an event "MissionCompleteTotalUpdate" for each row that it has shown.
    Ref<TimelineController> timelineTally;

protected:
    void WhenBound() override;

private:
    /// Adds the next row to the total.
    void UpdateGraphTotal();
    TimelineEventCallbackData::ReturnType OnTimelineEvent(const TimelineEventCallbackData& event);

    std::vector<std::int64_t> graphRewardsList; ///< the cash of each row
    std::size_t graphRewardIndex = 0;           ///< of those that are counted
    std::int64_t graphCashTotal = 0;
};
