/*
 * Carries the question about the rating from the lesson that wants it to the player's answer.
 * Prepare hands out the story request while both lesson keys are set, and Take logs the answer and
 * leads a yes to the feedback box or to the rating address. Both close the lesson through
 * EndLesson, Prepare only if there is no address.
 */
#include "frontend/missionflow/GameRating.h"

#include "analytics/AnalyticsDataManager.h"
#include "engine/Log.h"
#include "engine/Utf8.h"
#include "engine/platform/Application.h"
#include "engine/platform/MessageBox.h"
#include "frontend/tutorial/TutorialManager.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

namespace
{

/// He has gone on meanwhile, wherever he is.
void AskForFeedback()
{
    MessageBox::Show({.title = TextManager::TokenisedMsg("TX_DIALOG_LeaveFeedback_Title"),
                      .buttons = {TextManager::Msg("TX_GENERIC_OK"), TextManager::Msg("TX_GENERIC_CANCEL")},
                      .editable = true,
                      .answered = Bind([](int button, const std::string& typed) {
                          // Button 0 is OK, by the order of the list above. With another answer
                          // the typed text is dropped.
                          if (button != 0)
                              return;
                          const std::string text = GameRating::LimitFeedback(typed, MetaConstsManager::metaConsts->appFeedbackLimit);
                          Log::Info("[FEEDBACK] " + text);
                          AnalyticsDataManager::Instance()->LogFeedbackEvent(text);
                      })});
}

void EndLesson()
{
    TutorialManager& lessons = *TutorialManager::Instance();
    if (lessons.IsKeySet("rateGame")) // Whatever that step is called: the map would ask him again.
        lessons.ConsumeAndClear(lessons.GetActiveTutorialID());
    lessons.ConsumeAndClear("rateGame");
}

} // namespace

std::optional<StoryRequest> GameRating::Prepare()
{
    const TutorialManager& lessons = *TutorialManager::Instance();
    if (!lessons.IsKeySet("storyBoard") || !lessons.IsKeySet("rateGame"))
        return std::nullopt;
    if (MetaConstsManager::metaConsts->appRateURL.empty()) { // Nobody takes his answer.
        EndLesson();
        return std::nullopt;
    }
    return StoryRequest{.key = "TX_STORY_RateGame2", .type = StoryType::RateGame};
}

void GameRating::Take(const Answer& answer)
{
    AnalyticsDataManager::Instance()->LogRateGame(answer.question + (answer.isYes ? ":OK" : ":Cancel"),
                                                  AnalyticsDataManager::BuildContextInformation());
    if (answer.isYes && answer.isComplaint)
        AskForFeedback();
    else if (answer.isYes)
        Application::OpenAddress(MetaConstsManager::metaConsts->appRateURL);
    // The lesson ends after a no as well, and without waiting for the feedback box to be answered.
    EndLesson();
}

std::string GameRating::LimitFeedback(const std::string& text, int limit)
{
    if (limit <= 0)
        return text;
    std::size_t end = 0;
    // The position in end stays one character behind, so the one that breaks the limit is left out
    // whole. With a limit of 3, "a" and an emoji of 4 bytes take 1 + 2 = 3 units and 5 bytes; a
    // "b" after them would make 4 units, so the first 5 bytes are returned.
    for (std::size_t units = 0, next = 0; next < text.size(); end = next) {
        units += NextCodePoint(text, next) >= 0x10000 ? 2 : 1;
        if (units > static_cast<std::size_t>(limit))
            break;
    }
    return text.substr(0, end);
}
