#include "frontend/armory/XUIMissionWeaponSkinMode.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CardUIStateManager.h"
#include "cards/PurchaseItem.h"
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

const WeaponSkinCardDefinition* FindSkin(std::string_view skinID)
{
    return CardDefinitionManager::CardDefinition<WeaponSkinCardDefinition>(skinID);
}

/// Whoever came to the game later only sees skins on premium weapons.
bool AreSkinsShownFor(const WeaponCardDefinition* weapon)
{
    if (weapon && weapon->GetIsPremiumWeapon())
        return true;
    const auto start = SafeExtractServerTime(MetaConstsManager::metaConsts->uiSkinOnlyPremiumWeaponsStartDate, 0, '-', true);
    return !start || ProfileManager::Instance()->FirstLogin() <= start->Time();
}

/// The weapon in the room, or both of a pair.
void DressWeapon(const MenuMode_Armory& screen, const std::string& skin)
{
    for (int i = 0; const WeaponInstance* weapon = screen.GetLoadedWeapon(i); ++i)
        if (MetaWeaponRoot* root = weapon->WeaponRoot())
            World::StartTask(root->LoadAndShowWeaponSkinAsync(skin));
}

XUIMiniCard* GetThumbnail(const XUIGroupedCardListBase::SharedItem& item)
{
    return item ? CastTo<XUIMiniCard>(item->miniCard.Get()) : nullptr;
}

} // namespace

// ---- Skins

std::vector<std::string> XUIMissionWeaponSkinMode::GetAvailableSkinIDs()
{
    std::vector<std::string> ids;
    if (MetaConstsManager::metaConsts->uiWeaponSkinsEnabled)
        for (const auto& skin : CardDefinitionManager::CardDefinitions<WeaponSkinCardDefinition>())
            ids.push_back(skin.friendlyID);
    return ids;
}

SharedCard XUIMissionWeaponSkinMode::GetEquippedSkin(std::string_view weaponID)
{
    return ProfileManager::Instance()->FindCard(GetEquippedWeaponSkinForWeapon(weaponID));
}

void XUIMissionWeaponSkinMode::PopulateModeButton(const WeaponCardDefinition* weapon, UIElement& uiModeRoot, XUIButtonHelper& buttonView,
                                                  UITextBlock& uiTextBlockTag)
{
    const std::vector<std::string> ids = GetAvailableSkinIDs();
    const bool isOffered = !ids.empty() && AreSkinsShownFor(weapon);
    uiModeRoot.SetVisibility(isOffered ? Visible : Collapsed);
    if (!isOffered)
        return;
    std::int64_t owned = 0, unseen = 0;
    for (const std::string& id : ids)
        if (const SharedCard card = ProfileManager::Instance()->FindCard(id)) {
            ++owned;
            unseen += CardUIStateManager::Instance()->GetIsNewCard(*card);
        }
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
    goLargeCard->SetActive(false);
}

void XUIMissionWeaponSkinMode::Show(bool show)
{
    XUIArmoryPanel::Show(show);
    if (const auto& weapon = GetScreen().GetView().weapon; !show && weapon && weapon->friendlyID == weaponID)
        DressWeapon(GetScreen(), GetEquippedWeaponSkinForWeapon(weaponID)); // He may have tried another one on.
    goLargeCard->SetActive(show);
    globalUI->ShowFullScreenCard(false);
    weaponID.clear();
    cardsVersion = -1;
    selectedCardItem = nullptr;
    if (!show)
        cardGrid->Release();
}

void XUIMissionWeaponSkinMode::CleanUp()
{
    weaponID.clear();
    Show(false);
    askedFor.clear(); // The server may sell it by the next visit.
    if (XUIFullScreenCard* card = globalUI->GetFullScreenCard())
        card->CleanUp();
}

void XUIMissionWeaponSkinMode::WhenLoaded(WeaponInstance& /*weapon*/)
{
    const std::string& shown = GetScreen().GetView().weapon->friendlyID;
    DressWeapon(GetScreen(), shown == weaponID ? selectedSkinID : GetEquippedWeaponSkinForWeapon(shown));
}

void XUIMissionWeaponSkinMode::Fill(const ArmoryView& view)
{
    const bool isNew = weaponID != view.weapon->friendlyID;
    if (isNew) {
        weaponID = view.weapon->friendlyID;
        selectedSkinID = GetEquippedWeaponSkinForWeapon(weaponID);
    }
    if (std::exchange(cardsVersion, ProfileManager::CardsVersion()) != ProfileManager::CardsVersion())
        cardGrid->Refresh(GetAvailableSkinIDs(), isNew);
    cardGrid->GetCards().UpdateCardStates(Bind<&XUIMissionWeaponSkinMode::MarkEquipped>(this));
    SelectSkin(std::string(selectedSkinID));
}

void XUIMissionWeaponSkinMode::SelectSkin(const std::string& skinID)
{
    if (std::exchange(selectedSkinID, skinID) != skinID)
        DressWeapon(GetScreen(), skinID); // He sees it before he decides.
    ArrangeCards();
    XUIFullScreenCard* card = globalUI->GetFullScreenCard();
    if (card && selectedCardItem) {
        card->Populate(selectedSkinID, XUIFullScreenCard::Usage::Loadout);
        card->ShowEquipped(GetEquippedWeaponSkinForWeapon(weaponID) == selectedSkinID);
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
    const WeaponSkinCardDefinition* skin = FindSkin(own ? own->fID : payload.card->friendlyID);
    card->SetGreyedOut(false);
    card->HideIconRank();
    if (payload.card->type == XUIGroupedCardListBase::CardItemType::Special)
        card->ShowOverlay(TextManager::Msg("TX_WEAPON_Skin_RemoveFooter"));
    else if (skin && (own || !skin->purchaseID.empty())) // There may be an offer, for which the server is asked when he looks at it.
        card->ShowOverlay(CardLook::Of(skin->friendlyID).name);
    else
        card->ShowAsLocked();
    if (own)
        card->ShowOwned();
}

void XUIMissionWeaponSkinMode::MarkEquipped(const Payload& payload) const
{
    const XUIMiniCard* card = GetThumbnail(payload.card);
    const SharedCard skin = GetEquippedSkin(weaponID);
    const SharedCard& own = payload.card->metaCard;
    if (card && payload.card->type == XUIGroupedCardListBase::CardItemType::Special)
        card->ShowEquipped(!skin);
    else if (card && own)
        card->ShowEquipped(skin && skin->iID == own->iID);
}

void XUIMissionWeaponSkinMode::OnClickCard(const Payload& payload)
{
    const SharedCard& own = payload.card->metaCard;
    const std::string id = own ? own->fID : payload.card->friendlyID;
    if (id != selectedSkinID)
        SelectSkin(id);
    else if (!id.empty())
        CardPreview::Show({.card = own ? own : CardLook::Of(id).card});
}

void XUIMissionWeaponSkinMode::ArrangeCards()
{
    constexpr float selectedScale = 1.3f;

    selectedCardItem = nullptr;
    for (const std::shared_ptr<UICardGroup>& group : cardGrid->GetCards().GetGroups()) {
        UIGrid& grid = group->GetItemsGrid();
        std::vector<UIGridColumn> columns = grid.GetColumnDefinitions();
        for (const auto* items : {&group->GetCards(), &group->GetCardFIDs()})
            for (const SharedItem& item : *items) {
                const bool isSelected =
                    !selectedSkinID.empty() && (item->metaCard ? item->metaCard->fID : item->friendlyID) == selectedSkinID;
                if (isSelected)
                    selectedCardItem = item;
                const XUIMiniCard* card = GetThumbnail(item);
                if (UIElement* scaler = card ? card->GetUIElementScaler() : nullptr)
                    scaler->SetScale({1, 1});
                const auto index = static_cast<std::size_t>(item->orderIndex);
                if (index >= columns.size())
                    continue;
                if (defaultCardColumnWidth <= 0)
                    defaultCardColumnWidth = columns[index].width.value;
                columns[index].width.value = defaultCardColumnWidth * (isSelected ? selectedScale : 1);
            }
        grid.SetColumnDefinitions(columns);
    }
    isNewBadgeDue = selectedCardItem != nullptr;
}

/// Once everything is in its place.
void XUIMissionWeaponSkinMode::EachFrameLate()
{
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
    if (!scaler || card->GetUIElement().GetVisibility() != Visible || !largeCard || largeCard->IsLoading())
        return false;
    scaler->SetScale({0, 0}); // The small card gives way.
    if (std::exchange(isNewBadgeDue, false))
        card->ClearNewBadge();
    const Rect view = UIUtility::CalculateRenderRect2(*uiViewport3DCard, true);
    const Rect place = UIUtility::CalculateRenderRect2(card->GetUIElement(), true);
    if (!(view.width > 0 && view.height > 0 && place.width > 0 && place.height > 0))
        return false;
    const Vector2 middle = place.GetCenter();
    globalUI->PositionFullScreenCard({(middle.x - view.x) / view.width, 1 - (middle.y - view.y) / view.height}, scale);
    return true;
}

// ---- What it says of the chosen one

void XUIMissionWeaponSkinMode::ShowHeader() const
{
    const WeaponSkinCardDefinition* skin = FindSkin(selectedSkinID);
    const bool isOwned = ProfileManager::Instance()->HasCard(selectedSkinID);
    if (skin)
        header->Show(*skin);
    else if (const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weaponID))
        header->Show(*weapon);
    uiTextBlockStatHeader->SetText(skin && !isOwned ? TextManager::Msg("TX_WEAPON_Statistic_MaxRatings") : "");
    const bool hasPoints = skin && skin->weaponPoints != 0;
    statWeaponPoints->GetUI().SetVisibility(hasPoints ? Visible : Collapsed);
    if (hasPoints)
        statWeaponPoints->PopulateStat("WeaponPoints", std::to_string(skin->weaponPoints));
}

void XUIMissionWeaponSkinMode::ShowOptions()
{
    purchaseID.clear();
    hint.clear();
    const SharedCard equipped = GetEquippedSkin(weaponID);
    const WeaponSkinCardDefinition* skin = FindSkin(selectedSkinID);
    const bool isNone = selectedSkinID.empty();
    const bool canHave = isNone || ProfileManager::Instance()->HasCard(selectedSkinID);
    const bool isForSale = !canHave && skin;
    uiTextBlockOptionTag->SetText(isNone      ? ""
                                  : canHave   ? TextManager::Msg("TX_GENERIC_OWNED")
                                  : isForSale ? TextManager::Msg("TX_WEAPON_Skin_ButtonPrompt_BuySkin")
                                              : "");
    buttonOptionEquip->SetVisibility(canHave ? Visible : Collapsed);
    GetElement(*buttonOptionPurchase).SetVisibility(isForSale ? Visible : Collapsed);
    if (canHave)
        ShowEquipButton((equipped ? equipped->fID : "") == selectedSkinID, ProfileManager::Instance()->HasCard(weaponID));
    else if (isForSale)
        ShowPrice(*skin);
}

void XUIMissionWeaponSkinMode::ShowEquipButton(bool isOn, bool canChange) const
{
    buttonOptionEquip->SetText(
        TextManager::Msg(isOn && canChange ? "TX_WEAPON_Skin_ButtonText_Equipped" : "TX_WEAPON_Skin_ButtonText_Equip"));
    buttonOptionEquip->EnableButton(canChange && !isOn);
}

void XUIMissionWeaponSkinMode::ShowPrice(const WeaponSkinCardDefinition& skin)
{
    const PurchaseItem* item = MetaPurchaseManager::GetPurchaseItem(skin.purchaseID);
    if (item && buttonOptionPurchase->Show({.cost = std::string(item->Commodity()), .item = skin.friendlyID})) {
        purchaseID = item->id;
        return;
    }
    if (offer && offer->metaType == skin.purchaseID && buttonOptionPurchase->Show({.cost = offer->cost, .item = skin.friendlyID})) {
        purchaseID = skin.purchaseID;
        return;
    }
    buttonOptionPurchase->ShowText(TextManager::Msg("TX_LOADING"));
    if (!skin.purchaseID.empty() && std::exchange(askedFor, skin.purchaseID) != skin.purchaseID) {
        isAnswered = false;
        GetScreen().StartModeCoroutine(FindOffer(skin.purchaseID)); // It shows what it finds, which may be at once.
        return;
    }
    if (!skin.purchaseID.empty() && !isAnswered)
        return;
    const bool isSoldOut = skin.GetShowNoPurchaseAsSoldOut();
    hint = isSoldOut ? "TX_WeaponPurchase_UnavailableHint" : "TX_WeaponPurchase_ComingSoonHint";
    buttonOptionPurchase->ShowText(TextManager::Msg(isSoldOut ? "TX_WeaponPurchase_Unavailable" : "TX_WeaponPurchase_ComingSoon"));
}

Task<> XUIMissionWeaponSkinMode::FindOffer(std::string itemID)
{
    const Ref<XUIMissionWeaponSkinMode> self = this;
    auto found = co_await DynamicOfferManager::Instance()->RequestPersistentOffer(itemID);
    if (!self || askedFor != itemID)
        co_return;
    isAnswered = true;
    offer = std::move(found);
    if (!weaponID.empty())
        ShowOptions();
}

// ---- What the player does with it

void XUIMissionWeaponSkinMode::OnClickEquip()
{
    if (!request.IsRunning())
        request = GetScreen().StartModeCoroutine(Equip(weaponID, selectedSkinID));
}

Task<> XUIMissionWeaponSkinMode::Equip(std::string weaponID, std::string skinID)
{
    const SharedCard weapon = ProfileManager::Instance()->FindCard(weaponID);
    const SharedCard skin = ProfileManager::Instance()->FindCard(skinID);
    if (!weapon || (!skinID.empty() && !skin))
        co_return;
    // The skin comes first. What else belongs to the weapon stays.
    std::vector<MetaID> attached = weapon->assignedIIDs;
    if (attached.empty())
        attached.emplace_back();
    attached.front() = skin ? skin->iID : MetaID::Empty();
    if (!skin && attached.size() == 1)
        attached.clear();

    const UIHelper::ServerWaitScope wait;
    const Outcome outcome = (co_await Replied(RequestAttachIIDs(weapon->iID, attached))).outcome;
    const MenuMode_Armory* screen = MenuMode_Armory::GetInstance();
    if (outcome == Outcome::Declined)
        TellThatDeclined();
    else if (outcome == Outcome::Done && screen)
        DressWeapon(*screen, skinID);
}

void XUIMissionWeaponSkinMode::OnClickPurchase()
{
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
    const auto came =
        co_await Obtain({.request = Bind([=] { return offerID.empty() ? RequestPurchaseItem(itemID) : RequestOfferBuy(offerID); }),
                         .spent = {.purchase = "purchaseWeaponSkin",
                                   .quantityPurchased = 1,
                                   .context = DescribeTouch(*buttonOptionPurchase),
                                   .weaponId = skinID}});
    if (came && MenuMode_Armory::GetInstance())
        World::StartTask(
            ModalDialog_NewItem::Present({.cardList = {ProfileManager::Instance()->FindCard(skinID)}, .showEquipButton = true}));
}

#include "frontend/armory/XUIMissionWeaponSkinMode.described.h"
