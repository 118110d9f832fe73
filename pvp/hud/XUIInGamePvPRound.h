// XUIInGamePvPRound.h: what shows before each round of a match: both players, and who has won the rounds so far.
#pragma once

#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class PVPMatch;
class TimelineController;
class UIBorder;
class UIElement;
class UIImage;
class UITextBlock;
class XUIPanelPlayerInfo;
struct MetaPvPProfile;

/// Who a player is, his weapon and his score.
class XUIMatchBoard final : public Widget
{
    REFLECTED_OBJECT(XUIMatchBoard)

public:
    Ref<UIBorder> uiBorderTeam;
    Ref<XUIPanelPlayerInfo> infoUI;
    Ref<UITextBlock> uiTextBlockScore;
    Ref<UITextBlock> uiTextBlockWeapon;
    Ref<UITextBlock> uiTextBlockRarity;
    Ref<UIImage> uiImageWeapon;

    void Populate(const MetaPvPProfile& profile, int score);

protected:
    void WhenBound() override { picture.Bind(uiImageWeapon, true); }

private:
    void ShowWeapon(const std::string& weaponID);

    XUIImageLoader picture;
    std::string shownWeapon;
};

class XUIInGamePvPRound final : public Widget
{
    REFLECTED_OBJECT(XUIInGamePvPRound)

public:
    Ref<XUIMatchBoard> boardPlayerInfo;
    Ref<XUIMatchBoard> boardOpponentInfo;
    Ref<UITextBlock> uiTextBlockRoundType;
    Ref<UITextBlock> uiTextBlockRoundNumber;
    Ref<UITextBlock> uiTextBlockPrevRoundNumber; ///< goes as the new one comes
    Ref<UITextBlock> uiTextBlockModeInfo;
    Ref<UIElement> uiElementWaitingForOpponent;
    Ref<UITextBlock> uiTextBlockWaitingForOpponent;
    std::vector<Ref<UIImage>> uiImagesScoreMarkers;     ///< the player's from the left, the other one's from the right
    Ref<TimelineController> timelineScoreMarkers;       ///< "Default", and "Range_0" and so on, for each
    Ref<TimelineController> timelineRound;              ///< "Default", "Intro" and "Outro"
    Ref<TimelineController> timelineRoundTypeHighlight; ///< "Intro" before the first round, "Show" before the others

    void Populate_1v1_BestOf3(const PVPMatch& match);
    void ShowIntro(const PVPMatch& match);
    void ShowOutro();
    void Hide();
    void ShowWaitingForOpponent(bool show);
    bool IsShowing() const;

private:
    /// The last one that is new flashes.
    void ShowMarkers(int count, int& previousCount, bool isPlayer);

    int previousKillsLeft = 0;
    int previousKillsRight = 0;
};
