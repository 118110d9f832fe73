// EventPlaces.cpp: where live events show in other parts of the menus: links, the list of a cartel's members, the strip at the top.
#include "frontend/events/EventPlaces.h"

#include "engine/World.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/MemberColumn.h"
#include "frontend/events/EventEntry.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/EventStandings.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/map/MenuMode_Map.h"
#include "player/MetaCartel.h"
#include "player/ProfileManager.h"
#include "ui/shell/links/LinkTarget.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/players/XUICommodityTotal.h"

using State = EventItem::ActiveState;
using Type = LeaderboardEventType;

namespace
{

// ---- "GOTO:EVENT:RAIDBOSS"

/// The way to events leads over the map.
void GoToEvent(Type type)
{
    // On the map the event can be opened at once; from elsewhere the type travels in the
    // MapRequest and the map has to be entered first.
    if (MenuController::GetMode() == MenuModes::map)
        World::StartTask(OpenEvent(LeaderboardManager::Instance()->GetActiveEvent(type)));
    else
        LinkTarget::GoTo({MenuModes::map}, MapRequest{type});
}

// The page after "EVENT" picks the type, so "RAIDBOSS" leads to the raid. The way only runs
// GoToEvent on leaving, which looks up the active event at that time.
const LinkTarget link("EVENT", [](const Link& link) -> std::optional<LinkWay> {
    static constexpr std::array<std::pair<std::string_view, Type>, 7> types{{{"RAIDBOSS", Type::RaidBoss},
                                                                             {"CLANCHEST", Type::ClanChest},
                                                                             {"KILLCOUNT", Type::KillCount},
                                                                             {"HIDDENTARGET", Type::HiddenTarget},
                                                                             {"POINTSTARGET", Type::PointsTarget},
                                                                             {"ARENA", Type::Arena},
                                                                             {"PVP", Type::PvP}}};
    const auto type = std::ranges::find(types, link.GetPage(), &std::pair<std::string_view, Type>::first);
    // No way for an unknown page, before the lesson "eventUnlock" is done, or from the event
    // screen itself.
    if (type == types.end() || !LessonServices::isLessonDone("eventUnlock") || MenuController::GetMode() == MenuModes::eventMission)
        return std::nullopt;
    return LinkWay{.onLeave = Bind([type = type->second] { GoToEvent(type); })};
});

// ---- What a cartel's members have done for the events that are on

bool IsListed(const EventItem& event)
{
    // Finished events stay in the list until GetPhase calls them past. The UI data is tested here,
    // which lets the functions below dereference it without asking again.
    const State state = GetPhase(event).state;
    return event.cat == LeaderboardCategory::Cartel && ExtractCartelViewUIData(event) && (state == State::Live || state == State::Finished);
}

/// Null if the list tells nothing of that type now.
LiveEvent FindListed(Type type)
{
    LiveEvent event = LeaderboardManager::Instance()->GetActiveEvent(type);
    return event && IsListed(*event) ? event : nullptr;
}

std::int64_t GetValue(const EventItem& event, const CartelData& cartel, const MetaCartelMember& member, std::string_view commodity)
{
    // A member without an entry has contributed nothing, which gives 0 and not an error.
    const EventContributions contributions = GetContributions(event, cartel.cartel.internalID, commodity);
    const std::int64_t* value = contributions.TryGet(member.profileID);
    return value ? *value : 0;
}

// What one column shows for its type. The functions are static because the column takes them as
// plain pointers, without an object. Each looks the event up anew, so a column follows when the
// event changes, and each copes with there being none.
template<Type type>
struct Points {
    static bool IsShown() { return FindListed(type) != nullptr; }
    static std::int64_t Get(const CartelData& cartel, const MetaCartelMember& member)
    {
        const LiveEvent event = FindListed(type);
        return event ? GetValue(*event, cartel, member, ExtractCartelViewUIData(*event)->commodity) : 0;
    }
    static std::string GetTitle()
    {
        const LiveEvent event = FindListed(type);
        // An event with a showcase gets the general title for points; the others bring their own
        // text.
        return !event ? "" : event->showcase ? TextManager::Msg("TX_CARTEL_Legend_Points") : ExtractCartelViewUIData(*event)->text;
    }
    static std::string GetSprite()
    {
        const LiveEvent event = FindListed(type);
        return event ? ExtractCartelViewUIData(*event)->sprite : "";
    }
    static MemberColumn::Setup MakeSetup(const char* name, int place)
    {
        return {.name = name, .getTitle = &GetTitle, .getSprite = &GetSprite, .place = place};
    }
};

// Passes the functions of Points on to MemberColumn, so that one line below is enough for a type.
template<Type type>
struct PointsColumn : MemberColumn {
    PointsColumn(const char* name, int place)
        : MemberColumn("TX_CARTEL_Legend_Points", &Points<type>::IsShown, &Points<type>::Get, Points<type>::MakeSetup(name, place))
    {
    }
};
// The number is the column's place; each type has one of its own, from 6 to 12. A further type
// needs a line here and, for links, an entry in the table above.
const PointsColumn<Type::Arena> arena("Event_Arena", 6);
const PointsColumn<Type::ClanChest> clanChest("Event_ClanChest", 7);
const PointsColumn<Type::HiddenTarget> hiddenTarget("Event_HiddenTarget", 8);
const PointsColumn<Type::KillCount> killCount("Event_KillCount", 9);
const PointsColumn<Type::PointsTarget> pointsTarget("Event_PointsTarget", 10);
const PointsColumn<Type::PvP> pvp("Event_PvP", 11);
const PointsColumn<Type::RaidBoss> raidBoss("Event_RaidBoss", 12);

/// Of those that can be played only so often, the last one counts.
LiveEvent FindLimited()
{
    // Each match overwrites the one before, hence the last.
    LiveEvent limited;
    for (const LiveEvent& event : LeaderboardManager::Instance()->GetActiveEvents())
        if (event->limitedPlay && IsListed(*event))
            limited = event;
    return limited;
}

// Counts plays instead of points, by the commodity "commodityEventPlays", and appears only while a
// limited event is listed.
const MemberColumn plays(
    "TX_CARTEL_Legend_Plays", [] { return FindLimited() != nullptr; },
    [](const CartelData& cartel, const MetaCartelMember& member) {
        const LiveEvent event = FindLimited();
        return event ? GetValue(*event, cartel, member, "commodityEventPlays") : 0;
    },
    {.replacesTrophies = true});

// ---- The strip counts the points of the raid

/// On what they depend, and how many they were then: the strip asks in each frame.
struct RaidPoints {
    // The first four fields are the key under which the value was worked out. Holding the event
    // keeps it alive, so a later one can't take its address and pass for the same.
    LiveEvent event = {};
    EventItem::ActiveState state = {};
    std::int32_t cardsVersion = -1;
    CartelPtr cartel = {};
    std::int64_t value = 0;
};
Global<RaidPoints> raidPoints;

// Works the points out again only if event, state, card version or cartel differ from last time.
// Whatever else the contribution comes to depend on must join the key, or the strip goes on
// showing the old number.
std::int64_t GetRaidPoints()
{
    const LiveEvent event = LeaderboardManager::Instance()->GetActiveEvent(Type::RaidBoss);
    // Without an event the state is Unknown, so isCounting below is false and the null event isn't
    // dereferenced.
    const State state = event ? GetPhase(*event).state : State::Unknown;
    const std::int32_t cardsVersion = ProfileManager::CardsVersion();
    CartelPtr cartel = CartelDataManager::Instance()->GetCachedPlayerCartel();
    if (raidPoints->event == event && raidPoints->state == state && raidPoints->cardsVersion == cardsVersion &&
        raidPoints->cartel == cartel)
        return raidPoints->value;
    const bool isCounting = state == State::Live || state == State::Finished;
    // The cartel is moved only here, after the comparison has used it.
    raidPoints = RaidPoints{event, state, cardsVersion, std::move(cartel), isCounting ? GetPlayerContribution(*event) : 0};
    return raidPoints->value;
}

} // namespace

void CountRaidPointsInStrip()
{
    // Sets the source again at the beginning of each screen, since the strip or its counter may be
    // missing on some. The plus turns the lambda into a plain function pointer for Bind.
    MenuController::screenBeginning->Add(Bind(+[](MenuModes) {
        const MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
        if (strip && strip->commodityEventContribution)
            strip->commodityEventContribution->SetSource(Bind(&GetRaidPoints));
    }));
}
