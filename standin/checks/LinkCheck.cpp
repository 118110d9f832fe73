/*
 * Works through the links of a scenario twice. The first pass collects what each marker can ever
 * hear, from its kind and from the commands that any link gives it; the second compares this with
 * the messages that links wait for, and checks the ranges and values in their commands. The passes
 * can't be merged, because a link may wait for a timer that a later link starts. Where the data
 * doesn't suffice to decide, the checks stay silent rather than report something that may be
 * right.
 */
#include "standin/checks/LinkCheck.h"

#include <fmt/ranges.h>

#include "core/StringHelper.h"
#include "engine/Files.h"
#include "engine/NumberText.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/markers/SMk_Message.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/WayPointPath.h"
#include "levelscript/messages/CommandValues.h"
#include "missions/scenario/ScenarioData.h"
#include "standin/ContentCheck.h"

namespace
{

// What the game tells markers of each kind. N stands for any number. A new message needs a place here.
constexpr std::string_view toAll[] = {"STARTUP", "GO", "BREACHCOMPLETE"};
// Heard by whatever is placed in the level under a name that no marker has.
constexpr std::string_view toLevel[] = {"LEVELINIT", "PLAYERSHOT", "ALERT", "OBJECTIVESMET"};
// Shared by spawn points and the players' own markers.
constexpr std::string_view toFigures[] = {"SPAWNED",    "ALERTED",      "ACTION",       "RELOADED",       "HEALTH@N",
                                          "DEATH",      "DECAMP",       "EMPTY",        "TRANSFORMED",    "MEMZAPPER",
                                          "ROUNDSPAWN", "PREPPINGFIRE", "FIRECOMPLETE", "CANNONDISABLED", "TANKDISABLED"};
// Without an N after the @ only the bare message matches, so "ARRIVE@2" isn't known here.
constexpr std::string_view toCovers[] = {"ARRIVE@"};
constexpr std::string_view toWaypoints[] = {"ARRIVE@", "READY@", "PATHGO"};
constexpr std::string_view toSpawnControllers[] = {"COUNT@N", "DEATH@N", "EXPIRE"};
constexpr std::string_view toTimelines[] = {"ENDOFCUTSCENE"};
// And what a marker hears of its own timer and counter.
constexpr std::string_view toTimers[] = {"MSG@N", "MSGI@N", "EXPIRE"};
// Noted only for markers that some command gives a counter, as with the timers above.
constexpr std::string_view toCounters[] = {"COUNT@N", "EXPIRE"};

/// What a command is given. Without a place here it may be anything.
enum class Given { Numbers, Path, Cover, Entrance };
// Looked up by the exact name of the command, which ends before the first ":" or "=". That is why
// the @ of TIMER_INITMSG@ belongs to the name.
constexpr std::pair<std::string_view, Given> givenTo[] = {
    {"TIMER_INIT", Given::Numbers},       {"TIMER_INITMSG@", Given::Numbers},        {"TIMER_TRIGGER", Given::Numbers},
    {"COUNTER", Given::Numbers},          {"COUNTER_INIT", Given::Numbers},          {"SPAWN_MOVE", Given::Numbers},
    {"SPAWN_REACT", Given::Numbers},      {"SPAWN_SCALE", Given::Numbers},           {"SPAWN_SETHEALTH", Given::Numbers},
    {"GO_REPATH", Given::Path},           {"VEHICLE_REPATH", Given::Path},           {"SPAWN_MOVECOVER", Given::Cover},
    {"SPAWN_SPAWNANIM", Given::Entrance}, {"SPAWN_SPAWNANIMDELAY", Given::Entrance}, {"SPAWN_SPAWNWAIT", Given::Entrance}};
// A whole number is accepted in place of one of these; see CheckGiven.
constexpr std::string_view entrances[] = {"ambush",      "l_corner",    "r_corner", "l_stepout", "r_stepout",
                                          "l_coverfire", "r_coverfire", "abseil",   "abseil10"};

/// "COUNT@2" is a "COUNT@N".
bool IsMessage(std::string_view message, std::string_view known)
{
    // The position of the N, or npos if the known message has none. For "COUNT@N" it is 6, so
    // "COUNT@2" is numbered: it is longer than 6 and has only digits and dots from there on. Both
    // are then cut to "COUNT@" and compared. "COUNT@x" isn't cut, and so differs. With npos, both
    // are compared whole.
    const std::size_t number = known.ends_with("@N") ? known.size() - 1 : known.npos;
    const bool isNumbered =
        number != known.npos && message.size() > number && message.find_first_not_of("0123456789.", number) == message.npos;
    return StringHelper::EqualsIgnoreCase(isNumbered ? message.substr(0, number) : message, known.substr(0, number));
}

// The names come out in alphabetical order, as the set keeps them.
std::string Join(const Names& names)
{
    return fmt::format("{}", fmt::join(names, ", "));
}

// Keeps references to all it is given, so it mustn't outlive them.
class LinkCheck
{
public:
    LinkCheck(ContentMistakes& mistakes, const ScenarioData& data, const LevelNames& level) : mistakes(mistakes), data(data), level(level)
    {
    }

    // Everything must be noted before the first check, or messages that are sent would be reported
    // as missing.
    void Run()
    {
        NoteSenders();
        for (const auto& link : data.messages)
            ForEachAction(*link, [this](const Action& action) { NoteCommand(action); });
        for (const auto& link : data.messages) {
            // The whole script of the link serves as its id in the reports.
            mistakes.id = link->messageParams;
            for (const std::string_view item : SplitParts(link->messageParams, " "))
                CheckMessage(link->fromMarkupName, SplitAtArrows(item));
            ForEachAction(*link, [this](const Action& action) {
                CheckRange(action);
                CheckGiven(action);
            });
        }
    }

private:
    // One command, with who performs it. It refers to the strings of the link and owns nothing, so
    // it is good only while the scenario lives.
    struct Action {
        const std::string& marker; ///< that does it
        // The marker the link starts from, even if another performs the command. FindRanges needs
        // it.
        const std::string& source;
        std::string_view command;
        std::string_view parameters;
    };

    /// As a Messager reads them.
    template<class Function>
    static void ForEachAction(const SMk_Message& link, Function function)
    {
        // A script is made of items between spaces. An item may have a trigger and a delay before
        // its actions, and "|" divides the actions.
        for (const std::string_view item : SplitParts(link.messageParams, " ")) {
            const std::vector<std::string_view> parts = SplitAtArrows(item);
            // "ON:DEATH->GO" has two parts and "ON:DEATH->2.5->GO" three; the actions are in the
            // last. With any other number of parts the whole item is taken as actions.
            const bool isTriggered = parts.size() == 2 || parts.size() == 3;
            for (std::string_view action : SplitParts(isTriggered ? parts.back() : item, "|")) {
                constexpr std::string_view source = "SOURCE_", target = "DEST_";
                // An action after a trigger goes to the target of the link unless it begins with
                // SOURCE_. Without a trigger it is the other way round: the source performs it
                // unless it begins with DEST_.
                const bool isForSource = action.starts_with(source) || (!isTriggered && !action.starts_with(target));
                for (const std::string_view prefix : {source, target})
                    action.remove_prefix(action.starts_with(prefix) ? prefix.size() : 0);
                // "TIMER_INIT=5" gives the command TIMER_INIT and the parameters "5". With neither
                // sign the command is everything, and the limits keep substr in range, so the
                // parameters are empty.
                const std::size_t end = std::min(action.find_first_of(":="), action.size());
                function(Action{isForSource ? link.fromMarkupName : link.toMarkupName, link.fromMarkupName, action.substr(0, end),
                                action.substr(std::min(end + 1, action.size()))});
            }
        }
    }

    // ---- Messages

    void Note(const std::string& marker, std::span<const std::string_view> messages)
    {
        // Adds to what is there, since a marker can have messages from its kind and from several
        // commands. Even an empty list creates the entry, which marks the marker as known.
        heard[marker].insert(messages.begin(), messages.end());
    }

    void NoteSenders()
    {
        // Takes any list of markers, as all of them have a markupID.
        const auto note = [this](const auto& records, std::span<const std::string_view> messages) {
            for (const auto& record : records)
                Note(record->markupID, messages);
        };
        note(data.spawnPoints, toFigures);
        note(data.playerMarkups, toFigures);
        note(data.coverpoints, toCovers);
        note(data.spawnControllers, toSpawnControllers);
        // They hear nothing of their own, but need an entry: CheckMessage skips markers that have
        // none, and FindRanges takes them for missing.
        note(data.emptyMarkUps, {});
        note(data.interacts, toTimelines);
        note(data.dressings, toTimelines);
        for (const auto& path : data.paths)
            note(path->waypointList, toWaypoints);
        // Comes last, so that a name which is also a marker keeps only the messages of its kind.
        for (const auto& [object, ranges] : level) // Such as "Receiver", which stands for the level itself.
            if (!heard.contains(object))
                Note(object, toLevel);
    }

    /// What it may send.
    void NoteCommand(const Action& action)
    {
        // For "ONZOOM,3" the comma is at 6, so 4 letters are taken after the "ON". Without a comma
        // the length is huge, and substr takes all that is left.
        constexpr std::string_view lesson = "ON"; // "ONZOOM" tells "ZOOM".
        // The beginning is enough, so this covers TIMER_INIT, TIMER_INITMSG@ and TIMER_TRIGGER
        // alike.
        if (action.command.starts_with("TIMER"))
            Note(action.marker, toTimers);
        else if (action.command.starts_with("COUNTER"))
            Note(action.marker, toCounters);
        else if (action.command == "LEVEL_SENDMESSAGE")
            Note(action.marker, std::array{action.parameters});
        else if (action.command == "TUTORIAL" && action.parameters.starts_with(lesson))
            Note(action.marker, std::array{action.parameters.substr(lesson.size(), action.parameters.find(',') - lesson.size())});
    }

    // Looks at one item of a script, and reports it if it is written wrongly or waits for
    // something that nobody sends.
    void CheckMessage(const std::string& marker, const std::vector<std::string_view>& parts)
    {
        constexpr std::string_view trigger = "ON:";
        // Items without a trigger wait for nothing.
        if (parts.empty() || !parts.front().starts_with(trigger))
            return;
        // Three parts are right only if the middle one is a delay, made of digits, dots and
        // underscores.
        const bool isDelayed = parts.size() == 3 && parts[1].find_first_not_of("0123456789._") == parts[1].npos;
        if (parts.size() != 2 && !isDelayed)
            mistakes.Report("messageParams", fmt::format("{} does nothing: it's written {}->GO or {}->2.5->GO, without spaces",
                                                         fmt::join(parts, "->"), parts.front(), parts.front()));
        // Nothing is known of what such a marker hears, so nothing is reported.
        const auto own = heard.find(marker);
        if (own == heard.end())
            return;
        const std::string_view message = parts.front().substr(trigger.size());
        // A copy, so that the messages for all can join the test and the report without being
        // stored for each marker.
        Names known = own->second;
        known.insert(std::begin(toAll), std::end(toAll));
        const bool isKnown = std::ranges::any_of(known, [message](const std::string& each) { return IsMessage(message, each); });
        // IsTold comes last because it may read every file in three folders; it is asked only if
        // the lists don't have the message.
        if (!isKnown && !IsTold(message))
            mistakes.Report("messageParams", fmt::format("nobody sends {} to {}, which gets {}", message, marker, Join(known)));
    }

    /// Whether a clip or a timeline does, at whatever marker.
    bool IsTold(std::string_view message) const
    {
        // Accepted by the ending alone, without looking for the range.
        for (const std::string_view end : {"_START", "_END"}) // Of a range.
            if (message.ends_with(end))
                return true;
        // Looks for the message as a whole JSON value after a colon and one space, without parsing
        // the file. Unlike IsMessage, this minds upper and lower case.
        const std::string value = fmt::format(R"(": "{}")", message);
        for (const char* folder : {"animations", "templates", "scenes"}) {
            // These folders lie beside the content folder. One that is absent is skipped, as the
            // iterator would throw on it.
            const std::filesystem::path root = mistakes.folder / ".." / folder;
            if (std::filesystem::exists(root))
                for (const auto& file : std::filesystem::recursive_directory_iterator(root))
                    if (file.path().extension() == ".json" && Files::Read(file.path()).value_or("").find(value) != value.npos)
                        return true;
        }
        return false;
    }

    // ---- What commands are given

    void CheckGiven(const Action& action)
    {
        // Commands without a place in the table pass, as do those given nothing. What GETVAR[
        // yields isn't written in the script, so it can't be judged.
        const auto known = std::ranges::find(givenTo, action.command, [](const auto& each) { return each.first; });
        const CommandValues values(action.parameters);
        if (known == std::end(givenTo) || values.GetCount() == 0 || action.parameters.starts_with("GETVAR["))
            return;
        const std::string_view first = values.Text(0);
        // The name given need only be a part of a cover's markupID.
        const auto hasFirst = [first](const auto& cover) { return cover->markupID.find(first) != std::string::npos; };
        switch (known->second) {
        // All the values are looked at here, but only the first in the other cases.
        case Given::Numbers:
            for (const std::string_view value : values)
                if (!FromText<float>(value) && !value.starts_with("Set_")) // Which lets a timer begin again.
                    mistakes.Report("messageParams", fmt::format("{} is no number", value));
            break;
        case Given::Path:
            mistakes.Expect(data.paths, "messageParams", "path", first, [](const auto& path) { return path->pathID; });
            break;
        case Given::Cover:
            mistakes.Expect(std::ranges::any_of(data.coverpoints, hasFirst), "messageParams", "cover", first);
            break;
        case Given::Entrance:
            if (!FromText<int>(first))
                mistakes.Expect(entrances, "messageParams", "way to come", first);
        }
    }

    // ---- Ranges

    void CheckRange(const Action& action)
    {
        if (action.command != "TIMELINE" || action.parameters.starts_with("GETVAR["))
            return;
        // Found once for all the ranges of the command. Nothing means that it can't be told, which
        // is different from an empty set, for which every range is reported.
        const std::optional<Names> ranges = FindRanges(action);
        for (const std::string_view range : CommandValues(action.parameters))
            if (ranges && !ranges->contains(range))
                mistakes.Report("messageParams", fmt::format("{} has no range {}, {}", action.marker, range,
                                                             ranges->empty() ? "nor any other" : "only " + Join(*ranges)));
    }

    /// Nothing if it can't be told.
    std::optional<Names> FindRanges(const Action& action) const
    {
        if (!heard.contains(action.marker))
            return std::nullopt; // There is no such marker.
        const auto interact = std::ranges::find(data.interacts, action.marker, &SMk_Interact::markupID);
        // For a marker that isn't an interact, the ranges are those of the link's source. If the
        // level doesn't have the source, a dressing leaves the question open, while anything else
        // counts as having no ranges at all.
        if (interact == data.interacts.end()) {
            const auto own = level.find(action.source);
            const bool isDressing = std::ranges::count(data.dressings, action.source, &SMk_Dressing::markupID) > 0;
            return own != level.end() ? std::optional(own->second) : isDressing ? std::nullopt : std::optional(Names());
        }
        Names ranges;
        // A film's ranges are looked for in the two containers for cutscenes, and those of any
        // other interact in its own prefab.
        const bool isFilm = (*interact)->isCutscene || (*interact)->prefabName == data.cutsceneContainer;
        for (const std::string& object :
             isFilm ? std::vector{data.cutsceneContainer, data.cutsceneContainerReplay} : std::vector{(*interact)->prefabName})
            if (const auto found = level.find(object); found != level.end())
                ranges.insert(found->second.begin(), found->second.end());
        // The ranges count only if the level has the prefab of the interact itself, for films too.
        // Otherwise the question stays open.
        return level.contains((*interact)->prefabName) ? std::optional(ranges) : std::nullopt;
    }

    ContentMistakes& mistakes;
    const ScenarioData& data;
    const LevelNames& level;
    std::map<std::string, Names> heard; ///< by marker
};

} // namespace

// Does all its work during the call and keeps nothing afterwards.
void CheckLinks(ContentMistakes& mistakes, const ScenarioData& data, const LevelNames& level)
{
    LinkCheck(mistakes, data, level).Run();
}
