/*
 * Checks what follows from a mission's result: whether it counts as won, which mode comes next,
 * and which offer or story a defeat brings. Each decision is turned into one line of text. The
 * script changes between the decisions, while the session and the set of told stories are kept.
 */
#include "flow/sessions/MissionOutcome.h"

#include "flow/FlowServices.h"
#include "flow/sessions/GameSession.h"
#include "tests/flow/sessions/MadeUpMission.h"

namespace
{

TEST(MissionOutcomeTest, DependsOnTheMissionAndItsResult)
{
    World::Reset();
    std::set<std::string> toldStories;
    // Inserting succeeds the first time, so this returns false for a new story and true for one
    // already told.
    FlowServices::checkAndSetStoryDone = Bind([&](const std::string& story) { return !toldStories.insert(story).second; });
    FlowServices::tellDefeat = Bind([](const std::string& story) -> std::any { return story; });

    const auto script = std::make_shared<MissionScript>();
    GameSession session("");
    const auto decide = [&](bool win) {
        // The decision writes the offer into the shared session, so that of the previous call must
        // go.
        session.offerType.clear();
        MadeUpMission mission(script);
        const MissionOutcome outcome = MissionOutcome::Decide(session, mission, win);
        // Given a pointer, any_cast returns null for an empty or different content instead of
        // throwing.
        const auto* story = std::any_cast<std::string>(&outcome.request);
        return fmt::format("{} {} {}{}", outcome.win ? "won" : "lost", int(outcome.nextMode), session.offerType, story ? *story : "");
    };
    const auto isOneOf = [](const std::string& text, const std::string& a, const std::string& b) { return text == a || text == b; };

    EXPECT_EQ(decide(true), "won 2 ");
    // Either offer is allowed here.
    EXPECT_PRED3(isOneOf, decide(false), "lost 2 DieRifle", "lost 2 DieAmmo");
    script->type = "cash";
    EXPECT_EQ(decide(false), "lost 2 DieStory");

    script->storyFail = "TX_Boss";
    script->type = "boss";
    script->minimumWeapon = "pistol";
    EXPECT_EQ(decide(true), "won 2 ") << "The story is only told of those who lose.";
    EXPECT_EQ(decide(false), "lost 6 TX_Boss");
    // The story is in the set by now, so the minimum weapon and the boss decide the offer.
    EXPECT_EQ(decide(false), "lost 2 DieHandgunBoss") << "Once.";

    script->type = "arena";
    // The place is 0, which wins although the mission reported a defeat; place 1 below loses in
    // spite of a win.
    EXPECT_EQ(decide(false), "won 7 ") << "Only the place on the scorecard counts.";
    script->scorecardPlace = 1;
    EXPECT_EQ(decide(true), "lost 7 ");

    script->type = "pvp";
    script->isPVP = true;
    EXPECT_EQ(decide(false), "lost 4 ");
}

} // namespace
