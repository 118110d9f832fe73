/*
 * Lets the player look at cards, put them into the slots of a mission's loadout, upgrade them and
 * buy them. Begin loads the loadout into slots, where changes gather until ProcessExit_Async sends
 * them on the way out. A card gets into a slot by its button, by a touch after AskForSlot or by a
 * drag, and all of these end in PutIntoSlot. Server calls run in request and what follows them in
 * celebration, and Update rebuilds the view only while both rest. A slot has the same number in
 * slots and in slotWidgets.
 */
#include "frontend/loadout/LoadoutScreen.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CardProgress.h"
#include "cards/CardServices.h"
#include "cards/VIPManager.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/EquippableBaseCardDefinition.h"
#include "cards/loadouts/LoadoutCards.h"
#include "core/DestroyDelayed.h"
#include "engine/World.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/CardLook.h"
#include "frontend/cards/CardPreview.h"
#include "frontend/cards/ExperienceHold.h"
#include "frontend/cards/LevelUpSequence.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cards/XUIMiniCardV.h"
#include "frontend/loadout/XUILoadoutDetails.h"
#include "frontend/loadout/XUILoadoutSlot.h"
#include "frontend/rewards/ModalDialog_NewItem.h"
#include "missions/ArmoryRequest.h"
#include "player/CardRequests.h"
#include "player/ErrorManager.h"
#include "player/ProfileManager.h"
#include "timeline/TimelineController.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIAudioHelper.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/cards/XUIObjectDragAndDrop.h"

using enum UIElement::VisibilityType;
using Zub::InputManager;

namespace
{

/// Null if there is none, or it's no step of a chain.
const EquippableBaseCardDefinition* FindBase(std::string_view friendlyID)
{
    const auto* definition = CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(friendlyID);
    return definition ? definition->GetBaseDef() : nullptr;
}

/// What was bought: analytics name it as it is now.
void Describe(AnalyticsDataManager::CurrencySpent& spent, const SharedCard& before)
{
    // If the card can't be found again or has no definition, the three fields keep what they held.
    const SharedCard card = FindCardAgain(before);
    const auto* step = card ? CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(card->fID) : nullptr;
    if (!step)
        return;
    spent.perkId = card->fID;
    spent.itemRank = step->rank;
    spent.itemLevel = step->level;
}

/// As soon as the next screen is there.
Task<> TellThatNothingChanged(MenuModes left)
{
    // Both are needed: the mode may already be the next one while the transition still runs.
    while (MenuController::GetMode() == left || MenuController::IsLeavingScreen())
        co_await NextFrame{};
    // He may have left the menus altogether, and then no dialog appears.
    if (IsInMenus())
        co_await ModalDialog_GenericConfirmation::Tell("TX_LOADOUT_NotSaved_Title", "TX_LOADOUT_NotSaved_Body");
}

/// In parts of the screen.
Vector2 GetTouch()
{
    const Vector2 position = InputManager::TouchPosition(0);
    return {position.x / float(Screen::width), position.y / float(Screen::height)};
}

} // namespace

std::string LoadoutScreen::GetOptionText_View(const SharedCard& card)
{
    if (!card)
        return {};
    // Unlocking is tested first, so a card that allowed both would offer that. If neither is
    // possible, the button just informs.
    const CardProgress progress = CardProgress::Create(card.get());
    return TextManager::Msg(progress.GetCanUnlock()    ? "TX_GENERIC_UNLOCK"
                            : progress.GetCanUpgrade() ? "TX_GENERIC_UPGRADE"
                                                       : "TX_GENERIC_INFO");
}

void LoadoutScreen::Awake()
{
    MenuMode::Awake();
    for (XUILoadoutSlot* widget : elements.uiElementActive->GetSceneObject().GetComponentsInChildren<XUILoadoutSlot>(true)) {
        // The size before the widget is added is its number: 0 for the first, 1 for the second.
        // Connect therefore has to come before emplace_back.
        widget->Connect(int(slotWidgets.size()),
                        {.onClickCard = Bind(this, [](LoadoutScreen& self, int slot) { self.ViewCard(self.slots.GetCard(slot)); }),
                         .onHoldCard = Bind(this, [](LoadoutScreen& self, int slot) { self.HoldCard(self.slots.GetCard(slot), true); }),
                         .onChoose = Bind<&LoadoutScreen::OnChooseSlot>(this)});
        slotWidgets.emplace_back(widget);
    }
    elements.cards->Setup(DescribeCards(),
                          {.onClick = Bind<&LoadoutScreen::OnClickCard>(this),
                           .onHold = Bind(this, [](LoadoutScreen& self, const SharedCard& card) { self.HoldCard(card, false); }),
                           .onEquip = Bind<&LoadoutScreen::EquipCard>(this),
                           .chooseButton = Bind<&LoadoutScreen::ChooseButton>(this)});
    elements.details->Connect(
        {.onUpgrade = Bind<&LoadoutScreen::OnClickUpgrade>(this), .onPurchase = Bind<&LoadoutScreen::OnClickPurchase>(this)});
}

void LoadoutScreen::Begin(int prevMode)
{
    MenuMode::Begin(prevMode);
    GameFlowController::ShowDefaultCamera(false);
    MenuController::ShowBackgroundImage(MenuController::BackgroundImage::Character);
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance()) {
        strip->SetupView(MenuOverlay_TopStrip::View::Title, MenuOverlay_TopStrip::ViewFlags::ShowConsumablesButton);
        strip->SetupTitle("LoadoutScreen", {.text = TextManager::Msg(kind.title)});
        strip->Show();
        strip->ShowBackButton(TextManager::Msg("TX_TOPSTRIP_Back"), Bind(this, [](LoadoutScreen& self, UIControl&) { self.GoBack(); }));
    }
    const auto& wish = MenuController::RequestOf<ArmoryRequest>();
    // Kept for EquipCard: if this slot is open, the card goes straight into it and the screen is
    // left. A number that no open slot has, such as -1, has no effect.
    wantedSlot = wish.slot;
    slots.Load(wish.missionType.empty() ? BuffManager::Instance()->GetRegisteredMissionType() : wish.missionType);
    elements.uiElementDragDropFader->SetVisibility(Hidden);
    elements.uiElementActive->SetVisibility(slots.HasLoadout() ? Visible : Collapsed);
    // Slots before cards, here as in Refresh: the cards' buttons come from ChooseButton, which
    // asks the slot widgets whether they are open.
    ShowSlots();
    elements.cards->Populate(GetGroupOrder());
    // Without this, Update would take the cards just shown for outdated and refresh them at once.
    cardsVersion = ProfileManager::CardsVersion();
}

void LoadoutScreen::End(int nextMode)
{
    // A card still held would otherwise open or start a drag at the next visit. The calls below
    // also work when there is no drag, no question and no open card. StopAsking matters most: it
    // lifts the limit on what can be touched, which would otherwise last beyond this screen.
    heldCard.reset();
    EndDrag();
    StopAsking();
    CloseDetails();
    World::Destroy(equipEffect.Get());
    for (XUILoadoutSlot* widget : slotWidgets)
        widget->CleanUp();
    elements.cards->Release();
    MenuController::HideBackgroundImage();
    MenuMode::End(nextMode);
}

void LoadoutScreen::Update()
{
    if (request.IsRunning() || MenuController::IsDialogOpen())
        StopAsking(); // Or nothing else could be touched.
    // A change that comes during a request or a celebration isn't lost: cardsVersion stays behind,
    // so the refresh follows in the first frame after them.
    if (!request.IsRunning() && !celebration.IsRunning() && cardsVersion != ProfileManager::CardsVersion())
        Refresh();
    if (vipVersion != VIPManager::Instance()->GetCacheVersion())
        ShowSlots();
    UpdateHeldCard();
}

// ---- What is shown

void LoadoutScreen::ShowSlots()
{
    // Noted before the return below, or Update would call this in each frame while there is no
    // loadout.
    vipVersion = VIPManager::Instance()->GetCacheVersion();
    if (!slots.HasLoadout())
        return;
    for (std::size_t i = 0; i < slotWidgets.size(); ++i) {
        slotWidgets[i]->Show(slots.GetCard(int(i)), GetMissionType());
        // Said again after Show, so that a refresh while he is choosing a slot keeps the widgets
        // asking.
        slotWidgets[i]->AskForTouch(cardToEquip != nullptr);
    }
    elements.cards->UpdateButtons();
}

int LoadoutScreen::FindOpenSlot(const MetaID& id) const
{
    const int slot = slots.Find(id);
    // A card in a slot that isn't open counts as not equipped. The sign is tested before the cast,
    // since -1 would become a huge index.
    return slot >= 0 && slotWidgets[std::size_t(slot)]->IsOpen() ? slot : -1;
}

void LoadoutScreen::Refresh()
{
    cardsVersion = ProfileManager::CardsVersion();
    // Before ShowSlots, so that cards he no longer has vanish from the widgets as well.
    slots.DropLostCards();
    ShowSlots();
    elements.cards->Refresh();
    const SharedCard& viewed = elements.details->GetCard();
    // The last argument compares pointers, not contents: it's true when the profile now holds
    // another object for the same card.
    if (const SharedCard card = FindCardAgain(viewed))
        elements.details->Refresh(card, FindOpenSlot(card->iID), card != viewed);
}

void LoadoutScreen::OnClickCard(const SharedCard& card, const std::string& friendlyID)
{
    // Without a card, one is made up from the ID, so that ViewCard can treat both alike. An
    // unknown ID does nothing.
    if (card) {
        ViewCard(card);
    } else if (const std::optional<MetaCard> other = CardDefinitionManager::DummyCardFromFriendlyID(friendlyID)) {
        ViewCard(std::make_shared<const MetaCard>(*other));
    }
}

void LoadoutScreen::ViewCard(const SharedCard& card)
{
    if (!card)
        return;
    XUIAudioHelper::Play(XUIAudioHelper::SFX::Select);
    const bool isOwned = ProfileManager::Instance()->FindCard(card->iID) != nullptr;
    // The region's lock counts only for cards he doesn't own. Those get the plain preview in place
    // of the details, where he could buy them.
    if (!isOwned && EquippableBaseCardDefinition::GetIsRegionLocked(card->fID)) {
        CloseDetails();
        CardPreview::Show({.card = card});
    } else if (elements.details->Show(card, FindOpenSlot(card->iID))) {
        // Hidden only once the details have really appeared; if Show declines, slots and cards
        // stay. CloseDetails brings both back.
        elements.uiElementActive->GetSceneObject().SetActive(false);
        elements.cards->GetSceneObject().SetActive(false);
    }
}

void LoadoutScreen::CloseDetails()
{
    elements.details->Hide();
    elements.uiElementActive->GetSceneObject().SetActive(true);
    elements.cards->GetSceneObject().SetActive(true);
}

XUILoadoutCards::Button LoadoutScreen::ChooseButton(const MetaCard& card) const
{
    using enum XUILoadoutCards::Button;
    return !slots.HasLoadout() ? None : FindOpenSlot(card.iID) >= 0 ? Equipped : Equip;
}

bool LoadoutScreen::IsOfUse(const MetaCard& card) const
{
    const EquippableBaseCardDefinition* base = FindBase(card.fID);
    // An empty hint means that nothing speaks against equipping it. A card without a base is of no
    // use here.
    return base && GetHint(*base).empty();
}

// ---- Dragging

void LoadoutScreen::HoldCard(const SharedCard& card, bool isInSlot)
{
    if (!card || elements.cardDragAndDrop->GetIsActive())
        return;
    // From the list, a card can be dragged only if it's unlocked, in no open slot and of use. One
    // from a slot can always be moved. If it can't move it's still held, as lifting the finger has
    // to open it.
    const bool isFree = CardProgress::Create(card.get()).GetIsUnlocked() && FindOpenSlot(card->iID) < 0 && IsOfUse(*card);
    heldCard = {.card = card, .start = GetTouch(), .canMove = isInSlot || isFree};
}

void LoadoutScreen::UpdateHeldCard()
{
    // Measured by width and height apart: on a screen of 1920 by 1080 the finger may stray about
    // 19 pixels across or 11 up and down.
    constexpr float longestRest = 0.01f; ///< a part of the screen

    if (!heldCard || (InputManager::TouchActive(0) && Length(GetTouch() - heldCard->start) <= longestRest))
        return;
    // Emptied before anything is done with it, so one hold leads to one result. A finger that was
    // lifted opens the card; one that has moved on starts a drag, or does nothing if the card
    // can't move.
    const HeldCard held = *std::exchange(heldCard, std::nullopt);
    if (!InputManager::TouchActive(0))
        ViewCard(held.card);
    else if (held.canMove)
        StartDrag(held.card);
}

void LoadoutScreen::StartDrag(const SharedCard& card)
{
    std::vector<XUIObjectDragAndDrop::DropTarget> targets;
    // Only open slots become targets, and each carries its number as user data for the drop.
    // Without any, no drag begins.
    for (std::size_t i = 0; i < slotWidgets.size(); ++i)
        if (slots.HasLoadout() && slotWidgets[i]->IsOpen())
            targets.emplace_back(slotWidgets[i]->GetUIElement(), "active", std::int32_t(i));
    if (targets.empty())
        return;
    auto& thumbnail = elements.cardDragAndDrop->GetSceneObject().RequireComponent<XUIMiniCardV>();
    thumbnail.Populate(card, true);
    elements.uiElementDragDropFader->SetVisibility(Visible);
    // Otherwise the list could scroll along under the dragged card. EndDrag allows it again.
    elements.cards->GetCards().EnableHorizontalScroll(false);
    elements.cardDragAndDrop->StartDrag(
        std::move(targets),
        Bind(this,
             [](LoadoutScreen& self, Vector2 position, const XUIObjectDragAndDrop::DropTarget*) {
                 // The position is turned into layout units and half the card's size taken off, so
                 // that its middle is under the finger: at 600 with a scalar of 2 and a width of
                 // 120, the offset is 240.
                 UIElement& dragged = self.elements.cardDragAndDrop->GetSceneObject().RequireComponent<UIElement>();
                 dragged.SetOffset(position / UIManager::GetDefinitionScalar() - Vector2{dragged.GetWidth(), dragged.GetHeight()} / 2);
             }),
        Bind(this,
             [card](LoadoutScreen& self, const XUIObjectDragAndDrop::DropTarget* target) {
                 // The target is null if he let go beside the slots; then only the drag ends. A
                 // drop goes to PutIntoSlot and not to Equip, so it plays no timeline.
                 self.EndDrag();
                 if (target)
                     self.PutIntoSlot(card, target->userData);
             }),
        true);
}

void LoadoutScreen::EndDrag()
{
    elements.cardDragAndDrop->CleanUp();
    elements.cardDragAndDrop->GetSceneObject().RequireComponent<XUIMiniCardV>().CleanUp();
    elements.uiElementDragDropFader->SetVisibility(Hidden);
    elements.cards->GetCards().EnableHorizontalScroll(true);
}

// ---- Equipping

SharedCard LoadoutScreen::FindCardToEquip() const
{
    // Takes the first match in the order of the groups, under the conditions that also let a card
    // be dragged from the list. Null if none fits.
    for (const auto& group : elements.cards->GetCards().GetGroups())
        for (const auto& item : group->GetCards())
            if (CardProgress::Create(item->metaCard.get()).GetIsUnlocked() &&
                ChooseButton(*item->metaCard) == XUILoadoutCards::Button::Equip && IsOfUse(*item->metaCard))
                return item->metaCard;
    return nullptr;
}

UIElement* LoadoutScreen::GetEquipButton(const MetaID& id) const
{
    // Null if the card isn't in the list, has no thumbnail, or its thumbnail has no such button.
    const UIElement* thumbnail = elements.cards->GetCards().FindCardElement(id);
    const auto* card = thumbnail ? thumbnail->GetSceneObject().GetComponent<XUIMiniCardV>() : nullptr;
    return card && card->buttonEquip ? card->buttonEquip->GetUI() : nullptr;
}

void LoadoutScreen::EquipCard(const SharedCard& card)
{
    const EquippableBaseCardDefinition* base = card ? FindBase(card->fID) : nullptr;
    if (!base || !slots.HasLoadout())
        return;
    // The hint says why the card can't be used, and is shown in place of equipping it.
    if (const std::vector<std::string> hint = GetHint(*base); !hint.empty()) {
        ModalDialog_ToolTip::Show({.uiFocus = elements.cards->GetCards().FindCardElement(card->iID),
                                   .texts = hint,
                                   .layout = ModalDialog_ToolTip::Layout::AboveItem,
                                   .fader = ModalDialog_ToolTip::FaderType::Dark});
        return;
    }
    std::vector<int> open;
    for (int i = 0; i < std::ssize(slotWidgets); ++i)
        if (slotWidgets[std::size_t(i)]->IsOpen())
            open.push_back(i);
    // With slots 0 and 2 open, a wish for 2 is fulfilled at once and leads back. A wish for 1 is
    // passed over, and as two are open he is asked. With one open there is nothing to ask, and
    // with none nothing happens.
    if (std::ranges::count(open, wantedSlot) > 0) {
        PutIntoSlot(card, wantedSlot);
        GoBack();
    } else if (open.size() == 1) {
        Equip(card, open.front());
    } else if (!open.empty()) {
        AskForSlot(card);
    }
}

bool LoadoutScreen::PutIntoSlot(const SharedCard& card, int slot)
{
    // He may have lost it while he chose.
    if (!ProfileManager::Instance()->FindCard(card->iID) || !slots.Set(slot, card->iID))
        return false;
    // Only after the slot has really been set: a failed attempt completes no lesson.
    for (const std::string_view lesson : kind.lessons)
        CardServices::consumeTutorialStep(lesson);
    ShowSlots();
    return true;
}

void LoadoutScreen::Equip(const SharedCard& card, int slot)
{
    if (!PutIntoSlot(card, slot))
        return;
    // The last effect may still be running if he equips quickly, so it's removed before its own
    // delay is over.
    World::Destroy(equipEffect.Get());
    equipEffect = &World::Instantiate(*elements.prefabEquipTimeline, &slotWidgets[std::size_t(slot)]->GetTransform());
    equipEffect->RequireComponent<TimelineController>().PlayRange("Equipped");
    equipEffect->AddComponent<DestroyDelayed>().InitialiseDestroyDelayed(4);
}

void LoadoutScreen::AskForSlot(const SharedCard& card)
{
    // Has to come first. If he was being asked already, the list saved below would be the
    // restricted one, and StopAsking would later restore that instead of the original.
    StopAsking();
    cardToEquip = card;
    const auto before = UIRoot::GetAllowedElements();
    allowedBefore.assign(before.begin(), before.end());
    std::vector<Ref<UIElement>> allowed;
    for (XUILoadoutSlot* widget : slotWidgets) {
        // All slots are told, but only the open ones can be touched.
        widget->AskForTouch(true);
        if (widget->IsOpen())
            allowed.emplace_back(&widget->GetUIElement());
    }
    // The back button stays usable so that he can change his mind: GoBack then stops asking
    // instead of leaving.
    if (const MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance(); strip && strip->GetBackButton())
        allowed.emplace_back(strip->GetBackButton());
    UIRoot::SetAllowedElements(std::move(allowed));
}

void LoadoutScreen::StopAsking()
{
    // Update may call this in frame after frame. Only the first call after AskForSlot goes on; a
    // second would replace the allowed elements with an empty list.
    if (!std::exchange(cardToEquip, nullptr))
        return;
    for (XUILoadoutSlot* widget : slotWidgets)
        widget->AskForTouch(false);
    UIRoot::SetAllowedElements(std::exchange(allowedBefore, {}));
}

void LoadoutScreen::OnChooseSlot(int slot)
{
    // Copied first, because StopAsking clears the member.
    const SharedCard card = cardToEquip;
    StopAsking();
    if (card)
        Equip(card, slot);
}

// ---- Upgrades and purchases

void LoadoutScreen::OnClickUpgrade()
{
    // Upgrades and purchases share one request, so a click during either of them is ignored.
    if (!request.IsRunning())
        request = StartModeCoroutine(Upgrade(elements.details->GetCard()));
}

void LoadoutScreen::OnClickPurchase(const std::string& itemID)
{
    if (!request.IsRunning())
        request = StartModeCoroutine(Purchase(elements.details->GetCard(), itemID));
}

Task<> LoadoutScreen::Upgrade(SharedCard card)
{
    const auto* step = CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(card->fID);
    const bool isUnlocking = !step->IsUnlocked(card.get());
    // Unlocking takes all the missing ranks in one request: from rank 1 to an unlock rank of 3
    // it's 2 levels. An unlocked card rises by one. Below 1 there is nothing to ask for.
    const std::int32_t levels = isUnlocking ? step->GetUnlockRank() - step->rank : 1;
    if (levels < 1)
        co_return;
    // Gathered before the request, while the card is still as it was, for the dialog that follows.
    const std::vector<UpgradeStatItem> stats = GatherUpgradeStats(card, {.showUnlockStats = isUnlocking});
    // Created before the request and passed on to Celebrate, so it lasts until the rewards have
    // been shown. If the request fails, it ends with this coroutine.
    const auto hold = std::make_shared<ExperienceHold>();
    const auto rewards = co_await Obtain({.request = Bind([id = card->iID, levels] { return RequestLevelUp(id, levels, false); }),
                                          .spent = {.purchase = kind.spentOn, .quantityPurchased = 1},
                                          .describe = Bind([card](AnalyticsDataManager::CurrencySpent& spent) { Describe(spent, card); })});
    if (rewards)
        celebration =
            StartCoroutine(Celebrate({.card = FindCardAgain(card), .statList = stats, .isUnlocking = isUnlocking}, *rewards, hold));
}

// The last parameter has no name as nobody reads it, but the coroutine's frame owns it and so
// keeps the hold alive until both dialogs are done.
Task<> LoadoutScreen::Celebrate(ModalDialog_CardLevelUp::Payload upgrade, RewardTable rewards, std::shared_ptr<ExperienceHold> /*hold*/)
{
    co_await ModalDialog_CardLevelUp::Present(std::move(upgrade));
    co_await ShowRewards({.packs = std::move(rewards), .pack = {.fastTrackEnabled = true}});
}

Task<> LoadoutScreen::Purchase(SharedCard card, std::string itemID)
{
    // Has to be asked before the purchase, since afterwards the card may be in the profile either
    // way.
    const bool isNew = !ProfileManager::Instance()->FindCard(card->iID);
    const auto rewards = co_await Obtain({.request = Bind([itemID] { return RequestPurchaseItem(itemID); }),
                                          .spent = {.purchase = kind.spentOn, .quantityPurchased = 1},
                                          .describe = Bind([card](AnalyticsDataManager::CurrencySpent& spent) { Describe(spent, card); })});
    const SharedCard bought = FindCardAgain(card);
    // Something bought for a card he already had brings no dialog. The card is passed to the
    // lambda as a parameter, not captured: the lambda is a temporary and soon gone, while
    // parameters live in the coroutine's frame.
    if (rewards && isNew && bought)
        celebration =
            StartCoroutine([](SharedCard card) -> Task<> { co_await ModalDialog_NewItem::Present({.cardList = {card}}); }(bought));
}

// ---- The way back

void LoadoutScreen::GoBack()
{
    // One step back at a time: first the details close, then the question for a slot ends, and
    // only then is the screen left. Further presses while it's leaving do nothing.
    if (elements.details->IsShown())
        CloseDetails();
    else if (cardToEquip)
        StopAsking();
    else if (!leaving.IsRunning())
        leaving = StartCoroutine(Leave());
}

Task<> LoadoutScreen::Leave()
{
    co_await CheckForAutoLevelUp();
    // The wait above may take a while. If he has gone elsewhere by then, another transition would
    // take him away from the wrong screen.
    if (MenuController::GetMode() == Mode() && !MenuController::IsLeavingScreen())
        MenuController::TransitionToPreviousMode();
}

Task<> LoadoutScreen::ProcessExit_Async()
{
    if (!slots.HasChanged() || ErrorManager::Instance()->ErrorDialogOpen()) // Then the game boots again, and nobody would answer.
        co_return;
    // Lives until the coroutine ends, and so spans the whole wait for the answer.
    const UIHelper::ServerWaitScope wait;
    // The message is started as a task of the world and not awaited: it waits until this screen
    // has been left, and this coroutine is itself part of leaving.
    if (co_await SetMissionPerks(slots.GetIDs(), GetMissionType(), std::string(kind.cardType)) != Outcome::Done)
        World::StartTask(TellThatNothingChanged(Mode()));
}

#include "frontend/loadout/LoadoutScreen.described.h"
