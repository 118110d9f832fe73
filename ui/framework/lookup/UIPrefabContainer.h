// UIPrefabContainer.h: the templates of which menus and dialogs are made.
#pragma once

#include "engine/SceneObject.h"

/// The template of the front end fills it in.
struct UIPrefabContainer {
    // These are references to originals, not to what is on screen. Widget::Make copies such an
    // original below a parent and needs the requested widget type on its top object. A change to
    // the original itself therefore shows in the copies made after it, not in earlier ones. A copy
    // takes over the original's own active state once it is bound, so an inactive original gives
    // an inactive copy. Its objects on layer 0 move to the parent's layer, while others keep
    // theirs. A reference that wasn't filled in is null, and must not be dereferenced for Make.
    REFLECTED(UIPrefabContainer)

    // Rows, buttons and options.
    Ref<SceneObject> prefabCartelInfoPanel, prefabCartelPlayerItem, prefabChatPrivateRoom, prefabChatMessageItem, prefabInboxItem,
        prefabTabButton, prefabNotificationWidget, prefabTopStripCarouselItem, prefabOptionPanelToggle, prefabOptionPanelText,
        prefabOptionPanelButton, prefabUIPlayer;

    // Dialogs, and what is bought in them.
    Ref<SceneObject> prefabDialogGenericConfirmation, prefabDialogPurchaseConfirmation, prefabDialogPurchaseResource,
        prefabDialogWeaponCriteriaFullscreen, prefabDialogPopupMenu, prefabDialogPurchaseGoldSquare, prefabDialogToolTip,
        prefabDialogMessageCartel, prefabDialogMessagePlayer, prefabDialogCardRewardV2, prefabDialogLeague, prefabDialogOptions,
        prefabDialogInGameOptions, prefabDialogLevelUp, prefabDialogCardLevelUp, prefabDialogMissingEnergy, prefabDialogCardPack,
        prefabDialogDynamicOffer, prefabDialogTutorial, prefabDialogChatMutes, prefabDialogNotifications, prefabDialogNewItem,
        prefabDialogFullScreenCard, prefabDialogNewRegionUnlocked, prefabDialogPvPChestUnlock, prefabDialogNewWeaponRequired,
        prefabDialogRegionCardUnlocks, prefabDialogGachaPrizes, prefabDialogGachaChoosePrizes, prefabDialogStarBarPopup,
        prefabDialogNewsView, prefabDialogGenericEnterText, prefabDialogDownload, prefabDialogRenamePlayer, prefabDialogDailyRewards,
        prefabDialogDailyRewardChoice, prefabDialogCrowns, prefabDialogArenaPrompt, prefabDialogPlayerDetails,
        prefabDialogOnboardingControlOptions, prefabDialogControlPlacement, prefabDialogUnban, prefabDialogPromotion,
        prefabDialogMiniCardOptions, prefabDialogRaidBossDiscover, prefabDialogRaidBossDiscovered, prefabDialogRaidBossSpinner,
        prefabDialogEventPinInfo, prefabDialogPointsEvent, prefabDialogProfileView, prefabDialogGetGoldPass, prefabDialogGetGoldPass_B,
        prefabDialogConsumables, prefabDialogLoadoutStatsOverlays, prefabDialogPurchaseEventItem, prefabDialogPurchaseCollect,
        prefabDialogPurchaseCommodity, prefabDialogPurchaseCommodityLite, prefabPanelPurchaseCommodity, prefabPanelPurchaseCommodityGift,
        prefabPanelPurchaseDynamic, prefabPanelPurchaseCardPack, prefabButtonPurchaseDynamic, prefabDialogPurchaseVIP,
        prefabPanelPurchaseVIPv3;

    // Rows of lists.
    Ref<SceneObject> prefabPanelLeagueItem, prefabPanelLeagueResetItem, prefabPanelLeagueNotQualifiedItem, prefabPanelLeaderboardEntryItem,
        prefabPanelLeaderboardEntryItemMini, prefabPanelLeaderboardRewardItem, prefabPanelCartelChestReward, prefabPanelPointsEventReward,
        prefabPanelNewsItem, prefabPanelOfferUnavailable, prefabPanelFriendItem, prefabPanelCrownItem;

    // Unlike the templates with names of their own, these are told apart by their index alone, so
    // their order matters: if the second of four is taken out, the former third answers to index 1
    // and the former fourth to index 2. The list is empty until it is filled, and its length isn't
    // fixed here, so an index has to be checked against its size, and the entry against null,
    // before it is copied. Adding entries can move the others in memory; keep a Ref of your own
    // rather than a C++ reference to an entry.
    std::vector<Ref<SceneObject>> prefabPvPChestsWithReflections;

    // Offers, cards and weapons.
    Ref<SceneObject> prefabOfferChest, prefabOfferCards, prefabMiniCard, prefabMiniCardV, prefabMiniCardV2, prefabMiniCardGroupPanel,
        prefabMiniCardGroupPanelHorizontal, prefabMiniCardGroupPanelStars, prefabFullScreenCard, prefabBuffedIcon,
        prefabMissionWeaponWallItem, prefabPanelArenaRewardsRankEntryItem, prefabPanelArenaRewardsEntryItemLeft,
        prefabPanelArenaRewardsEntryItemRight;

    // In missions, and of weapons on sale.
    Ref<SceneObject> prefabPVPTauntPanel, prefabGameEnemyHUD, prefabGameEnemyHUDHitInfo, prefabGameEnemyHUDHitInfoNew,
        prefabGameEnemyHUDMissTag, prefabPanelScorecardEntryItem, prefabPanelArenaRankingEntryItem, prefabPanelMissionOpponentEntryItem,
        prefabWeaponWallSalesInfoItem, prefabWeaponWallSalesInfoSpeciality, prefabWeaponWallSalesInfoSpeciality2,
        prefabPointBoosterSalesInfoItem, prefabPointBoosterSalesInfoItemSelected, prefabWeaponOfferEffect, prefabWeaponOfferEffectStory,
        prefabPanelActiveBuff, prefabGameKillMedalAward, prefabGameKillMedalAwardSimple;
};
