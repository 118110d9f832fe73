/*
 * Exercises JSON reading and writing on small nested types, from single objects to whole data
 * files. The chosen library decides the order of fields and how mismatches are treated. ToObject
 * is strict about broken text, whereas ToRecords drops what it can't read, reports the path of
 * each loss and goes on. ToRequiredRecords throws where ToRecords would give back an empty list
 * for a damaged file.
 */
#include "data/ZubJson.h"

#include "engine/Log.h"

using enum ZubJson::JsonLib;

namespace
{

struct Message {
    REFLECTED(Message)

    std::string n;
};

// The defaults 5 and 1 differ from zero, so a test can tell a field that was left alone from one
// that was cleared.
struct Purchase : Message {
    REFLECTED(Purchase)

    std::int32_t price = 5;
    float factor = 1;
};

struct Shop {
    REFLECTED(Shop)

    std::int32_t level = 0;
    std::vector<Purchase> purchases;
    // A shop holds shops, which lets errors occur several levels deep and gives them long paths.
    Map<std::string, std::shared_ptr<Shop>> branches;
    std::vector<std::int32_t> steps;
};

} // namespace

DESCRIBE(Message){.fields = {FIELD(n)}};
// Naming Message as the base brings its field n into the JSON of a Purchase.
DESCRIBE(Purchase, Message){.fields = {FIELD(price), FIELD(factor)}};
DESCRIBE(Shop){.fields = {FIELD(level), FIELD(purchases), FIELD(branches), FIELD(steps)}};

TEST(ZubJsonTest, EachFormHasItsOwnOrderOfFields)
{
    const Purchase purchase{{"a"}, 7, 2.5f};
    // The first two libraries write a type's own fields before inherited ones; VantorJson starts
    // with the base.
    EXPECT_EQ(ZubJson::ToJson(purchase, MapperJson), R"({"price":7,"factor":2.5,"n":"a"})");
    EXPECT_EQ(ZubJson::ToJson(purchase, RezeZovo), R"({"price":7,"factor":2.5,"n":"a"})");
    EXPECT_EQ(ZubJson::ToJson(purchase, VantorJson), R"({"n":"a","price":7,"factor":2.5})");
    // The value 4 selects no library that can write, so the text is empty; reading with it below
    // ignores the JSON and keeps the default price 5.
    EXPECT_EQ(ZubJson::ToJson(purchase, ZubJson::JsonLib{4}), "");
    for (const auto lib : {MapperJson, RezeZovo, VantorJson}) {
        // The unknown key "other" is skipped with all its nested content, and the missing price
        // keeps its default.
        const auto read = ZubJson::ToObject<Purchase>(R"({"n": "b", "other": [{}], "factor": 3})", lib);
        EXPECT_EQ(read.n, "b");
        EXPECT_EQ(read.price, 5);
        EXPECT_EQ(read.factor, 3);
        // Empty text counts as an object without fields, but text that breaks off is an error.
        EXPECT_EQ(ZubJson::ToObject<Purchase>("", lib).price, 5);
        EXPECT_THROW(ZubJson::ToObject<Purchase>("{", lib), JsonError);
    }
    EXPECT_EQ(ZubJson::ToObject<Purchase>(R"({"price": 7})", ZubJson::JsonLib{4}).price, 5);
}

TEST(ZubJsonTest, CompactJsonGivesWhatTheTextHolds)
{
    // 9007199254740993 is 2^53 + 1, which a double would round to ...992, so whole numbers must be
    // kept as integers. 1.0 must stay a floating-point number to be written as 1.0 again.
    const auto members = ZubJson::ToObject<JsonValue::Members>(R"({"a": 9007199254740993, "b": 1.0, "c": [null]})", CompactJson);
    EXPECT_EQ(members, (JsonValue::Members{{"a", 9007199254740993}, {"b", 1.0}, {"c", JsonValue::List{nullptr}}}));
    EXPECT_EQ(ZubJson::ToJson(members, CompactJson), R"({"a":9007199254740993,"b":1.0,"c":[null]})");
    EXPECT_EQ(ZubJson::ToObject<JsonValue::List>("[1]", CompactJson), JsonValue::List{1});
    EXPECT_EQ(ZubJson::ToObject<JsonValue>("1", CompactJson), JsonValue(1));
    // With this library a mismatch between the text and the wanted container gives an empty
    // container and doesn't throw.
    EXPECT_TRUE(ZubJson::ToObject<JsonValue::Members>("[1]", CompactJson).empty());
    EXPECT_TRUE(ZubJson::ToObject<std::vector<std::string>>(R"(["a"])", CompactJson).empty()) << "It is a list of any values.";
}

TEST(ZubJsonTest, ListsOfDataFilesComeOutOfTheirObject)
{
    const std::string json = R"({"data": [{"n": "a"}, {"price": 7}]})";
    EXPECT_EQ(ZubJson::ToListWrapped<Purchase>(json)[1].price, 7);
    // The second template argument is the type that is parsed; the list is then taken out of its
    // "data".
    EXPECT_EQ((ZubJson::ToObject<std::vector<Purchase>, ZubJson::ListWrapper<Purchase>>(json, MapperJson))[0].n, "a");
    EXPECT_TRUE(ZubJson::ToListWrapped<Purchase>("{}").empty());
    // Unlike ToObject, this throws on empty text. Only an object that lacks "data" passes as an
    // empty list.
    EXPECT_THROW(ZubJson::ToListWrapped<Purchase>(""), JsonError);
    EXPECT_THROW(ZubJson::ToListWrapped<Purchase>("null"), JsonError);
}

TEST(ZubJsonTest, ABadRecordCostsOnlyItself)
{
    const LogCapture log;
    std::vector<std::string> leftOut;
    // How far a mistake reaches depends on where it stands. A bad purchase or branch is dropped
    // alone, but a bad number in steps takes the whole shop with it, as a gap would shift the
    // numbers after it.
    const auto shops = ZubJson::ToRecords<Shop>(R"({"data": [
        {"level": 1, "colour": [{"a": 1}], "purchases": [{"price": 1}, {"price": "2", "factor": [1]}, 7, {"price": 3, "n": "c"}]},
        {"level": 2, "steps": [1, "2", 3], "purchases": []},
        {"colour": 5, "branches": {"a": {"level": {"b": []}}, "b": {"purchases": [{"price": 99999999999}]}, "c": {"level": 5}}},
        null, {"level": 4}, {"branches": {"a": {"level": 5}, "a": {"purchases": []}}}]})",
                                                "Shops.JSON", &leftOut);
    // Of the six entries, 0, 2, 4 and 5 remain. Entry 0 keeps the purchases priced 1 and 3, and
    // branch b of entry 2 survives without its only purchase. For the doubled key in entry 5, the
    // first value stays.
    EXPECT_EQ(ToJson(shops),
              R"([{"level":1,"purchases":[{"n":"","price":1,"factor":1.0},{"n":"c","price":3,"factor":1.0}],"branches":{},"steps":[]},)"
              R"({"level":0,"purchases":[],"branches":{"b":{"level":0,"purchases":[],"branches":{},"steps":[]},)"
              R"("c":{"level":5,"purchases":[],"branches":{},"steps":[]}},"steps":[]},)"
              R"({"level":4,"purchases":[],"branches":{},"steps":[]},)"
              R"({"level":0,"purchases":[],"branches":{"a":{"level":5,"purchases":[],"branches":{},"steps":[]}},"steps":[]}])");
    // A dropped record is listed once, with its first mistake: the bad factor of purchases[1]
    // isn't told, since its price has failed before.
    EXPECT_EQ(leftOut, (std::vector<std::string>{
                           "data[0].purchases[1].price: a whole number is expected", "data[0].purchases[2]: an object is expected",
                           "data[1].steps[1]: a whole number is expected", "data[2].branches.a.level: a whole number is expected",
                           "data[2].branches.b.purchases[0].price: the number is too large or too small", "data[3]: a record is expected",
                           "data[5].branches.a: this key stands there twice"}));
    // A null is left out for pointers too, so callers get no null record from it.
    EXPECT_EQ(ZubJson::ToRecords<std::shared_ptr<Shop>>(R"({"data": [null, {"level": 1}]})", "Shops.JSON").size(), 1);
    // Seven losses above, the null record here and the key colour, which occurs in two shops, make
    // 9.
    EXPECT_EQ(log.Count(LogLevel::Warning), 9) << "An unknown key is told once.";
    EXPECT_TRUE(log.Has("Shops.JSON: the key Shop.colour is unknown."));

    // A byte order mark and a bare list without "data" are both accepted.
    EXPECT_EQ(ZubJson::ToRecords<Shop>("\xEF\xBB\xBF [{\"level\": 1}]", "Shops.JSON").size(), 1) << "As a server has it.";
}

TEST(ZubJsonTest, ADamagedListIsEmptyUnlessNobodyCanPlayWithoutIt)
{
    const LogCapture log;
    // The last two files begin with a readable record, yet nothing of them is kept: broken syntax
    // costs the whole list.
    for (const char* file : {"", "7", R"({"data": [{"level": 1}, {"level": 2])", R"([{"level": 1}, {"x)"}) {
        std::vector<std::string> leftOut;
        EXPECT_TRUE(ZubJson::ToRecords<Shop>(file, "Shops.JSON", &leftOut).empty()) << file;
        // Empty text gives an empty list without an entry in leftOut; other damage must leave one.
        EXPECT_EQ(leftOut.empty(), std::string_view(file).empty()) << file;
        EXPECT_THROW(ZubJson::ToRequiredRecords<Shop>(file, "Shops.JSON"), JsonError) << file;
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 6);
    EXPECT_EQ(ZubJson::ToRequiredRecords<Shop>(R"([{"level": 1}])", "Shops.JSON").size(), 1);
}

TEST(ZubJsonTest, LayoutBreaksAndIndentsLines)
{
    // A list that holds objects is opened up, with each brace on its own line.
    EXPECT_EQ(ZubJson::Layout(R"({"a":1,"b":[{"x":1},{"y":2}]})"), "{\n"
                                                                   "\t\"a\":1,\n"
                                                                   "\t\"b\":\n"
                                                                   "\t[\n"
                                                                   "\t\t{\n"
                                                                   "\t\t\t\"x\":1\n"
                                                                   "\t\t},\n"
                                                                   "\t\t{\n"
                                                                   "\t\t\t\"y\":2\n"
                                                                   "\t\t}\n"
                                                                   "\t]\n"
                                                                   "}\n");
    // A list of plain numbers such as [1,2] stays on one line.
    EXPECT_EQ(ZubJson::Layout(R"({"a":{"b":1},"c":[1,2]})"), "{\n"
                                                             "\t\"a\":\n"
                                                             "\t{\n"
                                                             "\t\t\"b\":1\n"
                                                             "\t},\n"
                                                             "\"c\":[1,2]\n"
                                                             "}\n");
    // Empty text gets no final line break.
    EXPECT_EQ(ZubJson::Layout(""), "");
}
