/*
 * Reads JSON text into reflected classes and into JsonValue trees, and writes both back. Most of
 * the round trips compare exact text, so they also fix the order of members, the form of numbers
 * and the escapes. Mark and Offer have hooks of their own, which the reader and writer must call,
 * while Card and Values come from the shared test classes. The error tests compare the start of
 * each message, since file, line and path come first and the remainder may vary.
 */
#include "engine/Json.h"

#include <fstream>

#include "tests/engine/Cards.h"
#include "tests/support/TemporaryFolder.h"

using cards::Card;
using cards::Suit;
using cards::Values;

namespace
{

/// Has a text form of its own, like a time.
struct Mark {
    REFLECTED(Mark)

    explicit Mark(std::int64_t number = 0) : number(number) {}
    std::int64_t number;

    // Takes either form: "#12" loses its first character and becomes 12, while 13 is read as a
    // number. The first character isn't checked, and an empty text makes substr throw
    // std::out_of_range.
    void FromJson(const JsonValue& json)
    {
        const auto* text = json.TryGet<std::string>();
        number = text ? std::stoll(text->substr(1)) : json.As<std::int64_t>();
    }
    void ToJson(JsonValue& json) const { json = "#" + std::to_string(number); }
};

struct Offer {
    REFLECTED(Offer)

    Mark mark;
    Map<Suit, int> prices;
    int total = 0;

    // Relies on prices being filled already. It adds to total instead of setting it, so a second
    // call on the same offer would count the prices twice.
    void OnAfterDeserialize()
    {
        for (const auto& [suit, price] : prices)
            total += price;
    }
};

} // namespace

DESCRIBE(Mark){.fields = {FIELD(number)}};
// A transient field is left out of the text, so total comes from the prices alone.
DESCRIBE(Offer){.fields = {FIELD(mark), FIELD(prices), TRANSIENT_FIELD(total)}};

TEST(JsonTest, EveryKindOfValueIsWrittenAndRead)
{
    const std::string text = R"({"flag":true,"tiny":-128,"port":65535,"mask":4294967295,"large":-9223372036854775808,)"
                             R"("hash":18446744073709551615,"real":0.1,"precise":1e-07,"suit":5,"text":"é\"\\\n\u0001\ud83d","units":"😀",)"
                             R"("bytes":[0,255],"flags":[true,false],"triple":[1,2,3],"maybe":4,"names":["b","a"],"counts":{"z":1,"a":2},)"
                             R"("effects":{"-3":{"kind":"burn","seconds":2.0}},"grid":[[1],[],[2,3]]})";
    const auto values = FromJson<Values>(text);
    EXPECT_EQ(values.units, u"😀");
    EXPECT_EQ(values.triple[2], 3);
    EXPECT_EQ(values.effects.at(-3).seconds, 2);
    EXPECT_EQ(ToJson(values), text);

    constexpr float largest = std::numeric_limits<float>::max();
    // The digits written for the largest float must not be rejected as too large when they are
    // read again.
    EXPECT_EQ(FromJson<float>(ToJson(largest)), largest);

    const JsonValue tree = JsonValue::Parse(text);
    EXPECT_EQ(tree["suit"].As<Suit>(), Suit::Spades);
    EXPECT_EQ(tree["effects"].As<decltype(Values::effects)>(), values.effects);
    EXPECT_EQ(tree["text"].As<std::string>(), values.text);
    const std::string longText(1000, 'a');
    EXPECT_EQ(JsonValue(longText).As<std::string>(), longText);
    // Going through a tree must lose nothing against reading the text directly, not even the
    // difference between 2.0 and 2.
    EXPECT_EQ(ToJson(tree.As<Values>()), text);
}

TEST(JsonTest, AnyTextMayBeAKey)
{
    const std::string text = R"({"":1,"\ud83d":2,"a\n\"é😀":3})";
    EXPECT_EQ(ToJson(FromJson<Map<std::string, int>>(text)), text);
    EXPECT_EQ(FromJson<Card::Effect>(R"({"": 5, "kind": "burn"})").kind, "burn") << "No field has an empty name.";
}

/// Writes the map and reads it back.
template<class T>
std::string Exchange(const T& map)
{
    // Reads the text in two ways, directly and through a tree, because keys have to be converted
    // back in both.
    const std::string text = ToJson(map);
    EXPECT_EQ(FromJson<T>(text), map) << text;
    EXPECT_EQ(JsonValue::Parse(text).As<T>(), map) << text;
    return text;
}

TEST(JsonTest, KeysAreReadAsTheyAreWritten)
{
    EXPECT_EQ(Exchange(Map<std::uint64_t, int>{{~0ull, 1}, {0, 2}}), R"({"18446744073709551615":1,"0":2})");
    EXPECT_EQ(Exchange(Map<bool, int>{{true, 1}, {false, 2}}), R"({"true":1,"false":2})");
    // A key is quoted, so it can hold -inf, for which JSON has no number. As a value, infinity
    // becomes null.
    EXPECT_EQ(Exchange(Map<double, int>{{0.1, 1}, {-INFINITY, 2}, {1e300, 3}}), R"({"0.1":1,"-inf":2,"1e+300":3})");
    // The key gets the shortest digits that identify the float; widened to double it would show as
    // 0.10000000149.
    EXPECT_EQ(Exchange(Map<float, int>{{0.1f, 1}}), R"({"0.1":1})");
    EXPECT_EQ(Exchange(std::map<std::u16string, int>{{u"\"é😀", 1}}), R"({"\"é😀":1})");
    EXPECT_THROW((FromJson<Map<std::uint64_t, int>>(R"({"-1": 5})")), JsonError);
    // One more than the largest 32-bit number: a key that doesn't fit is an error and isn't
    // wrapped to 0.
    EXPECT_THROW((FromJson<Map<std::uint32_t, int>>(R"({"4294967296": 5})")), JsonError);
    EXPECT_THROW((FromJson<Map<bool, int>>(R"({"yes": 5})")), JsonError);
    // A list has no form that could serve as a key, so writing fails.
    EXPECT_THROW(ToJson(std::map<std::vector<int>, int>{{{1}, 1}}), JsonError);
}

TEST(JsonTest, ObjectsOfAnySizeKeepTheirMembersInOrder)
{
    JsonValue::Members members;
    std::string text = "{";
    for (int i = 0; i < 1000; ++i) {
        // 7 and 1000 share no divisor, so each key from 0 to 999 occurs once, but in the order 0,
        // 7, 14 and so on. A sorted or hashed order would give another text.
        members[std::to_string(i * 7 % 1000)] = i;
        text += fmt::format("\"{}\":{},", i * 7 % 1000, i);
    }
    // Turns the comma after the last member into the closing brace.
    text.back() = '}';
    EXPECT_EQ(JsonValue(members).ToText(), text);
    const JsonValue read = JsonValue::Parse(text);
    EXPECT_EQ(read, JsonValue(members));
    EXPECT_EQ(read["7"], JsonValue(1));

    // Leaves the keys 0 to 19, scattered over the former order, so lookup has to work after many
    // removals.
    for (int i = 20; i < 1000; ++i)
        EXPECT_EQ(members.erase(std::to_string(i)), 1u);
    EXPECT_EQ(members.erase("20"), 0u);
    // The key exists with the value 429, as 429 * 7 % 1000 is 3. Its value is replaced and the
    // size stays 20.
    members["3"] = 5;
    EXPECT_EQ(members.size(), 20u);
    EXPECT_EQ(*members.TryGet("3"), JsonValue(5));
    EXPECT_EQ(members.TryGet("20"), nullptr);
    EXPECT_NE(read, JsonValue(members));
    // A repeated key keeps its first place and takes its last value.
    EXPECT_EQ(JsonValue::Parse(R"({"a": 1, "b": 2, "a": 3})").ToText(), R"({"a":3,"b":2})");
}

TEST(JsonTest, OnlyWhatTheTextHasIsChanged)
{
    // The ids within "unknown" must be skipped along with it, and the null for "health" leaves the
    // default of 10. Suits may be given by name or by number, and 2.0 passes for a whole number.
    const auto card = FromJson<Card>(R"( {"unknown": {"id": [1, {"id": 2}]}, "i": 7, "health": null, "cooldown": 3,
        "suits": {"a": ["Spades", 0]}, "next": {"id": 8}, "armour": 2.0} )");
    EXPECT_EQ(card.id, 7);
    EXPECT_EQ(card.GetHealth(), 10);
    // The text doesn't mention effects, so the entry from the constructor stays.
    EXPECT_EQ(card.effects.size(), 1u);
    EXPECT_EQ(card.suits.at("a"), (std::vector{Suit::Spades, Suit::Hearts}));
    EXPECT_EQ(card.next->id, 8);

    Card emptied = card;
    // Reads into an existing card. For a list, a map or a pointer null means empty, unlike for the
    // number above.
    ReadJson(R"({"effects": null, "suits": null, "next": null})", *reflect::TypeOf<Card>(), &emptied);
    EXPECT_EQ(ToJson(emptied),
              R"({"i":7,"effects":[],"suits":{},"veryLongNameInFilesThatMakesTheLineTooLongForTheFormatterWhichThenBreaksIt":{},)"
              R"("next":null,"health":10,"armour":2})");
    // With basesLast the member "i" moves from the front to the end.
    EXPECT_TRUE(ToJson(emptied, {.basesLast = true}).ends_with(R"("armour":2,"i":7})"));
}

TEST(JsonTest, ClassesMayHaveAFormAndACallOfTheirOwn)
{
    const auto offers = FromJson<std::vector<Offer>>(R"([{"mark": "#12", "prices": {"Spades": 1, "0": 2}}, {"mark": 13}])");
    EXPECT_EQ(offers[0].total, 3);
    EXPECT_EQ(offers[1].mark.number, 13);
    EXPECT_EQ(FromJson<Offer>("{}").mark.number, 0) << "Fields may have explicit constructors.";
    // The key read as "Spades" is written as its number 5, and the mark read as a bare 13 gets its
    // own form with the sign.
    EXPECT_EQ(ToJson(offers), R"([{"mark":"#12","prices":{"5":1,"0":2}},{"mark":"#13","prices":{}}])");
}

TEST(JsonTest, ErrorsNameThePlace)
{
    // Nesting this deep has to end in an error, as a reader that went down without a limit would
    // exhaust the stack.
    const std::string deep(100'000, '[');
    struct {
        std::string text;
        std::string message;
    } const cases[] = {
        {"{\n\"effects\": [{},\n{\"seconds\": \"2\"}]}", "a.json:3: effects[1].seconds: a number is expected"},
        {R"({"suits": {"a": [5, 256]}})", "a.json:1: suits.a[1]: the number is too large or too small"},
        {R"({"suits": {"a": ["Clubs"]}})", "a.json:1: suits.a[0]: cards.Suit has no Clubs"},
        {R"({"id": 1.5})", "a.json:1: id: a whole number is expected"},
        {R"({"id": 99999999999999999999})", "a.json:1: id: a whole number is expected"},
        {R"({"effects": {}})", "a.json:1: effects: a list is expected"},
        {R"({"effects": [[]]})", "a.json:1: effects[0]: an object is expected"},
        {R"({"effects": [{"kind": "\x"}]})", "a.json:1: effects[0].kind: there is no such character after a backslash"},
        {"", "a.json:1: there is no value"},
        {"{} {}", "a.json:1: "},
        {"{},{}", "a.json:1: more follows after the end"},
        {"{}],[", "a.json:1: more follows after the end"},
        {"{\"effects\": [{},\n]}", "a.json:1: effects[1]: there is a comma too many"},
        {"{\"a\": 1,\n\n", "a.json:3: "},
        {"{\n\"id\" 1}", "a.json:2: "},
        {"{\"id\": 1\n\"armour\": 2}", "a.json:1: "},
        {"{\n\"text\": \"\xFF\"}", "a.json:2: "},
        {"{\n\"text\": \"x,\n\"id\": 1}", "a.json:2: "},
        {"{\n\"\\n\": 1,\n\"id\": \"\"}", "a.json:3: id: a whole number is expected"},
        {R"({"armour": 5, "effects": [{"seconds": -1e39}]})", "a.json:1: effects[0].seconds: the number is too large or too small"},
        {"{\"next\": " + deep, "a.json:1: "},
    };
    for (const auto& [text, message] : cases) {
        try {
            FromJson<Card>(text, {.file = "a.json"});
            // Cut to 100 characters, because one of the texts has 100,000 brackets.
            ADD_FAILURE() << text.substr(0, 100);
        } catch (const JsonError& error) {
            EXPECT_TRUE(std::string_view(error.what()).starts_with(message)) << error.what() << "\ninstead of\n" << message;
        }
    }
    try { // A record that can't be read costs only itself, but not where the text itself is wrong.
        JsonFaults faults;
        FromJson<Card>("{\"effects\": [{},\n],\n\"id\": 1}", {.file = "a.json", .faults = &faults});
        ADD_FAILURE();
    } catch (const JsonError& error) {
        EXPECT_STREQ(error.what(), "a.json:1: effects[1]: there is a comma too many");
    }
    // Here the brackets are balanced, so the depth alone is the reason for the error.
    EXPECT_THROW(JsonValue::Parse(deep + std::string(deep.size(), ']')), JsonError);
    EXPECT_THROW(JsonValue::Parse(R"({"a": tru})"), JsonError);
    EXPECT_THROW((FromJson<Map<int, int>>(R"({"99999999999999999999": 1})")), JsonError);
}

TEST(JsonTest, ObjectsThatContainThemselvesAreNotWritten)
{
    Card card;
    card.next = std::make_shared<Card>();
    // The second card now points to itself. The cast is needed because next is declared with a
    // base class that lacks this field.
    static_cast<Card&>(*card.next).next = card.next;
    EXPECT_THROW(ToJson(card), JsonError);
    // Breaks the circle, so that the writer comes to an end and the shared pointers can release
    // the card.
    static_cast<Card&>(*card.next).next = nullptr;
    EXPECT_NE(ToJson(card).find(R"("next":{"i":0,"effects")"), std::string::npos) << "The actual class is written.";
}

TEST(JsonTest, TreesHoldAnyText)
{
    const std::string text = R"({"z":[null,true,-1,1.0,1.5e+300,"\ud83dx"],"a":{"":{}}})";
    // The three bytes in front are the UTF-8 byte order mark, which is skipped and doesn't come
    // back in ToText.
    const JsonValue tree = JsonValue::Parse("\xEF\xBB\xBF" + text);
    EXPECT_EQ(tree.ToText(), text);
    EXPECT_EQ(tree["z"][2].As<int>(), -1);
    // Looking up what doesn't exist gives null, which can be searched further, so a chain needs no
    // checks in between.
    EXPECT_TRUE(tree["none"][3]["neither"].IsNull());
    EXPECT_EQ(tree, JsonValue::Parse(text));
    EXPECT_EQ(JsonValue::Parse(" 12 "), JsonValue(12));
    EXPECT_EQ(JsonValue::Parse("18446744073709551615"), JsonValue(~0ull));
    EXPECT_EQ(JsonValue(~0ull).ToText(), "18446744073709551615");
    EXPECT_THROW(tree["z"].As<Card>(), JsonError);
    EXPECT_EQ(JsonValue(INFINITY).ToText(), "null");
}

TEST(JsonTest, FilesAreNamedInErrors)
{
    const TemporaryFolder folder;
    const auto path = folder.path / "card.json";
    // The file doesn't exist yet; that too is reported as a JsonError.
    EXPECT_THROW(FromJsonFile<Card>(path), JsonError);
    // The stream is a temporary, so the file is written and closed at the end of this statement,
    // before it is read.
    std::ofstream(path) << R"({"id": "x"})";
    try {
        FromJsonFile<Card>(path);
        ADD_FAILURE();
    } catch (const JsonError& error) {
        EXPECT_EQ(error.what(), path.string() + ":1: id: a whole number is expected");
    }
}
