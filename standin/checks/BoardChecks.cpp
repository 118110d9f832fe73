/*
 * Checks leaderboards, raid bosses and the events that name those bosses. Each board needs its
 * texts, sprites, schedules, reward table and crown card, and a code of its own. Bosses are found
 * by their code, so changing one also affects the events that list it.
 */
#include "frontend/boards/LeaderboardInfo.h"
#include "frontend/boards/LeaderboardSeason.h"
#include "frontend/events/EventRecords.h"
#include "frontend/raids/RaidSlots.h"
#include "standin/ContentCheck.h"
#include "ui/shell/NamesAndIcons.h"

namespace
{

const RecordCheck<LeaderboardInfo> boards("LeaderBoards.JSON", [](ContentMistakes& mistakes, const LeaderboardInfo& board) {
    mistakes.id = board.code;
    mistakes.ExpectText(fmt::format("TX_LEADERBOARD_Title_{}", board.code));
    mistakes.ExpectText(fmt::format("TX_LEADERBOARD_{}_HeaderName", board.code));
    mistakes.ExpectText(fmt::format("TX_LEADERBOARD_{}_ButtonText", board.code));
    mistakes.ExpectCards("FID", {board.commodity}, false);
    // The icon is needed twice, in colour and in grey.
    for (const bool isGrey : {false, true})
        mistakes.ExpectSprite("FID", GetCommodityAtlasSprite(board.commodity, {.ensureGreyscale = isGrey}));
    mistakes.ExpectValueOf<LeaderboardCategory>("Cat", "category", board.category);
    for (const auto& [field, schedule] : {std::pair("ResetSched", &board.reset), {"RewardSched", &board.rewards}})
        mistakes.ExpectValueOf<LeaderboardPeriod>(field, "schedule", *schedule);
    // A table isn't a record itself: its name is a key of what MakeRewardTables builds from all
    // reward records.
    mistakes.Expect(std::views::keys(MakeRewardTables(mistakes.Read<RewardRecord>("LBRewards.JSON"))), "RewardTable", "table",
                    board.rewardTable);
    // Only the part before a colon names the card. Without a colon, find returns npos and substr
    // keeps the whole text.
    const std::string crown = board.rewardCrown.substr(0, board.rewardCrown.find(':'));
    mistakes.ExpectCard("RewardCrown", "card", crown);
    const auto& all = mistakes.Read<LeaderboardInfo>("LeaderBoards.JSON");
    // The count includes this board, so 1 is normal. Of two boards with the same code, both are
    // reported.
    if (std::ranges::count(all, board.code, &LeaderboardInfo::code) > 1)
        mistakes.Report("Code", "another board has it, too");
});

const RecordCheck<RaidBossDefinition> bosses("RaidBoss.JSON", [](ContentMistakes& mistakes, const RaidBossDefinition& boss) {
    mistakes.id = boss.code;
    mistakes.ExpectText(boss.displayName);
    mistakes.ExpectAsset("cardIcon", boss.cardIcon + ".json");
    // Equal values pass: from 100 to 100 is fine, from 100 to 90 is not.
    if (boss.hp <= 0 || boss.hpEnd < boss.hp)
        mistakes.Report("hp", "it has none, or loses it with its levels");
});

const RecordCheck<EventRecord> events("LBEvents.JSON", [](ContentMistakes& mistakes, const EventRecord& event) {
    mistakes.id = event.code;
    const auto& all = mistakes.Read<RaidBossDefinition>("RaidBoss.JSON");
    for (const std::string& boss : event.bosses)
        mistakes.Expect(all, "bosses", "boss", boss, &RaidBossDefinition::code);
});

} // namespace
