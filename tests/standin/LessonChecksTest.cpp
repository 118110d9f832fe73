/*
 * Puts one typing mistake at a time into a copy of the sample's lessons and texts, and checks that
 * CardContent reports each of them.
 */
#include <fmt/ranges.h>

#include "engine/Files.h"
#include "standin/CardContent.h"
#include "tests/support/TemporaryFolder.h"

/// A mistyped one would leave new players on the map without a word.
TEST(LessonChecksTest, ALessonNamesOnlyWhatThereIs)
{
    const TemporaryFolder folder;
    // Only the data is copied, since the test changes it. The rest is linked, by absolute paths,
    // because a relative one would be looked up from the temporary folder.
    for (const auto& entry : std::filesystem::directory_iterator("sample"))
        if (entry.path().filename() != "data")
            std::filesystem::create_symlink(std::filesystem::absolute(entry.path()), folder.path / entry.path().filename());
    std::filesystem::copy("sample/data", folder.path / "data", std::filesystem::copy_options::recursive);
    const auto findMistakes = [&] { return fmt::format("{}", fmt::join(CardContent(folder.path / "data").FindMistakes(), "\n")); };
    const std::tuple<const char*, const char*, const char*> mistakes[] = {
        {"TutorialData.JSON", R"("mission=mdeFirst:1")", R"("mission=mdeFrist:1")"},
        {"TutorialData.JSON", R"("activateModes": ["map"])", R"("activateModes": ["mpa"])"},
        {"TutorialData.JSON", R"("missionmdeRifle_Total>1")", R"("missionmdeRilfe_Total>1")"},
        {"TutorialData.JSON", R"("buyWeapon=weaponRifleMagpie")", R"("buyWeapon=weaponRifleMapgie")"},
        {"LocalisedText_en.JSON", "TX_TUTORIAL_POPUP_upgradeWeapon_weapon", "TX_TUTORIAL_POPUP_upgradeWaepon_weapon"},
        {"LocalisedText_en.JSON", "<Element:completeContinue>", "<Element:completeContniue>"}};
    for (const auto& [name, right, wrong] : mistakes) {
        const std::filesystem::path file = folder.path / "data" / name;
        const std::string original = Files::Read(file).value();
        std::string text = original;
        // If the sample no longer contains the text, replace throws and the test fails, rather
        // than checking an unchanged file.
        text.replace(text.find(right), std::strlen(right), wrong);
        Files::ReplaceInCache(file, text);
        EXPECT_NE(findMistakes(), "") << wrong;
        Files::ReplaceInCache(file, original);
    }
    // With all files restored there is nothing to report, so the findings above came from the
    // mistakes.
    EXPECT_EQ(findMistakes(), "");
}
