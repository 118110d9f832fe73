/*
 * Fills the panel from one Setup: lesson values decide which grids appear, then squad, weapon,
 * perks and figures are looked up for the mission type. WhenBound has to run before Populate, as
 * it makes the image loaders that ShowSquad and ShowPerks write to. The click handlers read the
 * mission type and the setup when the click comes, so they are set once and follow later calls of
 * Populate.
 */
#include "frontend/loadout/XUIPanelLoadout.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/LoadoutCards.h"
#include "flow/LessonServices.h"
#include "frontend/armory/XUIPanelArmory.h"
#include "frontend/loadout/PerkSlotContent.h"
#include "frontend/loadout/XUIPanelLoadout_Characters.h"
#include "missions/data/MissionWeaponSpec.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr int anySlot = -1; // The player chooses it there.

/// One for each button's picture.
std::vector<XUIImageLoader> MakeLoaders(const std::vector<Ref<XUIButtonHelper>>& buttons)
{
    // The vector has its full size before the first Bind, so no loader is moved by growth once
    // it's bound.
    std::vector<XUIImageLoader> loaders(buttons.size());
    for (std::size_t i = 0; i < buttons.size(); ++i)
        loaders[i].Bind(buttons[i]->GetImage(), true);
    return loaders;
}

} // namespace

void XUIPanelLoadout::WhenBound()
{
    crewImageLoaders = MakeLoaders(buttonCrewSlots);
    perkImageLoaders = MakeLoaders(buttonPerkSlots);
    for (XUIButtonHelper* button : buttonCrewSlots)
        button->WhenClicked(Bind(this, [](XUIPanelLoadout& self) { OpenSquad(self.missionType, anySlot); }));
    for (XUIButtonHelper* button : buttonPerkSlots)
        button->WhenClicked(Bind(this, [](XUIPanelLoadout& self) { OpenPerks(self.missionType, anySlot); }));
    weaponUI->SetEventHandler(Bind(this, [](XUIPanelLoadout& self, XUIPanelArmory&) {
        OpenArmoury(self.missionType, self.setup.GetWeaponType(),
                    {.requiredStats = self.setup.requiredStats, .recommendedStats = self.setup.recommendedStats});
    }));
    weaponUI->InstallEventHandlers();
}

std::string XUIPanelLoadout::Setup::GetWeaponType() const
{
    // No spec and a spec with an empty type both end at "rifle", so the lookups that use this have
    // a type to go by.
    return requiredStats && !requiredStats->type.empty() ? requiredStats->type : "rifle";
}

void XUIPanelLoadout::Populate(Setup newSetup)
{
    setup = std::move(newSetup);
    missionType = setup.missionType;
    // An empty value means that the lesson doesn't ask for it. Text in skipCampaignMission hides
    // all three grids and ends Populate before it looks anything up; text in hidePerks takes away
    // just the perks.
    const bool isAllowed = (*LessonServices::lessonValue)("skipCampaignMission").empty();
    const bool hasPerks = isAllowed && (*LessonServices::lessonValue)("hidePerks").empty();
    uiGridSquad->SetVisibility(isAllowed ? Visible : Hidden);
    uiGridWeapon->SetVisibility(isAllowed ? Visible : Hidden);
    uiGridPerks->SetVisibility(hasPerks ? Visible : Hidden);
    if (!isAllowed)
        return;
    // This starts loads that go on after Populate has returned; IsLoading of the characters tells
    // when they are over.
    if (setup.showCharacters)
        characters->Populate(missionType, setup.GetWeaponType());
    ShowSquad();
    ShowWeapon();
    if (hasPerks)
        ShowPerks();
}

void XUIPanelLoadout::ShowSquad()
{
    const SharedCards squad = GetMissionPerks(missionType, CardStore::SquadCardType, true);
    // Runs over the loaders, not the squad, so that a slot whose member has gone doesn't keep his
    // picture: with three buttons and one member, the second and third get an empty path.
    for (std::size_t i = 0; i < crewImageLoaders.size(); ++i) {
        const SharedCard card = i < squad.size() ? squad[i] : nullptr;
        const auto* member = card ? CardDefinitionManager::CardDefinition<SquadCardDefinition>(card->fID) : nullptr;
        crewImageLoaders[i].LoadFromPath(member ? member->GetIcon() : "");
    }
}

void XUIPanelLoadout::ShowPerks()
{
    const std::vector<PerkSlotContent> contents = GetPerkSlotContents(missionType);
    // Ends with the shorter list, so neither index runs out of range: four buttons and three
    // contents fill three buttons.
    for (std::size_t i = 0; i < std::min(buttonPerkSlots.size(), contents.size()); ++i) {
        buttonPerkSlots[i]->SetText(contents[i].prompt);
        perkImageLoaders[i].LoadFromPath(contents[i].GetIcon());
    }
}

void XUIPanelLoadout::ShowWeapon() const
{
    // The figures and the armoury get their type from the same GetWeaponType, so all three agree
    // on the kind of weapon.
    const std::string id = GetEquippedLocalWeaponByType(missionType, setup.GetWeaponType());
    weaponUI->Populate({.weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(id),
                        .missionType = missionType,
                        .requiredStats = setup.requiredStats,
                        .recommendedStats = setup.recommendedStats});
}

void XUIPanelLoadout::CleanUp()
{
    // The pictures are released here; the weapon panel and the figures release their own, and the
    // latter also stop loads under way.
    for (std::vector<XUIImageLoader>* loaders : {&crewImageLoaders, &perkImageLoaders})
        for (XUIImageLoader& loader : *loaders)
            loader.CleanUp();
    weaponUI->CleanUp();
    characters->CleanUp();
}

#include "frontend/loadout/XUIPanelLoadout.described.h"
