/*
 * Loads the matches and schedules of event missions, and answers what other parts ask about
 * events: regions, hidden targets, medal limits and overkill. OnCreate puts these answers into
 * slots of EventServices, StarBarManager and FlowServices, so those don't depend on this code.
 * LoadData hands matches and schedules to MatchScheduleManager by context, and matches also stay
 * here to be found by ID. After a mission or rewards, standings are marked out of date so that
 * they're fetched anew. Most questions start from the active event and then narrow it by phase or
 * participation.
 */
#include "frontend/events/EventMissionManager.h"

#include <cmath>

#include "analytics/UserProperties.h"
#include "cards/CardDefinitionManager.h"
#include "cards/StarBarManager.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "core/EnumHelper.h"
#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "flow/FlowServices.h"
#include "frontend/boards/LeaderboardEntries.h"
#include "frontend/boards/LeaderboardItem.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/events/EventEntry.h"
#include "frontend/events/EventPlaces.h"
#include "frontend/events/EventStandings.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/events/OverkillRules.h"
#include "frontend/events/Participation.h"
#include "frontend/events/raid/BossNews.h"
#include "missions/EventServices.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionSelection.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

using State = EventItem::ActiveState;

namespace
{

const BootFiles files(ProfileManager::idBoot4, &EventMissionManager::LoadData);
const ServiceRegistration<EventMissionManager> service;

/// The schedules of event missions.
std::vector<std::string> GetContexts()
{
    using enum ThemeManager::Theme;
    std::vector<std::string> contexts;
    // Two kinds of event times five themes make ten contexts. Matches and schedule items of a
    // context that isn't among them don't reach MatchScheduleManager.
    for (const auto getContext : {&ThemeManager::GetMatchContext_KillCount, &ThemeManager::GetMatchContext_RaidBoss})
        for (const ThemeManager::Theme each : {Alien, Dobo, Polar, Robot, Zombie})
            contexts.emplace_back(getContext(each));
    return contexts;
}

void SetSchedule(const std::vector<EventMissionMatchScheduleItem>& all)
{
    for (const std::string& context : GetContexts()) {
        std::vector<MatchScheduleItem> items;
        for (const EventMissionMatchScheduleItem& item : all)
            if (item.evtContext == context)
                items.push_back(item);
        // A context without items is passed over, and so nothing is added for it.
        if (!items.empty())
            MatchScheduleManager::AddMatchScheduleItems(context, std::move(items));
    }
}

/// Beyond its end a list goes on with its last entry. 0 for an empty one.
template<class T>
T GetAtOrLast(const std::vector<T>& list, std::int64_t index)
{
    // With three entries, index 5 gives the last and -1 the first. The empty list has to be caught
    // first, because clamp needs an upper bound that isn't below the lower one.
    return list.empty() ? T() : list[static_cast<std::size_t>(std::clamp<std::int64_t>(index, 0, std::ssize(list) - 1))];
}

int RoundUp(float value)
{
    return static_cast<int>(std::ceil(value));
}

/// The card that counts the event's overkill. Null if it belongs to another event.
SharedCard FindOverkillCard(const EventItem& event)
{
    SharedCard card;
    if (event.cat == LeaderboardCategory::Personal)
        card = ProfileManager::Instance()->FindCard("miscOverKill");
    else if (event.cat == LeaderboardCategory::Cartel)
        if (const CartelPtr cartel = CartelDataManager::Instance()->GetCachedPlayerCartel())
            card = cartel->FindCard("miscOverKill");
    // The first time stamp tells which event the card belongs to. One left from an earlier event
    // has another date, and its points must not count here.
    return card && !card->timeStamps.empty() && card->timeStamps.front() == event.date ? card : nullptr;
}

// ---- What others ask of events

LiveEvent FindLive(LeaderboardEventType type)
{
    LiveEvent event = LeaderboardManager::Instance()->GetActiveEvent(type);
    // The active event can also be in preview or finished, so its phase is checked as well.
    return event && GetPhase(*event).state == State::Live ? event : nullptr;
}

std::vector<std::string> GetRegions()
{
    const LeaderboardManager& events = *LeaderboardManager::Instance();
    // Either event will do, as Regions names those of all event missions. The first that exists
    // answers.
    for (const LiveEvent& event :
         {events.GetActiveEvent(LeaderboardEventType::KillCount), events.GetActiveEvent(LeaderboardEventType::RaidBoss, true)})
        if (event)
            return event->Regions(); // Those of all event missions.
    return {};
}

std::optional<StarBarManager::ActiveEvent> FindEventOfBar(StarBarManager::Usage usage)
{
    using enum StarBarManager::Usage;
    const LeaderboardEventType type = usage == KillCount      ? LeaderboardEventType::KillCount
                                      : usage == RaidBoss     ? LeaderboardEventType::RaidBoss
                                      : usage == HiddenTarget ? LeaderboardEventType::HiddenTarget
                                      : usage == PointsTarget ? LeaderboardEventType::PointsTarget
                                                              : LeaderboardEventType::Unknown;
    const LiveEvent event = type == LeaderboardEventType::Unknown ? nullptr : LeaderboardManager::Instance()->GetActiveEvent(type);
    if (!event)
        return std::nullopt;
    const State state = GetPhase(*event).state;
    // The date is given in every phase, but the sprite stays empty outside these three.
    const bool isCollecting = state == State::Preview || state == State::Live || state == State::Finished;
    return StarBarManager::ActiveEvent{.date = event->date.Time(),
                                       .trackedCommoditySprite = isCollecting ? event->GetTrackedCommodityAtlasSprite(false) : ""};
}

/// What the player has just reached counts for events and for his cartel.
void ForgetStandings()
{
    const std::vector<LiveEvent> events = LeaderboardManager::Instance()->GetActiveEvents();
    // Without active events the cached cards of the cartel stay as they are, too.
    if (events.empty())
        return;
    CartelDataManager::Instance()->DropPlayerCardsCache();
    for (const LiveEvent& event : events)
        if (event->leaderboard)
            event->leaderboard->ForceOutOfDate();
}

void OnRewardsShown()
{
    // The board of clan points doesn't hang on an event, so it's refreshed even if ForgetStandings
    // finds none active.
    if (const auto board = LeaderboardItem::FindByCommodity("commodityClanPoints"); board && board->entries)
        board->entries->ForceOutOfDate();
    ForgetStandings();
}

const UserPropertySource analytics([](UserProperties& user) {
    const auto* events = LeaderboardManager::NullableInstance();
    // Analytics may ask before the manager exists. Then the contribution is 0 and the IDs stay as
    // they were.
    if (!events) {
        user.eventContribution = 0;
        return;
    }
    const auto contributions = GetPlayerContributionToLiveEvents();
    // One number is reported, so with several live events it's the contribution to the first.
    user.eventContribution = contributions.empty() ? 0 : contributions.front().second;
    // Emptied first, or the events would pile up with each report.
    user.eventIds.clear();
    for (const LiveEvent& event : events->GetActiveEvents(State::Live))
        user.eventIds.push_back(fmt::format("{}|{}|{}|{}|{}|{}|{}", event->date.SendString(), event->code,
                                            EnumHelper::EnumName(event->type), EnumHelper::EnumName(event->theme), event->commodityFID,
                                            EnumHelper::EnumName(event->cat), event->hiddenTargetID));
});

} // namespace

void EventMissionManager::OnCreate()
{
    // The callers behind these slots get the answer at the moment they ask, since nothing is
    // worked out here in advance.
    EventServices::canPlayEvents =
        Bind(+[] { return LeaderboardManager::GetPlayerEventVisibility() == LeaderboardManager::EventVisibility::Playable; });
    EventServices::eventRegions = Bind(&GetRegions);
    EventServices::isHiddenTargetEventOn = Bind(+[] { return FindHiddenTargetEvent() != nullptr; });
    EventServices::isRaidBossEventOn = Bind(+[] { return FindLive(LeaderboardEventType::RaidBoss) != nullptr; });
    EventServices::canSpawnHiddenTarget = Bind(&CanSpawnHiddenTarget);
    StarBarManager::findActiveEvent = Bind(&FindEventOfBar);
    openEvent = Bind([](LiveEvent event) { return OpenEvent(std::move(event)); });
    CountRaidPointsInStrip();
    TellCartelsOfBosses();
    // A completed mission and shown rewards both change what the player has reached, so both make
    // standings out of date. The rewards refresh the clan points as well.
    FlowServices::missionCompleting->Add(Bind(&ForgetStandings));
    showingRewards->Add(Bind(&OnRewardsShown));
}

// ---- Data

void EventMissionManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile2("ZombMatchDefs.JSON", Bind(this, [](EventMissionManager& self, const std::string& json) {
                                  self.SetMatches(ZubJson::ToRecords<EventMissionMatchDefinition>(json, "ZombMatchDefs.JSON"));
                              }));
    provider.RequestDataFile2("ZombMatchSchedule.JSON", Bind([](const std::string& json) {
                                  std::vector<std::string> leftOut;
                                  // Items that can't be read are gathered in leftOut. A single one
                                  // is enough to drop the whole schedule.
                                  const auto items =
                                      ZubJson::ToRecords<EventMissionMatchScheduleItem>(json, "ZombMatchSchedule.JSON", &leftOut);
                                  if (leftOut.empty()) // Without one of them the others would come at other times than on the server.
                                      SetSchedule(items);
                              }));
}

void EventMissionManager::SetMatches(std::vector<EventMissionMatchDefinition> definitions)
{
    // Emptied first, so that a second load replaces the matches and doesn't double them.
    matches.clear();
    Map<std::string, std::vector<std::shared_ptr<MatchDefinition>>> byContext;
    for (EventMissionMatchDefinition& definition : definitions) {
        auto match = std::make_shared<EventMissionMatchDefinition>(std::move(definition));
        // Copied before the next line moves the pointer away. Both lists share the same object.
        byContext[match->evtContext].push_back(match);
        matches.push_back(std::move(match));
    }
    // A match whose context is unknown is in no schedule, yet it stays in matches and an event can
    // still name it as its override.
    for (const std::string& context : GetContexts())
        if (auto* own = byContext.TryGet(context))
            MatchScheduleManager::AddMatchDefinitions(context, std::move(*own));
}

EventMissionManager::Match EventMissionManager::EventMatchDefinition(std::string_view friendlyID) const
{
    // If two matches share an ID, the first one loaded is found.
    const auto match = std::ranges::find_if(matches, [&](const Match& each) { return each->friendlyID == friendlyID; });
    return match == matches.end() ? nullptr : *match;
}

std::shared_ptr<const MetaMissionData> GetScheduledMatchData(const EventItem& event, int difficulty)
{
    const auto match = std::dynamic_pointer_cast<const EventMissionMatchDefinition>(event.GetMatchDefinition());
    // The difficulty is an index into the stages, from 0. Unlike the award lists, a stage beyond
    // the end isn't replaced by the last one: the result is null.
    if (!match || difficulty < 0 || difficulty >= std::ssize(match->missionStages))
        return nullptr;
    return MissionManager::Instance()->MissionData(match->missionRegion, match->missionUID,
                                                   match->missionStages[static_cast<std::size_t>(difficulty)]);
}

std::string GetDifficultyText(int difficulty)
{
    return TextManager::Msg(fmt::format("TX_EVENTMISSION_Difficulty_{}", difficulty));
}

// ---- Medals for kills

KillMedalLimit GetKillMedalsMax(const EventItem& event, int difficulty, int energy)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const int base = GetAtOrLast(consts.zombKillCountLevelAward, difficulty);
    // Applies the buffs of the given sources alone to the base. The parts are therefore measured
    // apart from each other and don't multiply.
    const auto buffed = [&](int types) {
        return BuffManager::Instance()->ModifyStat(static_cast<float>(base), BuffManager::EventKillCapHash,
                                                   {.buffTypes = static_cast<EquippedBuff::SourceType>(types)});
    };
    // Each part is what comes on top of the base. If the squad raises a base of 100 to 112.3, it's
    // rounded up to 113 and the part is 13.
    KillMedalLimit limit{
        .base = base, .squad = RoundUp(buffed(EquippedBuff::squad)) - base, .perks = RoundUp(buffed(EquippedBuff::perk)) - base};
    if (!event.limitedPlay && !consts.zombStaminaMultipliers.empty()) {
        // The smallest energy has index 0, and beyond the list its last multiplier holds. With a
        // multiplier of 1.5 and a base of 100 the part is 50. An empty list is ruled out above, as
        // it would give 0 and so take the whole base away.
        const float multiplier = GetAtOrLast(consts.zombStaminaMultipliers, energy - EventMissionManager::costStaminaMin);
        limit.energy = RoundUp(multiplier * static_cast<float>(base)) - base;
    }
    if (GetIsOverkillActive(event))
        limit.overkill = base * consts.zombOverKillMultiplier - base;

    const std::shared_ptr<const MetaMissionData> mission = GetScheduledMatchData(event, difficulty);
    // Without a mission or a weapon requirement the weapon parts keep their initial values. The
    // rest of the limit still holds.
    if (!mission || !mission->resolvedMinSpec)
        return limit;
    const std::string& type = mission->resolvedMissionType;
    const std::string equipped = GetEquippedProfileWeaponByType(type, mission->resolvedMinSpec->type, true);
    if (const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(equipped)) {
        // Weapon and level are asked for together, as one part. It's rounded to the nearest number
        // and not up: 112.3 becomes 112.
        limit.weapon = static_cast<int>(std::nearbyint(buffed(EquippedBuff::weapon | EquippedBuff::weaponLevel))) - base;
        // A factor below 1 gives 0 here, so a weapon can't lower the limit. With 1.25 and a base
        // of 50 it's 62.5, rounded up to 63, and so 13.
        limit.weaponBonus = std::max(0, RoundUp(weapon->GetEventBonusOrFull(type, "Coins") * static_cast<float>(base)) - base);
    }
    return limit;
}

// ---- Overkill

OverkillPoints GetOverkillPoints(const EventItem& event)
{
    // The pointer isn't owned. The card that it points to lives until this statement ends, which
    // covers the call.
    return WorkOutOverkill(event, FindOverkillCard(event).get(), *MetaConstsManager::metaConsts);
}

ServerTime::Span GetOverkillTimeRemaining(const EventItem& event)
{
    const auto ofPlayer = ProfileManager::Instance()->GetMiscCardTimeSpan("miscCrown_1337"); // It's good for every event.
    // The player's own time goes before that of the event's card. The two aren't added up.
    if (ofPlayer > ServerTime::Span::zero())
        return ofPlayer;
    const SharedCard card = FindOverkillCard(event);
    // The first stamp is the event's date, the second the end of its overkill. A card with one
    // stamp has no overkill running, and an end that has passed gives zero, not a negative span.
    return card && card->timeStamps.size() > 1 ? std::max(card->timeStamps[1].SpanToServer(), ServerTime::Span::zero())
                                               : ServerTime::Span::zero();
}

// ---- Hidden targets

LiveEvent FindHiddenTargetEvent()
{
    LiveEvent event = FindLive(LeaderboardEventType::HiddenTarget);
    if (!event || event->cat == LeaderboardCategory::Unknown)
        return nullptr;
    const Participation participation = GetParticipation(*event);
    // A player who takes part without scoring still gets the event.
    return participation == Participation::Blocked || participation == Participation::NoCartel ? nullptr : event;
}

HiddenTarget FindHiddenTarget(std::string_view mission)
{
    const LiveEvent event = FindHiddenTargetEvent();
    // The mission has to be written as the event lists it, set and mission with a colon between.
    // An event that doesn't list it gives an empty result, without an event.
    if (!event || std::ranges::count(event->missions, mission) == 0)
        return {};
    return {event, std::ranges::count(GetFoundTargets(*event), mission) > 0};
}

bool CanSpawnHiddenTarget(std::string_view hiddenTargetID)
{
    const LiveEvent event = FindLive(LeaderboardEventType::HiddenTarget);
    // This asks for the live event alone. Participation comes in further down, through
    // FindHiddenTarget, and so only once a mission is chosen.
    if (!event || event->hiddenTargetID != hiddenTargetID)
        return false;
    const MissionSelection::TypeSetup chosen = MissionSelection::GetSetup();
    // With no mission chosen there is nothing to compare with the event's list, so the matching ID
    // is enough.
    if (chosen.setID.empty() || chosen.missionID.empty())
        return true;
    const HiddenTarget target = FindHiddenTarget(fmt::format("{}:{}", chosen.setID, chosen.missionID));
    // A target that he has already found in this mission doesn't appear there again.
    return target.event && !target.isCollected;
}

#include "frontend/events/EventMissionManager.described.h"
