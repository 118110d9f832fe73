/*
 * Sorts perks by the one kind of missions that each is for, and shows them accordingly. Both a
 * perk and the type of mission for which the player has come are turned into the name of a group:
 * arena, PvP, a theme or the campaign. IsForThese compares the two names, and FindGroup,
 * FindOtherUse and GetHint all rest on its answer, so list, captions and hints agree. The details
 * show one perk with its picture, affinity and mode, and describe it with the boost of its slot.
 */
#include "frontend/loadout/MenuMode_Perks.h"

#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/loadouts/PerkSlots.h"
#include "flow/menus/MenuModeType.h"
#include "frontend/cards/XUIMiniCardV.h"
#include "frontend/map/MapPanels.h"
#include "tuning/MetaConsts.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/SocialServices.h"
#include "ui/text/TextManager.h"

namespace
{

const MenuModeRegistration<MenuMode_Perks> registration(MenuModes::perks);

constexpr std::string_view arena = MissionWords::arenaMissionType, pvp = MissionWords::pvpMissionType, campaign = "campaign";

// The campaign takes in whatever has no theme, so there is always a group to compare.
std::string_view GetThemeGroup(ThemeManager::Theme theme)
{
    return theme == ThemeManager::Theme::Unknown ? campaign : ThemeManager::GetPerkGroupName(theme);
}

/// A perk is for one kind of missions, though it may work in others.
std::string_view GetPerkGroup(const PerkCardDefinition& base)
{
    const auto works = [&](std::string_view type) { return std::ranges::count(base.missionTypes, type) > 0; };
    // The order decides when a perk works in several: one for both arena and PvP belongs to the
    // arena, and counts as made for other missions when the player comes for PvP.
    return works(arena) ? arena : works(pvp) ? pvp : GetThemeGroup(ThemeManager::GetFirstThemeFromMissionTypes(base.missionTypes));
}

// Must give the same names as the overload for a perk, or IsForThese finds no match. For arena and
// PvP the result is a view of the caller's own string, so it must not outlive that.
std::string_view GetPerkGroup(std::string_view missionType)
{
    return missionType == arena || missionType == pvp ? missionType : GetThemeGroup(ThemeManager::GetThemeFromMissionType(missionType));
}

/// Why the player can't play those missions yet: "Duels: 3 more missions". Empty if he can.
std::string GetLockText(std::string_view group)
{
    return group == arena ? GetUnlockString("arenaUnlock", "TX_LOADOUT_Mode_arena")
           : group == pvp ? GetUnlockString("pvpUnlock", "TX_LOADOUT_Mode_pvp")
                          : "";
}

std::string GetAffinityText(const PerkCardDefinition& base)
{
    // Has to come before front(), which needs an element. An empty list means that the perk suits
    // everybody.
    if (base.playerAffinity.empty())
        return TextManager::Msg("TX_LOADOUT_Affinity_all");
    // Only the first affinity is named, even if the perk has several. It becomes the end of the
    // key, so each value needs a text of its own.
    const std::string whom = TextManager::Msg(fmt::format("TX_LOADOUT_Affinity_{}", base.playerAffinity.front()));
    return TextManager::Msg("TX_LOADOUT_Perk_AffinityOnly", {{"<VALUE>", whom}});
}

} // namespace

// ---- The details

void XUISelectedPerk::WhenBound()
{
    // The loader gets its picture here, before ShowFace loads anything into it.
    XUILoadoutDetails::WhenBound();
    imageLoader.Bind(uiImageMain, true);
}

void XUISelectedPerk::ShowFace(const EquippableBaseCardDefinition& base)
{
    // The cast isn't checked. It holds because this screen's cards are all of the perk type.
    const auto& perk = static_cast<const PerkCardDefinition&>(base);
    imageLoader.LoadFromPath(perk.cardIcon);
    uiTextBlockAffinity->SetText(GetAffinityText(perk));
    const std::string lock = GetLockText(GetPerkGroup(perk));
    // While the missions are locked, what is missing takes the place of the mode's name.
    uiTextBlockMode->SetText(lock.empty() ? TextManager::Msg(perk.GetModeKey()) : lock);
}

// A negative slot means that the perk is in none, so it's described with a bonus of 0;
// GetPerkBoost is asked only for a real slot.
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

// There is a single group, and its name has to be the one that FindGroup returns. Both callbacks
// are bound to this screen, as they need its type of mission.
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
            .findGroup = Bind<&MenuMode_Perks::FindGroup>(this),
            .findOtherUse = Bind<&MenuMode_Perks::FindOtherUse>(this)};
}

bool MenuMode_Perks::IsForThese(const PerkCardDefinition& base) const
{
    return GetMissionType().empty() || GetPerkGroup(base) == GetPerkGroup(GetMissionType());
}

/// What he has must not get lost, whatever it's for.
std::string MenuMode_Perks::FindGroup(const EquippableBaseCardDefinition& base, bool isOwned) const
{
    // An empty name keeps the card out of the list. A perk for the arena that he owns stays in
    // when he comes for the campaign, and FindOtherUse gives it the name of its mode; one that he
    // doesn't own is left out.
    return isOwned || IsForThese(static_cast<const PerkCardDefinition&>(base)) ? "Default" : "";
}

std::string MenuMode_Perks::FindOtherUse(const EquippableBaseCardDefinition& base) const
{
    const auto& perk = static_cast<const PerkCardDefinition&>(base);
    return IsForThese(perk) ? "" : TextManager::Msg(perk.GetModeKey());
}

// The first line tells for which missions the perk is, the second, only while those are locked,
// what is missing. A perk for a theme or for the campaign has just the first.
std::vector<std::string> MenuMode_Perks::GetHint(const EquippableBaseCardDefinition& base) const
{
    const auto& perk = static_cast<const PerkCardDefinition&>(base);
    if (IsForThese(perk))
        return {};
    const std::string_view group = GetPerkGroup(perk);
    // Matters only after arena and PvP have been ruled out; an unknown theme then means the
    // campaign.
    const ThemeManager::Theme theme = ThemeManager::GetThemeFromPerkGroupName(group);
    std::vector<std::string> lines{TextManager::Msg(group == arena ? "TX_DIALOG_FullScreenCard_Hint_Arena"
                                                    : group == pvp ? "TX_DIALOG_FullScreenCard_Hint_PvP"
                                                    : theme != ThemeManager::Theme::Unknown
                                                        ? ThemeManager::GetTextKey_PerkFullScreenCardHint(theme)
                                                        : "TX_DIALOG_FullScreenCard_Hint_Campaign")};
    if (std::string lock = GetLockText(group); !lock.empty())
        lines.push_back(std::move(lock));
    return lines;
}

#include "frontend/loadout/MenuMode_Perks.described.h"
