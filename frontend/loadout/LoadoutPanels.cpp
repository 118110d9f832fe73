/*
 * Shows squad and weapon for a type of mission, and leads to the screens where they are changed.
 * Populate stores the types in the panel, and the click handlers read them from there, so binding
 * may come before filling, and a later filling redirects the buttons without binding again. The
 * ways out are static methods of the base, which pack the type into an ArmoryRequest for the next
 * screen.
 */
#include "frontend/loadout/LoadoutPanels.h"

#include "cards/CardDefinitionManager.h"
#include "cards/MissionWords.h"
#include "cards/WeaponParts.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/LoadoutCards.h"
#include "flow/menus/MenuController.h"
#include "frontend/armory/XUIPanelArmory.h"
#include "ui/framework/controls/UIControl.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

// ---- The ways from here

void XUIPanelLoadoutBase::OpenSquad(const std::string& missionType, int slot)
{
    MenuController::TransitionToMode(MenuModes::squad, ArmoryRequest{.missionType = missionType, .slot = slot});
}

void XUIPanelLoadoutBase::OpenPerks(const std::string& missionType, int slot)
{
    MenuController::TransitionToMode(MenuModes::perks, ArmoryRequest{.missionType = missionType, .slot = slot});
}

void XUIPanelLoadoutBase::OpenArmoury(const std::string& missionType, const std::string& weaponType, ArmoryRequest request)
{
    // Looked up at the click, so the focus is on what is equipped now, even if the panel was
    // filled earlier. These three fields replace what the request held; its others pass through
    // unchanged.
    request.focusOnWeapon = GetEquippedLocalWeaponByType(missionType, weaponType);
    request.focusOnType = weaponType;
    request.missionType = missionType;
    MenuController::TransitionToMode(MenuModes::armory, std::move(request));
}

// ---- Buttons for squad and weapon

void XUIPanelLoadout_Squad::WhenBound()
{
    buttonPlayer->WhenClicked(Bind(this, [](XUIPanelLoadout_Squad& self) { OpenSquad(self.missionType, 0); }));
    buttonPartner->WhenClicked(Bind(this, [](XUIPanelLoadout_Squad& self) { OpenSquad(self.missionType, 1); }));
}

void XUIPanelLoadout_SquadAndWeapon::WhenBound()
{
    // Without this call the buttons for player and partner would have no handlers.
    XUIPanelLoadout_Squad::WhenBound();
    buttonWeapon->WhenClicked(Bind(this, [](XUIPanelLoadout_SquadAndWeapon& self) {
        // The demands are asked for at the click, so they may change after Populate. If the
        // callback is empty, a plain request goes out.
        OpenArmoury(self.missionType, self.weaponType, self.getDemands ? self.getDemands() : ArmoryRequest());
    }));
}

void XUIPanelLoadout_SquadAndWeapon::Populate(std::string newMissionType, std::string newWeaponType)
{
    XUIPanelLoadout_Squad::Populate(std::move(newMissionType));
    // Set before the sprite and the text are looked up, as both are made from the member: the
    // parameter has been moved from. With "shotgun" the text's key is "TX_WeaponType_shotgun".
    weaponType = std::move(newWeaponType);
    const std::string sprite(GetWeaponTypeSprite(weaponType));
    buttonWeapon->SetText(TextManager::Msg("TX_WeaponType_" + weaponType));
    buttonWeapon->SetImageAtlasSprite(sprite, UIAtlas::FindWithSprite(sprite));
}

// ---- Somebody's name

void LoadoutMemberPanel::WhenBound()
{
    // GetSlot is virtual and asked at the click, so this one handler opens slot 0 for the player
    // and slot 1 for the partner.
    buttonChange->WhenClicked(Bind(this, [](LoadoutMemberPanel& self) { OpenSquad(self.missionType, self.GetSlot()); }));
}

void LoadoutMemberPanel::Populate(std::string newMissionType)
{
    missionType = std::move(newMissionType);
    const SharedCards squad = GetMissionPerks(missionType, CardStore::SquadCardType, true);
    const auto slot = static_cast<std::size_t>(GetSlot());
    // The list may be shorter than the slot's number: with one card in it, slot 1 gives null. An
    // empty place within the list ends the same way, and the name isn't touched.
    const SharedCard card = slot < squad.size() ? squad[slot] : nullptr;
    const auto* member = card ? CardDefinitionManager::CardDefinition<SquadCardDefinition>(card->fID) : nullptr;
    if (member && member->GetBaseDef())
        uiTextBlockName->SetText(member->GetName());
}

// ---- The weapon in full

void XUIPanelLoadout_Weapon::WhenBound()
{
    buttonChange->WhenClicked(Bind(this, [](XUIPanelLoadout_Weapon& self) { OpenArmoury(self.missionType, self.weaponType); }));
    // The bound is the number of tooltips, so buttonStats needs at least two entries. The handler
    // captures the index and not the text, and thus shows what ShowStats wrote last.
    for (std::size_t i = 0; i < toolTips.size(); ++i) {
        buttonStats[i]->SetEventHandler(Bind(this, [i](XUIPanelLoadout_Weapon& self, UIControl& control) {
            ModalDialog_ToolTip::Show({.uiFocus = &control,
                                       .texts = {self.toolTips[i]},
                                       .layout = ModalDialog_ToolTip::Layout::AboveItem,
                                       .fader = ModalDialog_ToolTip::FaderType::Standard});
        }));
        buttonStats[i]->InstallEventHandlers();
    }
}

void XUIPanelLoadout_Weapon::Populate(std::string newMissionType, std::string newWeaponType)
{
    missionType = std::move(newMissionType);
    weaponType = std::move(newWeaponType);
    const std::string id = GetEquippedLocalWeaponByType(missionType, weaponType);
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(id);
    // Without a weapon the rarity is Unknown. The texts then become empty and the colours are
    // still set, so nothing remains from an earlier filling.
    const CardRarity rarity = weapon ? XUIPanelArmory::GetRarity(*weapon) : CardRarity::Unknown;
    uiTextBlockName->SetText(weapon ? GetResolvedWeaponNameText(id) : "");
    uiTextBlockRarity->SetText(rarity == CardRarity::Unknown ? "" : GetRarityText(rarity));
    uiTextBlockRarity->SetFontColour(GetRarityColourText(rarity));
    uiBorderRarity->SetVertexColour(GetRarityColour(rarity));
    // Called for null, too, as this collapses the buttons of an earlier weapon.
    ShowStats(weapon);
}

void XUIPanelLoadout_Weapon::ShowStats(const WeaponCardDefinition* weapon)
{
    struct Stat {
        const char* name;
        std::int32_t value;
    };
    // Stays empty without a weapon and for other types of mission, and then both buttons collapse.
    // There may be no more entries than toolTips has places, as the loop below ends there.
    std::vector<Stat> stats;
    if (weapon && missionType == MissionWords::pvpMissionType)
        stats = {{"MaxPvPWinStreak", weapon->maxPVPWinStreak}};
    else if (weapon && missionType == MissionWords::arenaMissionType)
        stats = {{"MaxArenaWinStreak", weapon->maxArenaWinStreak}, {"MaxKillingSpree", weapon->maxKillingSpree}};

    for (std::size_t i = 0; i < toolTips.size(); ++i) {
        XUIButtonHelper& button = *buttonStats[i];
        button.SetVisibility(i < stats.size() ? Visible : Collapsed);
        if (i >= stats.size())
            continue;
        // The name is part of the key: "MaxKillingSpree" gives
        // "TX_LOADOUT_Weapon_MaxKillingSpree", with "_Value" for the button and "_Info" for its
        // tooltip.
        const std::string key = fmt::format("TX_LOADOUT_Weapon_{}", stats[i].name);
        button.SetText(TextManager::Msg(key + "_Value", {{"<VALUE>", FormatNumber(stats[i].value)}}));
        // A single one takes both columns. It's set back to 1 for two, since the same button may
        // have been alone at the last filling.
        button.GetUI()->SetColumnSpan(stats.size() == 1 ? 2 : 1);
        toolTips[i] = TextManager::Msg(key + "_Info");
    }
}

#include "frontend/loadout/LoadoutPanels.described.h"
