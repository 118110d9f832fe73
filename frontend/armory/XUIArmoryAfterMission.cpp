/*
 * Runs the buttons that lead on from the armoury after a mission: to an offer, to an upgrade, to
 * the weapon or to the map. Fill sets what depends on lessons and on the mission's outcome, while
 * DoUpdate keeps the countdown of the offer current. FindPartToUpgrade serves both the prompt and
 * the upgrade button, so the two agree on the part.
 */
#include "frontend/armory/XUIArmoryAfterMission.h"

#include "cards/kinds/WeaponCardDefinition.h"
#include "flow/LessonServices.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/missionflow/NewRegion.h"
#include "frontend/store/offers/DynamicOfferManager.h"
#include "ui/framework/element/UIElement.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr const char* blackMarket = "BlackMarket"; ///< a type of offers

} // namespace

void XUIArmoryAfterMission::WhenBound()
{
    uiButtonPostMissionGunOffer->WhenClicked(Bind<&XUIArmoryAfterMission::OnClickGunOffer>(this));
    uiButtonPostMissionUpgrade->WhenClicked(Bind(&OnClickUpgrade));
    uiButtonPostMissionArmory->WhenClicked(Bind(&OnClickArmory));
    uiButtonPostMissionMissions->WhenClicked(Bind([] { LeaveForMap(); }));
}

void XUIArmoryAfterMission::Fill(const ArmoryView& /*view*/)
{
    // Until this lesson is done, both ways into the armoury are closed; the offer and the map stay
    // as they are.
    const bool knowsArmory = LessonServices::isLessonDone("showArmoryButtons");
    uiButtonPostMissionUpgrade->EnableButton(knowsArmory);
    uiButtonPostMissionArmory->EnableButton(knowsArmory);
    uiElementPostMissionUpgradePrompt->SetVisibility(FindPartToUpgrade().empty() ? Collapsed : Visible);
    uiTextBlockPostMissionUpgradePrompt->SetText(UIPalette::Expand(TextManager::Msg("TX_WEAPON_UpgradePrompt")));
}

void XUIArmoryAfterMission::DoUpdate()
{
    const std::optional<ServerTime> end = DynamicOfferManager::Instance()->GetAvailabilityEnd(blackMarket);
    // Whole seconds, so that the test below lets the texts change once a second and not in each
    // frame: 90.7 and 90.2 are both 90. Without an end it's 0, which hides the countdown like one
    // that has run out.
    const std::int64_t left = end ? std::chrono::floor<std::chrono::seconds>(end->SpanToServer()).count() : 0;
    if (std::exchange(shownSeconds, left) == left)
        return;
    uiElementPostMissionGunOfferAvailability->SetVisibility(left > 0 ? Visible : Collapsed);
    uiTextBlockPostMissionGunOfferAvailability->SetText(left > 0 ? FormatTimeCountdown(std::chrono::seconds(left)) : "");
}

void XUIArmoryAfterMission::OnClickGunOffer()
{
    // A further click while the offer is still being fetched or shown is ignored, so there is one
    // at a time.
    if (!offer.IsRunning())
        offer = GetScreen().StartModeCoroutine(ShowBlackMarket());
}

Task<> XUIArmoryAfterMission::ShowBlackMarket()
{
    // Held in a local for as long as the coroutine runs, across both waits.
    const Ref<DynamicOfferManager> offers = DynamicOfferManager::Instance();
    if (auto found = co_await offers->RequestOffer(blackMarket, {.coolDown = true, .tutorial = true, .repeatCount = true}))
        co_await offers->PresentOffer(std::move(*found));
    else
        co_await ModalDialog_GenericConfirmation::Tell("TX_OFFER_Panel_Unavailable", "TX_DIALOG_Offer_Unavailable");
}

std::string XUIArmoryAfterMission::FindPartToUpgrade()
{
    const MenuMode_Armory& screen = GetScreen();
    // Only a lost mission with a weapon that the player owns gives a reason to upgrade. An empty
    // string means that there is no such part.
    return screen.GetRequest().ending == ArmoryRequest::Ending::Lost && screen.GetView().isOwned ? screen.FindLackingPart() : "";
}

void XUIArmoryAfterMission::OnClickUpgrade()
{
    // Looked up before the screen switches to the weapon, because the answer depends on the
    // screen's request and view. ShowPart comes last, so that it chooses the part on the weapon
    // that is then shown.
    const std::string part = FindPartToUpgrade();
    OnClickArmory();
    GetScreen().ShowPart(part);
}

void XUIArmoryAfterMission::OnClickArmory()
{
    GetScreen().ShowWeapon(GetScreen().GetView().weapon->friendlyID);
}

#include "frontend/armory/XUIArmoryAfterMission.described.h"
