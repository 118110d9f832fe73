/*
 * Fills an overlay that sums up what the equipped loadout gives for one type of mission. Awaiting
 * Present opens the dialog with its payload, and Populate then fills three independent parts:
 * squad buffs, perk buffs and weapon values. Each part looks up the equipped cards itself by the
 * payload's mission type. Perk and weapon rows without content are collapsed, and content without
 * a row is dropped.
 */
#include "frontend/loadout/ModalDialog_LoadoutStatsOverlay.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/LoadoutCards.h"
#include "frontend/armory/WeaponStatistics.h"
#include "frontend/cards/XUIPanelGearPerkStatSlider.h"
#include "frontend/cards/XUISalesInfoStat.h"
#include "frontend/loadout/PerkSlotContent.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/text/TextManager.h"

using enum UIElement::VisibilityType;

namespace
{

using Layout = XUIPanelGearPerkStatSlider::Layout;

/// In place of what the perk would give, if it doesn't suit the player's figure.
void WarnOf(const PerkAffinity& affinity, XUIPanelGearPerkStatSlider::Setup& setup)
{
    // Three outcomes: a fitting perk leaves the setup untouched, an unfit one without a named
    // affinity only gets a tooltip, and one with a name also has its value replaced.
    if (affinity.isOK)
        return;
    if (affinity.missing.empty()) {
        setup.disableToolTip = TextManager::Msg("TX_LOADOUT_Perk_AffinityAlert");
        return;
    }
    // The name becomes part of a text key, so each affinity that can be missing needs its own
    // text.
    const std::string whom = TextManager::Msg(fmt::format("TX_LOADOUT_Affinity_{}", affinity.missing));
    setup.disableToolTip = TextManager::Msg("TX_LOADOUT_Perk_WrongAffinity", {{"<VALUE>", whom}});
    setup.valueOverride = TextManager::Msg("TX_LOADOUT_Perk_AffinityOnly", {{"<VALUE>", whom}});
}

} // namespace

Task<> ModalDialog_LoadoutStatsOverlay::Present(Payload payload)
{
    co_await Await<ModalDialog_LoadoutStatsOverlay>(&UIPrefabContainer::prefabDialogLoadoutStatsOverlays, std::move(payload),
                                                    {.fader = DialogBasePayload::FaderType::None});
}

void ModalDialog_LoadoutStatsOverlay::Populate()
{
    ShowSquad();
    ShowPerks();
    ShowWeapon();
}

void ModalDialog_LoadoutStatsOverlay::ShowSquad() const
{
    // The order carries the meaning: index 0 is the player's own figure, index 1 the partner. A
    // missing one is passed on as null, so both sliders are populated either way.
    const SharedCards squad = GetMissionPerks(payload.missionType, CardStore::SquadCardType, true);
    const XUIPanelGearPerkStatSlider::Setup setup{.layout = Layout::right, .hideStat = "commodityGearPts"};
    squadBuffsPlayer->Populate(!squad.empty() ? squad[0] : nullptr, setup);
    squadBuffsPartner->Populate(squad.size() > 1 ? squad[1] : nullptr, setup);
}

void ModalDialog_LoadoutStatsOverlay::ShowPerks() const
{
    const std::vector<PerkSlotContent> contents = GetPerkSlotContents(payload.missionType);
    const bool hasPerks = std::ranges::any_of(contents, [](const PerkSlotContent& content) { return content.perk != nullptr; });
    uiElementPerks->SetVisibility(hasPerks ? Visible : Collapsed);
    for (std::size_t i = 0; i < perkSlotBuffs.size(); ++i) {
        XUIPanelGearPerkStatSlider& slider = *perkSlotBuffs[i];
        // Index i is the slot number in both lists, so a perk in slot 2 shows in the third slider
        // even if slot 1 is empty.
        const SharedCard perk = i < contents.size() ? contents[i].perk : nullptr;
        slider.GetSceneObject().RequireComponent<UIElement>().SetVisibility(perk ? Visible : Collapsed);
        if (!perk)
            continue;
        XUIPanelGearPerkStatSlider::Setup setup{
            .statType = UpgradeStatsType::BuffsOnly, .slotNumber = static_cast<int>(i), .buffsBeforeDetails = false};
        // Has to come before Populate, which is handed the finished setup.
        WarnOf(IsPerkAffinityOK(perk->fID, payload.missionType), setup);
        slider.Populate(perk, setup);
    }
}

void ModalDialog_LoadoutStatsOverlay::ShowWeapon() const
{
    const std::string id = GetEquippedLocalWeaponByType(payload.missionType, payload.weaponType);
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(id);
    // Without a definition for the equipped weapon the list is empty, which collapses every line
    // below.
    const std::vector<WeaponStatistic> limits = weapon ? GetWeaponLimits(*weapon) : std::vector<WeaponStatistic>();
    for (std::size_t i = 0; i < weaponStatInfo.size(); ++i) {
        const bool isUsed = i < limits.size();
        weaponStatInfo[i]->GetUI().SetVisibility(isUsed ? Visible : Collapsed);
        if (isUsed)
            weaponStatInfo[i]->PopulateStat(limits[i].name, limits[i].value);
    }
}

#include "frontend/loadout/ModalDialog_LoadoutStatsOverlay.described.h"
