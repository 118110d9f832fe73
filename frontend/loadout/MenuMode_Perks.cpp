#include "frontend/loadout/MenuMode_Perks.h"

#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/loadouts/PerkSlots.h"
#include "flow/menus/MenuModeType.h"
#include "frontend/cards/XUIMiniCardV.h"
#include "tuning/MetaConsts.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/SocialServices.h"
#include "ui/text/TextManager.h"

namespace
{

const MenuModeRegistration<MenuMode_Perks> registration(MenuModes::perks);

constexpr std::string_view arena = MissionWords::arenaMissionType, pvp = MissionWords::pvpMissionType, campaign = "campaign";

std::string_view GetThemeGroup(ThemeManager::Theme theme)
{
    return theme == ThemeManager::Theme::Unknown ? campaign : ThemeManager::GetPerkGroupName(theme);
}

/// A perk is for one kind of missions, though it may work in others.
std::string_view GetPerkGroup(const PerkCardDefinition& base)
{
    const auto works = [&](std::string_view type) { return std::ranges::count(base.missionTypes, type) > 0; };
    return works(arena) ? arena : works(pvp) ? pvp : GetThemeGroup(ThemeManager::GetFirstThemeFromMissionTypes(base.missionTypes));
}

std::string_view GetPerkGroup(std::string_view missionType)
{
    return missionType == arena || missionType == pvp ? missionType : GetThemeGroup(ThemeManager::GetThemeFromMissionType(missionType));
}

std::string GetModeText(const PerkCardDefinition& base)
{
    const auto works = [&](std::string_view type) { return std::ranges::count(base.missionTypes, type) > 0; };
    constexpr std::array campaignTypes{MissionWords::rifleMissionType, MissionWords::shotgunMissionType, MissionWords::pistolMissionType,
                                       MissionWords::automaticMissionType, MissionWords::bossMissionType};
    const std::string_view mode = base.missionTypes.empty()                   ? "all"
                                  : std::ranges::all_of(campaignTypes, works) ? campaign
                                                                              : std::string_view(base.missionTypes.front());
    return TextManager::Msg(fmt::format("TX_LOADOUT_Mode_{}", mode));
}

} // namespace

// ---- The details

void XUISelectedPerk::WhenBound()
{
    XUILoadoutDetails::WhenBound();
    imageLoader.Bind(uiImageMain, true);
}

void XUISelectedPerk::ShowFace(const EquippableBaseCardDefinition& base)
{
    const auto& perk = static_cast<const PerkCardDefinition&>(base);
    imageLoader.LoadFromPath(perk.cardIcon);
    uiTextBlockAffinity->SetText(
        TextManager::Msg(fmt::format("TX_LOADOUT_Affinity_{}", perk.playerAffinity.empty() ? "all" : perk.playerAffinity.front())));
    uiTextBlockMode->SetText(GetModeText(perk));
}

std::string XUISelectedPerk::Describe(const EquippableBaseCardDefinition& step, int slot) const
{
    return static_cast<const PerkCardDefinition&>(step).GetDescription(slot < 0 ? 0 : GetPerkBoost(slot).bonus);
}

// ---- The screen

MenuMode_Perks::MenuMode_Perks()
    : LoadoutScreen({.cardType = CardStore::PerkCardType,
                     .slotCount = perksPerMission,
                     .title = "TX_WEAPON_Button_Perks",
                     .spentOn = "perkUpgrade",
                     .lessons = {"equipPerk"}})
{
}

std::string_view MenuMode_Perks::GetTutorialState() const
{
    return SocialServices::isSocialOpen() ? "sideTab" : "loadoutPerk";
}

std::vector<std::string> MenuMode_Perks::DoEnumerateAssets() const
{
    return {"Assets/Interface/ModePrefabs/PF_MenuScene_Perks.prefab"};
}

XUILoadoutCards::Settings MenuMode_Perks::DescribeCards()
{
    const MetaConsts& constants = *MetaConstsManager::metaConsts;
    return {.cardType = CardStore::PerkCardType,
            .groups = {{.groupName = "Default",
                        .headerText = TextManager::Msg("TX_LOADOUT_Perk_GroupName_Default"),
                        .staticAxisCount = 2,
                        .createCard = Bind(&CreateCard<XUIMiniCardV>),
                        .cardWidth = 290}},
            .preferenceKey = "UI_Perk_CardGroupSortCriteria",
            .sortFields = constants.perkCardGroupSortFields,
            .hidden = constants.perkHiddenCards,
            .findGroup = Bind<&MenuMode_Perks::FindGroup>(this)};
}

std::string MenuMode_Perks::FindGroup(const EquippableBaseCardDefinition& base, bool /*isOwned*/) const
{
    const bool isForThese =
        GetMissionType().empty() || GetPerkGroup(static_cast<const PerkCardDefinition&>(base)) == GetPerkGroup(GetMissionType());
    return isForThese ? "Default" : "";
}

std::string MenuMode_Perks::GetHint(const EquippableBaseCardDefinition& base) const
{
    const std::string_view group = GetPerkGroup(static_cast<const PerkCardDefinition&>(base));
    if (group == GetPerkGroup(GetMissionType()))
        return {};
    const ThemeManager::Theme theme = ThemeManager::GetThemeFromPerkGroupName(group);
    return group == arena                          ? "TX_DIALOG_FullScreenCard_Hint_Arena"
           : group == pvp                          ? "TX_DIALOG_FullScreenCard_Hint_PvP"
           : theme != ThemeManager::Theme::Unknown ? ThemeManager::GetTextKey_PerkFullScreenCardHint(theme)
                                                   : "TX_DIALOG_FullScreenCard_Hint_Campaign";
}

#include "frontend/loadout/MenuMode_Perks.described.h"
