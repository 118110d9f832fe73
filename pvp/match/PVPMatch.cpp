/*
 * Holds one match between players from the lobby to the end of its mission. What the server
 * replies comes in through Ask, which hands a new lobby to TakeLobby, and from there it reaches
 * the listeners. UpdateMatch drives the modes and the look at silent players, and updateMode
 * decides whether the lobby is watched or the match is pushed. OnMissionStart, OnSessionStart and
 * OnMissionEnd set the flags on which these steps depend. Requests run as coroutines that hold the
 * match by shared_ptr, so it outlives its owner until they are done.
 */
#include "pvp/match/PVPMatch.h"

#include "cards/MissionWords.h"
#include "cards/loadouts/FigureLook.h"
#include "cards/loadouts/MissionBuffs.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "player/ProfileManager.h"
#include "pvp/PVPManager.h"
#include "pvp/lobby/PvPRequests.h"
#include "pvp/match/MatchStage.h"
#include "pvp/replicas/ReplicaManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"

// The match must belong to a shared_ptr before anything calls shared_from_this, so these steps
// can't move into the constructor. TakeLobby gets the lobby the match already has, to fill in the
// names and the start time. A resumed match that is already decided goes straight to its end.
std::shared_ptr<PVPMatch> PVPMatch::Make(Beginning beginning)
{
    const std::shared_ptr<PVPMatch> match(new PVPMatch(std::move(beginning)));
    match->TakeLobby(match->lobby);
    match->RegisterMatchModes();
    match->modes.SetLogicMode(match->isResumed && match->MatchComplete() ? matchMode_missionMatchEndResumed : matchMode_lobby);
    return match;
}

// The lobby is moved out of beginning, so the key, the owner and the round are read from the
// member, which has to be declared before them. Whoever is alone in a new lobby owns it; in a
// resumed match it's seat 0.
PVPMatch::PVPMatch(Beginning beginning)
    : definition(std::move(beginning.definition)), lobby(std::move(beginning.lobby)), matchKey(lobby->uid),
      createTime(beginning.resumed.value_or(ServerClock::GetServerTime())), costOnJoin(beginning.cost),
      isOwner(beginning.resumed ? lobby->MySeat() == 0 : lobby->profiles.size() == 1), isResumed(beginning.resumed.has_value()),
      nextBotID(static_cast<int>(beginning.botUIDs.size()) + 1), round(lobby->round + 1)
{
    // Bots count from 1, as a botID of 0 means a player. Two uids get the ids 1 and 2, and the
    // next bot gets 3.
    for (int id = 1; id < nextBotID; ++id)
        botUIDs[id] = std::move(beginning.botUIDs[static_cast<std::size_t>(id) - 1]);
}

std::vector<std::string> PVPMatch::GetBotUIDs() const
{
    std::vector<std::string> uids;
    for (int id = 1; id < nextBotID; ++id) {
        const std::string* uid = botUIDs.TryGet(id);
        // An id without an entry still takes its place, so the position stays the id minus 1, as
        // the constructor reads it.
        uids.push_back(uid ? *uid : "");
    }
    return uids;
}

// ---- Who takes part

const MetaPvPProfile* PVPMatch::Profile(int team, int member) const
{
    // member counts down only at profiles of that team, as the first test guards the second: 1
    // passes over the first member and returns the next.
    for (const MetaPvPProfile& profile : lobby->profiles)
        if (profile.team == team && member-- == 0)
            return &profile;
    return nullptr;
}

// Stands in where there's no profile, so that functions returning a reference have something
// lasting to refer to.
const ReplicaKey PVPMatch::nobody;

const ReplicaKey& PVPMatch::MyKey() const
{
    const MetaPvPProfile* me = MyProfile();
    return me ? me->ReplicaKey() : nobody;
}

const ReplicaKey& PVPMatch::OpponentKey() const
{
    const MetaPvPProfile* opponent = OpponentProfile1v1();
    return opponent ? opponent->ReplicaKey() : nobody;
}

int PVPMatch::GetTeam(const ReplicaKey& key) const
{
    const MetaPvPProfile* profile = Profile(key);
    return profile ? profile->team : -1;
}

std::string PVPMatch::ClientName(const ReplicaKey& key) const
{
    const std::string* name = clientNames.TryGet(key);
    return name ? *name : "";
}

std::optional<Vector3> PVPMatch::ProfilePosition(int seat) const
{
    const MetaPvPProfile* profile = lobby->Seat(seat);
    SceneObject* figure = profile ? ReplicaManager::Instance()->ReplicaGameObject(profile->ReplicaKey()) : nullptr;
    return figure ? std::optional(figure->GetTransform().GetPosition()) : std::nullopt;
}

int PVPMatch::EmptySlots() const
{
    return std::max(PVPMatchDefinition::NumPlayers() - static_cast<int>(lobby->profiles.size()), 0);
}

// A bot goes by the uid that its own join has brought, and the local player by matchKey.
std::string PVPMatch::GetUID(const ReplicaKey& key) const
{
    if (key.botID != 0) {
        const std::string* uid = botUIDs.TryGet(key.botID);
        return uid ? *uid : "";
    }
    return key == MyKey() ? matchKey : "";
}

TaskHandle PVPMatch::StartTask(Task<> (PVPMatch::*task)())
{
    // Match and function are parameters and not captures: a coroutine copies its parameters into
    // its frame, while captures would go with the temporary lambda at its first pause.
    return PVPManager::Instance()->StartCoroutine([](std::shared_ptr<PVPMatch> match, Task<> (PVPMatch::*function)()) -> Task<> {
        co_await ((*match).*function)();
    }(shared_from_this(), task));
}

// ---- The lobby

void PVPMatch::TakeLobby(Lobby newLobby)
{
    lobby = std::move(newLobby);
    // try_emplace keeps the first name heard, so ClientName still knows a player whom a later
    // lobby no longer lists.
    for (const MetaPvPProfile& profile : lobby->profiles)
        if (const ReplicaKey key = profile.ReplicaKey(); key.Valid() && profile.clientData)
            clientNames.try_emplace(key, profile.ClientName());
    // Set before the broadcast, so that listeners already find the new start time.
    times.Register(MatchTime::Start, lobby->startTime.Time());
    lobbyChanged.Broadcast("lobbyChanged", *this);
}

// Only a reply that is Done replaces the lobby. The caller gets the outcome either way.
Task<Outcome> PVPMatch::Ask(std::shared_ptr<RequestHandle> request)
{
    const Outcome outcome = (co_await Replied(request)).outcome;
    if (outcome == Outcome::Done && *pvpSearch)
        TakeLobby(*pvpSearch);
    co_return outcome;
}

Task<Outcome> PVPMatch::BotJoinLobby(std::vector<std::string> assets, std::string name, std::string clan)
{
    constexpr std::int32_t endless = 1'876'675'392; // No hit leaves it without health: the server decides who has fallen.

    const int id = nextBotID;
    PVPClientData bot{.assetIDs =
                          assets.empty() ? GetGearSkinPartsList(MissionWords::pvpMissionType, {.showCrowns = true}) : std::move(assets),
                      .name = {name.empty() ? fmt::format("BOT : {}", id) : std::move(name)},
                      .weaponID = "weaponRifleR1",
                      .publicID = "BOT",
                      .clanID = std::move(clan),
                      .health = endless};
    bot.SetBotID(id);
    const Outcome outcome = co_await Ask(RequestPvPJoin(matchKey, {bot.ToJson()}, 0, true));
    if (outcome == Outcome::Done) {
        // Ask has just taken the lobby of this join, so its uid is the bot's; the next reply may
        // bring another. The id is used up only on success, so a failed join leaves it to the next
        // bot.
        botUIDs[bot.BotID()] = lobby->uid;
        ++nextBotID;
    }
    co_return outcome;
}

// Check isOwner first: for anyone else this ends in a logic_error and no request is made.
Task<Outcome> PVPMatch::StartMatch()
{
    if (!isOwner)
        throw std::logic_error("Attempt to start match by non lobby owner");
    co_return co_await Ask(RequestPvPUpdate(matchKey, {}, {.start = true}));
}

// The flag comes first, so WatchLobby starts nothing new while the running message is awaited. The
// reply doesn't go through Ask, so the lobby stays as it was.
Task<Outcome> PVPMatch::LeaveMatch()
{
    isCancelled = true;
    co_await WaitForMessages();
    co_return (co_await Replied(RequestPvPLeave(matchKey))).outcome;
}

Task<> PVPMatch::WaitForMessages() const
{
    while (messages.IsRunning())
        co_await NextFrame{};
}

void PVPMatch::WatchLobby()
{
    if (!messages.IsRunning() && !isCancelled && Time::RealtimeSinceStart() >= nextWatch)
        messages = StartTask(&PVPMatch::WatchLobby_Async);
}

Task<> PVPMatch::WatchLobby_Async()
{
    bool hasAsked = false;
    // Holding it also keeps the profiles valid that the loop refers to across each co_await.
    const Lobby known = lobby; // Each reply brings another one.
    for (const MetaPvPProfile& profile : known->profiles) {
        SeatNews* ofSeat = IsPlayedHere(profile) ? news.TryGet(profile.ReplicaKey()) : nullptr;
        if (!ofSeat || ofSeat->taunts.empty() || !CanSpeak(*ofSeat))
            continue;
        PVPClientData3 data = PVPClientData3::Make();
        TakeTaunts(*ofSeat, data);
        hasAsked = true;
        if (co_await Tell({.key = profile.ReplicaKey(),
                           .uid = GetUID(profile.ReplicaKey()),
                           .look = {profile.rot[1], profile.rot[0]},
                           .data3 = std::move(data)}) != Outcome::Done)
            break;
    }
    // Telling a taunt takes the place of the plain request, which is sent only if there was none
    // to tell.
    if (!hasAsked)
        co_await Ask(RequestPvPWatch(matchKey));
    // Counted from the last reply, so a slow server stretches the interval. The setting is in
    // milliseconds: 2000 means 2 seconds.
    nextWatch = Time::RealtimeSinceStart() + MetaConstsManager::metaConsts->pvpLobbyUpdateFrequency / 1000.0;
}

// ---- Its course

void PVPMatch::UpdateMatch()
{
    if (isRestartRaised)
        return;
    if (!isMissionEnded) // The level is being left.
        modes.UpdateController();
    // Asked again, as the modes may have just ended the mission.
    if (!isMissionEnded && Time::RealtimeSinceStart() >= nextKeepAlive)
        UpdateKeepAlive();
    if (updateMode == UpdateMode::Lobby)
        WatchLobby();
    else if (updateMode == UpdateMode::Match && !isMissionEnded)
        UpdatePush();
}

void PVPMatch::OnMissionStart()
{
    InitialiseMissionPerks(MissionWords::pvpMissionType, definition->WeaponType());
    trophies = MatchTrophies::Draw();
    // A resumed match has been announced before. The mission doesn't wait for the reply.
    if (!isResumed)
        PVPManager::Instance()->StartCoroutine([](std::shared_ptr<PVPMatch> match) -> Task<> {
            if (co_await match->Ask(RequestPvPMatchStart(match->matchKey, match->trophies.GetLossChange())) != Outcome::Done)
                PVPManager::DeleteSessionFile(); // The server doesn't know that he plays, so he couldn't go on with it.
        }(shared_from_this()));
    ReplicaManager::Instance()->RegisterReplicator(shared_from_this());
    isMissionStarted = true;
}

void PVPMatch::OnSessionStart()
{
    ScheduleNextMatchPush(MetaConstsManager::metaConsts->pvpMatchUpdateFrequency / 1000.0);
    // Only the first session can find a decided match still in the lobby mode, so isSessionStarted
    // is set at the very end.
    if (MatchComplete() && !isSessionStarted && IsInMode(matchMode_lobby))
        modes.SetLogicMode(matchMode_missionMatchEndResumed);
    if (isMissionStarted && !MatchComplete())
        modes.SetLogicMode(matchMode_missionIntro);
    isSessionStarted = true;
}

void PVPMatch::OnMissionEnd()
{
    ReplicaManager::Instance()->RemoveReplicator(*this);
    ReplicaManager::Instance()->ReleaseReplicas();
    isMissionStarted = false;
    isMissionEnded = true;
}

void PVPMatch::UpdateKeepAlive()
{
    constexpr std::chrono::milliseconds ownLimit{22'500};
    constexpr double interval = 0.5; // Between two looks, in seconds.

    nextKeepAlive = Time::RealtimeSinceStart() + interval;
    const MetaPvPProfile* me = MyProfile();
    if (!me || me->updated.AbsSpanFromServer() > ownLimit) // It's this device that is behind.
        return;
    for (const MetaPvPProfile& profile : lobby->profiles) {
        const ReplicaKey& key = profile.ReplicaKey();
        const ServerTime::Span silence = profile.updated.AbsSpanFromServer();
        // Goes on only if the silence contradicts what disconnected says, so a loss or a return is
        // told once. At exactly patience nothing changes.
        if (profile.IsMe() || profile.IsBot() || silence == patience || disconnected.contains(key) == (silence > patience))
            continue;
        if (silence > patience) {
            disconnected.insert(key);
            ++numDisconnects;
        } else {
            disconnected.erase(key);
        }
        if (MetaConstsManager::metaConsts->pvpShowDisconnectNotifications)
            MatchStage::connectionChanged->Broadcast("connectionChanged", *this, ClientName(key), silence < patience);
    }
}

std::optional<int> PVPMatch::GetSecondsToReturn() const
{
    constexpr std::chrono::seconds usual{5}; // Longer than any message takes.

    // There's nobody to wait for outside of play, or if the other one is a bot or has left.
    const MetaPvPProfile *me = MyProfile(), *opponent = OpponentProfile1v1();
    if (!MatchPlayModeActive() || !me || !opponent || opponent->IsBot() || opponent->state == MetaPvPProfileState::Inactive)
        return std::nullopt;
    // Compared with this player, as it may be his own line that is down. Between two rounds neither of them tells anything.
    const auto silence = me->updated.Time() - std::max(opponent->updated.Time(), times.Get(MatchTime::IntroEnd));
    if (silence < usual)
        return std::nullopt;
    // Rounded up, and not below 0: with a patience of 30 seconds, a silence of 12.4 leaves 17.6,
    // which gives 18.
    return std::max(static_cast<int>(std::chrono::ceil<std::chrono::seconds>(patience - silence).count()), 0);
}

void PVPMatch::PVPLog(std::string_view text) const
{
    // Leaves before any text is put together, so a call costs little while logging is off.
    if (!PVPManager::LoggingEnabled())
        return;
    const auto describe = [this](const MetaPvPProfile* profile) {
        return profile ? fmt::format("{} {}K:{} D:{}", profile->ClientName(), profile->IsMe() && isOwner ? "[O] " : "", profile->kills,
                                     profile->deaths)
                       : std::string("?");
    };
    Log::Info(fmt::format("[PVP][M] : {} : {} : R:{} : {} -> {} ... {}", ServerTime(ServerClock::GetServerTime()).SendString(),
                          CommonMatchKey(), round, describe(MyProfile()), describe(OpponentProfile1v1()), text));
}
