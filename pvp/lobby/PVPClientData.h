// PVPClientData.h: what the players' games tell each other in a match. The server hands these texts on, and reads none of them.
//
// So whatever arrives was written by somebody else's device. Each class reads its text by Read, which gives nothing for one that isn't
// sound as a whole.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cards/buffs/BuffManager.h"
#include "core/UnixTime.h"
#include "engine/Math.h"
#include "server/MetaUTF8String.h"

/// Who somebody is, and what he has taken along: told once, as he joins.
struct PVPClientData {
    REFLECTED(PVPClientData)

    static constexpr std::uint8_t flags_botmask = 15;

    KEY("f") std::uint8_t flags = 0;
    KEY("a") std::vector<std::string> assetIDs; ///< of which his looks are made
    KEY("n") MetaUTF8String name;
    KEY("b") PVPSessionBuffs buffs;
    KEY("w") std::string weaponID;
    KEY("y") std::string publicID; ///< that of ProfileManager::InviteID; "BOT" for bots
    KEY("c") std::string clanID;   ///< for bots, the clan's name
    KEY("s") std::string bulletSkinID;
    KEY("o") std::string weaponSkinID;
    KEY("h") std::int32_t health = 0;

    /// 0 for people.
    int BotID() const { return flags & flags_botmask; }
    void SetBotID(int id) { flags = static_cast<std::uint8_t>(id) & flags_botmask; }

    static std::optional<PVPClientData> Read(std::string_view json);
    std::string ToJson() const;
};

/// What somebody's scope has done since his last message, and when he was ready.
struct PVPClientData2 {
    REFLECTED(PVPClientData2)

    KEY("si") std::vector<std::int32_t> scopeSeats; ///< over whom it has passed; the next four lists belong to it
    KEY("sr") std::vector<std::int32_t> scopeRounds;
    KEY("sx") std::vector<float> scopeX; ///< from his head to where the scope pointed, in metres
    KEY("sy") std::vector<float> scopeY;
    KEY("sz") std::vector<float> scopeZ;
    KEY("ss") bool scopeZoomed = false;
    KEY("rs") std::int32_t renderState = 0; ///< of his figure: 0 for not told, 1 hidden, 2 shown
    KEY("st") std::string matchSyncTime;    ///< in ticks, of which a second has ten millions, from the beginning of the year 1

    void AddScopeOver(int seat, int round, Vector3 distance);
    /// Nothing if the scope hasn't passed over that seat in that round.
    std::optional<Vector3> FindScopeOver(int seat, int round) const;
    void SetRender(bool isShown) { renderState = isShown ? 2 : 1; }
    void AddMatchSync(DateTime time);
    std::optional<DateTime> MatchSyncTime() const;

    static std::optional<PVPClientData2> Read(std::string_view json, std::size_t seats);
    std::string ToJson() const;
};

/// Something that a player says to another one by a picture.
struct PVPTauntEvent {
    int id = 0;
    int idx = 0; ///< the seat of whom it is for
    DateTime time;
};

/// A step of somebody who rides along a path.
struct SplineFollowData {
    int id = 0;
    float a = 0, b = 0, c = 0;
};

struct PVPClientData3 {
    REFLECTED(PVPClientData3)

    KEY("s") std::int32_t sequence = 0; ///< grows with each that a device makes, so that others take it once
    KEY("i") std::vector<std::int32_t> tauntIDs;
    KEY("r") std::vector<std::int32_t> tauntSeats;
    KEY("t") std::vector<std::int64_t> tauntTimes; ///< in seconds since 1970
    KEY("f") std::vector<std::int32_t> splineOwners;
    KEY("p") std::vector<std::int32_t> splineIDs;
    KEY("a") std::vector<float> splineA;
    KEY("b") std::vector<float> splineB;

    /// With the next sequence number of this device.
    static PVPClientData3 Make();
    void AddTaunts(const std::vector<PVPTauntEvent>& taunts);
    std::vector<PVPTauntEvent> GetTaunts() const;
    void SetSplineFollow(int ownerSeat, const SplineFollowData& data);

    static std::optional<PVPClientData3> Read(std::string_view json, std::size_t seats);
    std::string ToJson() const;
};
