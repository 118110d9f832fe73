/*
 * Compares the player's cartel, as the data manager caches it, with what was seen last, and tells
 * the rest of the game when it differs. Look takes over name, icon and membership, OnMoved handles
 * a different cartel ID, and then the script parameters are renewed and listeners told. A move
 * counts as the player's own work if OwnCartelChange has counted another success since the last
 * look; otherwise it's reported to analytics and, if he is now in no cartel, he gets a notice once
 * the menus allow it.
 */
#include "frontend/cartels/PlayerCartelWatch.h"

#include "analytics/AnalyticsDataManager.h"
#include "analytics/UserProperties.h"
#include "core/EnumHelper.h"
#include "core/MenuModes.h"
#include "flow/menus/MenuController.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/cartels/CartelMembership.h"
#include "platform/PushTopics.h"
#include "player/InboxStore.h"
#include "player/ProfileManager.h"
#include "player/ProfileRegistration.h"
#include "scripting/expressions/ExpressionContext.h"
#include "server/ServerDataManager.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/MenuRules.h"
#include "ui/shell/SocialServices.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"

namespace
{

const ServiceRegistration<PlayerCartelWatch> service;

const ProfileResetRegistration forget([] {
    if (auto* watch = PlayerCartelWatch::NullableInstance())
        watch->Forget();
});

const MetaCartelMember* GetMembership()
{
    const auto* watch = PlayerCartelWatch::NullableInstance();
    return watch ? watch->GetMembership() : nullptr;
}

void AddParameters(ExpressionContext& context)
{
    const MetaCartelMember* member = GetMembership();
    context.SetParameterValue("CartelJoin", member ? UnixTimeSeconds(member->joined.Time()) : 0);
    // One is added so that a rank of value 0 differs from the 0 for no membership.
    context.SetParameterValue("CartelRank", member ? static_cast<std::int64_t>(member->rank) + 1 : 0);
}

const UserPropertySource analytics([](UserProperties& user) {
    const MetaCartelMember* member = GetMembership();
    user.clanName = SocialServices::playerCartel().name;
    user.clanRank = member ? std::string(EnumHelper::EnumName(member->rank)) : "";
});

/// Nothing else goes on that it could disturb.
bool CanAsk()
{
    return GetCurrentModeIsStable() && MenuController::GetMode() != MenuModes::inGame && !MenuController::IsLeavingScreen() &&
           !UIHelper::IsWaitingForServer() && ServerDataManager::Instance()->RequestsInQueue() == 0;
}

const HookFiller<PlayerCartelWatch> answer(SocialServices::playerCartel, &PlayerCartelWatch::GetCartel);

} // namespace

void PlayerCartelWatch::OnCreate()
{
    ProfileManager::addingParameters->Add(Bind(&AddParameters));
}

void PlayerCartelWatch::Forget()
{
    playerCartel = {};
    seenCartel = nullptr;
    seenMember = nullptr;
    shown = {};
    membership.reset();
    // With isKnown unset, the next look reports even if nothing differs, and doesn't take the
    // cartel it finds for the work of others.
    isKnown = isThrownOut = false;
}

void PlayerCartelWatch::EachFrame()
{
    // Nothing is compared while a request may change the cartel; a difference is found afterwards,
    // when it's settled whether SetDone was called.
    if (!ProfileManager::ProfileValid() || OwnCartelChange::IsUnderWay())
        return;
    // If the count went from 3 to 4 since the last look, a move found now is his own work.
    const bool isOwnWork = ownChanges != OwnCartelChange::CountDone();
    ownChanges = OwnCartelChange::CountDone();
    auto& cartels = *CartelDataManager::Instance();
    const MetaID id = CartelHelpers::GetPlayerCartelID();
    const CartelPtr cartel = cartels.GetCachedPlayerCartel();
    const auto member = cartels.GetCachedPlayerCartelMember();
    const bool hasMoved = id != playerCartel;
    const bool hasPost = std::exchange(seenPost, inboxStore->GetVersion()) != inboxStore->GetVersion(); // A cartel may have answered him.
    if (!isKnown || hasMoved || hasPost || cartel != seenCartel || member != seenMember) {
        seenCartel = cartel;
        seenMember = member;
        // Who has just come into a cartel has his membership from the list of its members.
        Look(id, cartel, !id.Valid() ? nullptr : member ? member.get() : cartel ? cartel->GetPlayer() : nullptr);
        // This comes after Look, which needs the old playerCartel to tell whether the cartel is
        // the same; OnMoved replaces it. The first cartel seen after a reset counts as own work,
        // so that it gives no report.
        if (hasMoved)
            OnMoved(isOwnWork || !isKnown);
        isKnown = true;
        ProfileManager::Instance()->RenewParameters();
        SocialServices::playerCartelChanged->Broadcast("SocialServices::playerCartelChanged");
    }
    // Tried each frame until TellThrownOut finds a fitting moment and clears the flag.
    if (isThrownOut)
        TellThrownOut();
    if (shown.state == PlayerCartel::State::Loading && CanAsk())
        missing.Update();
}

void PlayerCartelWatch::Look(const MetaID& id, const CartelPtr& cartel, const MetaCartelMember* member)
{
    const bool isSame = id == playerCartel; // Then what is missing is only being fetched anew.
    // If the same cartel is gone from the cache for a while, its last name and icon stay. Another
    // ID without data gives Loading, or None if it's invalid.
    if (cartel)
        shown = {PlayerCartel::State::Known, cartel->cartel.name.text, cartel->cartel.icon};
    else if (!isSame)
        shown = {id.Valid() ? PlayerCartel::State::Loading : PlayerCartel::State::None, "", 0};
    if (member)
        membership = *member;
    else if (!isSame)
        membership.reset();
}

void PlayerCartelWatch::OnMoved(bool isOwnWork)
{
    const MetaID before = std::exchange(playerCartel, CartelHelpers::GetPlayerCartelID());
    PushTopics::Sync();
    if (playerCartel.Valid())
        ForgetCartelJoinRequest(); // Also if it has let him in while he was away.
    // Whoever made the change himself needs no report or notice, only the cartel's data if the
    // cache lacks it.
    if (isOwnWork) {
        if (playerCartel.Valid() && !seenCartel)
            World::StartTask(CartelDataManager::Instance()->FetchPlayerCartel());
        return;
    }
    if (auto* hub = AnalyticsDataManager::NullableInstance())
        hub->LogClanChange({.oldClanId = before.Valid() ? before.Text() : "",
                            .newClanId = playerCartel.Valid() ? playerCartel.Text() : "",
                            .action = playerCartel.Valid() ? "join" : "kicked"});
    // Being moved straight into another cartel counts as a join, without the notice.
    isThrownOut = !playerCartel.Valid();
    World::StartTask(CartelHelpers::OnCartelChanged());
}

Task<bool> PlayerCartelWatch::FetchMissing()
{
    co_await CartelDataManager::Instance()->FetchPlayerCartel();
    co_return false; // What comes is seen in the next frame.
}

/// Once he isn't in a mission, where it would disturb him.
void PlayerCartelWatch::TellThrownOut()
{
    if (!MenuController::MenuRunning() || MenuController::GetMode() == MenuModes::inGame || MenuController::IsLeavingScreen())
        return;
    // Cleared before the dialog opens, so that one removal gives one notice; the return above
    // keeps the flag for a later frame.
    isThrownOut = false;
    LeaveEvents();
    ModalDialog_GenericConfirmation::ShowOneButtonPositive({.title = "SRVERR_TITLE_KickedFromCartel",
                                                            .prompts = {"SRVERR_BODY_KickedFromCartel"},
                                                            .positivePrompt = "SRVERR_BTN_KickedFromCartel",
                                                            .fader = DialogBasePayload::FaderType::Dark});
}

#include "frontend/cartels/PlayerCartelWatch.described.h"
