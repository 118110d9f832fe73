/*
 * Checks that JSON and RezeZovo data survive being read and written. The input is read as a free
 * tree and as a Node, and what is written from it must be readable again. Only the first reading
 * may fail.
 */
#include "engine/Json.h"

#include "core/UnixTime.h"
#include "data/RezeZovo.h"
#include "engine/Math.h"
#include "tests/fuzz/Fuzz.h"

namespace
{

// Holds many kinds of fields, and nests through both children and next, so that one input can
// reach many readers.
struct Node {
    REFLECTED(Node)

    std::int8_t number = 0;
    std::uint64_t hash = 0;
    float real = 0;
    std::string text;
    std::u16string units;
    std::vector<bool> flags;
    std::array<int, 2> pair{};
    std::vector<Node> children;
    std::shared_ptr<Node> next;
    Map<int, std::optional<double>> values;
    Set<std::string> names;
    JsonValue rest;
    Vector2 place;
    Color32 paint;
    DateTime time;
};

} // namespace

DESCRIBE(Node){.fields = {FIELD(number), FIELD(hash), FIELD(real), FIELD(text), FIELD(units), FIELD(flags), FIELD(pair), FIELD(children),
                          FIELD(next), FIELD(values), FIELD(names), FIELD(rest), FIELD(place), FIELD(paint), FIELD(time)}};

/// What was read is written so that it reads back as the same.
FUZZ(Json)
{
    try {
        const JsonValue tree = JsonValue::Parse(input);
        if (JsonValue::Parse(tree.ToText()) != tree)
            std::abort();
    } catch (const JsonError&) {
    }
    JsonFaults faults;
    // The second round passes a place for faults, and the first has none.
    for (const JsonReading& how : {JsonReading{}, JsonReading{.faults = &faults}}) {
        try {
            const std::string text = ToJson(FromJson<Node>(input, how));
            // The written text is read without options, and texts are compared, so Node needs no
            // equality.
            if (ToJson(FromJson<Node>(text)) != text)
                std::abort();
        } catch (const JsonError&) {
        }
    }
}

/// What was read can be written, and then read again.
FUZZ(RezeZovo)
{
    std::string text;
    try {
        text = RezeZovo::Serialize(RezeZovo::Deserialize<Node>(input));
    } catch (const JsonError&) {
        return;
    }
    // This stands outside the try block, so an error in our own output leaves the target and
    // counts as a failure.
    RezeZovo::Deserialize<Node>(text);
}
