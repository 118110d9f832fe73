/*
 * Works out how the player can get another copy of the weapon in view, and carries the purchase
 * through. Fill tries the weapon's own price, then an offer fetched from the server, then a pack,
 * and leaves the result in purchaseID or packID, by which a click on the button is handled.
 * FindOffer brings the offer later and calls Fill again. After a sale the screen is looked up
 * anew, since it may have been left by then.
 */
#include "frontend/armory/XUIMissionWeaponDuplicateMode.h"

#include "cards/PurchaseItem.h"
#include "cards/WeaponParts.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "engine/World.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/cards/Obtain.h"
#include "frontend/rewards/ModalDialog_NewItem.h"
#include "frontend/rewards/XUIPanelWeaponDuplicate.h"
#include "frontend/store/offers/DynamicOfferManager.h"
#include "frontend/store/offers/InterstitialOfferManager.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

// Takes its elements from the caller, so that another panel can show the button. isOffered implies
// a buff, which is why it can be dereferenced for the icon.
void XUIMissionWeaponDuplicateMode::PopulateModeButton(const WeaponCardDefinition& weapon, UIElement& uiModeRoot, XUIButtonHelper& button,
                                                       UITextBlock& uiTextBlockTag)
{
    const WeaponLevelBuff* buff = BuffManager::Instance()->GetWeaponLevelBuff(weapon.levelBuffID);
    const bool isOffered = buff && GetIsWeaponLevelSystemEnabled();
    uiModeRoot.SetVisibility(isOffered ? Visible : Hidden);
    if (!isOffered)
        return;
    uiTextBlockTag.SetText(TextManager::Msg("TX_WeaponDuplicate_ModeButton_Tag", {{"<ICON>", XUIPanelWeaponDuplicate::GetIcon(*buff)}}));
    button.SetManagedText("TX_WeaponDuplicate_ModeButton_Text");
}

void XUIMissionWeaponDuplicateMode::WhenBound()
{
    buttonOptionPurchase->onClick = Bind<&XUIMissionWeaponDuplicateMode::OnClickPurchase>(this);
    buttonClose->WhenClicked(Bind(this, [](XUIMissionWeaponDuplicateMode&) { GetScreen().ShowPanel(ArmoryPanel::None); }));
}

void XUIMissionWeaponDuplicateMode::Fill(const ArmoryView& view)
{
    const SharedCard card = ProfileManager::Instance()->FindCard(view.weapon->friendlyID);
    progress->Show(card);
    const WeaponLevelBuff* buff = BuffManager::Instance()->GetWeaponLevelBuff(view.weapon->levelBuffID);
    // The order of the tests matters: HasMore needs both a buff and a card to read the value from,
    // and either may be null.
    if (!card || !buff || !buff->HasMore(card->value)) { // Further ones would bring nothing.
        uiElementOption->SetVisibility(Collapsed);
        return;
    }
    const std::string& itemID = view.weapon->purchaseID;
    const PurchaseItem* item = MetaPurchaseManager::GetPurchaseItem(itemID);
    // An offer stays in its field when the view changes, so it counts here only if it was made for
    // the same purchase.
    const bool isOffered = !item && offer && offer->metaType == itemID;
    const std::string cost = item ? std::string(item->Commodity()) : isOffered ? offer->cost : "";
    // Without a cost the button isn't asked at all. If it is asked and Show returns false, the
    // copy doesn't count as for sale either.
    const bool isForSale = !cost.empty() && buttonOptionPurchase->Show({.cost = cost, .item = view.weapon->friendlyID});
    purchaseID = isForSale ? itemID : "";
    // At most one of purchaseID and packID is filled, because a pack is considered only when the
    // copy itself isn't for sale.
    packID = !isForSale && CardEventManager::Instance()->Find(view.weapon->gachaID) ? view.weapon->gachaID : "";
    if (!packID.empty()) {
        buttonOptionPurchase->ShowText("");
        buttonOptionPurchase->SetStyle("Button_Yellow", "", TextManager::Msg("TX_WeaponPurchase_Pack"));
    }
    // Without askedFor, Fill and FindOffer would call each other for ever as long as offers came
    // in. For "a", the first Fill swaps "" for "a" and asks; the Fill after the answer finds "a"
    // and doesn't. Going to "b" and back asks for "a" again.
    if (!item && !itemID.empty() && std::exchange(askedFor, itemID) != itemID)
        GetScreen().StartModeCoroutine(FindOffer(itemID));
    uiTextBlockOptionTag->SetText(TextManager::Msg("TX_WeaponDuplicate_GetButton_Tag"));
    uiElementOption->SetVisibility(isForSale || !packID.empty() ? Visible : Collapsed);
}

Task<> XUIMissionWeaponDuplicateMode::FindOffer(std::string itemID)
{
    // The panel may be gone when the answer comes, so this is tested before a member is touched.
    const Ref<XUIMissionWeaponDuplicateMode> self = this;
    auto found = co_await DynamicOfferManager::Instance()->RequestPersistentOffer(itemID);
    if (!self || !found)
        co_return;
    offer = std::move(found);
    // He may have changed the weapon or the panel during the wait. The offer is kept then, but
    // nothing is refilled.
    const ArmoryView& view = GetScreen().GetView();
    if (IsFor(view) && view.weapon->purchaseID == itemID)
        Fill(view);
}

// Leaves the offer in place: the next Fill for the same purchase can show it at once, while a new
// one is asked for.
void XUIMissionWeaponDuplicateMode::CleanUp()
{
    askedFor.clear(); // The server may sell it by the next visit.
    progress->CleanUp();
}

void XUIMissionWeaponDuplicateMode::OnClickPurchase()
{
    if (purchase.IsRunning())
        return;
    // The tasks take their strings by value, as Fill may rewrite purchaseID and packID while they
    // wait.
    if (!purchaseID.empty())
        purchase = GetScreen().StartModeCoroutine(Purchase(GetScreen().GetView().weapon->friendlyID, purchaseID));
    else if (!packID.empty())
        purchase = World::StartTask(SellPack(packID));
}

Task<> XUIMissionWeaponDuplicateMode::SellPack(std::string id)
{
    co_await InterstitialOfferManager::ShowGacha(id);
    if (MenuMode_Armory* screen = MenuMode_Armory::GetInstance())
        screen->MarkChanged(); // There may have been one in it.
}

Task<> XUIMissionWeaponDuplicateMode::Purchase(std::string weaponID, std::string itemID)
{
    // Read before the request goes out: with 3 now, level 4 is reported.
    const std::int64_t newLevel = ProfileManager::Instance()->Commodity(weaponID) + 1;
    // Copied before the wait, because FindOffer may replace the offer meanwhile. If it's empty,
    // the copy is bought as a plain item.
    const std::string offerID = offer && offer->metaType == itemID ? offer->id : "";
    const auto came =
        co_await Obtain({.request = Bind([=] { return offerID.empty() ? RequestPurchaseItem(itemID) : RequestOfferBuy(offerID); }),
                         .spent = {.purchase = "purchaseWeapon",
                                   .quantityPurchased = 1,
                                   .context = DescribeTouch(*buttonOptionPurchase),
                                   .weaponId = weaponID,
                                   .itemLevel = static_cast<std::int32_t>(newLevel)}});
    // If he has left the screen by now, no dialog comes up. Equipping is offered unless this
    // weapon is the equipped one.
    const MenuMode_Armory* screen = MenuMode_Armory::GetInstance();
    if (came && screen)
        World::StartTask(ShowNewCopy(weaponID, screen->GetEquippedWeapon() != weaponID));
}

Task<> XUIMissionWeaponDuplicateMode::ShowNewCopy(std::string weaponID, bool canEquip)
{
    co_await ModalDialog_NewItem::Present({.cardList = {ProfileManager::Instance()->FindCard(weaponID)},
                                           .showEquipButton = canEquip,
                                           .missionType = GetScreen().GetMissionType()});
    if (MenuMode_Armory* screen = MenuMode_Armory::GetInstance())
        screen->MarkChanged(); // The rewards of the bar are shared with that dialog.
}

#include "frontend/armory/XUIMissionWeaponDuplicateMode.described.h"
