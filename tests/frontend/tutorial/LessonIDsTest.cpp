/*
 * Checks that the sample's tutorial data has every step id that the program asks for by name. The
 * wanted ids come from the lessons of three power-ups and from a search through the source
 * folders.
 */
#include <filesystem>
#include <regex>

#include "engine/Files.h"
#include "engine/Json.h"
#include "frontend/tutorial/TutorialData.h"
#include "world/player/PowerUp.h"

namespace
{

/// A step that the file lacks counts as not done, for good: what waits for it would never show.
TEST(LessonIDsTest, TheSampleHasAStepForEachThatCodeAsksFor)
{
    Set<std::string> steps;
    for (const TutorialData& step : FromJsonFile<std::vector<TutorialData>>("sample/data/TutorialData.JSON"))
        steps.insert(step.friendlyID);

    Set<std::string> wanted;
    for (const PowerUpType type : {PowerUpType::Scanner, PowerUpType::Supercharge, PowerUpType::SlowMo})
        wanted.insert(std::string(PowerUp::Create(type)->GetFacts().lesson));
    // Only a literal right after the bracket is found: IsComplete("a") counts, IsComplete(id)
    // doesn't.
    const std::regex question(
        R"rx((?:IsComplete|IsAvailable|isLessonDone|isLessonAvailable|consumeTutorialStep|Consume|ConsumeAndClear|StartTutorial)\("(\w+)")rx");
    // The folders are relative, so the test has to run from the folder that holds them.
    for (const char* folder : {"ui", "world", "missions", "cards", "frontend", "platform"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
            if (entry.path().extension() != ".cpp")
                continue;
            const std::string code = *Files::Read(entry.path().string());
            for (std::sregex_iterator found(code.begin(), code.end(), question), end; found != end; ++found)
                wanted.insert((*found)[1]);
        }
    // Guards against a search that finds nothing, which would let the loop below pass. The
    // power-ups give at most three ids, so at least six must come from the code.
    EXPECT_GT(wanted.size(), 8);
    for (const std::string& id : wanted)
        EXPECT_TRUE(steps.contains(id)) << id;
}

} // namespace
