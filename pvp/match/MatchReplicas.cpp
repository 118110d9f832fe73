// What the server tells of the others, for the figures that stand for them here.
#include "pvp/match/PVPMatch.h"
#include "pvp/replicas/ReplicaManager.h"

void PVPMatch::UpdateReplicas()
{
    UpdateReplicaLook();
    ProcessReplicaShots();
    ProcessScopes();
}

void PVPMatch::UpdateReplicaLook() const
{
    // rot holds the two angles the other way round than a look takes them, so rot[1] goes first,
    // as in WatchLobby_Async.
    for (const MetaPvPProfile& profile : lobby->profiles)
        if (IPVPReplica* replica = ReplicaManager::Instance()->ReplicaInterface(profile.ReplicaKey()))
            replica->OnDeserializeLook({profile.rot[1], profile.rot[0]});
}

// A shot may still stand in the lobby when this runs again. processedShots remembers its shooter,
// time and type, so it's handed over once at most.
void PVPMatch::ProcessReplicaShots()
{
    const ServerTime start = (roundStart ? roundStart : lobby)->startTime; // The server may count the next round already.
    std::vector<MetaPvPShot> shots;
    for (const MetaPvPShot& shot : lobby->shots)
        if (processedShots.emplace(shot.shooterSeat, shot.time.Time(), shot.type).second && shot.time >= start)
            shots.push_back(shot); // Those of earlier rounds are known from now on, too.
    // Shots of the same time keep the order in which the lobby lists them.
    std::ranges::stable_sort(shots, {}, &MetaPvPShot::time);

    // Goes seat by seat, picks the shots whose given member names the seat, and passes them to its
    // replica in one span. The span refers to a local vector, so it's valid only during the call.
    const auto hand = [&](int MetaPvPShot::* seat, void (IPVPReplica::*take)(std::span<const MetaPvPShot>)) {
        for (int i = 0; i < std::ssize(lobby->profiles); ++i) {
            std::vector<MetaPvPShot> ofSeat;
            std::ranges::copy_if(shots, std::back_inserter(ofSeat), [&](const MetaPvPShot& shot) { return shot.*seat == i; });
            const MetaPvPProfile& profile = lobby->profiles[static_cast<std::size_t>(i)];
            IPVPReplica* replica = ofSeat.empty() ? nullptr : ReplicaManager::Instance()->ReplicaInterface(profile.ReplicaKey());
            if (!replica)
                continue;
            (replica->*take)(ofSeat);
            // Counted only in the pass for the targets, or a shot would count twice.
            if (seat == &MetaPvPShot::targetSeat && !profile.IsMe())
                numEnemyShots += static_cast<int>(ofSeat.size());
        }
    };
    hand(&MetaPvPShot::targetSeat, &IPVPReplica::OnDeserializeShotsReceived);
    hand(&MetaPvPShot::shooterSeat, &IPVPReplica::OnDeserializeShotsTaken);
}

void PVPMatch::ProcessScopes()
{
    const int mySeat = lobby->MySeat();
    IPVPReplica* own = ReplicaManager::Instance()->ReplicaInterface(MyKey());
    for (int i = 0; i < std::ssize(lobby->profiles); ++i) {
        const MetaPvPProfile& profile = lobby->profiles[static_cast<std::size_t>(i)];
        if (i == mySeat || !profile.clientData2)
            continue;
        // Only the local player's replica is told of a scope over his seat, and only if there is
        // one in the lobby's round.
        if (const auto distance = profile.clientData2->FindScopeOver(mySeat, lobby->round); own && distance)
            own->OnDeserializeScopeOver(i, *distance, *this);
        if (IPVPReplica* replica = ReplicaManager::Instance()->ReplicaInterface(profile.ReplicaKey()))
            replica->OnDeserializeScopeZoomed(profile.clientData2->scopeZoomed);
    }
}

// Tells whether the number differs from the last one kept for this key, and keeps it if so: 7, 7,
// 3 gives true, false, true.
bool PVPMatch::IsNewSequence(const ReplicaKey& key, int sequence)
{
    const int* last = sequences.TryGet(key);
    if (last && *last == sequence) // A smaller one comes from who had to begin anew.
        return false;
    sequences[key] = sequence;
    return true;
}
