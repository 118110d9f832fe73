/*
 * Checks which crowns a player has, which ones he lacks and the text that tells how long they
 * last. Crowns come either from a bit mask, without an end, or from cards, whose time stamp is the
 * end. The catalogue decides which of them count.
 */
#include "cards/CrownData.h"

#include "cards/kinds/MiscCardDefinition.h"
#include "server/ServerClock.h"
#include "tests/support/CardsTest.h"
#include "ui/text/TextManager.h"

using namespace std::chrono;

namespace
{

class CrownDataTest : public CardsTest
{
protected:
    CrownDataTest()
    {
        TextManager::Load(R"({"en": {"TX_PLAYERCROWN_7_ToolTip": "Lucky", "TX_PLAYERCROWN_ExpiresIn": "for <VALUE>",
                                     "TX_TIME_Hours": "<VALUE> h"}})");
        // The index must fit a bit of the 64-bit mask, so 0 and 63 are the limits and -1, 64 and a
        // word are left out. Crown 8 has no sortIndex and isn't listed either.
        Define<MiscCardDefinition>(R"([
            {"friendlyID": "miscCrown_0", "cardType": "misc", "sortIndex": 5},
            {"friendlyID": "miscCrown_7", "cardType": "misc", "sortIndex": 2},
            {"friendlyID": "miscCrown_8", "cardType": "misc"},
            {"friendlyID": "miscCrown_63", "cardType": "misc", "sortIndex": 1},
            {"friendlyID": "miscCrown_64", "cardType": "misc", "sortIndex": 1},
            {"friendlyID": "miscCrown_-1", "cardType": "misc", "sortIndex": 1},
            {"friendlyID": "miscCrown_MaxAStreak", "cardType": "misc", "sortIndex": 1}
        ])");
        UseDefinitions();
    }
    // Without hours the card gets no time stamp, and negative hours make one that has ended.
    static SharedCard Make(const std::string& friendlyID, std::optional<int> hours)
    {
        MetaCard card{.fID = friendlyID};
        if (hours)
            card.timeStamps.emplace_back(ServerClock::GetServerTime() + std::chrono::hours(*hours));
        return std::make_shared<const MetaCard>(std::move(card));
    }
    // An exclamation mark stands for a crown with an end.
    static std::string List(const std::vector<CrownItem>& crowns)
    {
        std::string list;
        for (const CrownItem& crown : crowns)
            list += fmt::format("{}{} ", crown.crownIndex, crown.expiryDate ? "!" : "");
        return list;
    }
};

} // namespace

TEST_F(CrownDataTest, OnlyThoseOfTheCatalogueCount)
{
    EXPECT_EQ(List(GetCrowns(0)), "");
    EXPECT_EQ(List(GetCrowns(~std::uint64_t(0))), "0 7 63 ");
    const SharedCards cards{Make("miscCrown_63", 1), Make("miscCrown_7", -1), Make("miscCrown_0", 2),          Make("miscCrown_8", 1),
                            Make("miscCrown_64", 1), Make("miscCrown_-1", 1), Make("miscCrown_MaxAStreak", 1), Make("miscCrown_7", {})};
    // The order of the cards is kept. Neither the ended crown 7 nor the one without a time stamp
    // appears.
    EXPECT_EQ(List(GetCrowns(cards)), "63! 0! ");
    // 0, 7 and 63 are all among the cards, so nothing of the catalogue is left over.
    EXPECT_EQ(List(GetOtherCrowns(cards)), "") << "One that has ended is still his.";
    EXPECT_EQ(List(GetOtherCrowns({cards[0]})), "0 7 ");
}

TEST_F(CrownDataTest, TellHowLongTheyLast)
{
    const CrownItem crown = GetCrowns({Make("miscCrown_7", 2)}).at(0);
    EXPECT_TRUE(crown.GetFullText().starts_with("Lucky\n\nfor ")) << crown.GetFullText();
    // Three hours pass while the crown lasts two. The text is made anew on each call, so the same
    // item drops its second part.
    World::Frame(3 * 3600);
    EXPECT_EQ(crown.GetFullText(), "Lucky");
    EXPECT_EQ(GetCrowns(std::uint64_t(1) << 7).at(0).GetFullText(), "Lucky");
}
