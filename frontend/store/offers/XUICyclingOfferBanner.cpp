/*
 * Shows one pack of the shop after another as a banner that slides in. EachFrame counts down in
 * real time while the menus are open and then calls ShowNext, which has ShowPanelForGacha remove
 * the old banner and start Make as a routine for the new one. As long as that routine runs,
 * neither the countdown nor ShowNext goes on, so that two banners aren't built at once.
 */
#include "frontend/store/offers/XUICyclingOfferBanner.h"

#include "analytics/AnalyticsDataManager.h"
#include "cards/PurchaseItem.h"
#include "core/MenuModes.h"
#include "engine/Time.h"
#include "flow/LessonServices.h"
#include "frontend/store/offers/OfferLayouts.h"
#include "frontend/store/shop/ShopContent.h"
#include "frontend/tutorial/TutorialManager.h"
#include "timeline/EaseValue.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr float timeOfEach = 8; ///< in seconds
constexpr float slideDuration = 0.5f;
constexpr float slideStart = -70; ///< in layout units

/// As long as he learns how to play, nothing is praised to him.
bool IsBeginner()
{
    return !LessonServices::isLessonDone("mapIconsUnlocked") || !LessonServices::lessonValue("hideAllButCampaign").empty();
}

/// Those of the shop that have a banner, and that he can use. Tests and tools see none, as with other offers.
std::vector<CardEventManager::EventDetails> GetPacks()
{
    if (!*TutorialManager::enableTutorial || IsBeginner())
        return {};
    std::vector<CardEventManager::EventDetails> packs = GetShopPacks();
    std::erase_if(packs, [](const CardEventManager::EventDetails& pack) {
        const OfferItemData offer(pack);
        return offer.meta.buttonLayout.empty() || HasAllCardsOf(MetaPurchaseManager::GetPurchaseItem(offer.id));
    });
    return packs;
}

} // namespace

void XUICyclingOfferBanner::WhenEnabled()
{
    refreshTimer = timeOfEach;
    ShowNext();
}

void XUICyclingOfferBanner::Show()
{
    // The wish is just noted here; EachFrame applies it as soon as no banner is being built.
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
    // Comes before the check for menus, so that the visibility is kept up to date outside of them
    // too.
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
    const std::vector<CardEventManager::EventDetails> packs = GetPacks();
    // The packs are listed anew each time, so the index may lie beyond a list that got shorter.
    // The remainder brings it back: with three packs, 2 is followed by 3 % 3 = 0.
    shownGachaIndex = packs.empty() ? 0 : index % packs.size();
    const std::string next = packs.empty() ? "" : packs[shownGachaIndex].eventItem.friendlyID;
    // With a single pack the id stays the same, and its banner stands still instead of sliding in
    // again. If there is no controller, because the last creation gave none, the same pack is
    // tried once more.
    if (std::exchange(shownPack, next) == next && activeOfferController)
        return;
    if (activeOfferController)
        GetSceneObject().RequireComponent<UIElement>().DestroyChild(activeOfferController->GetUIRoot());
    if (!packs.empty())
        populating = StartRoutine(Make(OfferItemData(packs[shownGachaIndex])));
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
    // Lets Slide run again, and sets the first offset now rather than in the next frame.
    slideTime = 0;
    Slide();
}

void XUICyclingOfferBanner::Slide()
{
    UIRoot* offer = activeOfferController ? activeOfferController->GetUIRoot() : nullptr;
    if (!offer || slideTime > slideDuration || offer->GetChildren().empty())
        return;
    // The check above sees the time before this step. From 0.49 a frame of 0.03 leads to 0.52,
    // which is clamped to 0.5, so the last offset is exactly 0; the next call returns early.
    slideTime += Time::unscaledDelta;
    const EaseValue ease{EasingFunctions::EaseType::CubicEaseInOut};
    const float time = std::min(slideTime, slideDuration);
    offer->GetChildren().front()->SetOffset({0, slideStart * (1 - ease.Calculate(time, slideDuration))});
}

#include "frontend/store/offers/XUICyclingOfferBanner.described.h"
