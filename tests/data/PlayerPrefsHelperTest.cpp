/*
 * Stores values under the profile, an underscore and the key, so profiles do not see each other's
 * values. Lists are spread over several preferences: one for the count and one for each element.
 * World::Reset comes first in each test, and the keys then begin with a bare underscore.
 */
#include "data/PlayerPrefsHelper.h"

#include "engine/World.h"
#include "engine/platform/Preferences.h"

TEST(PlayerPrefsHelperTest, EachProfileHasItsOwn)
{
    World::Reset();
    PlayerPrefsHelper::WriteInt("x", 5);
    PlayerPrefsHelper::profileID = "P";
    EXPECT_FALSE(PlayerPrefsHelper::ContainsKey("x"));
    EXPECT_EQ(PlayerPrefsHelper::ReadInt("x", 3), 3);
    PlayerPrefsHelper::WriteInt("x", 6);
    EXPECT_EQ(Preferences::GetInt("_x"), 5);
    EXPECT_EQ(Preferences::GetInt("P_x"), 6);
}

TEST(PlayerPrefsHelperTest, OnlyOneReadsAsTrue)
{
    World::Reset();
    EXPECT_TRUE(PlayerPrefsHelper::ReadBool("missing", true));
    PlayerPrefsHelper::WriteInt("two", 2);
    // A stored value wins over the default, even if it is neither 0 nor 1.
    EXPECT_FALSE(PlayerPrefsHelper::ReadBool("two", true));
    PlayerPrefsHelper::WriteBool("yes", true);
    EXPECT_TRUE(PlayerPrefsHelper::ReadBool("yes", false));
}

TEST(PlayerPrefsHelperTest, KeepsListsAndSets)
{
    using Texts = std::vector<std::string>;
    World::Reset();
    EXPECT_FALSE(PlayerPrefsHelper::GetHasStoredStringList("k"));
    PlayerPrefsHelper::WriteStringList("k", {"a", "", "a"});
    EXPECT_EQ(Preferences::GetInt("_k__count"), 3);
    EXPECT_EQ(Preferences::GetText("_k__2"), "a");
    EXPECT_EQ(PlayerPrefsHelper::ReadStringList("k"), (Texts{"a", "", "a"}));
    // Sets and lists share one form, so a list can be read as a set, which merges the two equal
    // elements.
    EXPECT_EQ(PlayerPrefsHelper::ReadStringHashSet("k"), (Set<std::string>{"a", ""}));

    PlayerPrefsHelper::WriteStringHashSet("k", {"b"});
    // The count decides; elements of the longer list before must not show up again.
    EXPECT_EQ(PlayerPrefsHelper::ReadStringList("k"), Texts{"b"});
    PlayerPrefsHelper::WriteStringList("k", {});
    EXPECT_EQ(PlayerPrefsHelper::ReadStringList("k"), Texts{});
    // An empty list is stored as a count of 0 and differs from none at all.
    EXPECT_TRUE(PlayerPrefsHelper::GetHasStoredStringList("k"));

    // A count that makes no sense must lead neither to a huge allocation nor to an endless loop.
    // No more than three elements were ever written.
    for (const std::int32_t damaged : {-1, std::numeric_limits<std::int32_t>::max()}) {
        Preferences::SetInt("_k__count", damaged);
        EXPECT_LE(PlayerPrefsHelper::ReadStringList("k").size(), 3) << damaged;
    }
}
