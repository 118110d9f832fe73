// Values that change their type, and members of objects that are set by name.
#include <limits>

#include "engine/Math.h"
#include "engine/World.h"
#include "tests/engine/Cards.h"
#include "tests/engine/Machine.h"

using cards::Card;
using cards::Record;
using cards::Suit;
using reflect::Convert;
using reflect::Value;

namespace
{

// A Value without a type, which is also what Convert returns when it fails.
const Value nothing{};

// Makes values readable in failure messages. It relies on Convert itself, and whatever has no form
// as a text shows as "nothing".
std::string Show(const Value& value)
{
    const Value text = Convert(value, *reflect::TypeOf<std::string>());
    return text.GetType() ? text.As<std::string>() : "nothing";
}

} // namespace

TEST(ConvertTest, NumbersTextsAndEnumerationsBecomeEachOther)
{
    constexpr auto largest = std::numeric_limits<std::uint64_t>::max();
    // Halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4. What lies outside the
    // range fails and is not clamped, such as 256 for a byte. The largest 64-bit number becomes
    // 2^64 as a double, which is one too many for the way back. A text must be a whole number to
    // become an int, so "2.5" fails although the float 2.5 is rounded. Enumerations take names in
    // their exact case and only values that are declared, so "5" is Spades and "7" fails.
    const struct {
        Value from;
        Value to; ///< has the type that is wanted
        // If set, the value of to is ignored and only its type counts.
        bool fails = false;
    } cases[] = {
        {3, 3.f},
        {3, 3.0},
        {2.5f, 2},
        {3.5, 4},
        {-2.5f, -2},
        {3e9f, 0, true},
        {NAN, 0, true},
        {-1.f, std::uint8_t{}, true},
        {255, std::uint8_t{255}},
        {256, std::uint8_t{}, true},
        {-1, std::uint64_t{}, true},
        {largest, std::int64_t{}, true},
        {largest, largest},
        {largest, 0x1p64},
        {std::int64_t{(1LL << 60) + (1LL << 36) + 1}, 0x1.000002p60f}, // By way of a double, it would be rounded twice.
        {0x1p64, largest, true},
        {0x1p63, std::uint64_t{1} << 63},
        {0.1f, true},
        {0, false},
        {true, 1.f},
        {std::string("2.5"), 2.5f},
        {std::string(" -7 "), -7},
        {std::string("2.5"), 0, true},
        {std::string("much"), 0.f, true},
        {std::string("TRUE"), true},
        {std::string("Spades"), Suit::Spades},
        {std::string("spades"), Suit::Spades, true},
        {std::string("5"), Suit::Spades},
        {std::string("7"), Suit::Spades, true},
        {std::u16string(u"12"), 12},
        {Suit::Spades, 5},
        {5, Suit::Spades},
        {Suit::Spades, reflect::Kind::List, true},
        {0.1f, std::string("0.1")},
        {largest, std::string("18446744073709551615")},
        {false, std::string("False")},
        {Suit::Spades, std::string("Spades")},
        {static_cast<Suit>(7), std::string("7")},
        {std::string("\u00e4"), std::u16string(u"\u00e4")},
        {Vector3(1, 0.5f, 0), std::string("(1, 0.5, 0)")},
        {Vector3(1, 2, 3), Vector2(), true},
        {nothing, 0, true},
        {nothing, std::string(), true},
    };
    // The long number is 2^60 + 2^36 + 1. Floats there are 2^37 apart, so it lies just above the
    // middle and goes up. A double would first lose the 1, and the exact middle would then go down
    // to the even 2^60.
    for (const auto& [from, to, fails] : cases)
        EXPECT_EQ(Convert(from, *to.GetType()), fails ? nothing : to) << Show(from) << " to " << Show(to);
}

TEST(ConvertTest, ReferencesLeadToTheSameObject)
{
    World::Reset();
    SceneObject& object = SceneObject::Create("engine");
    auto& machine = object.AddComponent<Machine>();
    const Value toObject = Ref<SceneObject>(&object);
    const Value toComponent = Ref<Component>(&machine);
    // The second argument only names the wanted type; its value is never used.
    const auto convert = [](const Value& value, auto wanted) { return Convert(value, *reflect::TypeOf<decltype(wanted)>()); };

    EXPECT_EQ(convert(toComponent, Ref<Machine>()), Value(Ref<Machine>(&machine)));
    // An object leads to the component of the wanted type on it. If it has none, as with Part
    // below, the conversion fails and doesn't give an empty reference.
    EXPECT_EQ(convert(toObject, Ref<Machine>()), Value(Ref<Machine>(&machine)));
    EXPECT_EQ(convert(toObject, Ref<Part>()), nothing);
    // The way back from a component to its object is not taken.
    EXPECT_EQ(convert(toComponent, Ref<SceneObject>()), nothing);
    // An empty reference is a valid value, so nothing converts to it, whereas it fails for numbers
    // and texts.
    EXPECT_EQ(convert(nothing, Ref<Part>()), Value(Ref<Part>()));
    EXPECT_EQ(convert(toObject, std::string()), Value(std::string("engine")));

    std::weak_ptr<Card> watched;
    Value record;
    {
        const auto card = std::make_shared<Card>();
        watched = card;
        record = convert(card, std::shared_ptr<Record>());
        EXPECT_EQ(record.As<std::shared_ptr<Record>>(), card);
    }
    // The card's own shared_ptr has gone, so the Value must hold a share, not just a pointer.
    EXPECT_FALSE(watched.expired());
    EXPECT_EQ(convert(record, std::shared_ptr<Card>()).As<std::shared_ptr<Card>>(), watched.lock());
    // What counts is the actual class: a Record that is no Card can't become one, while the record
    // above could be turned back.
    EXPECT_EQ(convert(std::make_shared<Record>(), std::shared_ptr<Card>()), nothing);
    // Const may be added, as in the next line, but never taken away.
    EXPECT_EQ(convert(std::make_shared<const Card>(), std::shared_ptr<Card>()), nothing);
    EXPECT_NE(convert(std::make_shared<Card>(), std::shared_ptr<const Card>()), nothing);
    record = {};
    EXPECT_TRUE(watched.expired());
}

/// As scene files, timelines and graphs do it.
TEST(ConvertTest, MembersOfObjectsAreSetThroughTheirSetters)
{
    World::Reset();
    SceneObject& object = SceneObject::Create("engine");
    auto& machine = object.AddComponent<Machine>();
    const SceneObject& child = SceneObject::Create("part", &object.GetTransform());
    // Asked for before the change as well, so that a position which the child may have remembered
    // from here would show up as wrong below. Writing the field without its setter could leave it
    // so.
    EXPECT_EQ(child.GetTransform().GetPosition(), Vector3());
    // Looks the member up by the actual class of the target, not by Object.
    const auto set = [](Object& target, std::string_view name, const Value& value) {
        reflect::SetMember(target.GetType(), &target, name, value);
    };

    set(object.GetTransform(), "localPosition", Vector3(1, 2, 3));
    EXPECT_EQ(child.GetTransform().GetPosition(), Vector3(1, 2, 3));
    set(object.GetTransform(), "localScale", Vector3(2, 2, 2));
    EXPECT_EQ(child.GetTransform().GetWorldScale(), Vector3(2, 2, 2));
    set(machine, "enabled", 0);
    EXPECT_FALSE(machine.IsActiveAndEnabled());
    set(object, "active", false);
    EXPECT_FALSE(child.IsActive());
    // The child is inactive only through its parent; its own flag is untouched. Reading by name
    // gives this flag, not the combined state.
    EXPECT_EQ(reflect::GetMember(child.GetType(), const_cast<SceneObject*>(&child), "active"), Value(true));

    // What a class declares itself hides what it inherits.
    auto& part = object.AddComponent<Part>();
    set(part, "name", std::string("wheel"));
    // Part has a name of its own, so the object's name stays as it was. Machine has none, and the
    // same call below renames its object.
    EXPECT_EQ(part.name, "wheel");
    set(machine, "name", std::string("loom"));
    EXPECT_EQ(object.GetName(), "loom");

    // Objects are passed and returned as references.
    std::array arguments{Value(Ref<SceneObject>(&object))};
    // The object goes in as a reference and the Transform comes out as one, so a caller needs to
    // know only values, not C++ references.
    EXPECT_EQ(machine.GetType().FindMethod("Follow")->Call(&machine, arguments), Value(Ref<Transform>(&object.GetTransform())));
}
