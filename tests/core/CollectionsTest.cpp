/*
 * Pins down results and edge cases of the list, map, array, enumeration and object copying
 * helpers: what an index out of range does, which order results have and when duplicates count.
 * Random results are exact, since a generator seeded with 1 yields known numbers. Node and Suit
 * serve as reflected sample types, and ToVector makes the live part of a DynamicArray comparable.
 * Within a test the steps build on each other, so a changed step shifts the expectations after it.
 */
#include "core/Collections.h"

#include "core/CopyObj.h"
#include "core/DynamicArray.h"
#include "core/EnumHelper.h"
#include "core/WeakValueDictionary.h"
#include "engine/Callback.h"

namespace
{

using Ints = std::vector<int>;

enum class Suit { Spades = 4, Hearts = 1, Joker = -1 };

// Has one link of each kind that a copy must redirect: a plain pointer, a list, a set and the keys
// of a map. The callback and the transient field are there to be left behind.
struct Node {
    REFLECTED(Node)
    std::string name;
    std::shared_ptr<Node> next;
    std::vector<std::shared_ptr<Node>> others;
    Callback<void()> onChanged;
    std::set<std::shared_ptr<Node>> friends;
    Map<std::shared_ptr<Node>, int> distances;
    std::shared_ptr<Node> lastVisitor;
};
DESCRIBE(Node){
    .fields = {FIELD(name), FIELD(next), FIELD(others), FIELD(onChanged), FIELD(friends), FIELD(distances), TRANSIENT_FIELD(lastVisitor)}};

void DoNothing() {}

template<class T>
std::vector<T> ToVector(const DynamicArray<T>& array)
{
    return {array.begin(), array.end()};
}

} // namespace

DESCRIBE_ENUMERATION("Suit", Suit, VALUE(Spades), VALUE(Hearts), VALUE(Joker))

TEST(CollectionsTest, IndicesWrap)
{
    const std::vector<std::string> list{"a", "b", "c"};
    // Indices count modulo the size of 3, also below zero: 7 becomes 1 and -4 becomes 2.
    for (const auto& [index, element] : std::map<int, std::string>{{-1, "c"}, {3, "a"}, {7, "b"}, {-4, "c"}, {1, "b"}}) {
        EXPECT_EQ(GetWrapped(list, index), element);
        std::vector<std::string> rest = list;
        EXPECT_EQ(Pop(rest, index), element);
        EXPECT_EQ(rest.size(), 2);
        EXPECT_EQ(std::ranges::find(rest, element), rest.end());
    }
    EXPECT_EQ(GetClamped(list, 10), "c");
    EXPECT_EQ(GetClamped(list, -2), "a");
    std::vector<int> empty;
    EXPECT_THROW(Pop(empty, 0), std::out_of_range);
    EXPECT_THROW(GetRandom(empty), std::out_of_range);
}

TEST(CollectionsTest, ShufflingKeepsTheElements)
{
    Rand::RandClass random(1);
    Ints list{0, 1, 2, 3, 4};
    Shuffle(list, random);
    // Goes from the last place down to the second, swapping each with a drawn place at or before
    // it: the remainders 0, 2, 2, 0 give 4 1 2 3 0, then 4 1 3 2 0, then no change, then 1 4 3 2
    // 0.
    EXPECT_EQ(list, (Ints{1, 4, 3, 2, 0})); // 4129298070 % 5, 429006762 % 4, 614385875 % 3, 1516833344 % 2
    Ints one{7};
    Shuffle(one);
    EXPECT_EQ(one, Ints{7});
}

TEST(CollectionsTest, TextsBecomeAMap)
{
    // Text after a second separator is ignored, a later key replaces an earlier one, and a value
    // may be empty. A missing separator throws.
    EXPECT_EQ(ToMap(std::array{"a:b:c", "e:", "a:d"}, ':'), (Map<std::string, std::string>{{"a", "d"}, {"e", ""}}));
    EXPECT_EQ(ToMap(std::array{"a:b:c"}, ':').at("a"), "b");
    EXPECT_THROW(ToMap(std::array{"a"}, ':'), std::out_of_range);
}

TEST(CollectionsTest, RandomChoicesFollowTheirGenerator)
{
    Rand::RandClass random(1);
    Ints list{0, 1, 2, 3, 4};
    EXPECT_EQ(GetRandom(list, random), 0); // 4129298070 % 5
    // Leaves 0, 1, 3, 4, so the next number is taken modulo 4; its remainder 3 picks the 4.
    EXPECT_EQ(PopRandom(list, random), 2); // 429006762 % 5
    EXPECT_EQ(PopRandom(list, random), 4); // 614385875 % 4
    EXPECT_EQ(list, (Ints{0, 1, 3}));
}

TEST(CollectionsTest, ListsChange)
{
    Ints list;
    AddUnique(list, Ints{1, 1, 2});
    EXPECT_FALSE(AddUnique(list, 2));
    EXPECT_EQ(FindOrAdd(list, 2), 1);
    EXPECT_EQ(FindOrAdd(list, 3), 2);
    EXPECT_EQ(list, (Ints{1, 2, 3}));
    EXPECT_EQ(FindIndex(list, 1, [](int value) { return value < 3; }), 1);
    EXPECT_EQ(FindIndex(list, 2, [](int value) { return value < 3; }), -1);

    std::vector<std::string> names{"b"};
    AddUnique(names, {"a", "b"});
    EXPECT_EQ(names, (std::vector<std::string>{"b", "a"}));

    // Takes a value, not an index: the last element, 3, moves into the place of the 1. The absent
    // 7 changes nothing.
    RemoveReplaceLast(list, 1);
    RemoveReplaceLast(list, 7);
    EXPECT_EQ(list, (Ints{3, 2}));
    EXPECT_TRUE(ContainsAny("abc", {"x", "bc"}));
    EXPECT_FALSE(ContainsAny("abc", {"x", "ac"}));
}

TEST(CollectionsTest, DefinitionsAreFoundByKey)
{
    struct Definition {
        std::string id;
        const std::string& MapKey() const { return id; }
    };
    std::vector definitions{std::make_shared<Definition>("z"), std::make_shared<Definition>("a")};
    const auto map = DefinitionMap(definitions);
    EXPECT_EQ(map.at("a"), definitions[1]);
    // The map keeps the order of the definitions; sorted keys would begin with a.
    EXPECT_EQ(map.begin()->first, "z");
    definitions.push_back(std::make_shared<Definition>("z"));
    EXPECT_THROW(DefinitionMap(definitions), std::invalid_argument);
}

TEST(CollectionsTest, DynamicArraysGrowBySteps)
{
    // Growth adds growBy, or doubles where that is 0, and takes the needed count if this is still
    // too small: 100 + 100 holds 103, but for 350 the capacity becomes 350.
    struct {
        int capacity, growBy, added, grown;
    } const cases[] = {{4, 0, 5, 8}, {0, 0, 1, 1}, {100, 100, 103, 200}, {100, 100, 350, 350}, {4, 3, 14, 14}};
    for (const auto& [capacity, growBy, added, grown] : cases) {
        DynamicArray<int> array(capacity, growBy);
        array.SetCount(capacity);
        array.AddRange(Ints(added - capacity));
        EXPECT_EQ(array.GetCapacity(), grown);
        EXPECT_EQ(array.GetCount(), added);
    }
    DynamicArray<int> array;
    array.InternalGrowArray(0);
    EXPECT_EQ(array.GetCapacity(), 4);
    array.InternalGrowArray(1);
    EXPECT_EQ(array.GetCapacity(), 8);
}

TEST(CollectionsTest, DynamicArraysEdit)
{
    DynamicArray<std::string> array(2);
    for (const char* text : {"b", "d"})
        array.Add(text);
    array.Insert("a", 0);
    array.Insert("c", 2);
    // The array is its own source here, so growing must not lose the elements still to be read.
    array.AddRange(array);
    EXPECT_EQ(ToVector(array), (std::vector<std::string>{"a", "b", "c", "d", "a", "b", "c", "d"}));
    array.RemoveAt(1);
    array.RemoveAtReplaceWithLast(0);
    EXPECT_EQ(ToVector(array), (std::vector<std::string>{"d", "c", "d", "a", "b", "c"}));
    array.RemoveRange(4, 2);
    EXPECT_EQ(ToVector(array), (std::vector<std::string>{"d", "c", "d", "a"}));
    EXPECT_EQ(array[4], ""); // Removed elements leave nothing alive.

    // With four elements, the indices 4 and -1 and a range that ends at 5 are outside, and removal
    // ignores them. Insert throws instead.
    array.RemoveAtReplaceWithLast(4);
    array.RemoveAt(4);
    array.RemoveAt(-1);
    array.RemoveRange(3, 2);
    array.RemoveRange(0, 0);
    EXPECT_EQ(ToVector(array), (std::vector<std::string>{"d", "c", "d", "a"}));
    EXPECT_THROW(array.Insert("x", 5), std::out_of_range);

    // Reset sets the count to 0 but keeps the values, so SetCount brings the first two back.
    // RemoveRange above cleared its slots.
    array.Reset();
    EXPECT_EQ(array.GetCount(), 0);
    array.SetCount(2);
    EXPECT_EQ(ToVector(array), (std::vector<std::string>{"d", "c"}));
    array.SetCapacity(1);
    EXPECT_EQ(ToVector(array), (std::vector<std::string>{"d"}));
}

TEST(CollectionsTest, WeakValuesAreSharedWhileInUse)
{
    World::Reset();
    WeakValueDictionary<int, std::string> dictionary;
    auto first = std::make_shared<std::string>("first");
    dictionary.Add(1, first);
    // A living value keeps its key. Had the second replaced it, the lookup would find nothing, as
    // that string dies with this statement.
    dictionary.Add(1, std::make_shared<std::string>("second"));
    EXPECT_EQ(dictionary.TryGetValue(1), first);
    first.reset();
    EXPECT_EQ(dictionary.TryGetValue(1), nullptr);

    const auto third = std::make_shared<std::string>("third");
    dictionary.Add(1, third);
    EXPECT_EQ(dictionary.TryGetValue(1), third);

    for (int key = 2; key < 1000; ++key)
        dictionary.Add(key, std::make_shared<std::string>());
    EXPECT_LT(dictionary.GetCount(), 200); // Dead entries don't pile up.
    // Sweeps out the remaining dead entries; key 1 survives because third still holds its value.
    EventManager::BroadcastEvent("OnSceneReady");
    EXPECT_EQ(dictionary.GetCount(), 1);
}

TEST(CollectionsTest, EnumerationsHaveNames)
{
    const reflect::Type& suit = *reflect::TypeOf<Suit>();
    // Sorted by value as if unsigned, which puts -1 last, and not in the order of declaration.
    EXPECT_EQ(EnumHelper::EnumNames(suit), (std::vector<std::string_view>{"Hearts", "Spades", "Joker"}));
    EXPECT_EQ(EnumHelper::EnumIntValues(suit), (Ints{1, 4, -1}));
    EXPECT_EQ(EnumHelper::EnumName(Suit::Joker), "Joker");
    // All bits of the second number are needed: 6 & 5 is 4, not 5.
    EXPECT_TRUE(EnumHelper::IsSet(7, 5));
    EXPECT_FALSE(EnumHelper::IsSet(6, 5));
    EXPECT_THROW(EnumHelper::EnumName(suit, 2), std::out_of_range);
    EXPECT_EQ(EnumHelper::EnumValue<Suit>("Spades"), Suit::Spades);
    EXPECT_EQ(EnumHelper::EnumValue<Suit>("spades"), std::nullopt);
    EXPECT_THROW(EnumHelper::EnumNames(*reflect::TypeOf<int>()), std::invalid_argument);
}

TEST(CollectionsTest, CopiesOfObjectsKeepTheirLinks)
{
    const auto first = std::make_shared<Node>("first");
    const auto second = std::make_shared<Node>("second", first);
    first->next = second;
    first->others = {second, nullptr, first};
    first->onChanged = Bind(&DoNothing);
    first->friends = {second};
    first->distances = {{second, 5}};
    first->lastVisitor = second;

    const std::shared_ptr<Node> copy = CopyObj(first);
    EXPECT_NE(copy, first);
    EXPECT_EQ(copy->name, "first");
    EXPECT_NE(copy->next, second);
    EXPECT_EQ(copy->next->name, "second");
    // A node met again on the way yields the copy already made, so the circle closes within the
    // copies and doesn't lead back to the originals.
    EXPECT_EQ(copy->next->next, copy);
    EXPECT_EQ(copy->others, (std::vector<std::shared_ptr<Node>>{copy->next, nullptr, copy}));
    EXPECT_EQ(copy->friends, (std::set{copy->next}));
    EXPECT_EQ(copy->distances, (Map<std::shared_ptr<Node>, int>{{copy->next, 5}}));
    EXPECT_EQ(copy->lastVisitor, nullptr);
    EXPECT_FALSE(copy->onChanged);
    EXPECT_TRUE(first->onChanged);
    EXPECT_EQ(CopyObj(std::shared_ptr<Node>()), nullptr);

    first->next = second->next = copy->next->next = nullptr; // Or the circles would keep themselves.
    first->others.clear();
    copy->others.clear();
}
