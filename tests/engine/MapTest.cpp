/*
 * Checks that Map and Set keep the order of insertion through changes, copies, moves and removals.
 * Walk turns entries into text, so that order and contents are compared at once. The longest test
 * runs the same random steps on a Map and on a plain list, and compares them as it goes.
 */
#include "engine/Map.h"

#include <random>

namespace
{

// Takes anything that yields pairs, so a Map and a vector can be compared by their texts.
template<class Entries>
std::string Walk(const Entries& map)
{
    std::string text;
    for (const auto& [key, value] : map)
        text += fmt::format("{}={} ", key, value);
    return text;
}

} // namespace

TEST(MapTest, IsWalkedInTheOrderOfInsertion)
{
    // The second "a" is ignored: the first entry keeps its place and its value 2.
    Map<std::string, int> map{{"z", 1}, {"a", 2}, {"m", 3}, {"a", 9}};
    map["b"] = 4;
    // Assigning to an existing key changes the value but not the place, unlike erasing and adding
    // it again, which moves it to the end.
    map["z"] = 5;
    EXPECT_EQ(Walk(map), "z=5 a=2 m=3 b=4 ");

    for (auto& [key, value] : map)
        value *= 10;
    EXPECT_EQ(map.erase("a"), 1u);
    EXPECT_EQ(map.erase("a"), 0u);
    map["a"] = 6;
    EXPECT_EQ(Walk(map), "z=50 m=30 b=40 a=6 ");

    const std::string_view key = "m";
    EXPECT_EQ(*map.TryGet(key), 30);
    EXPECT_EQ(map.TryGet("none"), nullptr);
    EXPECT_THROW(map.at("none"), std::out_of_range);
    EXPECT_EQ(std::prev(map.end())->first, "a");
}

TEST(MapTest, CopiesAndMovesKeepTheOrder)
{
    Map<int, std::string> map;
    // 7 and 20 share no divisor, so this gives 20 different keys in the order 0, 7, 14, 1 and so
    // on.
    for (int i = 0; i < 20; ++i)
        map[i * 7 % 20] = std::to_string(i);
    const std::string walk = Walk(map);

    const Map<int, std::string> copy = map;
    Map<int, std::string> moved = std::move(map);
    EXPECT_EQ(Walk(copy), walk);
    EXPECT_EQ(Walk(moved), walk);
    // The map was moved from, and has to be usable again once it is assigned.
    map = {{1, "new"}};
    EXPECT_EQ(Walk(map), "1=new ");
    EXPECT_NE(map, copy);
    map = std::move(moved);
    EXPECT_EQ(Walk(map), walk);
    EXPECT_EQ(map, copy);
}

/// Compares with a list that is searched from the front, while entries come and go.
TEST(MapTest, BehavesLikeAListOfPairs)
{
    // The fixed seed repeats the same steps in each run, so a failure can be reproduced.
    std::minstd_rand random(1);
    Map<std::string, int> map;
    std::vector<std::pair<std::string, int>> list;
    // Holds where each value was first seen, to check that it doesn't move while other entries
    // come and go.
    std::map<std::string, int*> addresses;
    for (int step = 0; step < 5000; ++step) {
        // From step 2500 on, just the keys 0 to 11 are touched. They are erased and added over and
        // over among the entries left from the first half.
        const std::string key = std::to_string(random() % (step < 2500 ? 300 : 12));
        const auto found = std::ranges::find(list, key, &std::pair<std::string, int>::first);
        ASSERT_EQ(map.contains(key), found != list.end());
        if (random() % 3 != 0) {
            map[key] = step;
            found == list.end() ? void(list.emplace_back(key, step)) : void(found->second = step);
            ASSERT_EQ(addresses.try_emplace(key, &map[key]).first->second, &map[key]);
        } else if (found != list.end()) {
            map.erase(key);
            list.erase(found);
            // A key that is added again may lie elsewhere, so its old address has to be forgotten.
            addresses.erase(key);
        }
        ASSERT_EQ(map.size(), list.size());
    }
    EXPECT_EQ(Walk(map), Walk(list));
    // Goes on from what erase returns, since the iterator to the erased entry can't be advanced.
    for (auto entry = map.begin(); entry != map.end();)
        entry = entry->second % 2 ? map.erase(entry) : std::next(entry);
    std::erase_if(list, [](const auto& entry) { return entry.second % 2 != 0; });
    EXPECT_EQ(Walk(map), Walk(list));
}

TEST(MapTest, SetKeepsTheOrderToo)
{
    Set<std::string> set{"c", "a", "b", "a"};
    EXPECT_FALSE(set.insert("c").second);
    set.erase("a");
    set.insert("a");
    EXPECT_EQ(std::vector(set.begin(), set.end()), (std::vector<std::string>{"c", "b", "a"}));
    // Two sets are equal if they have the same elements, whatever their order.
    EXPECT_EQ(set, (Set<std::string>{"a", "b", "c"}));
    EXPECT_NE(set, (Set<std::string>{"a", "b", "d"}));
}
