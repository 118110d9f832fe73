/*
 * Opens profiles of players and cartels in one dialog, which keeps a stack of views. ShowPlayer
 * and ShowCartel take a number from a shared counter, fetch their data, and go on to Open only if
 * no newer question has come meanwhile. Open adds the view to a dialog that is already there, or
 * awaits a new one, whose Populate starts the stack. ShowTop gives the last entry to one of two
 * widgets and hides the other; Pop takes that entry away. Fetched player profiles stay in a small
 * cache for a minute.
 */
#include "frontend/profiles/ModalDialog_ProfileView.h"

#include "engine/Time.h"
#include "engine/World.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/rewards/RewardStage.h"
#include "player/AccountRequests.h"
#include "player/ProfileManager.h"
#include "player/ProfileRegistration.h"
#include "ui/framework/lookup/UIPrefabContainer.h"

namespace
{

constexpr float usualDelay = -1;

/// How often somebody has asked for a profile: only the newest counts.
Global<int> questions = 0;

struct SeenProfile {
    MetaID player;
    std::shared_ptr<const MetaProfilePeek> profile;
    double time = 0; ///< a real one, in seconds
};
/// Who goes to and fro between some players needn't wait each time. The newest is the last.
Global<std::vector<SeenProfile>> seenProfiles;
const ProfileResetRegistration forget([] { seenProfiles->clear(); });

/// Null if it can't be had.
Task<std::shared_ptr<const MetaProfilePeek>> Fetch(MetaID player)
{
    constexpr double lifetime = 60; // In seconds.
    constexpr std::size_t capacity = 10;

    // Old entries go before the search, so whatever it finds is at most a minute old. It is real
    // time: a profile fetched at second 100 still serves at 160, but not at 161.
    std::erase_if(*seenProfiles, [](const SeenProfile& each) { return Time::RealtimeSinceStart() - each.time > lifetime; });
    const bool isOwn = player == ProfileManager::Instance()->GetAnalID(); // Perhaps he has just changed something.
    const auto seen = std::ranges::find(*seenProfiles, player, &SeenProfile::player);
    if (seen != seenProfiles->end() && !isOwn)
        co_return seen->profile;

    const UIHelper::ServerWaitScope wait(usualDelay);
    const auto reply = co_await Replied(RequestPeekProfile(player));
    if (reply.outcome == Outcome::Declined)
        TellThatDeclined();
    if (reply.outcome != Outcome::Done || !reply.result)
        co_return nullptr;
    auto profile = std::make_shared<const MetaProfilePeek>(std::move(*reply.result));
    // There may be an entry already: the player's own, which is fetched anew each time, or one
    // from a second request that ran during the wait. Two for one player would let the search find
    // the older.
    std::erase_if(*seenProfiles, [&](const SeenProfile& each) { return each.player == player; });
    // The first is the one fetched longest ago, as new ones go to the end. So the list never grows
    // beyond ten.
    if (seenProfiles->size() == capacity)
        seenProfiles->erase(seenProfiles->begin());
    seenProfiles->push_back({player, profile, Time::RealtimeSinceStart()});
    co_return profile;
}

} // namespace

bool ModalDialog_ProfileView::GetCanViewPlayer(std::int32_t role)
{
    // Staff see everybody, others only those who aren't staff. The temporary profile carries just
    // the role, so that IsStaff decides for both sides.
    return ProfileManager::Instance()->GetProfile().IsStaff() || !Profile{.role = role}.IsStaff();
}

Task<> ModalDialog_ProfileView::ShowPlayer(MetaID player, LoadoutPanelType view, ThemeManager::Theme theme, std::string weapon)
{
    if (!player.Valid())
        co_return;
    // If question 4 still waits when 5 is asked, the reply to 4 finds 5 in the counter and opens
    // nothing. ShowCartel counts in the same way, so a cartel asked for later also wins over a
    // player. An invalid id returns before this and leaves a waiting question in force.
    const int question = ++*questions;
    const std::shared_ptr<const MetaProfilePeek> profile = co_await Fetch(player);
    if (profile && question == *questions && GetCanViewPlayer(profile->role))
        co_await Open(XUIProfileView_Player::Payload{.profile = profile,
                                                     .profileIsPlayer = player == ProfileManager::Instance()->GetAnalID(),
                                                     .dataType = view,
                                                     .theme = theme,
                                                     .weaponFID = std::move(weapon)});
}

Task<> ModalDialog_ProfileView::ShowCartel(MetaID cartel, bool showLimitedPlays, std::string firstColumn)
{
    if (!cartel.Valid())
        co_return;
    const int question = ++*questions;
    const CartelPtr known = co_await CartelDataManager::Instance()->Fetch(cartel);
    if (known && question == *questions)
        co_await Open(XUIProfileView_Cartel::Payload{
            .cartelID = cartel, .showLimitedPlays = showLimitedPlays, .firstColumn = std::move(firstColumn)});
}

Task<> ModalDialog_ProfileView::Open(View view)
{
    auto* open = FindOpen<ModalDialog_ProfileView>();
    // A dialog that is already closing would take the new view with it, so it gets no more; a new
    // one opens instead.
    if (open && !open->isLeaving) {
        open->views.push_back(std::move(view));
        open->ShowTop();
        co_return;
    }
    co_await Await<ModalDialog_ProfileView>(&UIPrefabContainer::prefabDialogProfileView, {std::move(view)},
                                            {.fader = DialogBasePayload::FaderType::None,
                                             .ignoreBackgroundClick = true,
                                             .autoDetectUIFader = false,
                                             .autoDetectUIScaler = false});
}

void ModalDialog_ProfileView::Populate()
{
    views = {payload.view};
    ShowTop();
}

void ModalDialog_ProfileView::OnShowComplete()
{
    ModalDialogPrefabBase::OnShowComplete();
    HideWorld(RewardStage::hiddenLayers);
}

void ModalDialog_ProfileView::OnPreHide()
{
    // Set before the base class begins to hide, so that Open no longer adds views from here on.
    isLeaving = true;
    ModalDialogPrefabBase::OnPreHide();
}

void ModalDialog_ProfileView::OnHideComplete()
{
    // Both, whichever was shown: a player's view also has to put away its figure and stop its
    // timer.
    playerUI->Hide();
    cartelUI->Hide();
    ModalDialogPrefabBase::OnHideComplete();
}

void ModalDialog_ProfileView::ShowTop()
{
    // Needs at least one view. Populate provides the first, and Pop never removes the last.
    const auto close = Bind<&ModalDialog_ProfileView::Pop>(this);
    if (const auto* player = std::get_if<XUIProfileView_Player::Payload>(&views.back())) {
        cartelUI->Hide();
        playerUI->Show(*player, close);
    } else {
        playerUI->Hide();
        cartelUI->Show(std::get<XUIProfileView_Cartel::Payload>(views.back()), close);
    }
}

void ModalDialog_ProfileView::Pop()
{
    if (IsBusy())
        return;
    // The last view stays in the list while the dialog closes. With a member on his cartel, the
    // first click removes the member and shows the cartel again, and the second closes the dialog.
    if (views.size() < 2) {
        HideI();
        return;
    }
    views.pop_back();
    ShowTop();
}

#include "frontend/profiles/ModalDialog_ProfileView.described.h"
