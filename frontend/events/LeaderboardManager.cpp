/*
 * Two data files become events grouped by pin and reward tables found by name, and the lookups
 * choose from them by the server's clock. What a pin shows is decided in one place, ChooseEvent,
 * which ranks events by phase; the methods for active events add the checks of what the player may
 * see. GetPreviousEvent and FindEvent skip those checks. SetEvents replaces everything at once and
 * then tells the listeners, so a LiveEvent from before may no longer be in the map.
 */
#include "frontend/events/LeaderboardManager.h"

#include "cards/HeroExperience.h"
#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/PlayerPrefsHelper.h"
#include "data/ZubJson.h"
#include "engine/platform/Preferences.h"
#include "flow/LessonServices.h"
#include "frontend/events/EventRecords.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"

using State = EventItem::ActiveState;

namespace
{

const BootFiles files(ProfileManager::idBoot4, &LeaderboardManager::LoadData);

constexpr std::string_view preferenceKey_RaidBossAware = "LeaderboardManager_RaidBossAware";

State GetState(const EventItem& event, DateTime now)
{
    return GetPhase(event, now, true).state;
}

/// Whether the player may know of that type. Of Unknown, which is any, he may.
bool IsTypeUnlocked(LeaderboardEventType type)
{
    if (type == LeaderboardEventType::Arena)
        return LessonServices::isLessonDone("arena");
    if (type == LeaderboardEventType::PvP)
        return LessonServices::isLessonDone("pvpInGame3");
    return true;
}

/// What a place shows of that type. Null if all is over.
LiveEvent ChooseEvent(const std::vector<LiveEvent>& events, LeaderboardEventType type, DateTime now)
{
    // The index in this list is the rank, and lower wins. A phase that isn't in it, such as Past,
    // gets rank 4, which is also the starting value of chosenRank, so such an event is never
    // chosen.
    static constexpr std::array order{State::Live, State::Preview, State::Finished, State::Future};
    const LiveEvent* chosen = nullptr;
    std::size_t chosenRank = order.size();
    for (const LiveEvent& event : events) {
        if (type != LeaderboardEventType::Unknown && event->type != type)
            continue;
        const auto rank = static_cast<std::size_t>(std::ranges::find(order, GetState(*event, now)) - order.begin());
        // On equal rank the first in the file stays, except among future events, where the
        // earliest date wins: of two that start on the 10th and the 5th, the second replaces the
        // first. The test for chosen also keeps rank 4 from being used as an index.
        const bool isSooner = rank == chosenRank && chosen && order[rank] == State::Future && event->date < (*chosen)->date;
        if (rank < chosenRank || isSooner) {
            chosen = &event;
            chosenRank = rank;
        }
    }
    return chosen ? *chosen : nullptr;
}

} // namespace

// ---- The player

LeaderboardManager::EventVisibility LeaderboardManager::GetPlayerEventVisibility()
{
    // The group "control" plays at any level. All others need the hero level from the constants,
    // and a missing level info counts as too low. Below that level "block" sees closed events, and
    // any other group sees none.
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const std::string_view group = consts.exp24Data.Value();
    if (group == "control")
        return EventVisibility::Playable;
    if (const auto info = GetLevelUpInfo(); info && info->currentLevel >= consts.eventHeroLevelUnlock)
        return EventVisibility::Playable;
    return group == "block" ? EventVisibility::Blocked : EventVisibility::Hidden;
}

bool LeaderboardManager::GetPlayerIsRaidBossAware()
{
    return PlayerPrefsHelper::ReadInt(preferenceKey_RaidBossAware, 0) == 1;
}

void LeaderboardManager::SetPlayerIsRaidBossAware()
{
    PlayerPrefsHelper::WriteInt(preferenceKey_RaidBossAware, 1);
    Preferences::Save();
}

// ---- Events by their places

LiveEvent LeaderboardManager::GetActiveEvent(int pinIndex) const
{
    const std::vector<LiveEvent>* events = pins.TryGet(pinIndex);
    if (!events || GetPlayerEventVisibility() == EventVisibility::Hidden)
        return nullptr;
    return ChooseEvent(*events, LeaderboardEventType::Unknown, ServerClock::GetServerTime());
}

// Pins are tried in map order, and the first with a fitting event decides; later pins aren't
// compared with it. Force passes over both the player's visibility and the lesson for the type.
LiveEvent LeaderboardManager::GetActiveEvent(LeaderboardEventType type, bool forceUnlocked) const
{
    if (pins.empty() || (!forceUnlocked && (GetPlayerEventVisibility() == EventVisibility::Hidden || !IsTypeUnlocked(type))))
        return nullptr;
    // Read once, so that all pins are judged by the same moment.
    const DateTime now = ServerClock::GetServerTime();
    for (const auto& [pin, events] : pins)
        if (LiveEvent event = ChooseEvent(events, type, now))
            return event;
    return nullptr;
}

std::vector<LiveEvent> LeaderboardManager::GetActiveEvents(State state) const
{
    if (pins.empty() || GetPlayerEventVisibility() == EventVisibility::Hidden)
        return {};
    const DateTime now = ServerClock::GetServerTime();
    std::vector<LiveEvent> found;
    // The phase is tested after the choice, not before. A pin with a live and a finished event
    // shows the live one, so asking for Finished brings nothing from that pin.
    for (const auto& [pin, events] : pins)
        if (LiveEvent event = ChooseEvent(events, LeaderboardEventType::Unknown, now))
            if (state == State::Unknown || GetState(*event, now) == state)
                found.push_back(std::move(event));
    return found;
}

LiveEvent LeaderboardManager::GetPreviousEvent(const EventItem& event) const
{
    const std::vector<LiveEvent>* events = pins.TryGet(event.pinIndex);
    if (!events)
        return nullptr;
    const DateTime now = ServerClock::GetServerTime();
    LiveEvent last;
    // Only events that are wholly over count, so one that is still in Finished isn't taken. The
    // latest date wins, and of equal dates the first in the file.
    for (const LiveEvent& each : *events)
        if (each->type == event.type && each->showcase == event.showcase && GetState(*each, now) == State::Past &&
            (!last || each->date > last->date))
            last = each;
    return last;
}

LiveEvent LeaderboardManager::FindEvent(std::string_view code, ServerTime date) const
{
    // Code and date must both match, so that another run under the same code isn't taken for this
    // one.
    for (const auto& [pin, events] : pins)
        for (const LiveEvent& event : events)
            if (event->code == code && event->date == date)
                return event;
    return nullptr;
}

// ---- Files

void LeaderboardManager::LoadData(IDataFileProvider& provider)
{
    // The two files can be handled in either order: events hold only the name of their reward
    // table, which is looked up when it's needed.
    provider.RequestDataFile2("LBEvents.JSON", Bind(this, [](LeaderboardManager& self, const std::string& json) {
                                  std::vector<LiveEvent> events;
                                  // A record from which no event can be made is dropped, as
                                  // SetEvents dereferences each one it gets.
                                  for (const EventRecord& record : ZubJson::ToRecords<EventRecord>(json, "LBEvents.JSON"))
                                      if (LiveEvent event = record.MakeEvent())
                                          events.push_back(std::move(event));
                                  self.SetEvents(std::move(events));
                              }));
    provider.RequestDataFile2("LBRewards.JSON", Bind(this, [](LeaderboardManager& self, const std::string& json) {
                                  self.SetRewardTables(MakeRewardTables(ZubJson::ToRecords<RewardRecord>(json, "LBRewards.JSON")));
                              }));
}

void LeaderboardManager::SetEvents(std::vector<LiveEvent> events)
{
    // A pin is entered with its first event, so none in the map is empty. The broadcast comes
    // last, when listeners can already read the complete new map; new reward tables bring no
    // broadcast.
    pins.clear();
    for (LiveEvent& event : events)
        pins[event->pinIndex].push_back(std::move(event));
    eventsChanged->Broadcast("eventsChanged");
}

#include "frontend/events/LeaderboardManager.described.h"
