/*
 * Turns the text of a behaviour into parsed values that can be set on actions. Expand goes first:
 * Expansion puts in the presets and splits at "|", then Merge carries out the removals in each
 * resulting text. The constructor reads one such text into items, and SetFields later copies their
 * values into an action. Separators inside a value survive all this splitting only if Escape has
 * hidden them, and Parse brings them back after the last split.
 */
#include "ai/brain/BehaviourText.h"

#include "ai/brain/AIAction.h"
#include "core/StringHelper.h"
#include "data/DataTable.h"
#include "engine/NearNames.h"
#include "player/ProfileManager.h"

const DataTable<AIBehaviourData> AIBehaviourData::presets(ProfileManager::idBoot4, "AIBehaviour.JSON", &AIBehaviourData::aiKey);

namespace
{

constexpr std::string_view presetPrefix = "PRESET:";
constexpr std::string_view whiteSpace = " \t\r\n\v\f";
constexpr std::size_t maximumLength = 65536; ///< of a text with all presets in it

/// The part before the next of these characters, which the text loses, and that character too.
std::string_view TakePart(std::string_view& text, std::string_view separators)
{
    // Without a separator the search gives npos, so the minimum makes the whole text the part and
    // leaves nothing behind, which ends the callers' loops.
    const std::size_t end = std::min(text.find_first_of(separators), text.size());
    const std::string_view part = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    return part;
}

/// visit(part) for each that isn't empty.
template<class Visit>
void ForEachPart(std::string_view text, std::string_view separators, Visit visit)
{
    while (!text.empty())
        if (const std::string_view part = TakePart(text, separators); !part.empty())
            visit(part);
}

// Add goes through a text word by word and is entered again for each preset, so all depths append
// to the last of the texts. A choice inside a preset therefore splits what surrounds it: if x
// stands for "b|c", then "a PRESET:x d" becomes "a b" and "c d".
class Expansion
{
public:
    explicit Expansion(std::vector<std::string>& mistakes) : mistakes(mistakes) {}

    void Add(std::string_view text)
    {
        // Nested texts count too, and a preset counts again at each use, so presets that multiply
        // one another soon reach the limit. Then the loops at every depth stop.
        length += text.size();
        std::string_view rest = text;
        while (!rest.empty() && length <= maximumLength) {
            const std::size_t end = std::min(rest.find_first_of(whiteSpace), rest.size());
            const std::size_t choice = std::min(rest.find('|'), end);
            if (const std::string_view word = rest.substr(0, choice); word.find(presetPrefix) != std::string_view::npos)
                AddPreset(word);
            else if (!word.empty())
                texts.back().append(texts.back().empty() ? "" : " ").append(word);
            if (choice < end)
                texts.emplace_back();
            rest.remove_prefix(std::min(choice + 1, rest.size()));
        }
    }

    std::vector<std::string> Finish()
    {
        if (length > maximumLength) {
            mistakes.push_back(fmt::format("a behaviour with its presets is longer than {} bytes", maximumLength));
            return {""};
        }
        // Empty choices are dropped, so "|a" gives just "a" and not a choice between that and
        // nothing.
        std::erase(texts, "");
        if (texts.empty())
            texts.emplace_back();
        return std::move(texts);
    }

private:
    void AddPreset(std::string_view word)
    {
        const std::string_view name = StringHelper::RemovePrefix(word, presetPrefix);
        const AIBehaviourData* preset = AIBehaviourData::presets.Find(StringHelper::ToLower(name));
        if (name.empty())
            return;
        if (!preset)
            mistakes.push_back(fmt::format("there is no preset {}", name));
        else if (std::ranges::find(path, preset) != path.end())
            mistakes.push_back(fmt::format("the preset {} leads back to itself", name));
        else {
            // The path holds only the presets that are open now. One may thus be used twice side
            // by side, but not within itself.
            path.push_back(preset);
            Add(preset->aiString);
            path.pop_back();
        }
    }

    std::vector<std::string>& mistakes;
    std::vector<std::string> texts{""};
    std::vector<const AIBehaviourData*> path; ///< the presets within which it is
    std::size_t length = 0;                   ///< of all that was read
};

/// Commas may also stand between actions, but most of them belong to lists.
bool BeginsAction(std::string_view piece)
{
    piece.remove_prefix(std::min(piece.find_first_not_of("+-"), piece.size()));
    return AIAction::FindType(TakePart(piece, ":"));
}

/// Carries out what begins with "-" and "+", if there is a "-".
std::string Merge(std::string text)
{
    if (!text.starts_with('-') && text.find(" -") == std::string::npos)
        return text;
    // From "hit:a=1 +hit:b=2 dodge -dodge", hit gathers ":a=1:b=2" and the result is
    // "hit:a=1:b=2". Removals are applied at the end, so a "-" also takes away actions written
    // after it.
    Map<std::string, std::string> actions; // Their fields by their tokens.
    Set<std::string> removed;
    ForEachPart(text, whiteSpace, [&](std::string_view word) {
        std::string* fields = nullptr; // Of the action before. Null for a removal.
        bool isFirst = true;
        ForEachPart(word, ",", [&](std::string_view piece) {
            // The first piece of a word counts as an action even if its token is unknown, so that
            // the constructor can report it. In "enemypatrol:waypoints=3,5" the piece "5" begins
            // no action and is put back behind its comma.
            if (!std::exchange(isFirst, false) && !BeginsAction(piece)) {
                if (fields)
                    fields->append(",").append(piece);
                return;
            }
            std::string token(TakePart(piece, ":"));
            std::erase(token, '+');
            fields = nullptr;
            if (token.starts_with('-')) {
                std::erase(token, '-');
                removed.insert(token);
            } else if (!token.empty()) {
                // Used only until the next action is looked up, so the map can't grow while this
                // pointer is in use.
                fields = &actions[token];
                if (!piece.empty())
                    fields->append(":").append(piece);
            }
        });
    });
    std::string merged;
    for (const auto& [token, fields] : actions)
        if (!removed.contains(token))
            merged += fmt::format("{}{}{}", merged.empty() ? "" : " ", token, fields);
    return merged;
}

/// Stands before a character that would otherwise end a value, and of which this bit is changed.
constexpr char escape = '\x1B', escapeBit = 0x40;

// The changed bit makes a separator into a character at which nothing splits: a space, 0x20,
// travels as the escape and 0x60, and is changed back here. An escape at the very end has nothing
// to change and stays as it is.
std::string Unescape(std::string_view value)
{
    std::string text;
    for (std::size_t i = 0; i < value.size(); ++i)
        if (value[i] == escape && i + 1 < value.size())
            text += static_cast<char>(value[++i] ^ escapeBit);
        else
            text += value[i];
    return text;
}

/// Nothing if the text isn't one, or if texts can't set such a field.
reflect::Value Parse(const reflect::Type& type, std::string_view text)
{
    using reflect::Kind;
    if (type.kind == Kind::List && type.elements->add) {
        reflect::Value list = reflect::Value::DefaultOf(type);
        do {
            // Splitting comes before unescaping, so an escaped comma stays within its element. One
            // bad element voids the whole list. An empty text is still tried as one element, while
            // a comma at the end adds none.
            const reflect::Value element = Parse(*type.elements->value, TakePart(text, ","));
            void* added = element.GetType() ? type.elements->add(list.Data(), nullptr) : nullptr;
            if (!added)
                return {};
            type.elements->value->lifetime.assign(added, element.Data());
        } while (!text.empty());
        return list;
    }
    constexpr std::array kinds{Kind::Bool, Kind::Integer, Kind::Float, Kind::Double, Kind::Enum, Kind::String};
    if (std::ranges::find(kinds, type.kind) == kinds.end())
        return {};
    reflect::Value value = reflect::Convert(Unescape(text), type);
    // Infinity and NaN are refused like a text that can't be converted, so they never reach a
    // field this way.
    if (value.GetType() && ((type.kind == Kind::Float && !std::isfinite(value.As<float>())) ||
                            (type.kind == Kind::Double && !std::isfinite(value.As<double>()))))
        return {};
    return value;
}

} // namespace

std::string Behaviour::Escape(std::string_view value)
{
    // The escape character is itself escaped, so Unescape gives back exactly the value that went
    // in.
    std::string text;
    for (const char letter : value)
        if (letter == escape || whiteSpace.find(letter) != whiteSpace.npos ||
            std::string_view(":=,|").find(letter) != std::string_view::npos)
            text.append({escape, static_cast<char>(letter ^ escapeBit)});
        else
            text += letter;
    return text;
}

std::vector<std::string> Behaviour::Expand(std::string_view text, std::vector<std::string>& mistakes)
{
    Expansion expansion(mistakes);
    expansion.Add(text);
    std::vector<std::string> texts = expansion.Finish();
    // Merging waits until the presets are in place, so a "-" can take away what a preset brought,
    // but only within its own choice.
    for (std::string& each : texts)
        each = Merge(std::move(each));
    return texts;
}

Behaviour::Behaviour(std::string_view text)
{
    ForEachPart(text, whiteSpace, [this](std::string_view word) {
        const std::string_view token = TakePart(word, ":");
        const reflect::Type* type = AIAction::FindType(token);
        if (!type) {
            mistakes.push_back(fmt::format("there is no action {}{}", token, ListNearNames(token, AIAction::ListTokens())));
            return;
        }
        Item& item = items.emplace_back(Item{.type = type, .assignments = {}});
        ForEachPart(word, ":", [&](std::string_view assignment) {
            std::string_view value = assignment;
            // A second "=" ends the value, so "a=1=2" offers 1, and without any "=" the value is
            // empty.
            const std::string_view name = TakePart(value, "=");
            const reflect::Field* field = type->FindField(name);
            if (!field || !field->isPublic)
                mistakes.push_back(fmt::format("{} has no {}{}", token, name, ListNearFields(name, *type)));
            else if (reflect::Value parsed = Parse(*field->type, TakePart(value, "=")); parsed.GetType())
                item.assignments.push_back({field, std::move(parsed)});
            else
                mistakes.push_back(fmt::format("{} can't be set to {}", token, assignment));
        });
    });
}

void Behaviour::Item::SetFields(AIAction& action) const
{
    // Values are set in the order in which they were written, so the last one for a field stays.
    // The action must be of this item's type, in which the fields were looked up.
    for (const Assignment& assignment : assignments)
        assignment.field->type->lifetime.assign(assignment.field->In(&action), assignment.value.Data());
}

#include "ai/brain/BehaviourText.described.h"
