/*
 * Checks how constants are read from JSON and what the conversion tables and path tokens make of
 * their input. The fixture resets the world, and Read() then replaces the shared constants that
 * every test sees through consts. Other tests set single fields there by hand before they call a
 * static function.
 */
#include "tuning/MetaConsts.h"
#include "data/ZubJson.h"
#include "engine/World.h"

namespace
{

class MetaConstsTest : public testing::Test
{
protected:
    MetaConstsTest() { World::Reset(); }

    static void Read(std::string_view json)
    {
        MetaConstsManager::metaConsts = ZubJson::ToObject<MetaConsts>(json, ZubJson::JsonLib::MapperJson);
    }

    // Bound before the constructor's body resets the world and used after Read() has assigned new
    // constants, so both must leave the object in its place.
    MetaConsts& consts = *MetaConstsManager::metaConsts;
};

} // namespace

TEST_F(MetaConstsTest, AFileChangesWhatItNames)
{
    // No experiment runs here, so of variants split by "?" the first holds: "a?b" gives "a". The
    // unknown name is passed over.
    Read(R"({"playerHealth": 30, "cartelLeaderPermit": [true, false], "permit0F": 4294967296, "ofANewerGame": {}, "exp25Data": "a?b",
             "gachaShowChance": true, "dailyLoginEnabled": "FALSE?true", "abMsgKeys": ["TX_A", "TX_B?TX_C"]})");
    EXPECT_EQ(consts.playerHealth, 30);
    EXPECT_EQ(consts.playerHealthRegenRate, 5);
    EXPECT_EQ(consts.cartelLeaderPermit, (std::vector{true, false}));
    EXPECT_EQ(consts.permit0F, 1LL << 32);
    EXPECT_EQ(consts.exp25Data.Value(), "a");
    EXPECT_TRUE(consts.gachaShowChance);
    EXPECT_FALSE(consts.dailyLoginEnabled);
    EXPECT_EQ(consts.abMsgKeys.at(1).Value(), "TX_B");
    EXPECT_EQ(consts.exp24Data.Value(), "") << "of which the file says nothing";
    // The second variant is no boolean, which fails the reading although the first is fine.
    EXPECT_THROW(Read(R"({"dailyLoginEnabled": "true?maybe"})"), JsonError);
}

TEST_F(MetaConstsTest, TablesConvertBetweenTheirCorners)
{
    const std::vector<std::int32_t> ranges = {0, 0, 100, 10, 200, 30};
    struct Case {
        std::int64_t value;
        float result;
    };
    // Tables are flat pairs of corner and result. 150 lies halfway from 100 to 200, so it gives 10
    // + 20 / 2 = 20. The last corner itself already gives -1.
    for (const auto& [value, result] : {Case{-5, 0}, Case{0, 0}, Case{50, 5}, Case{100, 10}, Case{150, 20}, Case{200, -1}})
        EXPECT_EQ(MetaConstsManager::PieceWiseLinear(value, ranges), result) << value;
    EXPECT_EQ(MetaConstsManager::PieceWiseLinear(0.25f, {0, 1, 0.5f, 2}), 1.5f);
    EXPECT_EQ(MetaConstsManager::PieceWiseLinear(1, std::vector<std::int32_t>()), -1);
}

TEST_F(MetaConstsTest, SkippingAWaitCostsFromFreeUpgradeTimeOn)
{
    consts.freeUpgradeTime = 60;
    consts.timeToHard = consts.cashToHard = {0, 0, 100, 10, 200, 30};
    using std::chrono::milliseconds;
    EXPECT_EQ(MetaConstsManager::TimeToHard(milliseconds(59'000)), 0);
    // 59.2 seconds count as 60, which is no longer free: 60 * 10 / 100 = 6.
    EXPECT_EQ(MetaConstsManager::TimeToHard(milliseconds(59'200)), 6);
    EXPECT_EQ(MetaConstsManager::TimeToHard(milliseconds(61'000)), 7) << "Prices are rounded up.";
    EXPECT_EQ(MetaConstsManager::CommodityToHard("commodityCash", 150), 20);
    EXPECT_EQ(MetaConstsManager::CommodityToHard("commodityEnergy", 150), 0);
}

TEST_F(MetaConstsTest, PathTokensAreReplacedOneAfterTheOther)
{
    // The later entry for "<A>" wins and its third part is ignored. The "x" it leaves then becomes
    // "y".
    consts.pathTokens = {"<A>:old", "<A>:x:rest", "x:y", ":z", "nonsense"};
    EXPECT_EQ(MetaConstsManager::TokenizePath("<A>/<A>.png"), "y/y.png");
    consts.pathTokens = {"a:aa"};
    // What a token has put in isn't searched for that token again.
    EXPECT_EQ(MetaConstsManager::TokenizePath("ba"), "baa");
}
