/*
 * Checks how card IDs, encoded names and cards are read from JSON and written back, and how much a
 * card has produced by a given time. JSON cards go through ReadCard or MakePlaceholder, while the
 * production test builds its card by hand. Free IDs and the server's clock are shared state, so
 * the tests that use them call World::Reset first. The production test then keeps changing one
 * card, so its expectations depend on their order.
 */
#include "player/MetaCard.h"

#include "data/ZubJson.h"
#include "engine/World.h"
#include "player/MetaProfiles.h"
#include "server/ServerClock.h"

namespace
{

MetaCard ReadCard(std::string_view json)
{
    return ZubJson::ToObject<MetaCard>(json, ZubJson::JsonLib::MapperJson);
}

} // namespace

TEST(MetaIDTest, ReadsTextsAndNumbers)
{
    const auto ids = ZubJson::ToObject<std::vector<MetaID>>(R"(["a", "0", "", 0, 1])", ZubJson::JsonLib::MapperJson);
    EXPECT_EQ(ids[0], MetaID("a"));
    EXPECT_TRUE(ids[0].Valid());
    EXPECT_FALSE(ids[1].Valid() || ids[2].Valid());
    // Ascii85 writes four bytes as five digits, and its zero is '!', so eight zero bytes become
    // ten of them.
    EXPECT_EQ(ids[3].Text(), "!!!!!!!!!!") << "eight zero bytes";
    EXPECT_NE(ids[4], ids[3]);
    EXPECT_EQ(ZubJson::ToJson(ids[0], ZubJson::JsonLib::MapperJson), R"("a")");
}

TEST(MetaIDTest, NeverGivesAFreeIdTwice)
{
    World::Reset();
    EXPECT_EQ(MetaID::DebugFreeID().Text(), "-2");
    EXPECT_EQ(MetaID::DebugFreeID().Text(), "-3");
    // Free IDs count downwards, and only a lower number moves the mark: -10 makes the next one
    // -11, while 7 and -x change nothing.
    for (const char* used : {"-10", "7", "-x"})
        MetaID::SetMinimum(MetaID(used));
    EXPECT_EQ(MetaID::DebugFreeID().Text(), "-11");
}

TEST(MetaIDTest, ListsInOneText)
{
    const std::vector<MetaID> ids = MetaCardExtensions::CSVToStringArray("a,,b,a");
    EXPECT_EQ(ids, (std::vector{MetaID("a"), MetaID(), MetaID("b"), MetaID("a")}));
    // The second a is dropped on writing, but the empty ID keeps its place, so a list with repeats
    // doesn't survive the way there and back.
    EXPECT_EQ(MetaCardExtensions::CSVFromStringArray(ids), "a,,b");
    EXPECT_EQ(MetaCardExtensions::CSVFromStringArray({}), "");
}

TEST(MetaUTF8StringTest, TravelsAsAscii)
{
    const std::string name = "Zoë 🎯";
    const std::string sent = MetaUTF8String::Encode(name);
    EXPECT_TRUE(std::ranges::all_of(sent, [](char c) { return c > ' ' && c < 127; })) << sent;
    EXPECT_EQ(MetaUTF8String::Decode(sent).text, name);
    EXPECT_EQ(MetaUTF8String::Decode(MetaUTF8String::Encode("a\xFF")).text, "a\uFFFD") << "No file could hold that byte.";
    EXPECT_THROW(MetaUTF8String::Decode("~"), std::invalid_argument);
    EXPECT_EQ(FromJson<std::vector<MetaUTF8String>>(fmt::format(R"(["no base85", "{}"])", sent)),
              (std::vector<MetaUTF8String>{{""}, {name}}))
        << "One text that can't be read costs no other.";
}

TEST(MetaCardTest, ReadsCardsAndTheirCarriers)
{
    const MetaCard carrier =
        ReadCard(R"({"IID": 5, "J": "{\"FID\": \"wpnRifle\", \"IID\": \"c1\", \"V\": 3, \"T\": \"1500000000000000000\", )"
                 R"(\"AI\": [\"c2\"], \"LB\": [{\"C\": \"x\", \"M\": [{\"I\": \"p\", \"V\": 2}]}], \"new\": {}}"})");
    // Before UnpackCards the card is a wrapper with an IID of 5; the text in J then supplies the
    // real fields, c1 among them.
    MetaProfilePeek peek{.cards = {carrier}};
    peek.UnpackCards();
    const MetaCard& card = peek.cards[0];
    EXPECT_EQ(card.fID, "wpnRifle");
    EXPECT_EQ(card.iID, MetaID("c1"));
    EXPECT_EQ(card.value, 3);
    // T counts nanoseconds: 1500000000000000000 / 1000000000 = 1500000000 seconds.
    EXPECT_EQ(card.levelUpTime, ServerTime::FromSeconds(1'500'000'000));
    EXPECT_FALSE(card.lastCollectTime);
    EXPECT_EQ(card.assignedIIDs, std::vector{MetaID("c2")});
    EXPECT_EQ(card.lBValues.at(0).members.at(0).value, 2);

    const MetaCard placeholder = MetaCard::MakePlaceholder(R"({"FID": "wpnRifle", "IID": "c1", "V": 3})");
    EXPECT_EQ(placeholder.fID, "wpnRifle");
    EXPECT_EQ(placeholder.value, 0);
    EXPECT_NE(placeholder.iID, card.iID);
}

TEST(MetaCardTest, ProducesUntilItIsFull)
{
    World::Reset();
    constexpr std::int64_t collected = 1'700'000'000;
    constexpr std::int64_t halfADay = 43'200;
    ServerClock::SetServerTime(ServerTime::FromSeconds(collected + 2 * halfADay).Time());
    const MetaCardProductionBoost expired{.end = collected, .multiplier = 9};
    const MetaCardProductionBoost half{.end = collected + halfADay, .multiplier = 2};
    const MetaCardProductionBoost endless{.end = std::numeric_limits<std::int64_t>::max(), .multiplier = 2};

    MetaCard card{.lastCollectTime = ServerTime::FromSeconds(collected), .valueStore = 2};
    const auto produceWith = [&](std::vector<MetaCardProductionBoost> boosts) {
        card.pBValues = std::move(boosts);
        return card.ProductionValue(10, 100);
    };
    EXPECT_FLOAT_EQ(produceWith({}), 12);
    // Half a day at 10 a day makes 5. The running boost doubles the first half to 10, the second
    // adds 5 and the store 2; the expired boost adds nothing.
    EXPECT_FLOAT_EQ(produceWith({expired, half}), 17);
    // Boosts multiply each other: 5 * 2 * 2 + 5 + 2 = 27.
    EXPECT_FLOAT_EQ(produceWith({half, half}), 27);
    EXPECT_FLOAT_EQ(produceWith({endless}), 22);

    card.value = 95;
    // The endless boost is still set, so 2 + 1000 * 2 = 2002 is cut to the limit of 100.
    EXPECT_FLOAT_EQ(card.ProductionValue(1000, 100), 100);
    card.fID = "commodityEnergy";
    EXPECT_FLOAT_EQ(card.ProductionValue(1000, 100), 5) << "What the player has counts, too.";
    card.value = 120;
    EXPECT_FLOAT_EQ(card.ProductionValue(1000, 100), 0);
    card.lastCollectTime = ServerTime::FromSeconds(collected + 3 * halfADay);
    // The card was collected half a day ahead of the clock, which must not count as negative
    // production: the store of 2 remains.
    EXPECT_FLOAT_EQ(card.ProductionValue(1000, 100), 2);
    card.lastCollectTime.reset();
    EXPECT_FLOAT_EQ(card.ProductionValue(1000, 100), 0);
}
