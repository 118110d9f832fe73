/*
 * Packs each wish for a match into one named request, as a list of texts and, where needed, a list
 * of numbers, and returns the handle to wait for. The entries carry no names, so their position is
 * their meaning, and an order changed here must change for the receiver too. The lobby doesn't
 * come back through these functions: a registered handler reads it into pvpSearch, which all
 * callers share.
 */
#include "pvp/lobby/PvPRequests.h"

#include "data/ZubJson.h"
#include "engine/NumberText.h"
#include "player/MissionRequests.h"
#include "player/ProfileRegistration.h"

using Texts = CardMessage::Texts;
using Numbers = CardMessage::Numbers;

namespace
{

// Makes a new constant object and swaps the pointer, so code that still holds the former lobby
// goes on reading an unchanged one.
const ResponseRegistration lobbyLine(MetaMessageResponseID::ResponsePvP, [](const JsonValue& line) {
    pvpSearch = std::make_shared<const MetaPvPSearch>(ReadRecord<MetaPvPSearch>(line));
});
const ProfileResetRegistration forget([] { pvpSearch = nullptr; });

template<class T>
std::string Write(const T& value)
{
    return ZubJson::ToJson(value, ZubJson::JsonLib::MapperJson);
}

// Gives five texts: the uid, then the four of the client in their order.
Texts After(std::string uid, PvPClientTexts clientData)
{
    Texts texts{std::move(uid)};
    std::ranges::move(clientData, std::back_inserter(texts));
    return texts;
}

// Gives eight texts. Rotation and shots stand between the second and the third client text, and
// the shots keep their place even if there are none, so that the last two don't shift.
std::shared_ptr<RequestHandle> SendUpdate(const char* type, std::string uid, PvPClientTexts data, std::array<float, 2> rot,
                                          const std::vector<MetaPvPShotRequest>& shots)
{
    return SendRequest(type, {.s = Texts{std::move(uid), std::move(data[0]), std::move(data[1]), ToText(rot[0]), ToText(rot[1]),
                                         Write(shots), std::move(data[2]), std::move(data[3])}});
}

} // namespace

std::shared_ptr<RequestHandle> RequestPvPFind(const PvPFindWish& wish, PvPClientTexts clientData)
{
    // No uid leads the texts here. The numbers don't follow the order of PvPFindWish: modes comes
    // sixth, and energy before locked.
    return SendRequest("PvPFind", {.s = Texts(clientData.begin(), clientData.end()),
                                   .i = Numbers{static_cast<std::int32_t>(wish.type), wish.map, wish.numTeams, wish.numMembers, wish.create,
                                                wish.modes, wish.energy, wish.locked}});
}

std::shared_ptr<RequestHandle> RequestPvPJoin(std::string uid, PvPClientTexts clientData, std::int32_t energy, bool bot)
{
    // The numbers go as bot, then energy, the reverse of the parameters.
    return SendRequest("PvPJoin", {.s = After(std::move(uid), std::move(clientData)), .i = Numbers{bot, energy}});
}

std::shared_ptr<RequestHandle> RequestPvPLeave(std::string uid)
{
    return SendRequest("PvPLeave", {.s = Texts{std::move(uid)}});
}

std::shared_ptr<RequestHandle> RequestPvPHeartBeat(std::string uid)
{
    return SendRequest("PvPHeartBeatQ", {.s = Texts{std::move(uid)}});
}

std::shared_ptr<RequestHandle> RequestPvPWatch(std::string uid)
{
    return SendRequest("PvPWatchQ", {.s = Texts{std::move(uid)}});
}

std::shared_ptr<RequestHandle> RequestPvPUpdate(std::string uid, PvPClientTexts clientData, const PvPUpdateWish& wish)
{
    return SendRequest("PvPUpdate", {.s = After(std::move(uid), std::move(clientData)),
                                     .i = Numbers{wish.start, wish.kickIndex, wish.team, wish.coverPoint}});
}

std::shared_ptr<RequestHandle> RequestPvPMatchStart(std::string uid, std::int32_t loseTrophy)
{
    return SendRequest("PvPMatchStart", {.s = Texts{std::move(uid)}, .i = Numbers{loseTrophy}});
}

std::shared_ptr<RequestHandle> RequestPvPMatchInfo(std::string uid, std::string time)
{
    return SendRequest("PvPMatchInfo", {.s = Texts{std::move(uid), std::move(time)}});
}

std::shared_ptr<RequestHandle> RequestPvPMatchUpdate(std::string uid, PvPClientTexts clientData, std::array<float, 2> rot,
                                                     const std::vector<MetaPvPShotRequest>& shots)
{
    return SendUpdate("PvPMatchUpdate", std::move(uid), std::move(clientData), rot, shots);
}

std::shared_ptr<RequestHandle> RequestPvPMatchUpdateQuick(std::string uid, PvPClientTexts clientData, std::array<float, 2> rot,
                                                          const std::vector<MetaPvPShotRequest>& shots)
{
    return SendUpdate("PvPMatchUpdateQ", std::move(uid), std::move(clientData), rot, shots);
}

std::shared_ptr<RequestHandle> RequestPvPMatchRespawn(std::string uid, PvPClientTexts data, std::array<float, 2> rot)
{
    // The order of SendUpdate without the shots, so seven texts: the third client text is the
    // sixth here and the seventh there.
    return SendRequest("PvPMatchRespawn", {.s = Texts{std::move(uid), std::move(data[0]), std::move(data[1]), ToText(rot[0]),
                                                      ToText(rot[1]), std::move(data[2]), std::move(data[3])}});
}

std::shared_ptr<RequestHandle> RequestPvPMatchRestart(std::string uid)
{
    return SendRequest("PvPMatchRestart", {.s = Texts{std::move(uid)}});
}

std::shared_ptr<RequestHandle> RequestPvPMatchEnd(std::string uid, const MetaEndMissionData& data)
{
    // The data is written out at once, so the reference needn't outlive the call.
    return SendRequest("PvPMatchEnd", {.s = Texts{std::move(uid), Write(data)}});
}
