// What this device's players do, and how the server hears of it.
#include "engine/Log.h"
#include "engine/Time.h"
#include "player/ProfileManager.h"
#include "pvp/PVPManager.h"
#include "pvp/lobby/PvPRequests.h"
#include "pvp/match/PVPMatch.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"

// ---- What they do

void PVPMatch::ReplicateLook(const ReplicaKey& key, Vector2 look)
{
    news[key].look = look;
}

void PVPMatch::ReplicateSplineFollow(const ReplicaKey& key, const SplineFollowData& step)
{
    news[key].splineFollow = step;
}

void PVPMatch::ReplicateRenderState(const ReplicaKey& key, bool /*localState*/, bool remoteState)
{
    // Only the last state before a push counts, and without any call the message leaves
    // renderState at 0.
    news[key].renderState = remoteState;
}

void PVPMatch::ReplicateScopeZoomed(const ReplicaKey& from, bool state)
{
    news[from].isScopeZoomed = state;
}

// Keeps the nearest pass per shooter until the next push. A squared length orders distances as the
// length does: 0.3 and 0.4 aside give 0.25, which beats 1 for a whole metre.
void PVPMatch::ReplicateScopeOver(const ReplicaKey& from, const ReplicaKey& to, Vector3 distance)
{
    auto& closest = news[from].scopeOver;
    if (Profile(to) && (!closest || SquaredLength(distance) < SquaredLength(closest->second)))
        closest = {to, distance};
}

void PVPMatch::ReplicateShot(const ReplicaKey& from, const ReplicaKey& to, MetaPvPShotType type, PvPShotData data)
{
    const int target = lobby->FindSeat(to);
    const MetaPvPProfile* shooter = Profile(from);
    // Shots that come after a kill end here quietly, as the kill has cleared canReplicateShots.
    if (target < 0 || !canReplicateShots)
        return;
    if (!shooter || !IsPlayedHere(*shooter) || type < MetaPvPShotType::Miss || type > MetaPvPShotType::Kill) {
        Log::Error(fmt::format("A shot of {} that no server can take", ClientName(from)));
        return;
    }
    news[from].shots.push_back({.time = ProfileManager::EncodeDateTimeUnixNano(ServerClock::GetServerTime()),
                                .round = round,
                                .targetSeat = target,
                                .data = data.Pack(),
                                .type = type});
    if (type == MetaPvPShotType::Kill) {
        // A kill makes the next push due at once. If one is still running, UpdatePush starts the
        // next when that has finished.
        ScheduleNextMatchPush(0);
        canReplicateShots = false;
        hasFiredKillShot |= shooter->IsMe();
    }
    PVPLog(fmt::format("{} fires shot : {}", ClientName(from), static_cast<int>(type)));
}

void PVPMatch::SendTaunt(const ReplicaKey& source, const ReplicaKey& target, int id)
{
    if (const int seat = lobby->FindSeat(target); seat >= 0)
        news[source].taunts.push_back({id, seat, ServerClock::GetServerTime()});
}

// Drops what the push has taken: look, shots, render state and scope pass. Zoom and path steps
// stay because they are told anew each time, and taunts because they may still be waiting for
// unheardUntil.
void PVPMatch::ForgetNews()
{
    for (auto& [key, ofSeat] : news)
        ofSeat = {.isScopeZoomed = ofSeat.isScopeZoomed,
                  .splineFollow = ofSeat.splineFollow,
                  .taunts = std::move(ofSeat.taunts),
                  .unheardUntil = ofSeat.unheardUntil};
}

// ---- How the server hears of it

void PVPMatch::ScheduleNextMatchPush(double seconds)
{
    nextPush = Time::RealtimeSinceStart() + seconds;
}

void PVPMatch::UpdatePush()
{
    if (messages.IsRunning() || Time::RealtimeSinceStart() < nextPush)
        return;
    // The next time is set before the task starts, so that a kill during the push can still bring
    // it forward. The setting is in milliseconds: 500 gives half a second.
    ScheduleNextMatchPush(MetaConstsManager::metaConsts->pvpMatchUpdateFrequency / 1000.0);
    messages = StartTask(&PVPMatch::Push_Async);
}

bool PVPMatch::CanSpeak(const SeatNews& ofSeat)
{
    return Time::RealtimeSinceStart() >= ofSeat.unheardUntil;
}

// After taunts the seat adds no new words for twice the lobby interval, 2 seconds if that is 1,000
// ms. New words would replace these on the server before the other game has asked for them. Later
// taunts wait in the queue.
void PVPMatch::TakeTaunts(SeatNews& ofSeat, PVPClientData3& data)
{
    if (ofSeat.taunts.empty())
        return;
    data.AddTaunts(std::exchange(ofSeat.taunts, {}));
    ofSeat.unheardUntil = Time::RealtimeSinceStart() + 2 * MetaConstsManager::metaConsts->pvpLobbyUpdateFrequency / 1000.0;
}

PVPMatch::SeatMessage PVPMatch::TakeNews(const ReplicaKey& key)
{
    SeatNews& ofSeat = news[key];
    SeatMessage message{.key = key,
                        .uid = GetUID(key),
                        .look = ofSeat.look.value_or(Vector2()),
                        .shots = std::move(ofSeat.shots),
                        .data3 = PVPClientData3::Make()};
    // Kill is the highest type that ReplicateShot lets in, so Miss, Kill, Miss becomes Kill, Miss,
    // Miss, and a look at the front tells whether the message may be quick.
    std::ranges::stable_sort(message.shots, std::greater(), &MetaPvPShotRequest::type); // First who has fallen.
    message.isQuick = message.shots.empty() || message.shots.front().type != MetaPvPShotType::Kill;

    PVPClientData2& data2 = message.data2.emplace();
    // The seat is looked up only now, since the lobby may have changed since the scope passed over
    // it.
    if (ofSeat.scopeOver)
        if (const int seat = lobby->FindSeat(ofSeat.scopeOver->first); seat >= 0)
            data2.AddScopeOver(seat, lobby->round, ofSeat.scopeOver->second);
    data2.scopeZoomed = ofSeat.isScopeZoomed;
    if (ofSeat.renderState)
        data2.SetRender(*ofSeat.renderState);
    if (matchSyncTime)
        data2.AddMatchSync(*matchSyncTime);

    if (!CanSpeak(ofSeat))
        return message;
    // Only a person's message carries path steps, and it carries those of all seats in news, the
    // bots' included.
    if (key.botID == 0)
        for (const auto& [owner, each] : news)
            if (const int seat = lobby->FindSeat(owner); each.splineFollow && seat >= 0)
                message.data3.SetSplineFollow(seat, *each.splineFollow);
    TakeTaunts(ofSeat, message.data3);
    return message;
}

Task<Outcome> PVPMatch::Tell(SeatMessage message)
{
    constexpr int attempts = 2;

    // Without words the server keeps the last ones: the other game may ask less often than this one tells.
    const bool hasWords = !message.data3.tauntIDs.empty() || !message.data3.splineOwners.empty();
    // The first and the fourth text stay empty, which leaves what the server has there.
    const PvPClientTexts texts{"", message.data2 ? message.data2->ToJson() : "", hasWords ? message.data3.ToJson() : ""};
    const std::array<float, 2> rot{message.look.y, message.look.x};
    const bool hasNews = !message.shots.empty() || !message.data3.tauntIDs.empty(); // The rest comes anew with the next message.
    Outcome outcome = Outcome::Declined;
    // Starting as Declined lets the loop begin. Shots and taunts are gone from news by now, so
    // they get a second attempt if declined, with the lobby fetched in between.
    for (int i = 0; i < (hasNews ? attempts : 1) && outcome == Outcome::Declined; ++i) {
        outcome = co_await Ask(message.isQuick ? RequestPvPMatchUpdateQuick(message.uid, texts, rot, message.shots)
                                               : RequestPvPMatchUpdate(message.uid, texts, rot, message.shots));
        if (outcome == Outcome::Declined)
            co_await Ask(RequestPvPWatch(message.uid));
    }
    co_return outcome;
}

// Gathers all messages and clears the news before the first wait. What players do while the
// requests run thus stays for the next push, and the loop over the lobby's profiles is done before
// a reply can replace them.
Task<> PVPMatch::Push_Async()
{
    std::vector<SeatMessage> sent;
    for (const MetaPvPProfile& profile : lobby->profiles)
        if (IsPlayedHere(profile))
            sent.push_back(TakeNews(profile.ReplicaKey()));
    ForgetNews();
    std::ranges::stable_partition(sent, [this](const SeatMessage& each) { return each.key != MyKey(); }); // The player's own comes last.
    // Only the last message can be the player's own, thanks to the partition. This is read before
    // the loop below moves the messages away.
    const bool hasKill = !sent.empty() && sent.back().key == MyKey() && !sent.back().isQuick;
    if (hasKill)
        modes.SetLogicMode(matchMode_missionWaitKillResponse);

    for (SeatMessage& each : sent) {
        if (each.uid.empty()) {
            Log::Error(fmt::format("The server doesn't know the bot {}", each.key.botID));
            continue;
        }
        co_await Tell(std::move(each));
    }
    // The match may have ended during the waits above.
    if (HasEnded())
        co_return;
    UpdateReplicas();
    CheckRoundEnd(hasKill);
}
