// PvPRequests.h: what the game asks of its server for a match. Each reply brings the whole lobby, which is pvpSearch then:
//
//     const auto watch = RequestPvPWatch(uid);
//     co_await watch;
//     if (watch->Acknowledge() == Outcome::Done)
//         Show(**pvpSearch);
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "pvp/lobby/MetaPvP.h"
#include "server/RequestHandle.h"

struct MetaEndMissionData;

/// As the last reply had it. Null until there was one.
inline Global<std::shared_ptr<const MetaPvPSearch>> pvpSearch;

/// In this order they are kept as MetaPvPProfile::data to data4. An empty one leaves what the server has.
using PvPClientTexts = std::array<std::string, 4>;

struct PvPFindWish {
    MetaPvPType type = MetaPvPType::Team;
    std::int32_t modes = 0; ///< these four as PVPMatchDefinition has them
    std::int32_t map = 0;
    std::int32_t numTeams = 2;
    std::int32_t numMembers = 1;
    bool create = false; ///< a lobby of the player's own, in place of one that waits for somebody
    bool locked = false;
    std::int32_t energy = 0; ///< the stake
};
std::shared_ptr<RequestHandle> RequestPvPFind(const PvPFindWish& wish, PvPClientTexts clientData);
std::shared_ptr<RequestHandle> RequestPvPJoin(std::string uid, PvPClientTexts clientData, std::int32_t energy, bool bot);
std::shared_ptr<RequestHandle> RequestPvPLeave(std::string uid);
std::shared_ptr<RequestHandle> RequestPvPHeartBeat(std::string uid);
std::shared_ptr<RequestHandle> RequestPvPWatch(std::string uid);

/// -1 leaves something as it is.
struct PvPUpdateWish {
    bool start = false; ///< the match begins
    std::int32_t kickIndex = -1;
    std::int32_t team = -1;
    std::int32_t coverPoint = -1;
};
std::shared_ptr<RequestHandle> RequestPvPUpdate(std::string uid, PvPClientTexts clientData, const PvPUpdateWish& wish);

/// By how much the player's buffs change what a defeat costs him.
std::shared_ptr<RequestHandle> RequestPvPMatchStart(std::string uid, std::int32_t loseTrophy);
/// When the first round begins, in milliseconds since 1970.
std::shared_ptr<RequestHandle> RequestPvPMatchInfo(std::string uid, std::string time);

/// What a seat has done. The rotation is that of MetaPvPProfile::rot.
std::shared_ptr<RequestHandle> RequestPvPMatchUpdate(std::string uid, PvPClientTexts clientData, std::array<float, 2> rot,
                                                     const std::vector<MetaPvPShotRequest>& shots);
/// What a seat has done, if that may come late.
std::shared_ptr<RequestHandle> RequestPvPMatchUpdateQuick(std::string uid, PvPClientTexts clientData, std::array<float, 2> rot,
                                                          const std::vector<MetaPvPShotRequest>& shots);
std::shared_ptr<RequestHandle> RequestPvPMatchRespawn(std::string uid, PvPClientTexts clientData, std::array<float, 2> rot);
/// The next round.
std::shared_ptr<RequestHandle> RequestPvPMatchRestart(std::string uid);
std::shared_ptr<RequestHandle> RequestPvPMatchEnd(std::string uid, const MetaEndMissionData& data);
