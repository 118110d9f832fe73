/*
 * Pins down the exact text that RezeZovo writes and how leniently it reads. Described types go
 * through Serialize and Deserialize, and the results are compared as text or field by field.
 * Writing follows the actual type of an object, reading the declared type of the field. Numbers
 * lose digits on the way, so a value that was read may differ from the original while its text
 * stays the same.
 */
#include "data/RezeZovo.h"

#include "core/UnixTime.h"
#include "engine/Json.h"
#include "engine/Math.h"

using namespace std::chrono;
using namespace std::string_literals;

namespace
{

// The gap in the values tells names, numbers and positions apart in the tests.
enum class Sky { Sun, Rain = 5 };

// Abstract, so a reader could not create one; fields that hold it are left out of the text.
struct Shape {
    REFLECTED(Shape)

    virtual ~Shape() = default;
    virtual float GetArea() const = 0;
    // Goes through the virtual function, so that a pointer to the base gives the type of the
    // object it points to.
    const reflect::Type& GetType() const { return GetActualType(); }

private:
    virtual const reflect::Type& GetActualType() const { return reflectedType; }
};

struct Item {
    REFLECTED(Item)

    virtual ~Item() = default;
    const reflect::Type& GetType() const { return GetActualType(); }

    std::int32_t id = 1;

private:
    virtual const reflect::Type& GetActualType() const { return reflectedType; }
};

struct Weapon : Item {
    REFLECTED_OBJECT(Weapon)

    std::string name = "none";
    std::shared_ptr<Item> part;
    // Not empty by default, so the field would show up in the text if it were written.
    std::vector<std::shared_ptr<Shape>> shapes{nullptr};
    // Described as transient: it is read if present, but not written.
    int uses = 0;
};

struct Values {
    REFLECTED(Values)

    std::int8_t tiny = 0;
    std::uint8_t small = 0;
    std::int64_t large = 0;
    std::uint64_t hash = 0;
    char16_t letter = 0;
    float real = 0;
    double precise = 0;
    bool flag = false;
    std::optional<std::string> text;
    Sky weather = Sky::Sun;
    Vector3 place;
    Rect area;
    Color32 paint;
    DateTime time;
    std::map<int, std::string> names;
    Map<Sky, std::vector<int>> days;
    std::vector<std::vector<int>> grid;
};

/// The value that the text gives to a field.
template<class T>
T Read(const std::string& json)
{
    // Wrapped in a list, so that the value is read up to a delimiter as it would be inside a
    // larger text.
    return RezeZovo::Deserialize<std::vector<T>>("[" + json + "]").at(0);
}

template<class T>
std::string ReadError(const std::string& json)
{
    try {
        RezeZovo::Deserialize<T>(json);
        return "no error";
    } catch (const JsonError& error) {
        return error.what();
    }
}

} // namespace

DESCRIBE_ENUMERATION("Sky", Sky, VALUE(Sun), VALUE(Rain))
DESCRIBE(Shape){};
DESCRIBE(Item){.fields = {FIELD(id)}};
DESCRIBE(Weapon, Item){.fields = {FIELD(name), FIELD(part), FIELD(shapes), TRANSIENT_FIELD(uses)}};
DESCRIBE(Values){.fields = {
                     FIELD(tiny),
                     FIELD(small),
                     FIELD(large),
                     FIELD(hash),
                     FIELD(letter),
                     FIELD(real),
                     FIELD(precise),
                     FIELD(flag),
                     FIELD(text),
                     FIELD(weather),
                     FIELD(place),
                     FIELD(area),
                     FIELD(paint),
                     FIELD(time),
                     FIELD(names),
                     FIELD(days),
                     FIELD(grid),
                 }};

TEST(RezeZovoTest, EveryKindOfValueHasItsForm)
{
    Values values{.tiny = -128, .small = 255, .large = std::numeric_limits<std::int64_t>::min(), .hash = ~0ull, .letter = u'A'};
    // Floats are written with 7 digits and doubles with 15, so this one comes back as 123456800.
    values.real = 123456789.f;
    values.precise = 1 / 3.0;
    values.flag = true;
    values.text = "x\"y/z\\\b\t\n\f\r\x01é😀";
    values.weather = Sky::Rain;
    values.place = {1, 0.5f, -2};
    values.area = {1, 2, 3, 4};
    // The last component, 0x78, comes first in the text.
    values.paint = {0x12, 0x34, 0x56, 0x78};
    // The text ends at whole seconds, so the 678 ms are lost.
    values.time = DateTime(sys_days(2020y / 1 / 2) + 3h + 4min + 5s + 678ms);
    values.names = {{1, "a"}, {-2, ""}};
    // 7 has no name and is written as a number, but in quotes like the names. The integer keys
    // above have none.
    values.days = {{Sky::Rain, {1, 2}}, {Sky{7}, {}}};
    values.grid = {{1, 2}, {}};
    const std::string text = R"({"tiny":-128,"small":255,"large":-9223372036854775808,"hash":18446744073709551615,"letter":65,)"
                             R"("real":1.234568E+08,"precise":0.333333333333333,"flag":true,"text":"x\"y\/z\\\b\t\n\f\r)"
                             "\x01é😀"
                             R"(","weather":"Rain","place":[1,0.5,-2],"area":[1,2,3,4],"paint":"#78123456","time":"2020-01-02 03:04:05",)"
                             R"("names":{-2:"",1:"a"},"days":{"Rain":[1,2],"7":[]},"grid":[[1,2],[]]})";
    EXPECT_EQ(RezeZovo::Serialize(values), text);

    const auto read = RezeZovo::Deserialize<Values>(text);
    EXPECT_EQ(RezeZovo::Serialize(read), text);
    EXPECT_EQ(read.text, values.text);
    EXPECT_EQ(read.real, 1.234568e8f);
    EXPECT_EQ(read.time, DateTime(sys_days(2020y / 1 / 2) + 3h + 4min + 5s));

    EXPECT_EQ(RezeZovo::Serialize(std::vector{0.1f, 0.00001f, -0.f, NAN, -INFINITY}), "[0.1,1E-05,0,NaN,-Infinity]");
    constexpr double largest = std::numeric_limits<double>::max();
    // Rounded to 15 digits this would be 1.79769313486232E+308, which is beyond the range of a
    // double, so it needs more digits than other values.
    EXPECT_EQ(RezeZovo::Deserialize<double>(RezeZovo::Serialize(largest)), largest);
    EXPECT_EQ(RezeZovo::Serialize(std::optional<int>()), "null");
    EXPECT_EQ(RezeZovo::Serialize(DateTime()), "\"1970-01-01 00:00:00\"");
}

TEST(RezeZovoTest, ObjectsAreWrittenAsWhatTheyAreAndReadAsWhatIsAskedFor)
{
    Weapon weapon;
    const auto part = std::make_shared<Weapon>();
    part->name = "scope";
    weapon.part = part;
    const std::string text = RezeZovo::Serialize(weapon);
    // The part is written as the Weapon it is, with its name, although the field is declared as
    // Item. Derived fields come before those of the base.
    EXPECT_EQ(text, R"({"name":"none","part":{"name":"scope","part":null,"id":1},"id":1})") << "Nobody could make a Shape again.";
    const auto read = RezeZovo::Deserialize<Weapon>(text);
    // The field asks for an Item, so an Item is made and the name in the text is skipped.
    EXPECT_EQ(&read.part->GetType(), reflect::TypeOf<Item>());
}

TEST(RezeZovoTest, MembersMayComeInAnyOrderAndNumber)
{
    // Unknown members are skipped whatever they contain, the last of two equal members counts, a
    // comma may precede the closing brace, and text after it is ignored.
    const auto weapon = RezeZovo::Deserialize<Weapon>(R"( { "uses" : 3, "other":{"a":[1,{"b":NaN}],"c":True},"none":[{},[],null,"\""],
        "id":2, "id" : +3,"shapes":[7],} and more)");
    EXPECT_EQ(weapon.id, 3);
    EXPECT_EQ(weapon.uses, 3);
    EXPECT_EQ(weapon.name, "none");
    EXPECT_EQ(RezeZovo::Deserialize<Weapon>("").name, "none");
    // Null empties a string, whereas a missing member leaves the default.
    EXPECT_EQ(RezeZovo::Deserialize<Weapon>(R"({"name":null})").name, "");

    Item item;
    item.id = 2;
    RezeZovo::Deserialize("{}", *reflect::TypeOf<Item>(), &item);
    EXPECT_EQ(item.id, 1) << "Each object is a new one.";
}

TEST(RezeZovoTest, ScalarsAreReadLeniently)
{
    EXPECT_EQ(Read<int>("+5"), 5);
    EXPECT_EQ(Read<int>("-0"), 0);
    EXPECT_EQ(Read<int>("-2147483648"), std::numeric_limits<int>::min());
    EXPECT_EQ(Read<float>(" +1.50e1 "), 15);
    EXPECT_EQ(Read<double>("-Infinity"), -INFINITY);
    // The values are combined bit by bit: 0 | 4 | 5 is 5, which is Rain. A sum would be 9.
    EXPECT_EQ(Read<Sky>("\"Sun, 4,Rain\""), Sky::Rain);
    EXPECT_EQ(Read<Sky>("5"), Sky::Rain);
    EXPECT_EQ(Read<Color32>("\"#78123456\""), (Color32{0x12, 0x34, 0x56, 0x78}));
    // A color of the wrong length gives the default and no error.
    EXPECT_EQ(Read<Color32>("\"#123\""), Color32());
    EXPECT_EQ(Read<JsonValue>(R"({"a":[1,-2.5,"b",true,null]})"),
              (JsonValue::Members{{"a", JsonValue::List{1, -2.5, "b", true, nullptr}}}));

    EXPECT_EQ(Read<std::string>(R"("\u0041\/\a\z\é\u00e9\uD83D\uDE00\u00g1")"), "A/\0é😀\x01"s);
    // A text that is a lone string may break off without an error, unlike a string within an
    // object.
    EXPECT_EQ(RezeZovo::Deserialize<std::string>(R"("ab\u00)"), "ab");
}

TEST(RezeZovoTest, ErrorsNameThePlace)
{
    // The index is one past the unexpected character, here the 4 at 7, and the excerpt starts five
    // before the index.
    EXPECT_EQ(ReadError<std::vector<int>>("[1, 23 4]"), "a comma or ']' is expected. index = 8 text = \" 23 4]\"");
    // Counts UTF-16 units, so the emoji takes two. Bytes would give 11 and code points 7.
    EXPECT_EQ(ReadError<Weapon>(R"({"é😀" 1})"), "failed read char ':'. index = 8 text = \"😀\" 1}\"");

    // Nesting this deep must be refused before the recursion exhausts the stack.
    const std::string deep(1'000'000, '[');
    for (const std::string& json :
         {"[1,]", "[1", "[1.5]", "[007]", "[2147483648]", "[99999999999999999999]", "[- 1]", "[null]", "[true]", "{}", "["}) {
        EXPECT_THROW(RezeZovo::Deserialize<std::vector<int>>(json), JsonError) << json;
    }
    for (const std::string& json : std::vector<std::string>{"{", "{\"id\"", "{id:1}", "{\"id\":1 \"id\":2}", "{\"name\":\"a",
                                                            "{\"name\":\"a\\", "{\"name\":1}", "{\"x\":tru}", "{\"x\":nul}", "{\"x\":[1,}",
                                                            "{\"x\":{1}", "{\"x\":}", "{\"x\":" + deep, "{\"part\":" + deep}) {
        EXPECT_THROW(RezeZovo::Deserialize<Weapon>(json), JsonError) << json.substr(0, 100);
    }
    EXPECT_THROW(Read<std::uint64_t>("-1"), JsonError);
    // Unsigned types take no minus sign, not even before a zero that a signed type accepts.
    EXPECT_THROW(Read<std::uint32_t>("-0"), JsonError);
    EXPECT_THROW(Read<std::uint8_t>("256"), JsonError);
    EXPECT_THROW(Read<std::int64_t>("9223372036854775808"), JsonError);
    EXPECT_THROW(Read<std::int64_t>("-9223372036854775809"), JsonError);
    EXPECT_THROW(Read<Sky>("null"), JsonError);
    EXPECT_THROW(Read<Sky>("\"Snow\""), JsonError);
    EXPECT_THROW(Read<Vector2>("[1,2,3]"), JsonError);
    EXPECT_THROW(Read<DateTime>("\"2020-02-30 00:00:00\""), JsonError);
    EXPECT_THROW(Read<DateTime>("\"2020-02-03 00:61:00\""), JsonError);
    // Unlike the members of an object, the keys of a map may not repeat, nor may a comma come
    // last.
    EXPECT_THROW((Read<std::map<int, int>>("{1:1,1:2}")), JsonError);
    EXPECT_THROW((Read<std::map<int, int>>("{1:1,}")), JsonError);
    EXPECT_THROW(Read<JsonValue>(deep), JsonError);
}
