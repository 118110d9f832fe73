// Testers say whether players find raid bosses, and how the wheel turns.
#include "standin/messages/FoundBossMessages.h"

#include "frontend/raids/RaidSlots.h"
#include "standin/AdvertRegistration.h"
#include "standin/CardRules.h"
#include "standin/StandIn.h"
#include "standin/messages/RaidBosses.h"

namespace
{

void TellRoll(ServerMessage& message, float chance, bool isFound, const std::string& boss)
{
    MetaRBFound roll = MakeRoll(message, chance);
    roll.spun = isFound ? roll.chanceTotal / 2 : (roll.chanceTotal + 100) / 2;
    if (isFound)
        roll.rbPack = FindBoss(message, boss);
    if (isFound && roll.rbPack.empty()) // He has it already.
        roll.rbPack = fmt::format("{}:0:0:{}", boss, UnixTimeSeconds(message.server.GetTime()));
    message.AddRecord(MetaMessageResponseID::ResponseRBFound, roll);
}

/// The code of a boss, the chance in per cent, and whether it's found at once. Otherwise it is with another try.
const MessageRegistration find("DebugFindRaidBoss", [](ServerMessage& message) {
    const auto chance = static_cast<float>(std::clamp(message.i.at(0), 1, 99));
    const bool isFound = message.i.at(1) != 0;
    message.records.Get<RaidBossTry>(message.player.publicID) = {isFound ? "" : message.s.at(0), chance};
    TellRoll(message, chance, isFound, message.s.at(0));
});
const AdvertRegistration tryAgain("RBSpin", [](ServerMessage& message) {
    auto& next = message.records.Get<RaidBossTry>(message.player.publicID);
    if (next.boss.empty())
        throw Declined("There is no other try");
    TellRoll(message, next.chance, true, std::exchange(next.boss, ""));
});

} // namespace

#include "standin/messages/FoundBossMessages.described.h"
