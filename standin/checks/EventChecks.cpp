/*
 * Checks the live events and their rewards at three levels: each event by itself, each reward
 * record by itself, and the reward tables built from all the reward records together. Event
 * records are tested against the texts, sprites, cards, missions and reward tables they name. The
 * checks share nothing but the ContentMistakes passed in, and each sets its id before it reports.
 * The table check names its file too, since it isn't tied to one as a RecordCheck is.
 */
#include "cards/loadouts/PointBoosters.h"
#include "frontend/events/EventRecords.h"
#include "missions/data/MetaMissionData.h"
#include "player/MetaMissions.h"
#include "standin/ContentCheck.h"

namespace
{

// Set and mission must match in the same record, so an ID that exists only in another set doesn't
// count. The search stops at the first region that has it.
bool HasMission(ContentMistakes& mistakes, const std::string& set, const std::string& mission)
{
    return std::ranges::any_of(mistakes.Read<MetaCampaignData>("Campaign.JSON"), [&](const MetaCampaignData& region) {
        return std::ranges::any_of(mistakes.Read<MetaMissionData>(region.regionID + ".JSON"),
                                   [&](const MetaMissionData& each) { return each.UID == set && each.missionID == mission; });
    });
}

const RecordCheck<EventRecord> events("LBEvents.JSON", [](ContentMistakes& mistakes, const EventRecord& record) {
    mistakes.id = record.code;
    // MakeEvent gives nothing for more than one reason, so the branches below find out which: a
    // fullTypeID that isn't listed is reported as the type, and what remains is put down to the
    // date.
    if (const LiveEvent event = record.MakeEvent()) {
        for (const char* text : {"_Title", "_Body"})
            mistakes.ExpectText(event->GetRulesKey() + text);
        for (const bool isForOverkill : {false, true})
            mistakes.ExpectSprite("FID", event->GetTrackedCommodityAtlasSprite(isForOverkill));
    } else if (const auto types = EventRecord::ListTypes(); std::ranges::count(types, record.fullTypeID) == 0)
        mistakes.Report("Type", fmt::format("there is no type {}{}", record.fullTypeID, ListNearNames(record.fullTypeID, types)));
    else
        mistakes.Report("Date", fmt::format("there is no hour {} on a day {}", record.startHour, record.day));
    for (const char* text : {"Name", "Info", "Locked", "TrackedCommodity", "TrackedCommodityTip"})
        mistakes.ExpectText(fmt::format("TX_LBEVENT_{}_{}", record.localTextID, text));
    // Both cards may be left out; only a name that is filled in has to exist.
    for (const auto& [field, card] : {std::pair("FID", &record.commodityFID), {"FIDStarBar", &record.commodityStarBarFID}})
        if (!card->empty())
            mistakes.ExpectCards(field, {*card}, false);
    mistakes.Expect(FindPointBoosterBase(mistakes.content.catalogue, record.pointBoosterGear), "pointBoosterGear", "chain of cards",
                    record.pointBoosterGear);
    mistakes.Expect(std::views::keys(MakeRewardTables(mistakes.Read<RewardRecord>("LBRewards.JSON"))), "RewardTable", "table",
                    record.rewardTable);
    for (const std::string& mission : record.missions) { // Those that hide a target.
        // "mdeRifle:1" becomes set "mdeRifle" and mission "1". The test for npos comes first, so
        // an entry without a colon is reported without any search.
        const std::size_t colon = mission.find(':');
        mistakes.Expect(colon != mission.npos && HasMission(mistakes, mission.substr(0, colon), mission.substr(colon + 1)), "missions",
                        "mission", mission);
    }
    mistakes.Expect(record.bossChances.empty() || record.GetHasBossChances(), "bossChances", "list of six",
                    std::to_string(record.bossChances.size()));
});

const RecordCheck<RewardRecord> rewards("LBRewards.JSON", [](ContentMistakes& mistakes, const RewardRecord& record) {
    mistakes.id = record.name;
    mistakes.ExpectCards("Rewards", record.rewards, true);
    if (record.places.empty())
        mistakes.Report("Places", "nobody gets this");
});

// Overlaps show only between records of the same table, which is why this runs on the finished
// tables.
const ContentCheck rewardTables([](ContentMistakes& mistakes) {
    const auto tables = MakeRewardTables(mistakes.Read<RewardRecord>("LBRewards.JSON"));
    mistakes.file = "LBRewards.JSON";
    for (const auto& [name, table] : tables) {
        mistakes.id = name;
        // Starts at 1, as each group is held against the one before it. Places 1 to 10 followed by
        // 10 to 20 overlap, because 10 <= 10, while 11 to 20 is fine. A negative max has no end,
        // so whatever follows it overlaps. Only neighbours are compared, which relies on the order
        // of the groups.
        for (std::size_t i = 1; i < table.groups.size(); ++i)
            if (const auto &before = table.groups[i - 1], &group = table.groups[i]; before.max < 0 || group.min <= before.max)
                mistakes.Report("Places", fmt::format("those from {} on overlap the ones before, which count", group.min));
    }
});

} // namespace
