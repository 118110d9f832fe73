/*
 * Answers questions about the seats and shots of a match record. OnAfterDeserialize must have run
 * first: it reads the texts of the clients and sets the keys on which FindSeat and the client
 * getters rest. A seat is named by its index in profiles, with -1 for none.
 */
#include "pvp/lobby/MetaPvP.h"

#include <algorithm>
#include <cmath>

#include "player/ProfileManager.h"

PvPShotData PvPShotData::Unpack(std::int32_t data)
{
    // The lowest byte is the bone, the next the region, the third the damage; the highest is
    // dropped. So 3277317, which is 50 * 65536 + 2 * 256 + 5, gives bone 5, region 2 and damage
    // 50.
    return {static_cast<std::uint8_t>(data), static_cast<std::uint8_t>(data >> 8), static_cast<std::uint8_t>(data >> 16)};
}

// ---- A seat

bool MetaPvPProfile::IsMe() const
{
    return !IsBot() && profileID == ProfileManager::Instance()->GetAnalID();
}

std::string MetaPvPProfile::ClientBulletSkinIDWithDefault() const
{
    return clientData && !clientData->bulletSkinID.empty() ? clientData->bulletSkinID : "bltskinDefault";
}

bool MetaPvPProfile::ClientHasMedals() const
{
    return std::ranges::any_of(ClientAssets(), [](const std::string& id) { return id.starts_with("skPropMedal"); });
}

std::optional<DateTime> MetaPvPProfile::MatchSyncTime() const
{
    return clientData2 ? clientData2->MatchSyncTime() : std::nullopt;
}

int MetaPvPProfile::RemappedSpawnID(int numSpawnPoints, int teamSize, int lobbyPos) const
{
    // Neither numSpawnPoints nor teamSize may be 0. With 8 points, teams of 2, lobbyPos 3 and pos
    // 5 it is (1 + 10) % 8 = 3; a pos of 261 gives 3 again, plus 8 * (261 / 256) = 8, so 11.
    return (lobbyPos % teamSize + teamSize * pos) % numSpawnPoints + numSpawnPoints * (pos / 256);
}

// ---- The lobby

bool MetaPvPSearch::HasKillShot() const
{
    return std::ranges::find(shots, MetaPvPShotType::Kill, &MetaPvPShot::type) != shots.end();
}

const MetaPvPProfile* MetaPvPSearch::Seat(int index) const
{
    // Takes the -1 that the searches below give for nobody, and answers null.
    return index >= 0 && static_cast<std::size_t>(index) < profiles.size() ? &profiles[static_cast<std::size_t>(index)] : nullptr;
}

int MetaPvPSearch::MySeat() const
{
    const auto found = std::ranges::find_if(profiles, &MetaPvPProfile::IsMe);
    return found == profiles.end() ? -1 : static_cast<int>(found - profiles.begin());
}

int MetaPvPSearch::OpponentSeat() const
{
    const auto found = std::ranges::find_if_not(profiles, &MetaPvPProfile::IsMe);
    return found == profiles.end() ? -1 : static_cast<int>(found - profiles.begin());
}

int MetaPvPSearch::FindSeat(const ReplicaKey& key) const
{
    const auto found = std::ranges::find(profiles, key, &MetaPvPProfile::ReplicaKey);
    return found == profiles.end() ? -1 : static_cast<int>(found - profiles.begin());
}

void MetaPvPSearch::OnAfterDeserialize()
{
    for (MetaPvPProfile& profile : profiles) {
        profile.clientData = PVPClientData::Read(profile.data);
        profile.clientData2 = PVPClientData2::Read(profile.data2, profiles.size());
        profile.clientData3 = PVPClientData3::Read(profile.data3, profiles.size());
        // Needs clientData from above: bots have no valid profile ID, so the number in their data
        // tells them apart. If that couldn't be read, it is 0.
        profile.replicaKey = {profile.profileID, profile.IsBot() && profile.clientData ? profile.clientData->BotID() : 0};
        for (float& angle : profile.rot)
            if (!std::isfinite(angle))
                angle = 0;
    }
}

#include "pvp/lobby/MetaPvP.described.h"
