/*
 * Checks the descriptions of types against the classes they describe. The tests get a type from
 * reflect::TypeOf or by its name, and then create objects, use their members and call their
 * methods through it. Two tests search for bytes that no field covers, so that a member left out
 * of a description is noticed. Others pass data as reflect::Value and settle which conversions
 * work and which are refused with an exception.
 */
#include "engine/Reflect.h"

#include <cxxabi.h>

#include "ai/brain/AIAction.h"
#include "engine/Object.h"
#include "tests/engine/Cards.h"
#include "tests/support/ForgottenFields.h"

using cards::Card;
using cards::Suit;
using reflect::Value;

TEST(ReflectTest, TypesAreFoundByFullName)
{
    // A dot follows the namespace and a plus leads to a nested class; the bare name finds nothing.
    EXPECT_EQ(reflect::Type::Find("cards.Card"), reflect::TypeOf<Card>());
    EXPECT_EQ(reflect::Type::Find("cards.Card+Effect"), reflect::TypeOf<Card::Effect>());
    EXPECT_EQ(reflect::Type::Find("cards.Suit"), reflect::TypeOf<Suit>());
    EXPECT_EQ(reflect::Type::Find("Card"), nullptr);
}

TEST(ReflectTest, ClassesAreDescribedCompletely)
{
    EXPECT_EQ(FindForgottenBytes<Card>(), std::vector<std::size_t>{});
    EXPECT_EQ(FindForgottenBytes<Card::Effect>(), std::vector<std::size_t>{});
    EXPECT_EQ(FindForgottenBytes<cards::Values>(), std::vector<std::size_t>{});

    std::vector<std::string_view> stored;
    for (const reflect::Field* field : reflect::TypeOf<Card>()->AllFields()) {
        if (field->serialized)
            stored.push_back(field->name);
    }
    EXPECT_EQ(stored, (std::vector<std::string_view>{"id", "effects", "suits", "linked", "next", "health", "armour"}));
    EXPECT_EQ(reflect::TypeOf<Card>()->FindField("i")->name, "id");
    EXPECT_EQ(reflect::TypeOf<Card>()->FindField("cooldown")->marker, reflect::TypeOf<cards::Secret>());
    EXPECT_EQ(reflect::TypeOf<Card>()->FindField("armour")->marker, nullptr);
    EXPECT_FALSE(reflect::TypeOf<Card>()->FindField("armour")->isPublic);
    EXPECT_TRUE(reflect::TypeOf<Card>()->FindField("effects")->isPublic);
    EXPECT_TRUE(reflect::TypeOf<Card>()->IsA(*reflect::TypeOf<cards::Record>()));
    EXPECT_FALSE(reflect::TypeOf<cards::Record>()->IsA(*reflect::TypeOf<Card>()));
}

/// Where in an object the tables of functions of its class's further bases stand, such as interfaces.
static std::vector<std::size_t> FindInterfaces(const reflect::Type& type)
{
    std::vector<std::size_t> found;
    const auto object = type.Create();
    // Under the Itanium C++ ABI an object with virtual functions begins with the address of its
    // table, and the entry before the first function is its std::type_info. So the type must have
    // virtual functions, and Create must be able to make one.
    const auto* functions = *static_cast<const std::type_info* const* const*>(object.get());
    // A class with one plain base has another kind of type information, so the cast gives null and
    // the list stays empty. Base 0 is skipped because only further bases are wanted.
    if (const auto* actual = dynamic_cast<const abi::__vmi_class_type_info*>(functions[-1]))
        for (unsigned i = 1; i < actual->__base_count; ++i)
            found.push_back(static_cast<std::size_t>(actual->__base_info[i].__offset()));
    return found;
}

/// What no field covers can only be what alignment leaves over, the table of virtual functions and the pointer to oneself at the
/// beginning, or an interface.
TEST(ReflectTest, RecordsLoseNoField)
{
    for (const reflect::Type* type : reflect::Type::GetAll()) {
        if (type->kind != reflect::Kind::Class || type->IsA(*reflect::TypeOf<Object>()))
            continue;
        // Sorted by offset, so the walk below meets the fields in the order in which they lie in
        // memory.
        std::map<std::size_t, const reflect::Type*> places;
        for (const reflect::Field& field : type->members->fields)
            places[field.offset] = field.type;
        std::size_t end = type->base ? type->base->size : 0;
        // Only actions are searched for interfaces. One that lies before end came with the base,
        // whose size covers it already.
        if (type->IsA(*reflect::TypeOf<AIAction>()) && type != reflect::TypeOf<AIAction>())
            for (const std::size_t offset : FindInterfaces(*type))
                if (offset >= end)
                    places[offset] = reflect::TypeOf<void*>();
        // With pointers of 8 bytes this is 8 for the table, or 8 + 16 = 24 with the std::weak_ptr
        // in which a shared object refers to itself.
        const std::size_t first = sizeof(void*) + (type->makeShared ? sizeof(std::weak_ptr<void>) : 0);
        const auto checkGap = [&](std::size_t next, std::size_t alignment) {
            // A field aligned to 8 after end 12 may start no later than 12 + 7 = 19: offset 16
            // passes, 24 does not. The larger allowance holds only while nothing is covered yet.
            const std::size_t leftOver = end == 0 ? first : alignment - 1;
            EXPECT_LE(next, end + leftOver) << type->name << " holds something between the bytes " << end << " and " << next;
        };
        for (const auto& [offset, fieldType] : places) {
            checkGap(offset, fieldType->alignment);
            // A field may lie in bytes already covered, such as padding at the end of the base, so
            // end must not go back.
            end = std::max(end, offset + fieldType->size);
        }
        checkGap(type->size, type->alignment);

        std::set<std::string_view> keys;
        // Inherited fields are included, so a class cannot reuse a key of its base. A field
        // without a key counts by its name.
        for (const reflect::Field* field : type->AllFields())
            EXPECT_TRUE(keys.insert(field->key.empty() ? field->name : field->key).second) << type->name << " has two " << field->name;
    }
}

TEST(ReflectTest, MembersAreUsedByName)
{
    const reflect::Type& type = *reflect::Type::Find("cards.Card");
    const auto card = type.Create();

    // Names are found whatever their case, and an integer field drops the fraction: 7.2 becomes 7.
    reflect::SetMember(type, card.get(), "ID", 7.2f);
    EXPECT_EQ(static_cast<cards::Record*>(card.get())->id, 7);
    EXPECT_EQ(reflect::GetMember(type, card.get(), "alive"), Value(true));
    reflect::SetMember(type, card.get(), "health", -5); // The setter allows nothing below 0.
    EXPECT_EQ(reflect::GetMember(type, card.get(), "Health"), Value(0));
    EXPECT_EQ(reflect::GetMember(type, card.get(), "effects").As<std::vector<Card::Effect>>().front().seconds, 2);

    std::array arguments{Value(2), Value(std::string("Ann")), Value(Suit::Spades)};
    EXPECT_EQ(type.FindMethod("Play")->Call(card.get(), arguments).As<std::string>(), "Ann on spades");
    EXPECT_EQ(reflect::GetMember(type, card.get(), "cooldown"), Value(2.f));
    // The argument becomes an integer before it is doubled: 2.5 turns into 2 and gives 4, not 5.
    arguments[0] = 2.5f;
    EXPECT_EQ(type.FindMethod("Twice")->Call(card.get(), std::span(arguments).first(1)), Value(4));

    EXPECT_THROW(reflect::SetMember(type, card.get(), "id", std::string("seven")), std::invalid_argument);
    EXPECT_THROW(reflect::SetMember(type, card.get(), "alive", true), std::invalid_argument);
    EXPECT_THROW(reflect::SetMember(type, card.get(), "nothing", 7), std::invalid_argument);
    EXPECT_THROW(reflect::GetMember(type, card.get(), "opaque"), std::invalid_argument);
    EXPECT_THROW(type.FindMethod("Play")->Call(card.get()), std::invalid_argument);
    EXPECT_THROW(type.FindMethod("Play")->Call(nullptr, arguments), std::invalid_argument);
    std::swap(arguments[0], arguments[1]);
    EXPECT_THROW(type.FindMethod("Play")->Call(card.get(), arguments), std::invalid_argument);
}

TEST(ReflectTest, ValuesCopyMoveAndCompare)
{
    const std::string longText(100, 'x');
    // No two may be equal: 1, 1.f and true differ only in type, the two effects only in their
    // seconds. longText does not fit into the buffer within std::string, so its copies need memory
    // of their own.
    const Value values[] = {
        {}, 1, 2, 1.f, true, Suit::Spades, std::string("short"), longText, Card::Effect{"burn", 1}, Card::Effect{"burn", 2},
    };
    for (const Value& value : values) {
        Value copy = value;
        const Value moved = std::move(copy);
        // Assigns to a value that was just moved from, which must still be usable.
        copy = moved;
        for (const Value& other : values)
            EXPECT_EQ(copy == other, &value == &other);
    }
    EXPECT_EQ(values[7].As<std::string>(), longText);
    EXPECT_THROW(values[7].As<int>(), std::invalid_argument);
    EXPECT_THROW(values[0].As<int>(), std::invalid_argument);
    EXPECT_EQ(Value(std::vector{1, 2}).As<std::vector<int>>().size(), 2u);
}

TEST(ReflectTest, IntegersOfAllSizesKeepTheirRange)
{
    struct {
        const char* field;
        std::int64_t number;
        bool fits;
    } const cases[] = {
        {"tiny", -128, true}, {"tiny", 128, false},       {"port", 65535, true}, {"port", -1, false},  {"mask", 0xFFFFFFFF, true},
        {"mask", -1, false},  {"large", INT64_MIN, true}, {"suit", 5, true},     {"suit", 256, false},
    };
    for (const auto& [name, number, fits] : cases) {
        cards::Values values;
        const reflect::Field& field = *reflect::TypeOf<cards::Values>()->FindField(name);
        // Each case has a fresh Values, so a refused number must leave 0 behind: 128 does not fit
        // into tiny, SetInteger gives false and GetInteger reads 0.
        EXPECT_EQ(reflect::SetInteger(*field.type, field.In(&values), number), fits) << name << number;
        EXPECT_EQ(reflect::GetInteger(*field.type, field.In(&values)), fits ? number : 0) << name << number;
    }
}

TEST(ReflectTest, SharedPointersTellTheActualClass)
{
    Card card;
    const reflect::Field& next = *reflect::TypeOf<Card>()->FindField("next");
    // The object behind the pointer is reached through functions in the type's elements, so the
    // caller need not know the pointer's C++ type.
    EXPECT_EQ(next.type->elements->getPointee(&card.next).object, nullptr);
    next.type->elements->setPointee(&card.next, reflect::Type::Find("cards.Card")->Create());
    EXPECT_EQ(next.type->elements->getPointee(&card.next).type, reflect::TypeOf<Card>());
    EXPECT_EQ(card.next->id, 0);
}
