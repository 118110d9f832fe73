// UIElementCollection_InGame.h: the elements of the HUD. Those that its template may lack are marked, and what needs them does nothing
// then.
#pragma once

#include "flow/menus/MenuMode.h"
#include "ui/framework/lookup/SafeUI.h"

class HUD_ZoomSlider;
class TimelineController;
class UIButton;
class UIGrid;
class UIStackPanel;
class XUIButtonHelper;
class XUIInGamePause;
class XUIInGamePowerUpButton;
class XUIInGamePowerUpTimer;
class XUIInGameThermalButton;
class XUIPurchaseButton;

class UIElementCollection_InGame final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_InGame)

public:
    Ref<UIElement> uiElementHUD; ///< shown or hidden as a whole

    // ---- Controls

    Ref<UIElement> uiBottomStrip; ///< where lessons have their messages
    Ref<UIElement> uiElementZoom;
    Ref<HUD_ZoomSlider> hudZoomSlider;
    Ref<UIElement> uiButtonFireRegion;
    std::vector<Ref<UIImage>> colouredImagesFireButton;
    Ref<UIElement> uiButtonReloadRegion;
    std::vector<Ref<UIElement>> colouredElementsReloadButton;
    Ref<UIImage> uiImageReloadProgress;
    Ref<UITextBlock> uiTextBlock_ClipAmount;
    Ref<UITextBlock> uiTextBlock_ClipSize;
    Ref<XUIButtonHelper> xuiButtonPause;
    Ref<XUIButtonHelper> buttonControlOptions; ///< exchanges the sides of the controls
    Ref<XUIInGameThermalButton> buttonThermal;
    Ref<UIElement> uiElementPowerUps;
    std::vector<Ref<XUIInGamePowerUpButton>> buttonPowerUpList; ///< by their types
    MARKED(SafeUIAttribute) Ref<XUIInGamePowerUpTimer> breachPowerUpTimer;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderBreach; ///< around the view

    MARKED(SafeUIAttribute) Ref<UIElement> uiGridPointReticule; ///< a dot where he aims

    // ---- News

    Ref<UIElement> uiGrid_Objective;
    Ref<UITextBlock> uiTextBlock_Objective;
    Ref<UIElement> uiElementLocation;
    Ref<UITextBlock> uiTextBlockLocation;

    // ---- Messages

    Ref<UIElement> uiElementChatter;
    Ref<UITextBlock> uiTextBlock_MissionChatter;
    Ref<TimelineController> timelineChatter;                  ///< has the ranges "Show" and "Hide"
    std::vector<Ref<UITextBlock>> uiTextBlockScoringMessages; ///< the newest first
    Ref<UITextBlock> uiTextBlockDontShoot;
    std::vector<Ref<UIImage>> uiImagesDontShoot;
    Ref<UITextBlock> uiTextBlock_ID; ///< whom the player aims at
    Ref<UITextBlock> uiTextBlockKillingSpree;
    Ref<TimelineController> timelineKillingSpree; ///< has the ranges "SpreePlay" and "SpreeStop"

    Ref<UIStackPanel> uiStackPanelBuffs;

    // ---- The arena

    Ref<UIElement> uiGridArenaRanking;
    Ref<UIStackPanel> uiStackPanelArenaRanking;
    Ref<UIElement> uiElementKillStreak;
    Ref<UITextBlock> uiTextBlockKillStreakValue;
    Ref<UIElement> uiTextBlockKillStreakMax;
    Ref<UIElement> uiElementScorecard;
    Ref<UITextBlock> uiTextBlockScorecardTitle;
    Ref<UIStackPanel> uiStackPanelScorecard;
    Ref<UIElement> uiElementScorecardRespawn;
    Ref<UITextBlock> uiTextBlockScorecardRespawnTimer;
    Ref<UIImage> uiImageScorecardRespawnTimerProgress;
    Ref<UIImage> uiImageScorecardRespawnTimerIcon;
    Ref<XUIPurchaseButton> buttonScorecardRespawnNow;
    Ref<UITextBlock> uiTextBlockScorecardRespawnNow; ///< above the button
    Ref<UITextBlock> uiTextBlockScorecardKillStreakValue;
    Ref<UITextBlock> uiTextBlockScorecardKillStreakTip;

    // ---- Live events

    Ref<UIElement> uiElementKillMedals;
    Ref<UIImage> uiImageKillMedal;
    Ref<UIGrid> uiGridKillMedalsProgress; ///< its first column is what the player has of them
    Ref<UITextBlock> uiTextBlockKillMedalsValue;
    Ref<UIElement> uiElementMedalAwardLocator; ///< new medals show there
    Ref<UIElement> uiElementRaidBoss;
    Ref<UITextBlock> uiTextBlockRaidBossValue;

    // ---- Health. The time of its timeline is what is left of it, from 0 to 1.

    Ref<TimelineController> timelineHit;
    Ref<UIElement> uiBlood;
    Ref<UIElement> uiBlood2;
    Ref<UIElement> uiNoBlood1; ///< for players who want to see none
    Ref<UIElement> uiNoBlood2;

    // ---- Films

    Ref<UIElement> uiGridLetterbox;
    Ref<UIElement> uiBorderLetterboxTop;
    Ref<UIElement> uiBorderLetterboxBottom;
    Ref<UIElement> uiElementSkipCutscene;
    Ref<UIButton> uiButtonSkipCutsceneFullScreen;
    Ref<XUIButtonHelper> buttonSkipCutsceneAction;
    Ref<UIElement> uiGridKillCam;
    Ref<UIBorder> globalFader;

    // ---- Panels

    Ref<XUIInGamePause> pauseUI;
    Ref<UIElement> uiElementSniped;
    Ref<UITextBlock> uiElementSnipedText;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiElementSnipedTextFXCopy;
    Ref<UIElement> uiBorderSnipedBlood;
    Ref<UIElement> uiBorderSnipedNoBlood;
    Ref<TimelineController> uiTimelineSnipedText;
};

class MenuMode_ElementCollection_InGame final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_InGame)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_InGame elements;
};
