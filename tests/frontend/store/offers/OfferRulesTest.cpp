/*
 * Checks the rules that decide whether an offer may be shown, and how offer data is read from
 * short texts. RuleOffer gets a situation and perhaps a kept offer, and answers with a step and a
 * reason; nothing but these arguments differs between the cases, so no clock or server takes part.
 * The counting rules are tested the same way, on plain lists. Reading whole offers also needs card
 * definitions, texts and tuning constants, which is why those tests use a fixture and set these up
 * before they build an OfferItemData.
 */
#include "frontend/store/offers/OfferRules.h"

#include "cards/kinds/CommodityCardDefinition.h"
#include "frontend/store/offers/OfferItemData.h"
#include "player/MetaOffers.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

namespace
{

using Step = OfferRuling::Step;

// Counts from a base a million minutes into DateTime's range, so only differences matter:
// Minute(60) is one hour after Minute(0).
constexpr DateTime Minute(int minute)
{
    return DateTime(std::chrono::minutes(1'000'000 + minute));
}

TEST(OfferRulesTest, WhetherOneMayComeNow)
{
    // Shown at 0, on sale until 60, and another one from 120 on.
    const KeptOffer offer{.offer = MetaOffer(), .received = Minute(0), .onSaleUntil = Minute(60), .notAgainBefore = Minute(120)};
    KeptOffer wanted = offer;
    // Equals the repeatCount of 3 that at() puts into each situation, so the count no longer holds
    // this one back.
    wanted.reshowCount = 3;
    KeptOffer withdrawn = offer;
    // Only the offer goes; its times stay, so it is declined at minute 1 and a new one is asked
    // for at 120.
    withdrawn.offer.reset();
    KeptOffer longSale = offer;
    // Here 10 comes before the end of the sale at 60. At minute 30 both rules could apply, and the
    // running sale wins.
    longSale.notAgainBefore = Minute(10);

    struct Case {
        const char* what;
        OfferSituation situation;
        const KeptOffer* kept;
        Step expected;
    };
    const auto at = [](int minute) { return OfferSituation{.now = Minute(minute), .repeatCount = 3}; };
    // Takes the situation by value, so each row changes a copy of its own.
    const auto with = [](OfferSituation situation, auto change) {
        change(situation);
        return situation;
    };
    // Limits belong to the later side: with a cool-down of 30, minute 29 declines and 30 asks; a
    // sale until 60 is over at 60, and 120 already allows another. Skipping all three checks
    // doesn't replace consent.
    for (const Case& each : std::vector<Case>{
             {"the first", at(0), nullptr, Step::Ask},
             {"it cools down", with(at(29), [](auto& s) { s.lastOfferTime = Minute(0), s.coolDownMinutes = 30; }), nullptr, Step::Decline},
             {"it has cooled down", with(at(30), [](auto& s) { s.lastOfferTime = Minute(0), s.coolDownMinutes = 30; }), nullptr, Step::Ask},
             {"no matter", with(at(1), [](auto& s) { s.lastOfferTime = Minute(0), s.coolDownMinutes = 30, s.skip.coolDown = true; }),
              nullptr, Step::Ask},
             {"no consent", with(at(0), [](auto& s) { s.allowsPersonalisedOffers = false, s.skip = {true, true, true}; }), nullptr,
              Step::Decline},
             {"lessons", with(at(0), [](auto& s) { s.isLearning = true; }), nullptr, Step::Decline},
             {"lessons don't matter", with(at(0), [](auto& s) { s.isLearning = s.skip.tutorial = true; }), nullptr, Step::Ask},
             {"too early to show it again", at(1), &offer, Step::Count},
             {"asked for often enough", at(1), &wanted, Step::Repeat},
             {"shown in any case", with(at(1), [](auto& s) { s.skip.repeatCount = true; }), &offer, Step::Repeat},
             {"its content is gone", with(at(1), [](auto& s) { s.isContentThere = false; }), &wanted, Step::Decline},
             {"not on sale any more", at(60), &wanted, Step::Decline},
             {"another one", at(120), &wanted, Step::Ask},
             {"still on sale after that", at(30), &longSale, Step::Count},
             {"withdrawn", at(1), &withdrawn, Step::Decline},
             {"after that", at(120), &withdrawn, Step::Ask},
         }) {
        const OfferRuling ruling = RuleOffer(each.situation, each.kept);
        EXPECT_EQ(ruling.step, each.expected) << each.what << ": " << ruling.reason;
        // Count and Decline must give a reason, Ask and Repeat must not.
        EXPECT_EQ(ruling.reason.empty(), each.expected == Step::Ask || each.expected == Step::Repeat) << each.what;
    }
    EXPECT_EQ(RuleOffer({.now = Minute(12), .lastOfferTime = Minute(0), .coolDownMinutes = 30}, nullptr).reason,
              "[OF] Offer Declined: Cooldown period not over yet (12m passed of 30m)");
}

TEST(OfferRulesTest, CountsAndSums)
{
    // The first entry of a type wins, so Starter gives 2 and not 7. An entry without a number
    // counts as 0, and a type that isn't listed, here because of its small letter, gets 5.
    const std::vector<std::string> counts{"Region", "Starter:2", "Region:x", "Starter:7"};
    EXPECT_EQ(GetRepeatCount(counts, "Starter"), 2);
    EXPECT_EQ(GetRepeatCount(counts, "Region"), 0);
    EXPECT_EQ(GetRepeatCount(counts, "starter"), 5);

    std::vector<Spending> spendings;
    EXPECT_FALSE(HasSpent(spendings, 0, 10, Minute(0)));
    // Both sums are within ten minutes at minute 10, and 60 + 50 just reaches 110. At minute 11
    // the first is too old: HasSpent removes it from the caller's list, and 50 is left.
    spendings = {{60, Minute(0)}, {50, Minute(5)}};
    EXPECT_TRUE(HasSpent(spendings, 110, 10, Minute(10)));
    EXPECT_FALSE(HasSpent(spendings, 110, 10, Minute(11)));
    EXPECT_EQ(spendings.size(), 1);
}

class OfferItemDataTest : public CardsTest
{
};

TEST_F(OfferItemDataTest, MetaTextsAreReadOnce)
{
    // Blanks around keys and values are dropped, and so are empty parts of a list. Entries with
    // two colons or none set nothing, and a word where a number belongs gives 0.
    const OfferMeta meta = OfferMeta::Read(" fl : Big ,FL:Small, pt1:a:b, c:x, hot:2,pk:2, pr:1,er:a;;b, av:word,unknown:1,,t");
    EXPECT_EQ(meta.fullScreenLayout, "Big");
    EXPECT_EQ(meta.panelText1 + meta.titleText, "");
    EXPECT_EQ(meta.cyclingMethod, 0);
    EXPECT_TRUE(meta.offerHideTimeout && meta.premium);
    EXPECT_EQ(meta.usePrizePicker, 2);
    EXPECT_EQ(meta.exampleRewards, (std::vector<std::string>{"a", "b"}));
    EXPECT_EQ(OfferMeta::Explain("fl:Big,FL:Small,zz:1,av:0,fl:Big"), "FullScreenLayout:Big\nAvailability:0\nFullScreenLayout:Big\n");

    // The constant steps in only when av is absent. A value that is no number counts as 0 hours,
    // not as absent.
    MetaConstsManager::metaConsts->dynamicOfferAvailabilityHours = 12;
    const auto getHours = [](const char* text) { return OfferItemData("", {.meta = text}).AvailabilityHours(); };
    EXPECT_EQ(getHours(""), 12);
    EXPECT_EQ(getHours("av:word"), 0);
    EXPECT_EQ(getHours("av:3"), 3);
}

TEST_F(OfferItemDataTest, OffersHaveRewardsAndTexts)
{
    // Has to come before the offer is built: weaponLost has no definition here, and so it is
    // missing from the offer's rewards.
    Define<CommodityCardDefinition>(R"([{"friendlyID": "commodityCash", "cardType": "commodity"}])");
    UseDefinitions();
    TextManager::Load(R"({"en": {"TX_OFFER_Panel_One": "One", "TX_OFFER_Dialog_Four": "Four"}})");
    const OfferItemData offer("Starter", {.iD = "a",
                                          .cost = "commodityHard:0",
                                          .meta = "er:commodityCash:5;commodityCash;nothing,ft4:Four,pt6:!,pt1:One",
                                          .rewards = {"commodityCash:10", "weaponLost"}});
    EXPECT_EQ(offer.rewards, (std::vector<std::string>{"commodityCash:10"})) << "The examples have a colon too many.";
    EXPECT_TRUE(offer.IsFree());
    EXPECT_EQ(offer.PanelText(1), "One");
    // The exclamation mark in pt6 borrows a text of the dialog, here ft4.
    EXPECT_EQ(offer.PanelText(6), "Four");
    EXPECT_EQ(offer.FactionID() + offer.RosetteText(), "-2");
    EXPECT_FALSE(offer.endTime || offer.IsStoryBoardOffer());
}

} // namespace
