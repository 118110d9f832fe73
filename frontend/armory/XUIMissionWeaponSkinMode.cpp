/*
 * Lists weapon skins and bullet skins as cards, shows the chosen one on the weapon, and lets the
 * player equip or buy it. Fill and a first click on a card both lead to SelectSkin, which dresses
 * the model, resizes the cards and refills the header and buttons. EachFrameLate then keeps the
 * large card over the small one. A filled weaponID marks the panel as in use, so the late frame
 * work and a late offer check it before they touch widgets. Equipping and buying share one request
 * handle, so neither starts while the other runs; the search for an offer goes on apart from them.
 */
#include "frontend/armory/XUIMissionWeaponSkinMode.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CardUIStateManager.h"
#include "cards/PurchaseItem.h"
#include "cards/WeaponCatalogue.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "cards/loadouts/EquippedSkins.h"
#include "engine/World.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/armory/WeaponSkinCardGrid.h"
#include "frontend/armory/XUIWeaponHeader.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "frontend/cards/XUILoadoutMode_Global.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/cards/XUISalesInfoStat.h"
#include "frontend/rewards/ModalDialog_NewItem.h"
#include "frontend/store/offers/DynamicOfferManager.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/framework/viewport/UIViewport3D.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"
#include "world/weapons/models/MetaWeaponRoot.h"
#include "world/weapons/models/WeaponInstance.h"

using enum UIElement::VisibilityType;

namespace
{

UIElement& GetElement(const Component& widget)
{
    return widget.GetSceneObject().RequireComponent<UIElement>();
}

constexpr std::string_view usualBullets = "bltskinDefault"; ///< as matches call them, too

/// What is the same for skins and bullets.
struct Ware {
    // At 0 the header leaves the stat out.
    std::int32_t weaponPoints = 0;
    // Empty if it has no purchase of its own; then no offer is looked for either.
    std::string purchaseID;
    bool isSoldOut = false; ///< while it isn't for sale
};

// Gives nothing for an id that is neither a weapon skin nor a bullet skin. Callers then show no
// price and no points.
std::optional<Ware> FindWare(std::string_view skinID)
{
    // Both kinds of definition have these three members, so one generic lambda reads either.
    const auto describe = [](const auto& skin) { return Ware{skin.weaponPoints, skin.purchaseID, skin.GetShowNoPurchaseAsSoldOut()}; };
    if (const auto* skin = CardDefinitionManager::CardDefinition<WeaponSkinCardDefinition>(skinID))
        return describe(*skin);
    if (const auto* bullets = CardDefinitionManager::CardDefinition<BulletSkinCardDefinition>(skinID))
        return describe(*bullets);
    return {};
}

bool AreBullets(std::string_view skinID)
{
    // The usual bullets are recognised by their id first, so this holds for them whether or not
    // they have a definition.
    return skinID == usualBullets || CardDefinitionManager::CardDefinition<BulletSkinCardDefinition>(skinID);
}

/// The special ones that can be chosen at that weapon. Loadouts have them for their rifles.
std::vector<std::string> GetBulletIDs(const WeaponCardDefinition* weapon)
{
    // A null weapon, another type or one that ignores bullet skins gives an empty list, and so no
    // choice of bullets.
    return weapon && weapon->weaponType == "rifle" && !weapon->ignoreBulletSkin ? GetAllBulletSkinCardNames() : std::vector<std::string>();
}

/// Whoever came to the game later only sees skins on premium weapons.
bool AreSkinsShownFor(const WeaponCardDefinition* weapon)
{
    if (weapon && weapon->GetIsPremiumWeapon())
        return true;
    const auto start = SafeExtractServerTime(MetaConstsManager::metaConsts->uiSkinOnlyPremiumWeaponsStartDate, 0, '-', true);
    // Without a readable date there is no limit. With a start on 1 March, a player who first
    // logged in on 28 February sees skins on other weapons too, and one who came on 2 March
    // doesn't.
    return !start || ProfileManager::Instance()->FirstLogin() <= start->Time();
}

/// The weapon in the room, or both of a pair.
void DressWeapon(const MenuMode_Armory& screen, const std::string& skin)
{
    // The loop ends at the first index without a loaded weapon. One that has no root is passed
    // over, but the next is still dressed. The tasks run on their own; nobody waits for the skin
    // to load.
    for (int i = 0; const WeaponInstance* weapon = screen.GetLoadedWeapon(i); ++i)
        if (MetaWeaponRoot* root = weapon->WeaponRoot())
            World::StartTask(root->LoadAndShowWeaponSkinAsync(skin));
}

XUIMiniCard* GetThumbnail(const XUIGroupedCardListBase::SharedItem& item)
{
    // Callers must expect null, since an item may have no card to show.
    return item ? CastTo<XUIMiniCard>(item->miniCard.Get()) : nullptr;
}

std::string GetSkinID(const XUIGroupedCardListBase::UIActionPayload& payload)
{
    const XUIGroupedCardListBase::Item& item = *payload.card;
    // The special entry of the bullets group stands for the usual bullets, whatever id the item
    // itself has. Other entries go by their owned card, or by the friendly id if there is none.
    if (item.type == XUIGroupedCardListBase::CardItemType::Special && payload.groupName == WeaponSkinCardGrid::groupNameBullets)
        return std::string(usualBullets);
    return item.metaCard ? item.metaCard->fID : item.friendlyID;
}

} // namespace

// ---- Skins

std::vector<std::string> XUIMissionWeaponSkinMode::GetAvailableSkinIDs()
{
    std::vector<std::string> ids;
    // If the server has skins switched off, the list stays empty, which also collapses the mode
    // button below.
    if (MetaConstsManager::metaConsts->uiWeaponSkinsEnabled)
        for (const auto& skin : CardDefinitionManager::CardDefinitions<WeaponSkinCardDefinition>())
            ids.push_back(skin.friendlyID);
    return ids;
}

void XUIMissionWeaponSkinMode::PopulateModeButton(const WeaponCardDefinition* weapon, UIElement& uiModeRoot, XUIButtonHelper& buttonView,
                                                  UITextBlock& uiTextBlockTag)
{
    const std::vector<std::string> ids = GetAvailableSkinIDs();
    const bool isOffered = !ids.empty() && AreSkinsShownFor(weapon);
    uiModeRoot.SetVisibility(isOffered ? Visible : Collapsed);
    // The text and the badge are left as they were, since they can't be seen.
    if (!isOffered)
        return;
    const std::int64_t owned = std::ranges::count_if(ids, [](const std::string& id) { return ProfileManager::Instance()->HasCard(id); });
    // A skin that he doesn't own has no card in the profile and so can't count as new.
    const auto isNew = [](const std::string& id) {
        const SharedCard card = ProfileManager::Instance()->FindCard(id);
        return card && CardUIStateManager::Instance()->GetIsNewCard(*card);
    };
    // New bullets count for the badge but not for the owned text. With 40 skins of which he owns
    // 3, 2 of them new, and 1 new bullet skin, the text gets 3 and 40 and the badge 3.
    const std::int64_t unseen = std::ranges::count_if(ids, isNew) + std::ranges::count_if(GetBulletIDs(weapon), isNew);
    uiTextBlockTag.SetText(TextManager::Msg("TX_WEAPON_Skin_OwnedValuePrompt",
                                            {{"<VALUE>", FormatNumber(owned)}, {"<MAX>", FormatNumber(std::int64_t(ids.size()))}}));
    if (XUINotifyIcon* icon = buttonView.GetNotifyIcon())
        icon->Show(unseen, XUINotifyIcon::Badge::Red, XUINotifyIcon::ShowOptions());
}

// ---- The panel

void XUIMissionWeaponSkinMode::WhenBound()
{
    buttonOptionEquip->WhenClicked(Bind<&XUIMissionWeaponSkinMode::OnClickEquip>(this));
    buttonOptionPurchase->onClick = Bind<&XUIMissionWeaponSkinMode::OnClickPurchase>(this);
    cardGrid->GetCards().SetClickCardHandler(Bind<&XUIMissionWeaponSkinMode::OnClickCard>(this));
    cardGrid->GetCards().SetPostCreateCardDelegate(Bind(&XUIMissionWeaponSkinMode::DecorateCard));
    // The large card's camera stays off until the panel is shown.
    goLargeCard->SetActive(false);
}

void XUIMissionWeaponSkinMode::Show(bool show)
{
    XUIArmoryPanel::Show(show);
    // This needs weaponID, so it must come before that is cleared. If the view has already gone on
    // to another weapon, the ids differ and the model is left alone.
    if (const auto& weapon = GetScreen().GetView().weapon; !show && weapon && weapon->friendlyID == weaponID)
        DressWeapon(GetScreen(), GetEquippedWeaponSkinForWeapon(weaponID)); // He may have tried another one on.
    goLargeCard->SetActive(show);
    globalUI->ShowFullScreenCard(false);
    // This happens on showing as well as on hiding. The next Fill then takes the weapon as new and
    // begins with its equipped skin, and the version of -1 makes it refresh the list.
    weaponID.clear();
    cardsVersion = -1;
    selectedCardItem = nullptr;
    if (!show)
        cardGrid->Release();
}

void XUIMissionWeaponSkinMode::CleanUp()
{
    // Cleared before Show, so that the comparison there fails and no skin is put on a weapon while
    // the screen is being taken down.
    weaponID.clear();
    Show(false);
    askedFor.clear(); // The server may sell it by the next visit.
    if (XUIFullScreenCard* card = globalUI->GetFullScreenCard())
        card->CleanUp();
}

void XUIMissionWeaponSkinMode::WhenLoaded(WeaponInstance& /*weapon*/)
{
    const std::string& shown = GetScreen().GetView().weapon->friendlyID;
    // The model may arrive before or after Fill. If Fill already knows this weapon, the model gets
    // the skin that is being tried on, otherwise the equipped one. The view must have a weapon
    // here.
    DressWeapon(GetScreen(), shown == weaponID ? GetSkinInView() : GetEquippedWeaponSkinForWeapon(shown));
}

void XUIMissionWeaponSkinMode::Fill(const ArmoryView& view)
{
    // A new weapon resets the choice to its equipped skin. A refill for the same weapon, as after
    // a purchase, keeps what the player was looking at.
    const bool isNew = weaponID != view.weapon->friendlyID;
    if (isNew) {
        weaponID = view.weapon->friendlyID;
        selectedSkinID = GetEquippedWeaponSkinForWeapon(weaponID);
    }
    // The exchange stores the current version and hands back the old one. With 7 stored and 8 in
    // the profile the list is refreshed; at the next fill 8 meets 8 and the cards stay.
    if (std::exchange(cardsVersion, ProfileManager::CardsVersion()) != ProfileManager::CardsVersion())
        cardGrid->Refresh(GetAvailableSkinIDs(), GetBulletIDs(view.weapon), isNew);
    // Equipping may change which card has the mark without a new list, so the marks are renewed
    // with each fill.
    cardGrid->GetCards().UpdateCardStates(Bind<&XUIMissionWeaponSkinMode::MarkEquipped>(this));
    // The copy is needed: SelectSkin takes a reference and overwrites selectedSkinID, so passing
    // the member itself would change the argument during the comparison.
    SelectSkin(std::string(selectedSkinID));
}

void XUIMissionWeaponSkinMode::SelectSkin(const std::string& skinID)
{
    // Fill passes the choice that is already set, so a refill doesn't dress the weapon again.
    // Going from a tried skin to bullets puts the weapon's own skin back, as GetSkinInView returns
    // that for bullets.
    if (std::exchange(selectedSkinID, skinID) != skinID)
        DressWeapon(GetScreen(), GetSkinInView()); // He sees it before he decides.
    // This finds selectedCardItem, which the large card depends on, so it must come first.
    ArrangeCards();
    XUIFullScreenCard* card = globalUI->GetFullScreenCard();
    // If no item in the list matches the choice, the large card isn't filled, and PlaceLargeCard
    // keeps it hidden.
    if (card && selectedCardItem) {
        card->Populate(selectedSkinID, XUIFullScreenCard::Usage::Loadout);
        card->ShowEquipped(IsEquipped(selectedSkinID));
    }
    ShowHeader();
    ShowOptions();
}

// ---- Its cards

void XUIMissionWeaponSkinMode::DecorateCard(const Payload& payload)
{
    XUIMiniCard* card = GetThumbnail(payload.card);
    if (!card)
        return;
    const SharedCard& own = payload.card->metaCard;
    const std::string id = GetSkinID(payload);
    // Order matters below: special entries come first, as they get a fixed text. Then come skins
    // that he owns or that have a purchase, with their name. What is left looks locked.
    const std::optional<Ware> ware = FindWare(id);
    card->SetGreyedOut(false);
    card->HideIconRank();
    if (payload.card->type == XUIGroupedCardListBase::CardItemType::Special)
        card->ShowOverlay(TextManager::Msg(id == usualBullets ? "TX_WEAPON_Skin_UsualBullets" : "TX_WEAPON_Skin_RemoveFooter"));
    else if (ware && (own || !ware->purchaseID.empty())) // There may be an offer, for which the server is asked when he looks at it.
        card->ShowOverlay(CardLook::Of(id).name);
    else
        card->ShowAsLocked();
    // A card that is still new keeps its badge for now. PlaceLargeCard marks it as owned once he
    // has looked at it.
    if (own && !CardUIStateManager::Instance()->GetIsNewCard(*own))
        card->ShowOwned();
}

void XUIMissionWeaponSkinMode::MarkEquipped(const Payload& payload) const
{
    if (const XUIMiniCard* card = GetThumbnail(payload.card))
        card->ShowEquipped(IsEquipped(GetSkinID(payload)));
}

bool XUIMissionWeaponSkinMode::IsEquipped(std::string_view skinID) const
{
    // Two empty ids match as well, so "no skin" counts as equipped on a weapon without one.
    if (!AreBullets(skinID))
        return skinID == GetEquippedWeaponSkinForWeapon(weaponID);
    // Bullets belong to the loadout of the mission type and not to the weapon. If the loadout
    // names none, the usual ones count as equipped.
    const std::string bullets = GetEquippedBulletSkinCardFID(GetScreen().GetMissionType());
    return skinID == (bullets.empty() ? usualBullets : bullets);
}

std::string XUIMissionWeaponSkinMode::GetSkinInView() const
{
    return AreBullets(selectedSkinID) ? GetEquippedWeaponSkinForWeapon(weaponID) : selectedSkinID;
}

void XUIMissionWeaponSkinMode::OnClickCard(const Payload& payload)
{
    const SharedCard& own = payload.card->metaCard;
    const std::string id = GetSkinID(payload);
    // The first click chooses a card, a second click on the same one opens its preview. Special
    // entries have no preview.
    if (id != selectedSkinID)
        SelectSkin(id);
    else if (payload.card->type != XUIGroupedCardListBase::CardItemType::Special)
        CardPreview::Show({.card = own ? own : CardLook::Of(id).card});
}

void XUIMissionWeaponSkinMode::ArrangeCards()
{
    constexpr float selectedScale = 1.3f;

    // Cleared before the search, so that a choice that is no longer in the list leaves no old item
    // behind.
    selectedCardItem = nullptr;
    for (const std::shared_ptr<UICardGroup>& group : cardGrid->GetCards().GetGroups()) {
        UIGrid& grid = group->GetItemsGrid();
        std::vector<UIGridColumn> columns = grid.GetColumnDefinitions();
        for (const auto* items : {&group->GetCards(), &group->GetCardFIDs()})
            for (const SharedItem& item : *items) {
                // The empty choice is ruled out first, or an item with an empty id would get the
                // large card. The item's own id is compared here, not what GetSkinID makes of it.
                const bool isSelected =
                    !selectedSkinID.empty() && (item->metaCard ? item->metaCard->fID : item->friendlyID) == selectedSkinID;
                if (isSelected)
                    selectedCardItem = item;
                const XUIMiniCard* card = GetThumbnail(item);
                // PlaceLargeCard shrinks the chosen small card to nothing. Without this reset, the
                // card chosen before would stay invisible.
                if (UIElement* scaler = card ? card->GetUIElementScaler() : nullptr)
                    scaler->SetScale({1, 1});
                // A negative index becomes a huge number through the cast and is skipped by the
                // same test as one past the end.
                const auto index = static_cast<std::size_t>(item->orderIndex);
                if (index >= columns.size())
                    continue;
                // Taken once, before a column has been widened. Later widths start from it and
                // don't add up: 200 becomes 260 for the chosen card on the first call and 260
                // again on the next, not 338.
                if (defaultCardColumnWidth <= 0)
                    defaultCardColumnWidth = columns[index].width.value;
                columns[index].width.value = defaultCardColumnWidth * (isSelected ? selectedScale : 1);
            }
        grid.SetColumnDefinitions(columns);
    }
    // Each arrangement sets this anew; PlaceLargeCard uses it up as soon as the large card can be
    // shown.
    isNewBadgeDue = selectedCardItem != nullptr;
}

/// Once everything is in its place.
void XUIMissionWeaponSkinMode::EachFrameLate()
{
    // While the panel is hidden, or before its first fill, the shared large card is left to
    // others.
    if (weaponID.empty())
        return;
    const bool isShown = PlaceLargeCard();
    globalUI->ShowFullScreenCard(isShown);
    if (XUIFullScreenCard* card = globalUI->GetFullScreenCard()) // Its camera may show other things, too.
        card->SetActive(isShown);
}

bool XUIMissionWeaponSkinMode::PlaceLargeCard()
{
    constexpr float scale = 0.35f;

    XUIMiniCard* card = GetThumbnail(selectedCardItem);
    UIElement* scaler = card ? card->GetUIElementScaler() : nullptr;
    const XUIFullScreenCard* largeCard = globalUI->GetFullScreenCard();
    // Returning false hides the large card for this frame. While it is still loading, the small
    // one stays in its place, so there is no gap in the list.
    if (!scaler || card->GetUIElement().GetVisibility() != Visible || !largeCard || largeCard->IsLoading())
        return false;
    scaler->SetScale({0, 0}); // The small card gives way.
    // Done once per arrangement and not in each frame. The owned mark follows here because
    // DecorateCard left it out for new cards.
    if (std::exchange(isNewBadgeDue, false)) {
        card->ClearNewBadge();
        if (selectedCardItem->metaCard)
            card->ShowOwned();
    }
    const Rect view = UIUtility::CalculateRenderRect2(*uiViewport3DCard, true);
    const Rect place = UIUtility::CalculateRenderRect2(card->GetUIElement(), true);
    // Before the layout has given both rectangles a size there is no place to work out, and a
    // width or height of 0 would be divided by.
    if (!(view.width > 0 && view.height > 0 && place.width > 0 && place.height > 0))
        return false;
    const Vector2 middle = place.GetCenter();
    // The place is given as a share of the viewport, with y turned round. For a view at 100, 0 of
    // 800 by 600 and a middle at 500, 150, that is 0.5 across and 1 - 0.25 = 0.75 up.
    globalUI->PositionFullScreenCard({(middle.x - view.x) / view.width, 1 - (middle.y - view.y) / view.height}, scale);
    return true;
}

// ---- What it says of the chosen one

void XUIMissionWeaponSkinMode::ShowHeader() const
{
    // Without a skin definition for the choice, the header falls back to the weapon itself.
    const std::optional<Ware> ware = FindWare(selectedSkinID);
    const bool isOwned = ProfileManager::Instance()->HasCard(selectedSkinID);
    if (const auto* skin = CardDefinitionManager::CardDefinition<WeaponSkinCardDefinition>(selectedSkinID))
        header->Show(*skin);
    else if (const auto* bullets = CardDefinitionManager::CardDefinition<BulletSkinCardDefinition>(selectedSkinID))
        header->Show(*bullets);
    else if (const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weaponID))
        header->Show(*weapon);
    uiTextBlockStatHeader->SetText(ware && !isOwned ? TextManager::Msg("TX_WEAPON_Statistic_MaxRatings") : "");
    const bool hasPoints = ware && ware->weaponPoints != 0;
    statWeaponPoints->GetUI().SetVisibility(hasPoints ? Visible : Collapsed);
    if (hasPoints)
        statWeaponPoints->PopulateStat("WeaponPoints", std::to_string(ware->weaponPoints));
}

void XUIMissionWeaponSkinMode::ShowOptions()
{
    // Both are cleared first, as ShowPrice sets at most one of them and OnClickPurchase goes by
    // which is filled. Old values would sell the skin chosen before.
    purchaseID.clear();
    hint.clear();
    const bool areBullets = AreBullets(selectedSkinID);
    // No skin and the usual bullets need no card, so they can be equipped by everyone.
    const bool canHave = selectedSkinID.empty() || selectedSkinID == usualBullets || ProfileManager::Instance()->HasCard(selectedSkinID);
    const std::optional<Ware> ware = FindWare(selectedSkinID);
    const bool isForSale = !canHave && ware;
    uiTextBlockOptionTag->SetText(
        selectedSkinID.empty()           ? ""
        : selectedSkinID == usualBullets ? TextManager::Msg("TX_WEAPON_Skin_UsualBullets") // No large card shows that he has chosen them.
        : canHave                        ? TextManager::Msg("TX_GENERIC_OWNED")
        : isForSale ? TextManager::Msg(areBullets ? "TX_WEAPON_Skin_ButtonPrompt_BuyBullets" : "TX_WEAPON_Skin_ButtonPrompt_BuySkin")
                    : "");
    buttonOptionEquip->SetVisibility(canHave ? Visible : Collapsed);
    GetElement(*buttonOptionPurchase).SetVisibility(isForSale ? Visible : Collapsed);
    // Bullets go into the loadout, so he may change them even at a weapon that he doesn't own. A
    // skin needs the weapon's card.
    if (canHave)
        ShowEquipButton(IsEquipped(selectedSkinID), areBullets || ProfileManager::Instance()->HasCard(weaponID));
    else if (ware)
        ShowPrice(ware->purchaseID, ware->isSoldOut);
}

void XUIMissionWeaponSkinMode::ShowEquipButton(bool isOn, bool canChange) const
{
    // At a weapon that he doesn't own the button reads as "equip" but stays disabled, even if the
    // choice equals what is on it.
    buttonOptionEquip->SetText(
        TextManager::Msg(isOn && canChange ? "TX_WEAPON_Skin_ButtonText_Equipped" : "TX_WEAPON_Skin_ButtonText_Equip"));
    buttonOptionEquip->EnableButton(canChange && !isOn);
}

// Tries the fixed price first, then an offer found earlier, then asks the server. Only after an
// answer without a usable offer, or without an id to ask for, does it give a reason instead of a
// price.
void XUIMissionWeaponSkinMode::ShowPrice(const std::string& itemID, bool isSoldOut)
{
    const PurchaseItem* item = MetaPurchaseManager::GetPurchaseItem(itemID);
    if (item && buttonOptionPurchase->Show({.cost = std::string(item->Commodity()), .item = selectedSkinID})) {
        purchaseID = item->id;
        return;
    }
    // The offer may be left over from another skin, so its type must match.
    if (offer && offer->metaType == itemID && buttonOptionPurchase->Show({.cost = offer->cost, .item = selectedSkinID})) {
        purchaseID = itemID;
        return;
    }
    buttonOptionPurchase->ShowText(TextManager::Msg("TX_LOADING"));
    // ShowOptions runs with each fill, so askedFor keeps it from asking again for the same item.
    if (!itemID.empty() && std::exchange(askedFor, itemID) != itemID) {
        // Must be set before the start: the coroutine may finish at once, set it to true and call
        // ShowOptions itself. The return then leaves the button as that call made it.
        isAnswered = false;
        GetScreen().StartModeCoroutine(FindOffer(itemID)); // It shows what it finds, which may be at once.
        return;
    }
    // The question is still open, so the loading text stays and a click does nothing, as hint and
    // purchaseID are both empty.
    if (!itemID.empty() && !isAnswered)
        return;
    hint = isSoldOut ? "TX_WeaponPurchase_UnavailableHint" : "TX_WeaponPurchase_ComingSoonHint";
    buttonOptionPurchase->ShowText(TextManager::Msg(isSoldOut ? "TX_WeaponPurchase_Unavailable" : "TX_WeaponPurchase_ComingSoon"));
}

Task<> XUIMissionWeaponSkinMode::FindOffer(std::string itemID)
{
    const Ref<XUIMissionWeaponSkinMode> self = this;
    auto found = co_await DynamicOfferManager::Instance()->RequestPersistentOffer(itemID);
    // The panel may be gone after the wait, or he may have gone on to another skin or left the
    // screen, which clears askedFor. Such a late answer is dropped.
    if (!self || askedFor != itemID)
        co_return;
    isAnswered = true;
    offer = std::move(found);
    // If the panel was hidden meanwhile, the offer is kept for later but no widget is touched.
    if (!weaponID.empty())
        ShowOptions();
}

// ---- What the player does with it

void XUIMissionWeaponSkinMode::OnClickEquip()
{
    // Clicks during a running request are ignored. The ids go in as copies, so a new choice
    // meanwhile doesn't change what is being equipped.
    if (!request.IsRunning())
        request = GetScreen().StartModeCoroutine(AreBullets(selectedSkinID) ? EquipBullets(GetScreen().GetMissionType(), selectedSkinID)
                                                                            : Equip(weaponID, selectedSkinID));
}

Task<> XUIMissionWeaponSkinMode::EquipBullets(std::string missionType, std::string bulletsID)
{
    const UIHelper::ServerWaitScope wait;
    if (co_await ChangeBullets(missionType, ProfileManager::Instance()->FindCard(bulletsID)) == Outcome::Declined)
        TellThatDeclined();
}

Task<> XUIMissionWeaponSkinMode::Equip(std::string weaponID, std::string skinID)
{
    const SharedCard weapon = ProfileManager::Instance()->FindCard(weaponID);
    const SharedCard skin = ProfileManager::Instance()->FindCard(skinID);
    // Without the weapon's card, or with a skin that isn't owned, the server isn't asked.
    if (!weapon || (!skinID.empty() && !skin))
        co_return;
    // The skin comes first. What else belongs to the weapon stays.
    std::vector<MetaID> attached = weapon->assignedIIDs;
    // Makes room for the skin in front. A list A, P, Q becomes B, P, Q for skin B. Without a skin
    // it becomes an empty id, P, Q, so that the others keep their places.
    if (attached.empty())
        attached.emplace_back();
    attached.front() = skin ? skin->iID : MetaID::Empty();
    // If the empty place would be the whole list, an empty list is sent instead.
    if (!skin && attached.size() == 1)
        attached.clear();

    const UIHelper::ServerWaitScope wait;
    const Outcome outcome = (co_await Replied(RequestAttachIIDs(weapon->iID, attached))).outcome;
    // Looked up after the reply, because the screen may have closed during the wait.
    const MenuMode_Armory* screen = MenuMode_Armory::GetInstance();
    if (outcome == Outcome::Declined)
        TellThatDeclined();
    else if (outcome == Outcome::Done && screen)
        DressWeapon(*screen, skinID);
}

void XUIMissionWeaponSkinMode::OnClickPurchase()
{
    // A filled hint means there is nothing to buy, so the click explains why.
    if (!hint.empty())
        ModalDialog_ToolTip::Show({.uiFocus = &GetElement(*buttonOptionPurchase),
                                   .texts = {TextManager::Msg(hint)},
                                   .layout = ModalDialog_ToolTip::Layout::AboveItem});
    else if (!purchaseID.empty() && !request.IsRunning())
        request =
            GetScreen().StartModeCoroutine(Purchase(selectedSkinID, purchaseID, offer && offer->metaType == purchaseID ? offer->id : ""));
}

Task<> XUIMissionWeaponSkinMode::Purchase(std::string skinID, std::string itemID, std::string offerID)
{
    // An empty offerID buys the item itself, any other buys through the offer. The lambda holds
    // copies of both ids.
    const auto came =
        co_await Obtain({.request = Bind([=] { return offerID.empty() ? RequestPurchaseItem(itemID) : RequestOfferBuy(offerID); }),
                         .spent = {.purchase = "purchaseWeaponSkin",
                                   .quantityPurchased = 1,
                                   .context = DescribeTouch(*buttonOptionPurchase),
                                   .weaponId = skinID}});
    // Presented only if the purchase went through and the armoury is still open, as the dialog
    // needs its mission type.
    if (const MenuMode_Armory* screen = MenuMode_Armory::GetInstance(); came && screen)
        World::StartTask(ModalDialog_NewItem::Present({.cardList = {ProfileManager::Instance()->FindCard(skinID)},
                                                       .showEquipButton = true,
                                                       .missionType = screen->GetMissionType()}));
}

#include "frontend/armory/XUIMissionWeaponSkinMode.described.h"
