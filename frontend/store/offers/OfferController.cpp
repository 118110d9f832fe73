/*
 * Fills the layout of an offer with its price, time and figure, and carries out what the player
 * does with it. A layout is loaded, attached to an owner and given its data; then it's filled
 * once, and each frame updates the countdown. In a panel, a click on the offer opens the dialog,
 * which has a controller of its own; a purchase runs as a task that can outlive the controller.
 * Copies of the offer and of the callbacks are therefore handed to these tasks, and the controller
 * is checked again after waits. The offerGone event takes panels away when their offer ends.
 */
#include "frontend/store/offers/OfferController.h"

#include "analytics/AnalyticsDataManager.h"
#include "cards/PurchaseItem.h"
#include "content/GameAssetManager.h"
#include "core/Helper.h"
#include "engine/animation/Animator.h"
#include "engine/sound/Sound.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "frontend/store/StoreOffers.h"
#include "frontend/store/offers/DynamicOfferManager.h"
#include "frontend/store/offers/ModalDialog_DynamicOffer.h"
#include "frontend/store/offers/OfferLayouts.h"
#include "frontend/store/shop/ShopContent.h"
#include "player/CardAmount.h"
#include "player/CardRequests.h"
#include "server/ServerClock.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/characters/ManagedCharacters.h"
#include "world/characters/SpawnViewer.h"
#include "world/weapons/models/WeaponFactory.h"

using enum UIElement::VisibilityType;

namespace
{

/// Also for packs that have no name of their own.
std::string GetBragText(const std::string& id)
{
    const std::string own = "TX_CARTELMESSAGE_Brag_Gacha_" + id;
    return TextManager::GetHasMessage(own) ? own : "TX_CARTELMESSAGE_Brag_Gacha";
}

// What is no pack gets the default setup. A pack whose name has no "Cardpack_" enumerator gets the
// generic look.
CardLayoutPackSetup GetPack(const OfferItemData& offer)
{
    if (!offer.IsGacha())
        return {};
    const auto* type = reflect::TypeOf<CardLayout::PackType>()->FindEnumerator("Cardpack_" + offer.meta.cardPack);
    return {.packType = type ? static_cast<CardLayout::PackType>(type->value) : CardLayout::PackType::Cardpack_Generic,
            .packRarity = offer.meta.premium ? CardLayout::Rarity::Premium : CardLayout::Rarity::Regular};
}

/// "Hard" for "commodityHard:50"
std::string_view GetCurrency(std::string_view cost)
{
    constexpr std::string_view prefix = "commodity";
    // Without a colon, find gives npos and the whole text stays. A cost without the prefix is
    // returned as it is, up to the colon.
    cost = cost.substr(0, cost.find(':'));
    return cost.starts_with(prefix) ? cost.substr(prefix.size()) : cost;
}

/// Empty if its layout has no such button.
std::string GetContext(const Component* button)
{
    return button ? DescribeTouch(*button) : "";
}

// Makes the ids of figures differ, "Offer:1", "Offer:2" and so on, so that releasing one doesn't
// touch that of another controller.
Global<int> figureCount = 0;

} // namespace

// ---- Making it

Task<Ref<SceneObject>> OfferController::LoadLayout(ControllerType type, OfferItemData offer)
{
    struct Look {
        std::string OfferMeta::* layout;
        std::string OfferMeta::* skin;
    };
    // The number of the ControllerType is the index, so the rows must stand in the order of that
    // enumeration. A number beyond them makes at() throw.
    constexpr std::array<Look, 4> looks{{{&OfferMeta::fullScreenLayout, &OfferMeta::fullScreenSkin},
                                         {&OfferMeta::panelLayout, &OfferMeta::panelSkin},
                                         {&OfferMeta::buttonLayout, &OfferMeta::buttonSkin},
                                         {&OfferMeta::offerLayout, &OfferMeta::offerSkin}}};
    const Look& look = looks.at(static_cast<std::size_t>(type));
    const std::string& name = offer.meta.*look.layout;
    const Ref<SceneObject> layout = co_await MakeOfferLayout(name, offer.meta.*look.skin);
    // Attach requires both components, so a layout without them is dropped here. A layout that
    // couldn't be made is passed on as null.
    if (!layout || (layout->GetComponent<OfferController>() && layout->GetComponent<UIElement>()))
        co_return layout;
    Log::Error(fmt::format("The layout \"{}\" has no OfferController on its top.", name));
    DropOfferLayout(layout);
    co_return nullptr;
}

OfferController& OfferController::Attach(SceneObject& layout, const OfferItemData& offer, UIElement& owner)
{
    owner.AddChild(&layout.RequireComponent<UIElement>());
    // Active before Populate, which then fills it at once instead of leaving that to WhenStarted.
    layout.SetActive(true);
    auto& controller = layout.RequireComponent<OfferController>();
    controller.Populate(offer);
    return controller;
}

Task<Ref<OfferController>> OfferController::CreateDynamicUI(ControllerType type, OfferItemData offer, Ref<UIElement> owner)
{
    const Ref<SceneObject> layout = co_await LoadLayout(type, offer);
    // The owner may have gone while the layout was loading.
    if (layout && owner)
        co_return &Attach(*layout, offer, *owner);
    DropOfferLayout(layout);
    co_return nullptr;
}

void OfferController::WhenCreated()
{
    root = GetSceneObject().GetComponent<UIRoot>();
}

// To be called before the layout is filled: PopulateCommon searches by name only for those that
// are still null.
void OfferController::InstallButtonProxies(XUIPurchaseButton* purchase, XUIButtonHelper* cancel, UIElement* time)
{
    buttonPurchase = purchase;
    buttonCancel = cancel;
    timePanel = time;
}

void OfferController::Populate(OfferItemData offer)
{
    data = std::move(offer);
    DynamicOfferManager::Instance()->offerGone.Add(Bind<&OfferController::WhenOfferGone>(this));
    // While it's inactive, filling waits for WhenStarted.
    if (GetSceneObject().IsActive())
        Fill();
}

void OfferController::WhenStarted()
{
    // Unknown means that no offer has been set yet; Populate will fill it then.
    if (data.type != OfferItemData::Type::Unknown)
        Fill();
}

void OfferController::Fill()
{
    // Populate and WhenStarted can both get here. A second run would repeat the sound and the
    // analytics.
    if (std::exchange(isFilled, true))
        return;
    PopulateCommon();
    switch (type) {
    case ControllerType::Fullscreen:
        PopulateFullscreen();
        break;
    case ControllerType::Panel:
        PopulatePanel();
        break;
    case ControllerType::Button:
        PopulateButton();
        break;
    case ControllerType::Offer:
        PopulateOffer();
        break;
    }
    // Needs the buttons and the text that PopulateCommon has found. An offer that is already over
    // is disabled here, before the first frame.
    ShowTime();
    // Only the dialog counts as showing the offer; panels and buttons aren't logged.
    if (auto* analytics = IsInDialog() ? AnalyticsDataManager::NullableInstance() : nullptr)
        analytics->LogOfferShow({.offerType = data.metaType,
                                 .offerId = data.id,
                                 .reward = AnalyticsDataManager::BuildRewardTable(data.rewards),
                                 .context = GetContext(buttonPurchase)});
}

void OfferController::PopulateFullscreen()
{
    Sound::Play("Hud/DynamicOffer");
}

void OfferController::PopulateOffer()
{
    Sound::Play("Hud/DynamicOffer");
}

void OfferController::PopulateCommon()
{
    spawnViewer = GetSceneObject().GetComponentInChildren<SpawnViewer>(true);
    buttonOffer = Find<XUIButtonHelper>("OFFER");
    if (!timePanel)
        timePanel = Find<UIElement>("TIMEPANEL");
    if (!buttonCancel)
        buttonCancel = Find<XUIButtonHelper>("CANCEL");
    if (!buttonPurchase)
        buttonPurchase = Find<XUIPurchaseButton>("PURCHASE");
    if (buttonOffer)
        buttonOffer->WhenClicked(Bind<&OfferController::Expand>(this));
    if (buttonCancel) {
        buttonCancel->WhenClicked(Bind<&OfferController::Cancel>(this));
        // There is nothing to decline when it costs nothing.
        buttonCancel->SetVisibility(data.IsFree() ? Collapsed : Visible);
        buttonCancel->SetText(TextManager::Msg("TX_OFFER_Panel_NoThanks"));
    }
    if (buttonPurchase) {
        buttonPurchase->onClick = Bind<&OfferController::Purchase>(this);
        // Decided once for this layout. After a pack has been bought, Buy can turn it off, but not
        // on again.
        data.useAltCost = XUIPurchaseButton::CanAfford(data.altCost);
        ShowPrice();
    }
    if (timePanel) {
        uiTextBlockEndTime = Helper::FindInChildren<UITextBlock>(&timePanel->GetSceneObject(), "TextBlock: Time");
        // Only the Offer layout obeys offerHideTimeout. The others show the time whenever there is
        // an end and the offer has hours of availability.
        const bool isHidden = type == ControllerType::Offer && data.meta.offerHideTimeout;
        timePanel->SetVisibility(data.endTime && data.AvailabilityHours() > 0 && !isHidden ? Visible : Collapsed);
    }
}

void OfferController::ShowPrice()
{
    const bool isComplete = data.IsGacha() && HasAllCardsOf(MetaPurchaseManager::GetPurchaseItem(data.id));
    // Show both draws the price and tells whether it can be sold. For a complete pack it isn't
    // called at all, and the text for that takes its place.
    const bool isForSale = !isComplete &&
                           buttonPurchase->Show({.cost = data.cost,
                                                 .heading = TextManager::Msg("TX_OFFER_Panel_PurchaseText"),
                                                 .originalCost = data.meta.originalPrice,
                                                 .rosette = data.RosetteText()}) &&
                           !buttonPurchase->IsForAdvert(); // No advert brings it.
    buttonPurchase->Enable(isForSale);
    if (!isForSale)
        ShowUnavailable(isComplete ? "TX_OFFER_Panel_Complete" : "TX_OFFER_Panel_Unavailable");
    else if (IsInDialog() && !buttonPurchase->uiTextBlockHeading)
        buttonPurchase->SetCustomText(TextManager::Msg("TX_OFFER_Panel_PurchaseText"));
}

void OfferController::ShowUnavailable(const char* text)
{
    buttonPurchase->ShowText(TextManager::Msg(text));
    buttonPurchase->Enable(false);
}

// ---- Its time

void OfferController::ShowTime()
{
    if (!data.endTime || isOver)
        return;
    // Rounded down, not towards zero: half a second before the end gives 0, half a second after it
    // gives -1. So "0" is still for sale, and only a negative number is over.
    const std::int64_t left = std::chrono::floor<std::chrono::seconds>(*data.endTime - ServerClock::GetServerTime()).count();
    // This runs each frame, but the text only has to change once a second.
    if (std::exchange(shownSeconds, left) == left)
        return;
    if (left >= 0) {
        if (uiTextBlockEndTime)
            uiTextBlockEndTime->SetText(FormatTimeCountdown(std::chrono::seconds(left)));
        return;
    }
    // The steps below are taken once; later calls return at the top.
    isOver = true;
    // Without hours of availability the end isn't shown either, and the buttons stay as they are.
    if (data.AvailabilityHours() <= 0)
        return;
    if (buttonOffer)
        buttonOffer->DisableButton();
    if (buttonPurchase)
        ShowUnavailable("TX_OFFER_Panel_Unavailable");
}

void OfferController::EachFrame()
{
    if (isFilled)
        ShowTime();
}

void OfferController::EachFrameLate()
{
    // There is a place only from the start of LoadFigure until WhenDisabled.
    if (place && spawnViewer)
        place->Hold(*spawnViewer->GetTransform().GetParent());
}

/// A dialog stays until he has seen what he has bought.
void OfferController::WhenOfferGone(const std::string& id)
{
    // Packs also stay, since they can be bought again.
    if (IsInDialog() || data.IsGacha() || data.id != id)
        return;
    // Hidden in any case; it's destroyed only if its root has a parent to do so.
    GetSceneObject().SetActive(false);
    if (UIElement* parent = root ? root->GetParent() : nullptr)
        parent->DestroyChild(root);
}

// ---- What the player does

void OfferController::ReportPopup(const std::string& outcome, const Component* button) const
{
    if (auto* analytics = IsInDialog() ? AnalyticsDataManager::NullableInstance() : nullptr)
        analytics->LogOfferPopup({.offerType = data.metaType,
                                  .offerId = data.id,
                                  .outcome = outcome,
                                  .reward = AnalyticsDataManager::BuildRewardTable(data.rewards),
                                  .context = GetContext(button)});
}

void OfferController::Expand()
{
    // In the dialog it's as large as it gets, and a second click must not ask the server again.
    if (IsInDialog() || expanding.IsRunning())
        return;
    if (onExpand)
        onExpand();
    expanding = World::StartTask(ShowDialog(data, onPurchase)); // It's still shown when this is gone.
}

Task<> OfferController::ShowDialog(OfferItemData offer, Callback<void()> onPurchase)
{
    {
        // The braces end the wait before the dialog opens; otherwise it would last as long as the
        // dialog.
        const UIHelper::ServerWaitScope wait;
        const Reply reply = co_await Replied(RequestOfferClick(offer.id));
        if (reply.outcome == Outcome::Failed)
            co_return;
    }
    // The purchase happens in the dialog's own controller, so the one who listens to the panel is
    // told here.
    if (co_await ModalDialog_DynamicOffer::Sell({.offer = std::move(offer)}) && onPurchase)
        onPurchase();
}

void OfferController::Cancel()
{
    // Reported first, since onClose may take the button away.
    ReportPopup("Dismissed", buttonCancel);
    if (onClose)
        onClose();
}

void OfferController::Purchase()
{
    // A second press must not buy it twice.
    if (buying.IsRunning())
        return;
    // "commodityHard:50" is reported as "Purchase_Hard". This tells of the press, not of success:
    // the request comes later.
    ReportPopup(fmt::format("Purchase_{}", GetCurrency(data.cost)), buttonPurchase);
    if (data.type != OfferItemData::Type::Unknown)
        buying = World::StartTask(Buy(data, GetContext(buttonPurchase), this)); // Panels go as soon as it's bought.
}

Task<> OfferController::Buy(OfferItemData offer, std::string context, Ref<OfferController> self)
{
    // Taken before the first wait, while self is sure to exist.
    const Callback<void()> onPurchase = self->onPurchase;
    const auto rewards =
        co_await Obtain({.request = Bind([offer] {
                             // An offer is bought by its own id. For a pack, the purchase is
                             // chosen when the request is made, and there is no request if none
                             // fits.
                             if (!offer.IsGacha())
                                 return RequestOfferBuy(offer.id);
                             const PurchaseItem* purchase = ChoosePackPurchase(offer.id, offer.guaranteedID);
                             return purchase ? RequestPurchaseItem(purchase->id) : nullptr;
                         }),
                         .spent = {.purchase = "offerPurchase", .quantityPurchased = 1, .context = context, .offerId = offer.id},
                         .received = {.reason = "offerPurchase", .context = context}});
    // Nothing was bought, so nothing closes, and he can press the button again.
    if (!rewards)
        co_return;
    // An offer is sold once, so the store and the manager forget it. A pack stays on sale.
    if (!offer.IsGacha()) {
        ForgetStoreOffer(offer.metaType);
        DynamicOfferManager::Instance()->RemoveActiveOffer(offer.id);
    }
    co_await ShowRewards({.packs = *rewards, .pack = GetPack(offer), .bragText = GetBragText(offer.id)});
    // Once its time is over, the button must keep saying so; ShowPrice would put the price back.
    if (self && self->buttonPurchase && !self->isOver && offer.IsGacha()) { // He may have all its cards now.
        self->data.useAltCost = self->data.useAltCost && XUIPurchaseButton::CanAfford(offer.altCost);
        self->ShowPrice();
    }
    // Before onClose: in the dialog this sets the answer to true, which must be done before the
    // dialog hides.
    if (onPurchase)
        onPurchase();
    // The dialog of a pack stays open, so that he can buy another.
    if (const Callback<void()> close = self && !offer.IsGacha() ? self->onClose : Callback<void()>())
        close();
}

// ---- The figure

void OfferController::ShowFigure(const Figure& newFigure)
{
    // A layout without a viewer has no stage for a figure.
    if (!spawnViewer || newFigure.skin.empty())
        return;
    figure = newFigure;
    // The layout may have been enabled before the figure was known. If one is loaded already, the
    // new one comes the next time the layout is enabled.
    WhenEnabled();
}

void OfferController::WhenEnabled()
{
    if (figure && figureID.empty())
        figureLoad = StartRoutine(LoadFigure());
}

Task<> OfferController::LoadFigure()
{
    // Both an empty name and "unArmed" stand for "UNARMED"; other names are kept.
    const std::string weapon = figure->weapon.empty() || figure->weapon == "unArmed" ? "UNARMED" : figure->weapon;
    ManagedCharacters& figures = *ManagedCharacters::Instance();
    // Set before the first wait, so that WhenEnabled doesn't start a second load and WhenDisabled
    // can release one that is half done.
    figureID = fmt::format("Offer:{}", ++*figureCount);
    place.emplace();
    co_await GameAssetManager::Instance()->LoadAnimators();
    co_await figures.LoadManagedCharacter(figureID, {.skinParts = {figure->skin},
                                                     .weaponAsset = WeaponFactory::EncodeAssetKey(weapon, "all"),
                                                     .weaponID = weapon,
                                                     .animID = figure->animation});
    EachFrameLate(); // Its stage may not be in its place yet.
    figures.SpawnManagedCharacter(figureID, *spawnViewer, {});
    for (Animator* animator : spawnViewer->objectRoot->GetComponentsInChildren<Animator>(true))
        animator->usesRealTime = true; // The game may stand still.
}

/// Before the viewer is destroyed.
void OfferController::WhenDisabled()
{
    // Stopped first, or the load could go on to spawn a figure that was just released.
    figureLoad.Stop();
    place.reset();
    // Emptied, so that the figure is loaded anew when the layout is enabled again.
    const std::string id = std::exchange(figureID, {});
    if (auto* figures = id.empty() ? nullptr : ManagedCharacters::NullableInstance())
        figures->ReleaseManagedCharacter(id);
}

void OfferController::WhenDestroyed()
{
    // The manager outlives panels, and its event must not keep a binding to one that is gone.
    if (auto* offers = DynamicOfferManager::NullableInstance())
        offers->offerGone.Remove(Bind<&OfferController::WhenOfferGone>(this));
}

#include "frontend/store/offers/OfferController.described.h"
