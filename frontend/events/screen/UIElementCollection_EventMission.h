// UIElementCollection_EventMission.h: the elements of an event's screen, by the page on which they are.
#pragma once

#include "flow/menus/MenuMode.h"

class LimitedPlaysPanel;
class RaidBossPanel;
class UIGrid;
class UIImage;
class UITextBlock;
class XUIBossNews;
class XUIButtonEventItem;
class XUIButtonEventItemMini;
class XUIButtonHelper;
class XUIDownloadButton;
class XUIEventBonuses;
class XUIEventMissionLeaderboard;
class XUIOverkillBar;
class XUIPanelEnergyCost;
class XUIPanelLoadout_Characters;
class XUIPanelLoadout_Perks;
class XUIPanelLoadout_SquadAndWeapon;
class XUIPanelLoadout_Stats;
class XUIPanelMissionLoadingScreen;
class XUIPanelReward3D;
class XUIPurchaseButton;
class XUIStarBar;

class UIElementCollection_EventMission final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_EventMission)

public:
    Ref<UIImage> uiImageBackground; ///< behind all, if the event has one

    // ---- All stages

    Ref<UIElement> uiElementOverview;
    Ref<UIGrid> uiGridStages;
    std::vector<Ref<XUIButtonEventItem>> eventItemUIsOverview; ///< one for each stage, as of the next list
    Ref<XUIOverkillBar> overkillBarOverview;                   ///< takes turns with the next one, in the same place
    Ref<XUIStarBar> starBarUI;
    Ref<UIElement> uiElementOverviewDetails;
    Ref<XUIPanelReward3D> topReward; ///< of the next one's place
    Ref<UITextBlock> uiTextBlockRewardPlace;
    Ref<UITextBlock> uiTextBlockFurtherRewards;
    Ref<XUIEventMissionLeaderboard> leaderboardUI;
    Ref<XUIButtonHelper> buttonRanking;
    Ref<XUIButtonHelper> buttonViewGacha; ///< packs of what helps in such events, and back. Gone if there are none
    Ref<UIElement> uiElementOverviewGacha;

    // ---- The chosen one

    Ref<UIElement> uiElementLoadout;
    std::vector<Ref<XUIButtonEventItemMini>> eventItemUIsLoadout;
    Ref<XUIPanelLoadout_Characters> loadoutCharactersUI;
    Ref<XUIPanelLoadout_Perks> loadoutPerksUI;
    Ref<XUIPanelLoadout_SquadAndWeapon> loadoutSquadAndWeaponUI;
    Ref<XUIPanelLoadout_Stats> loadoutStatsUI;
    Ref<RaidBossPanel> raidBossPanel;
    Ref<XUIOverkillBar> overkillBarLoadout;
    Ref<XUIEventBonuses> bonuses;
    Ref<XUIButtonHelper> buttonUpgrades; ///< how many his weapon lacks
    Ref<UITextBlock> uiTextBlockCostPrompt;
    Ref<XUIPanelEnergyCost> energyCost;
    Ref<LimitedPlaysPanel> limitedPlaysPanel; ///< in its place where plays are limited
    Ref<UITextBlock> uiTextBlockActionRightPrompt;
    Ref<XUIDownloadButton> buttonActionRight;
    Ref<XUIPurchaseButton> buttonPurchaseRight; ///< in its place for a closed stage

    Ref<XUIBossNews> bossNews;
    Ref<XUIPanelMissionLoadingScreen> loadingScreenUI;
};

/// In the screen's template.
class MenuMode_ElementCollection_EventMission final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_EventMission)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_EventMission elements;
};
