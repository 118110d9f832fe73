// XUIBoardWinner.h: who stands beside a leaderboard in his own looks, or the emblem of a cartel: the last season's winner, or whoever the
// player has touched.
#pragma once

#include "cards/LeaderboardCategory.h"
#include "frontend/boards/LeaderboardEntries.h"
#include "ui/framework/lookup/Widget.h"

class FigureStage;
class TimelineController;
class UIElement;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUIPanelLeaderboardEntryItem;

class XUIBoardWinner final : public Widget
{
    REFLECTED_OBJECT(XUIBoardWinner)

public:
    struct Setup {
        std::vector<MetaLBSlot> slots; ///< several take turns. None hides it
        LeaderboardCategory category = LeaderboardCategory::Personal;
        std::string commodity; ///< what counts, by its friendly id
        std::string prompt;    ///< why he stands there
        std::string crown;     ///< that he wears, by its friendly id. Empty for none
    };
    void Show(Setup newSetup);
    void Hide() { Show({}); }
    /// Whoever is there now. Null if nobody is.
    const MetaLBSlot* GetSlot() const { return setup.slots.empty() ? nullptr : &setup.slots[shown]; }
    const FigureStage& GetFigure() const { return *figure; }

    Ref<FigureStage> figure;
    Ref<UIElement> uiElementBoard; ///< with all texts
    Ref<XUIButtonHelper> buttonProfile;
    Ref<UIImage> uiImageCrown;
    Ref<UIImage> uiImageLeague;
    Ref<UITextBlock> uiTextBlockName;
    Ref<UITextBlock> uiTextBlockPrompt;
    Ref<UIImage> uiImageCommodity;
    Ref<UITextBlock> uiTextBlockCommodity;
    Ref<UITextBlock> uiTextBlockCartel;
    Ref<UIElement> uiElementCartelIcon;                             ///< has an ICartelEmblem
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineCartel; ///< with which the emblem comes in

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void ShowSlot();
    void ShowPlayer(const MetaLBSlot& slot);
    void ShowEmblem(const MetaLBSlot& slot) const;
    void OpenProfile();

    Setup setup;
    std::size_t shown = 0;
    float timeLeft = 0; ///< until the next one comes, in seconds of real time
};
