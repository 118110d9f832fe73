// MetaPvP.h: what the server tells of a match: its lobby, who takes part, and who has shot at whom.
#pragma once

#include <array>
#include <memory>

#include "flow/sessions/ReplicaKey.h"
#include "pvp/lobby/PVPClientData.h"
#include "server/MetaID.h"
#include "server/ServerTime.h"

enum class MetaPvPType : std::int32_t { Team = 0, TimedTeam = 1, OnboardingBot = 3, CampaignBot = 4 };
enum class MetaPvPState : std::int32_t { Waiting = 0, Playing = 1, Finished = 2 };
enum class MetaPvPShotType : std::int32_t { Undefined = 0, Miss = 1, Hit = 2, Kill = 3, HitDecoy = 4 };
enum class MetaPvPProfileState : std::int32_t { Undefined = 0, Active = 1, Killed = 2, Inactive = 3, Kicked = 4 };

/// Where a shot has hit, and how hard, in one number.
struct PvPShotData {
    std::uint8_t boneID = 0; ///< as CharacterSkinInstance::BoneID has it
    std::uint8_t hitRegion = 0;
    std::uint8_t damage = 0;

    static PvPShotData Unpack(std::int32_t data);
    std::int32_t Pack() const { return boneID | hitRegion << 8 | damage << 16; }
};

struct MetaPvPShot {
    REFLECTED(MetaPvPShot)

    KEY("Time") ServerTime time;
    KEY("Index") std::int32_t shooterSeat = -1;
    KEY("Index2") std::int32_t targetSeat = -1;
    KEY("Data") std::int32_t data = 0;
    KEY("Type") MetaPvPShotType type = MetaPvPShotType::Undefined;

    PvPShotData GetData() const { return PvPShotData::Unpack(data); }
    int HitRegion() const { return GetData().hitRegion; }
};

/// A shot as its shooter's game tells the server of it.
struct MetaPvPShotRequest {
    REFLECTED(MetaPvPShotRequest)

    KEY("Time") std::string time; ///< in milliseconds since 1970
    KEY("Round") std::int32_t round = 0;
    KEY("Index") std::int32_t targetSeat = -1;
    KEY("Data") std::int32_t data = 0;
    KEY("Type") MetaPvPShotType type = MetaPvPShotType::Undefined;
};

using SeatKey = ReplicaKey; // The function of that name hides it below.

/// A seat: who takes part.
struct MetaPvPProfile {
    REFLECTED(MetaPvPProfile)

    KEY("PID") MetaID profileID; ///< that of ProfileManager::GetAnalID; not valid for a bot
    KEY("Updated") ServerTime updated;
    KEY("Data") std::string data; ///< the next four: what his game tells the others
    KEY("Data2") std::string data2;
    KEY("Data3") std::string data3;
    KEY("Data4") std::string data4;
    KEY("Pos") std::int32_t pos = 0;          ///< the server's choice among the places where players may stand
    KEY("Rot") std::array<float, 2> rot = {}; ///< where he looks, in degrees: to the side, and up or down
    KEY("Team") std::int32_t team = 0;
    KEY("State") MetaPvPProfileState state = MetaPvPProfileState::Undefined;
    KEY("Kills") std::int32_t kills = 0;
    KEY("Deaths") std::int32_t deaths = 0;
    KEY("Trophy") std::int32_t trophy = 0; ///< before the match
    KEY("LBStanding") std::int32_t lbStanding = 0;
    KEY("Streaks") std::int32_t streaks = 0;
    KEY("CartelName") MetaUTF8String cartelName;
    KEY("CartelIcon") std::int32_t cartelIcon = 0;
    KEY("CrownBits") std::int64_t crownBits = 0;
    KEY("VIPSub") std::int32_t vipSub = 0;
    KEY("Level") std::int32_t level = 0;
    KEY("XP") std::int64_t xp = 0;

    // What his game has told, read when the record arrived. Nothing if it was nothing sound.
    TRANSIENT std::optional<PVPClientData> clientData;
    TRANSIENT std::optional<PVPClientData2> clientData2;
    TRANSIENT std::optional<PVPClientData3> clientData3;
    TRANSIENT SeatKey replicaKey; ///< whose seat it is

    bool IsBot() const { return !profileID.Valid(); }
    /// Whether it's the player of this device.
    bool IsMe() const;
    const SeatKey& ReplicaKey() const { return replicaKey; }
    bool VIPMember() const { return vipSub != 0; }

    // ---- Of the client data. Empty, or 0, without them

    std::string ClientName() const { return clientData ? clientData->name.text : ""; }
    int Health() const { return clientData ? clientData->health : 0; }
    PVPSessionBuffs Buffs() const { return clientData ? clientData->buffs : PVPSessionBuffs(); }
    std::vector<std::string> ClientAssets() const { return clientData ? clientData->assetIDs : std::vector<std::string>(); }
    std::string ClientWeaponID() const { return clientData ? clientData->weaponID : ""; }
    std::string ClientWeaponSkinID() const { return clientData ? clientData->weaponSkinID : ""; }
    std::string ClientAnalID() const { return clientData ? clientData->publicID : ""; }
    std::string ClientAnalClanID() const { return clientData ? clientData->clanID : ""; }
    std::string ClientBulletSkinIDWithDefault() const;
    bool ClientHasMedals() const;
    /// Also of a bot.
    std::string CartelName() const { return IsBot() ? ClientAnalClanID() : cartelName.text; }
    std::optional<DateTime> MatchSyncTime() const;
    /// The place, of so many, at which somebody stands who was put to lobbyPos of his team.
    int RemappedSpawnID(int numSpawnPoints, int teamSize, int lobbyPos) const;
};

struct MetaPvPSearch {
    REFLECTED(MetaPvPSearch)

    KEY("UID") std::string uid; ///< the match's key, a blank, and what only the seat knows that has asked
    KEY("CreateTime") ServerTime createTime;
    KEY("UpdateTime") ServerTime updateTime;
    KEY("Type") MetaPvPType type = MetaPvPType::Team;
    KEY("NTeams") std::int32_t numTeams = 0;
    KEY("NMembers") std::int32_t numMembers = 0; ///< of each team
    KEY("Map") std::int32_t map = 0;             ///< that of PVPMatchDefinition::MatchMap
    KEY("State") MetaPvPState state = MetaPvPState::Waiting;
    KEY("Round") std::int32_t round = 0; ///< how many are over
    KEY("StartTime") ServerTime startTime;
    KEY("Profiles") std::vector<MetaPvPProfile> profiles; ///< who has made the lobby is the first
    KEY("Shots") std::vector<MetaPvPShot> shots;

    bool Is1v1() const { return numMembers == 1 && numTeams == 2; }
    bool HasKillShot() const;
    /// Null for a seat that doesn't exist.
    const MetaPvPProfile* Seat(int index) const;
    /// The first who is this player, and the first who isn't; -1 if there is none.
    int MySeat() const;
    int OpponentSeat() const;
    int FindSeat(const ReplicaKey& key) const;

    /// Reads the client data of all seats, as happens by itself with a record that arrives.
    void OnAfterDeserialize();
};
