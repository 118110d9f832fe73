// XUIPanelMapDetails_Arena.h: what the arena pays now, beside the map, and the way there.
#pragma once

#include "frontend/map/MapPanels.h"
#include "missions/play/arena/ArenaPayout.h"

class RewardPotUI;
class UIImage;
class UITextBlock;
class XUIArenaPayoutRow;
class XUIButtonHelper;
struct MatchDefinition;

class XUIPanelMapDetails_Arena final : public XUIMapDetails
{
    REFLECTED_OBJECT(XUIPanelMapDetails_Arena)

public:
    XUIButtonHelper* GetContinueButton() const override;
    void DoUpdate() override;
    void CleanUp() override;

    std::vector<Ref<UIImage>> uiImageSidePanels; ///< pictures for the pages: cash, points of the cartel, and those of heroes
    Ref<UITextBlock> uiTextBlockHeaderPrompt;
    Ref<UITextBlock> uiTextBlockHeaderInfo;
    std::vector<Ref<XUIArenaPayoutRow>> places; ///< four, the first place first
    Ref<RewardPotUI> rewardPotUI;
    Ref<XUIButtonHelper> buttonContinue;

    float headerPageTimerDuration = 4; ///< for so many seconds each page shows

protected:
    void WhenBound() override;

private:
    static constexpr int pageCount = 3;

    void PopulateRewards();
    void ShowHeaderPage(int page);

    bool isShown = false;
    std::shared_ptr<const MatchDefinition> currentScheduledMatch; ///< whose rewards show. Null until there is one
    std::int64_t tweaksVersion = -1;
    ArenaPayout payout;
    int headerPage = 0;
    float headerPageTimer = 0; ///< how long it has shown, in seconds
};
