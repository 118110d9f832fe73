#include "frontend/store/offers/XUICyclingOfferBanner.h"

#include "analytics/AnalyticsDataManager.h"
#include "core/MenuModes.h"
#include "engine/Time.h"
#include "frontend/store/offers/OfferLayouts.h"
#include "timeline/EaseValue.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr float timeOfEach = 8; ///< in seconds
constexpr float slideDuration = 0.5f;
constexpr float slideStart = -70; ///< in layout units

} // namespace

void XUICyclingOfferBanner::WhenEnabled()
{
    refreshTimer = timeOfEach;
    ShowNext();
}

void XUICyclingOfferBanner::Show()
{
    requestedVisible = true;
    ClearOfferLayouts();
}

void XUICyclingOfferBanner::Hide()
{
    requestedVisible = false;
    ClearOfferLayouts();
}

void XUICyclingOfferBanner::UpdateVisibility(bool isAllowed)
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(isAllowed && requestedVisible ? Visible : Hidden);
}

void XUICyclingOfferBanner::EachFrame()
{
    Slide();
    if (populating.IsRunning())
        return;
    using enum MenuModes;
    const MenuModes mode = *currentMenuMode;
    UpdateVisibility(mode != inGame);
    if (!IsInMenus())
        return;
    refreshTimer -= Time::unscaledDelta;
    if (refreshTimer >= 0)
        return;
    refreshTimer = timeOfEach;
    ShowNext();
}

void XUICyclingOfferBanner::ShowNext()
{
    if (!populating.IsRunning())
        ShowPanelForGacha(shownGachaIndex + 1);
}

void XUICyclingOfferBanner::ShowPanelForGacha(std::size_t index)
{
    const std::vector<CardEventManager::EventDetails> packs = CardEventManager::Instance()->ScheduledEventItems();
    if (packs.empty())
        return;
    shownGachaIndex = index % packs.size();
    const CardEventManager::EventDetails& pack = packs[shownGachaIndex];
    if (activeOfferController && std::exchange(shownPack, pack.eventItem.friendlyID) == pack.eventItem.friendlyID)
        return;
    shownPack = pack.eventItem.friendlyID;
    if (activeOfferController)
        GetSceneObject().RequireComponent<UIElement>().DestroyChild(activeOfferController->GetUIRoot());
    populating = StartRoutine(Make(OfferItemData(pack)));
}

Task<> XUICyclingOfferBanner::Make(OfferItemData offer)
{
    const Ref<UIElement> place = &GetSceneObject().RequireComponent<UIElement>();
    activeOfferController = co_await OfferController::CreateDynamicUI(OfferController::ControllerType::Button, std::move(offer), place);
    if (!activeOfferController)
        co_return;
    activeOfferController->onExpand = Bind([] {
        if (auto* analytics = AnalyticsDataManager::NullableInstance())
            analytics->LogTopStripTap("chest");
    });
    slideTime = 0;
    Slide();
}

void XUICyclingOfferBanner::Slide()
{
    UIRoot* offer = activeOfferController ? activeOfferController->GetUIRoot() : nullptr;
    if (!offer || slideTime > slideDuration || offer->GetChildren().empty())
        return;
    slideTime += Time::unscaledDelta;
    const EaseValue ease{EasingFunctions::EaseType::CubicEaseInOut};
    const float time = std::min(slideTime, slideDuration);
    offer->GetChildren().front()->SetOffset({0, slideStart * (1 - ease.Calculate(time, slideDuration))});
}

#include "frontend/store/offers/XUICyclingOfferBanner.described.h"
