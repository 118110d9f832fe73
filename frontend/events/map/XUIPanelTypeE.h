// XUIPanelTypeE.h: a large panel of a menu for an event or a mode. Now and then it shows who is the best there.
//
//     panel->SetTitle("Arena");
//     panel->LoadDynamicImage("materials/Harbour");
//     panel->ShowScores({"Week", "Cartels"}); // These boards take turns.
#pragma once

#include "engine/Tween.h"
#include "frontend/events/Highscores.h"
#include "missions/schedule/MatchDefinition.h"
#include "ui/framework/motion/XUIAlphaState.h"
#include "ui/widgets/panels/XUIPanelNotifying.h"
#include "ui/widgets/pictures/PictureCrossfade.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class XUIBragButton;
class XUICartelIcon;
class XUIImageSourceHelper;

class XUIPanelTypeE final : public XUIPanelNotifying
{
    REFLECTED_OBJECT(XUIPanelTypeE)

public:
    void SetTitle(const std::string& text);
    void ShowInfo(const std::string& text);
    /// A sprite; empty for none.
    void ShowInfoImage(const std::string& sprite);
    /// Regions count from 0; below that there is none.
    void ShowZone(int regionIndex);
    /// An empty text takes no space.
    void SetFooter(const std::string& text);
    /// By its friendly id. From now on it tells how much there is. What has no card changes nothing.
    void PopulateEnergy(const std::string& commodity, bool showAsGreyed);

    // ---- Progress. While targets are hidden in missions, it's how many the player has found, whatever is asked for.

    void ShowProgress(const std::string& text, const std::string& sprite, bool showAsGreyed);
    void HideProgress();

    // ---- Pictures. Paths of materials, with or without their ending

    /// See PictureCrossfade.
    void LoadDynamicImage(const std::string& path) { picture->Load(path); }
    void ColourImage(bool showAsGreyed);
    /// Over the other one. Empty for none.
    void ShowOverlayImage(const std::string& path, const std::string& fallback = {});

    // ---- The best. Each shows for a while, and between them what the panel shows otherwise

    /// Of that match, since it began. Null for none.
    void ShowScores(std::shared_ptr<const MatchDefinition> match);
    /// Of these leaderboards, by their codes. An empty list changes nothing.
    void ShowScores(std::vector<std::string> boards);
    bool IsScoreShown() const { return uiElementContentScore->GetVisibility() == UIElement::VisibilityType::Visible; }
    /// Until the next one's turn.
    void HideScore(bool immediate);

    /// Gives back what it has loaded.
    void CleanUp();

    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockTitleOverlay; ///< the same over the picture
    Ref<UIImage> uiImageMain;
    Ref<UIImage> uiImageMainPrevious;
    Ref<UIImage> uiImageMainOverlay;
    Ref<UIImage> uiImageInfo;
    Ref<UITextBlock> uiTextBlockZone;

    Ref<UIElement> uiElementContentDefault; ///< with all up to the score
    Ref<UITextBlock> uiTextBlockInfo;
    Ref<UIElement> uiElementProgress;
    Ref<XUIImageSourceHelper> imageProgress;
    Ref<UITextBlock> uiTextBlockProgress;
    Ref<UIImage> uiImageFooterEnergy;
    Ref<UITextBlock> uiTextBlockFooterEnergyValue;
    Ref<UITextBlock> uiTextBlockFooterEnergyTotal;
    Ref<UITextBlock> uiTextBlockFooter;

    Ref<UIElement> uiElementContentScore; ///< with all that follows
    Ref<UITextBlock> uiTextBlockScorePrompt;
    Ref<UIImage> uiImageScoreValue;
    Ref<UITextBlock> uiTextBlockScoreValue;
    Ref<UIImage> uiImagePlayerLeague;
    Ref<UITextBlock> uiTextBlockName;
    Ref<XUICartelIcon> cartelIcon;
    Ref<UITextBlock> uiTextBlockCartel; ///< the player's, or how large it is
    Ref<XUIBragButton> buttonBrag;      ///< if he is the best himself

    void EachFrame() override;
    void WhenDestroyed() override { CleanUp(); }

protected:
    void WhenBound() override;

private:
    void ShowEnergy();
    void BeginCycle(std::size_t count);
    void ShowNextScore();
    /// That whose turn it is. False as long as it isn't known.
    bool ShowScore();
    void ShowCartel(const MetaLBSlot& best);
    void ShowPlayer(const MetaLBSlot& best);
    void ShowBrag(const MetaLBSlot& best) const;
    /// From 0, where only what it shows otherwise is there, to 1.
    void Fade(bool toScore);

    std::string energyCommodity;  ///< empty for none
    float energyMonitorTimer = 0; ///< in seconds, until it looks again

    std::shared_ptr<const MatchDefinition> scoreMatch;
    std::vector<std::string> scoreBoards;
    std::size_t scoreCount = 0; ///< that take turns
    std::size_t scoreTurn = 0;  ///< 0 while none is shown
    float scoreTimer = 0;       ///< in seconds, until the next one
    bool isScorePending = false;
    Tween fade;
    XUIAlphaState alphaDefault;
    XUIAlphaState alphaScore;

    std::shared_ptr<PictureCrossfade> picture = std::make_shared<PictureCrossfade>();
    XUIImageLoader imageLoaderOverlay;
};
