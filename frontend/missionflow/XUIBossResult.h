// XUIBossResult.h: how the fight has ended in which a boss was beaten for the first time: what has become of him, what he says to that,
// what it has brought, and what is open now.
#pragma once

#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class MissionInstance;
class UIElement;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUIMiniCard;
struct MetaMissionData;

class XUIBossResult final : public Widget
{
    REFLECTED_OBJECT(XUIBossResult)

public:
    /// Bosses without one have the usual result.
    static bool HasLastWord(const MissionInstance& mission);
    /// The path of a material, before any ground.
    static std::string GetBeatenPortrait(const MetaMissionData& mission);

    void Populate(const MissionInstance& mission);
    void CleanUp();
    void EachFrame() override;

    Ref<UIImage> uiImagePortrait;
    Ref<UITextBlock> uiTextBlockBossName;
    Ref<UITextBlock> uiTextBlockLoss; ///< what he had
    Ref<UITextBlock> uiTextBlockLastWord;
    Ref<UIElement> uiElementLoot; ///< the cards, side by side
    Ref<UIElement> uiElementNext; ///< the next boss, or a region that has opened
    Ref<UIImage> uiImageNext;
    Ref<UITextBlock> uiTextBlockNextBadge;
    Ref<UITextBlock> uiTextBlockNextName;
    Ref<UITextBlock> uiTextBlockNextInfo;
    Ref<UITextBlock> uiTextBlockTally; ///< for what there was cash
    Ref<XUIButtonHelper> buttonGoOn;

protected:
    void WhenBound() override;

private:
    void ShowLoot(const MissionInstance& mission);
    void ShowNextBoss(const MissionInstance& mission);
    void ShowNewRegion(std::int32_t number);

    std::vector<Ref<XUIMiniCard>> cards; ///< there may be more than are used
    XUIImageLoader portrait;
    XUIImageLoader next;
    bool isRegionShown = false;
};
