/*
 * Takes a player from the wish to play an event to the mode or dialog where that happens.
 * OpenEvent loads the level if the event has missions, then reads its phase and his participation.
 * A preview ends with the rules, a live event passes the cartel checks of OpenLive, and live and
 * finished ones end in Enter, which picks the way by type. The flag isOpening spans all of this.
 * The steps are coroutines and the profile can become invalid while they wait, so IsCutOff is
 * asked again after server requests.
 */
#include "frontend/events/EventEntry.h"

#include "analytics/AnalyticsDataManager.h"
#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "cards/buffs/BuffManager.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "engine/Log.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/events/EventMissionManager.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/events/Participation.h"
#include "frontend/events/TimePreference.h"
#include "frontend/events/map/ModalDialog_EventPinInfo.h"
#include "frontend/events/points/ModalDialog_PointsEvent.h"
#include "frontend/map/MissionRoad.h"
#include "frontend/raids/RaidFound.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "player/ProfileManager.h"
#include "pvp/PVPManager.h"
#include "pvp/match/PVPMatch.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"

using State = EventItem::ActiveState;
using Type = LeaderboardEventType;

namespace
{

Global<bool> isOpening = false;

/// While it lives no other event opens.
struct Opening {
    // Sets the flag without testing it, so whoever makes one must first have seen it false. A
    // second one would clear the flag at its end while the first still lives.
    Opening() { isOpening = true; }
    ~Opening() { isOpening = false; }
    // A copy would clear the flag when it dies, with the original still on its way.
    Opening(const Opening&) = delete;
    Opening& operator=(const Opening&) = delete;
};

bool HasMissions(const EventItem& event)
{
    // OpenEvent loads content for these types and Enter sends them to the mode eventMission, so a
    // type added here gets both.
    return event.type == Type::KillCount || event.type == Type::RaidBoss;
}

/// He goes on without what the server has declined, but not once the line has broken or the game boots anew.
bool IsCutOff()
{
    return !ProfileManager::ProfileValid();
}

// ---- What he lacks

Task<bool> Tell(const char* prompt, const char* button = "ButtonText")
{
    // The prompt is a suffix: "_XP" gives the key "TX_DIALOG_EventCartelRequirement_Prompt_XP",
    // and "" the plain one. The player can press the button or go back, and ExplainCartel acts on
    // which of them it was.
    return ModalDialog_GenericConfirmation::Ask({.title = "TX_DIALOG_EventCartelRequirement_Title",
                                                 .prompts = {std::string("TX_DIALOG_EventCartelRequirement_Prompt") + prompt},
                                                 .positivePrompt = std::string("TX_DIALOG_EventCartelRequirement_") + button,
                                                 .fader = DialogBasePayload::FaderType::Dark,
                                                 .layout = ModalDialog_GenericConfirmation::Layout::OneButtonPositiveWithBackAction});
}

/// Of an event that is on. Who has no cartel comes to where he finds one: if not for this event, then for the next.
Task<> ExplainCartel(LiveEvent event)
{
    const bool isStrict = !MetaConstsManager::metaConsts->leaderboardsEvent_ModCartelReq190122 || event->type == Type::ClanChest;
    // clanHop goes before strictness. A ClanChest without it gets the plain prompt even if the
    // constant is on, while another type then gets "_CartelReq190122".
    const char* prompt = event->clanHop ? "_ClanHopEnabled" : isStrict ? "" : "_CartelReq190122";
    if (CartelHelpers::GetIsPlayerCartelValid())
        co_await Tell(prompt);
    else if (co_await Tell(prompt, "FindButtonText"))
        MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage::Cartel);
}

/// What he plays won't count. Now and then he is reminded of that.
Task<> WarnOfScoring()
{
    constexpr std::string_view key = "XUIPanelEvent_190122TicksLastWarning";
    const std::chrono::hours pause(MetaConstsManager::metaConsts->leaderboardsEvent_ModCartelReq190122_WarningCooldownHours);
    const DateTime now = ServerClock::GetServerTime();
    // With a pause of 24 hours and a warning at 10:00, the next can come from 10:00 the following
    // day.
    if (ReadTimePreference(key) + pause > now)
        co_return;
    // Written before the dialog opens, so a dialog that is cut short still counts as a reminder.
    WriteTimePreference(key, now);
    co_await Tell("_CartelReq190122Warning");
}

// ---- What has to be loaded

/// False if he doesn't want to download the level now.
Task<bool> LoadContent(LiveEvent event)
{
    const auto match = std::dynamic_pointer_cast<const EventMissionMatchDefinition>(event->GetMatchDefinition());
    // A match of another kind leaves the cast null and ends here too. The stages must not be
    // empty, as front() is called on them below.
    if (!match || match->missionStages.empty()) {
        Log::Error(fmt::format("The event {} has no mission", event->code));
        co_return true; // Its screen has more than that.
    }
    if (!co_await LoadMissions(match->missionRegion))
        co_return false;
    std::shared_ptr<GameSession> session;
    try {
        // The session serves to ask whether content is missing. The first stage stands for the
        // whole event here, even if the player wants another one. Exceptions other than
        // invalid_argument pass on to the caller.
        session = std::make_shared<GameSession>(MissionInstance(match->missionRegion, match->missionUID, match->missionStages.front()));
    } catch (const std::invalid_argument&) {
        Log::Exception(fmt::format("The mission of the event {}", event->code));
        co_return true;
    }
    // The download is offered only if something is missing, and then his answer decides.
    co_return !session->ContentUpdateRequired() || co_await ModalDialog_EventPinInfo::Download(event, session);
}

/// Puts the loadout of these missions in force. He begins with the weapons that he has elsewhere.
Task<> PrepareLoadout(std::string missionType, bool isRaidBoss, bool withSquad)
{
    // The buffs learn of the mission type before the weapons for it are fetched.
    BuffManager::Instance()->RegisterMissionType(missionType, isRaidBoss);
    const UIHelper::ServerWaitScope wait;
    co_await GetEquipWeaponCardAsync(missionType, withSquad);
}

// ---- The ways in

Task<> OpenMatch(LiveEvent event)
{
    // Null if there is no match now or if it is of another kind. Then the rules are all that he
    // gets to see.
    const auto match = std::dynamic_pointer_cast<const PVPMatchDefinition>(event->GetMatchDefinition());
    if (!match) {
        co_await ModalDialog_EventPinInfo::ShowRules(event);
        co_return;
    }
    const std::string type(MissionWords::pvpMissionType);
    if (!co_await LoadMissions(match->missionRegion))
        co_return;
    co_await PrepareLoadout(type, false, false);
    // The weapons are checked after PrepareLoadout, as that may have just equipped them, and not
    // at all once the profile is invalid.
    if (IsCutOff() || !co_await CheckWeapons({.missionType = type, .required = PVPManager::Instance()->MinimumWeaponSpec()}))
        co_return;
    // The transition carries just the event's code, so the match has to be selected before it.
    PVPManager::Instance()->SelectMatch1v1(match->friendlyID);
    MenuController::TransitionToMode(MenuModes::pvp1v1Lobby, MetaID(event->code));
}

Task<> OpenMissions(EventRequest request)
{
    co_await CartelDataManager::Instance()->FetchPlayerCartel();
    if (IsCutOff())
        co_return;
    // Refers into the request, which this coroutine owns. It must not be used once the request has
    // been moved into the transition.
    const LiveEvent& event = request.event;
    co_await PrepareLoadout(std::string(ThemeManager::GetMissionType(event->theme)), event->type == Type::RaidBoss, true);
    if (!IsCutOff())
        MenuController::TransitionToMode(MenuModes::eventMission, std::move(request));
}

Task<> Enter(EventRequest request)
{
    const LiveEvent event = request.event;
    // Types without a mode of their own, such as ClanChest or PointsTarget, give nullopt and end
    // in the points dialog. A mode that isn't registered leads to the rules instead.
    const std::optional<MenuModes> mode = event->type == Type::Arena ? std::optional(MenuModes::arenaMission)
                                          : event->type == Type::PvP ? std::optional(MenuModes::pvp1v1Lobby)
                                          : HasMissions(*event)      ? std::optional(MenuModes::eventMission)
                                                                     : std::nullopt;
    if (!mode) {
        co_await CartelDataManager::Instance()->FetchPlayerCartel(); // Without it the dialog shows what is known.
        if (!IsCutOff())
            ModalDialog_PointsEvent::Show(event);
    } else if (!MenuController::IsRegistered(*mode)) {
        co_await ModalDialog_EventPinInfo::ShowRules(event);
    } else if (event->type == Type::PvP) {
        co_await OpenMatch(event);
    } else if (event->type == Type::Arena) {
        co_await PrepareLoadout(std::string(MissionWords::arenaMissionType), false, false);
        if (!IsCutOff())
            MenuController::TransitionToMode(*mode, MetaID(event->code));
    } else {
        co_await OpenMissions(std::move(request));
    }
}

Task<> OpenLive(EventRequest request)
{
    const LiveEvent event = request.event;
    // The membership has to be here before CheckParticipation. Showcases and events with clanHop
    // don't ask when he joined, so they skip the request.
    if (event->cat == LeaderboardCategory::Cartel && !event->showcase && !event->clanHop && CartelHelpers::GetIsPlayerCartelValid())
        co_await CartelDataManager::Instance()->FetchPlayerCartelMember(); // When he came into it. Without that he may play.
    if (IsCutOff())
        co_return;
    if (!co_await CheckParticipation(event))
        co_return;
    // This is a reminder and no barrier: after it he goes on into the event.
    if (GetParticipation(*event) == Participation::WithoutScoring)
        co_await WarnOfScoring();
    co_await Enter(std::move(request));
}

Task<> OpenPreview(LiveEvent event)
{
    co_await ModalDialog_EventPinInfo::ShowRules(event);
    if (event->cat == LeaderboardCategory::Cartel && !CartelHelpers::GetIsPlayerCartelValid())
        MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage::Cartel); // There is still time to find one.
}

} // namespace

Task<> OpenEvent(LiveEvent event, std::optional<int> stage)
{
    if (!event || isOpening)
        co_return;
    // Lives in the coroutine's frame, so the flag stays set through each wait below and is cleared
    // on every way out, exceptions included. It has to come after the test of the flag, or no
    // event would open.
    const Opening opening;
    if (HasMissions(*event) && !co_await LoadContent(event))
        co_return;
    // Read after the content has loaded, since an event may begin or end during a long download.
    const State state = GetPhase(*event).state;
    if (state != State::Preview && state != State::Live && state != State::Finished)
        co_return;
    // Asked before the phase is looked at, so a blocked player doesn't get the preview either. A
    // finished event skips the cartel checks, as it goes straight to Enter.
    if (GetParticipation(*event) == Participation::Blocked)
        co_await Tell("_XP");
    else if (state == State::Preview)
        co_await OpenPreview(event);
    else if (state == State::Live)
        co_await OpenLive({.event = event, .stage = stage});
    else
        co_await Enter({.event = event, .stage = stage});
}

Task<bool> CheckParticipation(LiveEvent event)
{
    // Read once, so that the result fits what he has been told. If he finds a cartel meanwhile, he
    // has to open the event again.
    const Participation participation = GetParticipation(*event);
    if (participation == Participation::Blocked)
        co_await Tell("_XP");
    else if (!CanPlay(participation))
        co_await ExplainCartel(event);
    co_return CanPlay(participation);
}

Task<std::optional<EventRequest>> HandleRaidBossDiscovery(RaidBossDiscoveryLocation location)
{
    // Taken out at once, so a find is announced a single time, even if it's dropped below because
    // he lost the match or if he declines the fight.
    const std::optional<MetaRBFound> found = std::exchange(*foundRaidBoss, std::nullopt);
    const std::shared_ptr<PVPMatch>& match = PVPManager::Instance()->SessionMatch();
    // Without a match, or one reached from elsewhere than pvp, he doesn't count as having lost.
    const bool hasLost = location == RaidBossDiscoveryLocation::pvp && match && !match->MatchWon();
    const LiveEvent event = LeaderboardManager::Instance()->GetActiveEvent(Type::RaidBoss);
    if (!found || hasLost)
        co_return std::nullopt;
    const std::optional<MetaRBFound> wanted = co_await ShowFoundRaidBoss(*found, event, location);
    if (!wanted)
        co_return std::nullopt;
    const std::optional<RaidBossPack> boss = ExtractRBPack(wanted->rbPack);
    // If the pack can't be read there is no stage, and the request names the event alone.
    co_return EventRequest{.event = event, .stage = boss ? std::optional<int>(boss->slot) : std::nullopt};
}
