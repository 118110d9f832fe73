/*
 * Shows a player's fetched profile: who he is, his points, crowns and results, and what he takes
 * along in each mode. Show stores the payload and fills the card store first, since the later
 * steps read from these two. ShowView then fills weapons, squad, perks and figure for one mode,
 * and runs again when another mode's button is clicked. EachFrame flips the results between counts
 * and percentages while toggleTimer runs, and Hide stops it. The widgets serve one player after
 * another, so whatever the last one left must be overwritten or hidden.
 */
#include "frontend/profiles/XUIProfileView_Player.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CrownData.h"
#include "cards/HeroExperience.h"
#include "cards/VIPManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/FigureLook.h"
#include "cards/loadouts/PerkSlots.h"
#include "engine/Time.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/cards/XUIPanelGearPerkStatSlider.h"
#include "frontend/loadout/FigureStage.h"
#include "frontend/profiles/ModalDialog_ProfileView.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/panels/UIPanel.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/dialogs/ModalDialog_RenamePlayer.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/buttons/XUIButtonSecondaryA.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"
#include "world/characters/ManagedCharacters.h"
#include "world/weapons/models/WeaponFactory.h"

using enum UIElement::VisibilityType;
using Theme = ThemeManager::Theme;

namespace
{

// The theme matters only for EventTheme, where it tells several views of one type apart. Elsewhere
// it stays Unknown, and Show takes that as a sign that the button always appears.
struct View {
    LoadoutPanelType type;
    Theme theme = Theme::Unknown;
};
/// In the order of the buttons.
constexpr std::array views{
    View{LoadoutPanelType::Campaign},
    View{LoadoutPanelType::PvP},
    View{LoadoutPanelType::Arena},
    View{LoadoutPanelType::EventTheme, Theme::Polar},
    View{LoadoutPanelType::EventTheme, Theme::Alien},
    View{LoadoutPanelType::EventTheme, Theme::Robot},
    View{LoadoutPanelType::EventTheme, Theme::Zombie},
    View{LoadoutPanelType::EventTheme, Theme::Dobo},
};

constexpr float toggleTime = 4; ///< in seconds

// The total must not be 0; ShowResults sees to that. 1 of 8 is 12.5 and gives 12, while 3 of 8 is
// 37.5 and gives 38. Each part is rounded by itself, so three equal parts show 33 each and make
// 99.
std::string GetPercentage(std::int64_t part, std::int64_t total)
{
    return FormatNumberAsPercentage(std::lrint(static_cast<float>(part) * 100 / static_cast<float>(total))); // A half goes to the even one.
}

} // namespace

void XUIProfileView_Player::WhenBound()
{
    buttonClose->WhenClicked(Bind(this, [](XUIProfileView_Player& self) {
        // Works on a copy, because the action may lead through the dialog's Pop back into Show,
        // which replaces onClosedAction while it is still running.
        if (const Callback<void()> action = self.onClosedAction)
            action();
    }));
    figure->keepsView = true;
    buttonMenu->WhenClicked(Bind<&XUIProfileView_Player::Rename>(this));
    buttonCartel->WhenClicked(Bind<&XUIProfileView_Player::ViewCartel>(this));
    for (std::size_t i = 0; i < std::min(views.size(), buttonViews.size()); ++i)
        buttonViews[i]->GetButton().WhenClicked(Bind(this, [i](XUIProfileView_Player& self) {
            // ShowView sets the highlight, so a click on the mode that is already shown doesn't
            // build everything again.
            if (!self.buttonViews[i]->IsHighlighted())
                self.ShowView(views[i].type, views[i].theme);
        }));
    // Once is enough: the card widgets stay, and only their contents change with the player.
    for (const auto* list : {&perkCards, &weaponCards})
        for (XUIMiniCard* card : *list)
            card->EnablePreviewOnClick(XUIMiniCard::DisplayFlags::None);
}

void XUIProfileView_Player::Show(Payload newPayload, Callback<void()> onClosed)
{
    payload = std::move(newPayload);
    onClosedAction = std::move(onClosed);
    SharedCards profileCards;
    // The profile is shared and constant, also with the dialog's cache, so the store gets copies
    // of its cards.
    for (const MetaCard& card : payload.profile->cards)
        profileCards.push_back(std::make_shared<const MetaCard>(card));
    cards.TakeCards(std::move(profileCards));

    ShowPlayer();
    ShowPoints();
    ShowCrowns();
    // Each player begins with plain counts, for a full four seconds.
    showsPercentages = false;
    toggleTimer = toggleTime;
    ShowResults();
    for (std::size_t i = 0; i < std::min(views.size(), buttonViews.size()); ++i) {
        const auto loadout = cards.GetLoadoutCards(views[i].type, views[i].theme);
        // Campaign, PvP and arena have no theme and are always offered. An event's button appears
        // only if he has all three cards of its loadout: crew, perks and weapon.
        const bool isShown = views[i].theme == Theme::Unknown || (loadout.crew && loadout.perks && loadout.weapon);
        buttonViews[i]->SetVisibility(isShown ? Visible : Collapsed);
    }
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
    ShowView(payload.dataType, payload.theme);
}

void XUIProfileView_Player::Hide()
{
    figure->Hide();
    // EachFrame does nothing at 0, so the hidden view no longer changes its texts.
    toggleTimer = 0;
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Hidden);
}

// ---- Who he is

void XUIProfileView_Player::ShowPlayer()
{
    const MetaProfilePeek& profile = *payload.profile;
    // His own name comes from the live profile, not from the fetched one. That is why calling
    // ShowPlayer again after a rename is enough to show the new name.
    const std::string name = payload.profileIsPlayer ? ProfileManager::Instance()->GetPlayerName() : profile.name.text;
    const SharedCards heroes = cards.GetCardsOfType(CardStore::HeroCardType);
    const bool hasCartel = !profile.cartelName.text.empty();
    // A player chooses his name freely; without the escape, tags in it would act on the text.
    uiTextBlockTitle->SetText(UITextBlock::EscapeTags(name, true));
    playerInfoUI->Populate(
        {.name = name,
         .cartel = hasCartel ? PlayerCartel{PlayerCartel::State::Known, profile.cartelName.text, profile.icon} : PlayerCartel(),
         .league = cards.GetCardValue("miscLeagueLevel"),
         .xp = GetHeroXP(heroes.empty() ? nullptr : heroes.front().get(), cards.GetCardValue("commodityXP"))});
    buttonMenu->SetVisibility(payload.profileIsPlayer ? Visible : Collapsed);
    buttonCartel->SetVisibility(profile.cartelUID.Valid() ? Visible : Collapsed);
}

void XUIProfileView_Player::Rename()
{
    ModalDialog_RenamePlayer::ShowIfAllowed(Bind(this, [](XUIProfileView_Player& self) {
        // The answer comes later, and by then this widget may show somebody else, whom the rename
        // doesn't concern.
        if (self.payload.profileIsPlayer)
            self.ShowPlayer();
    }));
}

void XUIProfileView_Player::ViewCartel()
{
    World::StartTask(ModalDialog_ProfileView::ShowCartel(payload.profile->cartelUID));
}

void XUIProfileView_Player::ShowPoints()
{
    // This one card holds two numbers: its value is the league, which ShowPlayer uses, and its
    // genericI the trophies. Without the card he has 0 trophies.
    const SharedCard league = cards.GetCard("miscLeagueLevel");
    // The click keeps the value of this moment, so the tooltip names the same number as the
    // button. The key is held as a bare pointer, which works because the callers pass literals.
    const auto show = [this](XUIButtonHelper& button, const char* key, std::int64_t value) {
        button.SetText(FormatNumber(value));
        button.WhenClicked(Bind(
            this, [place = Ref<XUIButtonHelper>(&button), key, value](XUIProfileView_Player& self) { self.Explain(*place, key, value); }));
    };
    show(*buttonTrophies, "TX_PVP_League_Trophies_Tooltip", league ? league->genericI : 0);
    struct Points {
        XUIButtonHelper& button;
        const char* key;
        std::string_view commodity;
    };
    for (const auto& [button, key, commodity] :
         {Points{*buttonWeaponPoints, "TX_LOADOUT_MainPanel_Weapons_Tooltip", ProfileManager::commodityWeaponPointsS},
          Points{*buttonGearPoints, "TX_LOADOUT_MainPanel_Gear_Tooltip", ProfileManager::commoditySquadPointsS},
          Points{*buttonPerkPoints, "TX_LOADOUT_MainPanel_Perks_Tooltip", ProfileManager::commodityPerkPointsS}}) {
        show(button, key, cards.GetCardValue(commodity));
        button.SetImageColour(GetCommodityImageColour(commodity, true, false));
    }
}

void XUIProfileView_Player::Explain(XUIButtonHelper& button, const char* key, std::int64_t value) const
{
    ModalDialog_ToolTip::Show({.uiFocus = button.GetUI(),
                               .texts = {TextManager::Msg(key, {{"<VALUE>", FormatNumber(value)}})},
                               .layout = ModalDialog_ToolTip::Layout::RightItem,
                               .fader = ModalDialog_ToolTip::FaderType::Dark});
}

/// Those that he has come first.
void XUIProfileView_Player::ShowCrowns()
{
    constexpr float lacking = 64 / 255.f; // Alpha.

    const bool isEnabled = MetaConstsManager::metaConsts->uiCrownsEnabled;
    uiElementCrowns->SetVisibility(isEnabled ? Visible : Collapsed);
    if (!isEnabled)
        return;
    std::vector<CrownItem> all = GetCrowns(cards.GetCardsOfType(CardStore::MiscCardType));
    // Marks the border: crowns before it are his, those added after it he lacks. Both the sorting
    // and the opacity below rely on it.
    const auto count = std::ssize(all);
    for (const CrownItem& crown : GetOtherCrowns({})) // One that has ended is among them, although he still has its card.
        if (std::ranges::find(all, crown.crownIndex, &CrownItem::crownIndex) == all.end())
            all.push_back(crown);
    // Two sorts, one for each side of the border, so that none crosses it. Own crowns with the
    // indices 5 and 2 and others with 4 and 1 end up as 2, 5, 1, 4.
    std::ranges::stable_sort(all.begin(), all.begin() + count, {}, &CrownItem::sortIndex);
    std::ranges::stable_sort(all.begin() + count, all.end(), {}, &CrownItem::sortIndex);
    crowns.Show<XUIButtonHelper>(
        all, *uiGridCrownLayout, *prefabCrown, [](const CrownItem& crown) { return std::to_string(crown.crownIndex); },
        [&](XUIButtonHelper& button, const CrownItem& crown) {
            const std::string sprite = crown.GetSprite();
            button.SetImageAtlasSprite(sprite, UIAtlas::FindWithSprite(sprite));
            // The position is worked out from the address, so the crown must be the element of
            // this very list. With a copy the comparison would mean nothing.
            button.SetImageColour(SetAlpha(Color::white, &crown - all.data() < count ? 1 : lacking));
            // The crown is captured as a copy, since the list is gone by the time of the click.
            button.WhenClicked(Bind([crown, self = Ref<XUIButtonHelper>(&button)] {
                ModalDialog_ToolTip::Show({.uiFocus = self->GetUI(),
                                           .texts = {crown.GetFullText()},
                                           .layout = ModalDialog_ToolTip::Layout::LeftItem,
                                           .fader = ModalDialog_ToolTip::FaderType::Dark});
            }));
        });
}

void XUIProfileView_Player::ShowResults() const
{
    const auto show = [this](const std::vector<Ref<UITextBlock>>& texts, std::initializer_list<const char*> commodities) {
        // The total takes in all the given commodities, even if there are fewer text fields. 30
        // wins and 10 losses show as 75 and 25 percent. For somebody who has never played it is 0;
        // then the counts stay, and nothing is divided by 0.
        std::int64_t total = 0;
        for (const char* commodity : commodities)
            total += cards.GetCardValue(commodity);
        for (std::size_t i = 0; i < std::min(texts.size(), commodities.size()); ++i) {
            const std::int64_t value = cards.GetCardValue(commodities.begin()[i]);
            texts[i]->SetText(showsPercentages && total > 0 ? GetPercentage(value, total) : FormatNumber(value));
        }
    };
    show(uiTextBlockArenaResults, {"commodityWinArena", "commodityLoseArena"});
    show(uiTextBlockPvPResults, {"commodityWinPvP", "commodityLosePvP", "commodityDrawPvP", "commodityQuitPvP"});
}

void XUIProfileView_Player::EachFrame()
{
    // A timer at 0 or below is off, and the first test keeps it from being counted down further.
    // The time is unscaled, so the change goes on even when the game's time is slowed or stopped.
    if (toggleTimer <= 0 || (toggleTimer -= Time::unscaledDelta) > 0)
        return;
    // Starts afresh rather than adding to the rest, so one very long frame causes a single change.
    toggleTimer = toggleTime;
    showsPercentages = !showsPercentages;
    ShowResults();
}

// ---- What he takes along

void XUIProfileView_Player::ShowView(LoadoutPanelType newDataType, Theme newTheme)
{
    // Both must be set first: the highlights below and ShowFigure read the members.
    dataType = newDataType;
    theme = newTheme;
    // The theme is compared only among event views. An arena view that was asked for with some
    // theme still highlights the arena button.
    for (std::size_t i = 0; i < std::min(views.size(), buttonViews.size()); ++i)
        buttonViews[i]->ShowHighlighted(views[i].type == dataType && (dataType != LoadoutPanelType::EventTheme || views[i].theme == theme));
    const auto loadout = cards.GetLoadoutCards(dataType, theme);
    // With includeEmpty, unfilled places stay in the list. Perks need that, because ShowPerks
    // takes the index for the slot; weapons and squad only need their order.
    const auto get = [this](const SharedCard& holder, std::string_view type, bool includeEmpty) {
        return ProfileCardsHelper::ExtractAssignedIIDs(holder, cards.GetCardsOfType(type), includeEmpty);
    };
    SharedCards weapons = get(loadout.weapon, CardStore::WeaponCardType, false);
    // The substitute goes to the weapon cards and to the figure alike, so both show the same one.
    // Weapons without a definition in this game are passed over.
    if (weapons.empty()) // Then he holds the first that he has.
        for (const SharedCard& card : cards.GetCardsOfType(CardStore::WeaponCardType))
            if (CardDefinitionManager::CardDefinition<WeaponCardDefinition>(card->fID)) { // His game may be newer.
                weapons.push_back(card);
                break;
            }
    ShowWeapons(weapons);
    ShowSquad(get(loadout.crew, CardStore::SquadCardType, false));
    ShowPerks(get(loadout.perks, CardStore::PerkCardType, true));
    ShowFigure(loadout.missionType, weapons);
}

void XUIProfileView_Player::ShowSquad(const SharedCards& squad) const
{
    const XUIPanelGearPerkStatSlider::Setup setup{.layout = XUIPanelGearPerkStatSlider::Layout::right,
                                                  .statType = UpgradeStatsType::BuffsOnly};
    // The first is the player's own, the second his partner's. A missing one is passed as null, so
    // that the panel doesn't keep the values of the view before.
    squadBuffsPlayer->Populate(!squad.empty() ? squad[0] : nullptr, setup);
    squadBuffsPartner->Populate(squad.size() > 1 ? squad[1] : nullptr, setup);
}

/// Those in closed slots don't count.
void XUIProfileView_Player::ShowPerks(const SharedCards& assigned) const
{
    const VIPManager& vip = *VIPManager::Instance();
    // The card is that of the player shown, not of the one who looks; the two settings come from
    // the local VIPManager.
    const bool isVIP = VIPManager::ValidateVIPCard(cards.Cards()) && vip.GetIsEnabled() && vip.GetFourthPerkSlot(true);
    // A slot counts if it is both visible and unlocked. Bit 0 stands for the first slot: the value
    // 5 opens slots 0 and 2.
    const std::uint32_t open =
        GetVisiblePerkSlotFlags() & GetUnlockedPerkSlotFlags(cards.GetCardValue(ProfileManager::commoditySquadPointsS), isVIP);
    std::size_t count = 0;
    for (std::size_t slot = 0; slot < assigned.size() && slot < perkCards.size(); ++slot) {
        if (!assigned[slot] || !(open >> slot & 1))
            continue;
        // The cards close up: if slots 0 and 2 have perks and slot 1 has none, the second perk
        // stands on the second card.
        XUIMiniCard& card = *perkCards[count++];
        card.Populate(assigned[slot], false);
        card.ShowFooter();
        card.ShowRank();
        card.HideEquipped();
        card.ShowNew(false);
        card.GetUIElement().SetVisibility(Visible);
    }
    // With no perk at all, the first card says so in words instead of leaving the row empty.
    if (count == 0 && !perkCards.empty()) {
        XUIMiniCard& card = *perkCards[count++];
        card.PopulateAsText(TextManager::Msg("TX_DIALOG_PlayerProfile_Perks_SlotNotEquipped"), false);
        card.SetRarityColour(UIPalette::cRow);
        // The loop above turns the footer on for real perks, and this same card may have shown one
        // before.
        card.HideFooter();
        card.GetUIElement().SetVisibility(Visible);
    }
    for (; count < perkCards.size(); ++count)
        perkCards[count]->GetUIElement().SetVisibility(Hidden);
}

void XUIProfileView_Player::ShowWeapons(const SharedCards& assigned) const
{
    std::size_t count = 0;
    for (const SharedCard& weapon : assigned) {
        const auto* definition = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weapon->fID);
        // Weapons that this game doesn't know, or that have no picture, take no place, so the next
        // one moves up. Once the cards are used up, the rest are passed over.
        if (count == weaponCards.size() || !definition || definition->cardIcon.empty())
            continue;
        XUIMiniCard& card = *weaponCards[count++];
        card.Populate(weapon, false);
        card.HideFooter();
        card.HideEquipped();
        card.ShowNew(false);
        card.GetUIElement().SetVisibility(Visible);
    }
    for (; count < weaponCards.size(); ++count)
        weaponCards[count]->GetUIElement().SetVisibility(Hidden);
}

void XUIProfileView_Player::ShowFigure(std::string_view missionType, const SharedCards& weapons)
{
    // Without any weapon this stays empty. The one named in the payload wins, but only in the
    // arena view: in the others the figure holds the first of the list.
    std::string weapon = weapons.empty() ? "" : weapons.front()->fID;
    if (dataType == LoadoutPanelType::Arena && !payload.weaponFID.empty())
        weapon = payload.weaponFID;
    // The id of the one who looks, not of the player shown. The asset key is encoded with it, and
    // the same text goes along as weaponKey, so the two must stay the same.
    const std::string& player = ProfileManager::Instance()->GetUID().Text();
    const std::string weaponAsset = WeaponFactory::EncodeAssetKey(weapon, player);
    // The skin is looked up by the weapon chosen above, so it fits the arena weapon too. If
    // several are assigned, the first counts.
    const SharedCards skins = ProfileCardsHelper::ExtractAssignedIIDs(cards.GetCard(weapon), cards.Cards(), false);
    // Without an asset the weapon's ID is left empty too, so that the figure isn't told of a
    // weapon for which it has no model.
    figure->Show({.skinParts = GetGearSkinPartsList(cards.Cards(), missionType, {.showCrowns = true}),
                  .weaponAsset = weaponAsset,
                  .weaponID = weaponAsset.empty() ? "" : weapon,
                  .weaponKey = player,
                  .weaponSkinID = skins.empty() ? "" : skins.front()->fID,
                  .animID = std::string(uiPlayerAnimController)});
}

#include "frontend/profiles/XUIProfileView_Player.described.h"
