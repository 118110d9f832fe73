/*
 * Decides what the player and the cartel learn of a raid boss roll. ShowFoundRaidBoss leaves at
 * once unless the event is a live raid boss event, then takes one of two ways: with chances in the
 * event the wheel plays out hit and miss alike, without them the roll isn't compared and the plain
 * dialog shows the boss. The cartel hears of a find before the player sees anything, even if he
 * isn't aware of raid bosses yet.
 */
#include "frontend/raids/RaidFound.h"

#include "analytics/AnalyticsDataManager.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/raids/ModalDialog_RaidBossDiscovered.h"
#include "frontend/raids/ModalDialog_RaidBossSpinner.h"
#include "missions/play/MissionEvent.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

std::optional<FoundRaidBoss> Describe(std::string_view rbPack)
{
    const std::optional<RaidBossPack> pack = ExtractRBPack(rbPack);
    if (!pack)
        return std::nullopt;
    const RaidBossDefinition* definition = FindRaidBoss(pack->code);
    // A boss without a definition keeps slot and level but has no name and a time of -1, by which
    // the callers pass over it.
    if (!definition)
        return FoundRaidBoss{.slot = pack->slot, .level = pack->level};
    return FoundRaidBoss{.name = TextManager::Msg(definition->displayName),
                         .icon = definition->cardIcon,
                         .slot = pack->slot,
                         .level = pack->level,
                         .time = definition->time};
}

void Report(const std::string& rbPack, bool isVisible, RaidBossDiscoveryLocation where)
{
    const std::optional<RaidBossPack> pack = ExtractRBPack(rbPack);
    if (AnalyticsDataManager* hub = AnalyticsDataManager::NullableInstance(); hub && pack)
        hub->LogReceiveItemRaidBoss({.raidCode = pack->code,
                                     .level = pack->level,
                                     .slot = pack->slot,
                                     .timeFound = pack->timeFound,
                                     .visible = isVisible,
                                     .location = where});
}

} // namespace

std::optional<FoundRaidBoss> DescribeFoundBoss(const MetaRBFound& found)
{
    // A roll of 12 against a total of 15 is a find, one of exactly 15 a miss.
    return found.spun < found.chanceTotal ? Describe(found.rbPack) : std::nullopt;
}

void TellCartelOfBoss(const EventItem& event, const FoundRaidBoss& boss)
{
    if (event.cat != LeaderboardCategory::Cartel)
        return;
    constexpr std::array<std::string_view, 4> weapons{"_V2_rifle", "_V2_pistol", "_V2_shotgun", "_V2_automatic"}; // That hurt it, by slots.
    // A negative slot turns into a huge number and so, like one above 3, gets the key without a
    // weapon; slot 1 ends in _V2_pistol.
    const auto slot = static_cast<std::size_t>(boss.slot);
    raidBossNews->Broadcast("raidBossNews", RaidBossNews{.key = fmt::format("TX_CARTELMESSAGE_RaidBossDiscovered{}",
                                                                            slot < weapons.size() ? weapons[slot] : ""),
                                                         .value = FormatNumber(boss.level + 1),
                                                         .minutes = boss.time});
}

Task<std::optional<MetaRBFound>> ShowFoundRaidBoss(MetaRBFound found, LiveEvent event, RaidBossDiscoveryLocation where)
{
    // The null test must come first, as the rest reads the event.
    if (!event || event->type != LeaderboardEventType::RaidBoss || GetPhase(*event).state != EventItem::ActiveState::Live)
        co_return std::nullopt;
    const bool isAware = LeaderboardManager::GetPlayerIsRaidBossAware();
    if (event->GetHasBossChances()) {
        if (const std::optional<FoundRaidBoss> boss = DescribeFoundBoss(found); boss && boss->time >= 0)
            TellCartelOfBoss(*event, *boss);
        if (!isAware)
            co_return std::nullopt;
        co_return co_await ModalDialog_RaidBossSpinner::Turn(std::move(found), std::move(event), where);
    }
    const std::optional<FoundRaidBoss> boss = Describe(found.rbPack);
    if (!boss || boss->name.empty())
        co_return std::nullopt;
    // Logged and told for an unaware player too; the dialog is then skipped by the short circuit
    // below.
    Report(found.rbPack, isAware, where);
    TellCartelOfBoss(*event, *boss);
    if (!isAware || !co_await ModalDialog_RaidBossDiscovered::Ask({.name = boss->name, .icon = boss->icon, .level = boss->level}))
        co_return std::nullopt;
    co_return found;
}
