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
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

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
    const PurchaseItem* item = MetaPurchaseManager::GetPurchaseItem(view.weapon->purchaseID);
    const bool isForSale = item && buttonOptionPurchase->Show({.cost = std::string(item->Commodity()), .item = view.weapon->friendlyID});
    purchaseID = isForSale ? item->id : "";
    uiTextBlockOptionTag->SetText(TextManager::Msg("TX_WeaponDuplicate_GetButton_Tag"));
    uiElementOption->SetVisibility(isForSale ? Visible : Collapsed);
}

void XUIMissionWeaponDuplicateMode::CleanUp()
{
    progress->CleanUp();
}

void XUIMissionWeaponDuplicateMode::OnClickPurchase()
{
    if (!purchaseID.empty() && !purchase.IsRunning())
        purchase = GetScreen().StartModeCoroutine(Purchase(GetScreen().GetView().weapon->friendlyID, purchaseID));
}

Task<> XUIMissionWeaponDuplicateMode::Purchase(std::string weaponID, std::string itemID)
{
    const std::int64_t newLevel = ProfileManager::Instance()->Commodity(weaponID) + 1;
    const auto came = co_await Obtain({.request = Bind([itemID] { return RequestPurchaseItem(itemID); }),
                                       .spent = {.purchase = "purchaseWeapon",
                                                 .quantityPurchased = 1,
                                                 .weaponId = weaponID,
                                                 .itemLevel = static_cast<std::int32_t>(newLevel)}});
    const MenuMode_Armory* screen = MenuMode_Armory::GetInstance();
    if (came && screen)
        World::StartTask(ShowNewCopy(weaponID, screen->GetEquippedWeapon() != weaponID));
}

Task<> XUIMissionWeaponDuplicateMode::ShowNewCopy(std::string weaponID, bool canEquip)
{
    co_await ModalDialog_NewItem::Present({.cardList = {ProfileManager::Instance()->FindCard(weaponID)}, .showEquipButton = canEquip});
    if (MenuMode_Armory* screen = MenuMode_Armory::GetInstance())
        screen->MarkChanged(); // The rewards of the bar are shared with that dialog.
}

#include "frontend/armory/XUIMissionWeaponDuplicateMode.described.h"
