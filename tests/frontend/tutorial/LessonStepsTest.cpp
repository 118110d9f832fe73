// Which lesson a new player gets, what it shows, and what the server keeps of it.
#include "analytics/AnalyticsDataManager.h"
#include "cards/CardServices.h"
#include "engine/Log.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/tutorial/LessonPrompts.h"
#include "frontend/tutorial/TutorialManager.h"
#include "player/AccountRequests.h"
#include "player/ProfileManager.h"
#include "tests/support/ProgramTest.h"
#include "ui/text/TextManager.h"

namespace
{

// Runs the whole program with a small set of steps of its own, and reads the result through the
// active step, the prompt and the data stored for the client.
class LessonStepsTest : public ProgramTest
{
protected:
    LessonStepsTest()
    {
        // Both the flag and the file are set in the constructor, so they are in place before a
        // test calls Start.
        TutorialManager::enableTutorial = true;
        // Each step has one trait that decides its turn. "later" stands before "shoot" in the file
        // but has priority 5 against 1, so the lower number must win, not the order. "rich" asks
        // for a million in cash, and "look" fits only the armory.
        WriteDataFile("TutorialData.JSON", R"([
            {"onBoardingSet": [1], "friendlyID": "known", "profileID": "known", "skipCriteria4": ["commodityCash:0"]},
            {"onBoardingSet": [1], "friendlyID": "hqUnlock", "profileID": "hqUnlock", "skipCriteria4": ["RegionMDE_Total>2"],
             "activateModes": ["none"]},
            {"onBoardingSet": [2], "friendlyID": "ofOthers", "profileID": "ofOthers"},
            {"onBoardingSet": [1], "friendlyID": "rich", "profileID": "rich", "criteria4": ["commodityCash:1000000"]},
            {"onBoardingSet": [1], "friendlyID": "later", "profileID": "later", "priority": 5},
            {"onBoardingSet": [1], "friendlyID": "shoot", "profileID": "shoot", "priority": 1, "cancelModes": ["armory"],
             "data2": ["mission=mdeRifle:1", "hideCriteria=", "damaged"]},
            {"onBoardingSet": [1], "friendlyID": "look", "profileID": "look", "activateModes": ["armory"], "cancelModes": ["map"]}
        ])");
    }

    static TutorialManager& GetLessons() { return *TutorialManager::Instance(); }
    static const TutorialPrompt* GetPrompt() { return LessonPrompts::Instance()->GetPrompt(); }
    static bool AwaitStep(std::string_view id)
    {
        return AwaitThat([=] { return GetLessons().GetActiveTutorialID() == id; });
    }
    static std::string GetStored() { return AnalyticsDataManager::GetClientData(ClientDataIndex::Tutorial); }
    // Storing happens some time after a step is done, so the text is polled. A finished step
    // appears in it as its id with ":1|".
    static bool AwaitStored(std::string_view text)
    {
        return AwaitThat([=] { return GetStored().find(text) != std::string::npos; }, 0.1f);
    }

    const LogCapture log;
};

TEST_F(LessonStepsTest, TheMostUrgentStepThatFitsTheScreenGoesOn)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map) && AwaitStep("shoot"));
    EXPECT_TRUE((*LessonServices::isLessonDone)("known")) << "He can do it without a lesson.";
    EXPECT_FALSE((*LessonServices::isLessonDone)("nobodyKnowsIt"));
    // The criterion "RegionMDE_Total>2" first holds at 3, and a new player has won none, so three
    // missions are left.
    EXPECT_EQ((*LessonServices::missionsUntilLesson)("hqUnlock"), 3);
    // Only the equals sign splits name and value; the colon stays part of the value, and the
    // prompt's target below is built from it.
    EXPECT_EQ((*LessonServices::lessonValue)("mission"), "mdeRifle:1");
    // A name listed without a value gives "1", which tells it apart from one that isn't listed and
    // gives an empty string.
    EXPECT_EQ((*LessonServices::lessonValue)("hideCriteria"), "1");
    EXPECT_EQ((*LessonServices::lessonValue)("hideBoss"), "");
    ASSERT_TRUE(AwaitThat([] { return GetPrompt() != nullptr; }));
    EXPECT_EQ(GetPrompt()->targets, std::vector<std::string>{"mission:mdeRifle:1"});

    // The armory cancels "shoot" and activates "look", and the map does the reverse. Cancelling
    // doesn't complete a step, so "shoot" returns.
    MenuController::TransitionToMode(MenuModes::armory);
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    EXPECT_EQ(GetLessons().GetActiveTutorialID(), "look");
    MenuController::TransitionToMode(MenuModes::map);
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(GetLessons().GetActiveTutorialID(), "shoot") << "It isn't done yet.";

    // Both the plain key and the one ending in "_1" fit the map, and the numbered one must win or
    // "Wrong" would show. The unknown side is cut out of the last text, leaving "Choose one."
    TextManager::Append(TextManager::Texts{{"TX_TUTORIAL_POPUP_later_missionMap", "Wrong"},
                                           {"TX_TUTORIAL_POPUP_later_missionMap_1", "<Element:back><Side:TopLeft>Go <playername>!<Icon:1>"},
                                           {"TX_TUTORIAL_POPUP_later_missionDetails3", "Choose <Side:Nowhere>one."}});
    (*CardServices::consumeTutorialStep)("shoot");
    ASSERT_TRUE(AwaitStep("later"));
    // There may be no prompt for a while between two texts, so the pointer is checked before its
    // message.
    const auto awaitMessage = [](std::string_view begin) {
        return AwaitThat([=] { return GetPrompt() && GetPrompt()->message.starts_with(begin); });
    };
    ASSERT_TRUE(awaitMessage("Choose one.")) << "The map opens the next mission by itself.";
    MenuMode_Map::GetInstance()->HideDetails();
    ASSERT_TRUE(awaitMessage("Go"));
    // The pointer is fetched anew after each wait and used only until the next step begins.
    const TutorialPrompt* prompt = GetPrompt();
    EXPECT_EQ(prompt->portrait, 1);
    EXPECT_TRUE(prompt->message.starts_with("Go " + ProfileManager::Instance()->GetPlayerName()));
    EXPECT_EQ(prompt->targets, std::vector<std::string>{"back"});
    EXPECT_EQ(prompt->side, FocusOrientation::TopLeft);
    EXPECT_FALSE(prompt->onContinue) << "He has to do it.";

    // Unlike the text before, this one has a button tag, so its prompt can be continued and the
    // step is done by that.
    TextManager::Append(TextManager::Texts{{"TX_TUTORIAL_POPUP_rich_missionMap", "<Btn:1>News"}});
    // Its criterion isn't met, so it wouldn't come by itself; here it is started by its id.
    GetLessons().StartTutorial("rich");
    ASSERT_TRUE(awaitMessage("News"));
    // The callback is copied before it is called, because continuing can replace the prompt that
    // holds it.
    Callback<void()>(GetPrompt()->onContinue)();
    EXPECT_TRUE(GetLessons().IsComplete("rich")) << "It only had something to say.";
    EXPECT_TRUE(AwaitStep("later"));
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(LessonStepsTest, WhatIsDoneIsKeptThroughRefusalsAndRestarts)
{
    Start();
    // The first save has to be through before the faults begin, or its text could be confused with
    // the later ones.
    ASSERT_TRUE(AwaitMode(MenuModes::map) && AwaitStep("shoot") && AwaitStored("known:1|"));
    SetFaults(R"({"faults": [{"message": "SetClientData2", "error": "GracefulFail:not now"}]})");
    GetLessons().Consume("shoot");
    GetLessons().Consume("look");
    // Gives the save time to be tried and refused, so that the check below isn't true merely
    // because nothing was sent yet.
    Run(1);
    EXPECT_EQ(GetStored().find("shoot:1|"), std::string::npos);
    MenuController::ForceRestart();
    // Right after the call the mode can still be the old map, so it is awaited to leave first.
    // Otherwise the second wait would end at once.
    ASSERT_TRUE(AwaitThat([] { return MenuController::GetMode() != MenuModes::map; }) && AwaitMode(MenuModes::map));
    EXPECT_TRUE(GetLessons().IsComplete("shoot")) << "The server doesn't know it yet.";
    // "shoot" and "look" are both done, so "later" is what remains.
    EXPECT_EQ(GetLessons().GetActiveTutorialID(), "later");
    SetFaults("{}");
    // Nothing is consumed again, so the refused steps must be sent once more by themselves, both
    // in one text.
    ASSERT_TRUE(AwaitStored("shoot:1|"));
    EXPECT_NE(GetStored().find("look:1|"), std::string::npos);

    BeginAnew();
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_TRUE(GetLessons().IsComplete("shoot"));
    EXPECT_TRUE(AwaitStep("later"));
    // The refusals provoked above are logged as errors, so only errors of another kind fail the
    // test.
    for (const auto& [level, text] : log.lines)
        EXPECT_TRUE(level != LogLevel::Error || text.find("GracefulFail") != std::string::npos) << text;
}

} // namespace
