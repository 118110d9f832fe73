/*
 * Runs the boot notices as tasks in a freshly reset world and answers the message boxes they put
 * up. Tweaks come in as JSON through BootTweaks, and Answer() plays the part of the player. A
 * notice with nothing to tell ends within StartTask, so its handle has stopped running before any
 * frame passes.
 */
#include "flow/boot/BootNotices.h"

#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Map.h"
#include "engine/World.h"
#include "engine/platform/Device.h"
#include "engine/platform/MessageBox.h"
#include "server/BootTweaks.h"
#include "ui/text/TextManager.h"

namespace
{

class BootNoticesTest : public testing::Test
{
protected:
    BootNoticesTest()
    {
        World::Reset();
        TextManager::Load(Files::Read("sample/texts/MinimalTextJSON.json").value()); // There are no others yet.
    }

    /// Returns the text that the player has read.
    static std::string Answer()
    {
        // Taken before the answer, since another box may be on top afterwards. Without a box the
        // result is empty.
        const std::string text = MessageBox::GetTop() ? MessageBox::GetTop()->text : "";
        MessageBox::Answer(0);
        // The waiting task gets two frames to go on, so that a repeated box is up before the next
        // call.
        World::Frame(0);
        World::Frame(0);
        return text;
    }
};

} // namespace

TEST_F(BootNoticesTest, AnOutageHoldsTheStart)
{
    const TaskHandle nothing = World::StartTask(BootNotices::ShowOutage());
    EXPECT_FALSE(nothing.IsRunning());
    BootTweaks::Deserialize(R"({"errTimeAnd": 3600, "errUrlAnd": "https://a.example/"})");
    const TaskHandle outage = World::StartTask(BootNotices::ShowOutage());
    const std::string text = Answer();
    // The tweak counts in seconds: 3600 / 60 / 60 = 1h.
    EXPECT_EQ(text, "We're improving the game and expect to be back in 1h.");
    EXPECT_EQ(Answer(), text) << "It stays as long as the player does";
    EXPECT_TRUE(outage.IsRunning());
}

TEST_F(BootNoticesTest, ASlowDeviceIsNamedOnce)
{
    BootTweaks::Deserialize(R"({"lowPerfDevices_iOS": ["another"]})");
    EXPECT_FALSE(World::StartTask(BootNotices::TestDevicePerformance()).IsRunning());
    // The doubled braces are escapes for fmt, and the single pair takes the model. It stands
    // second, so a match needn't be the first entry.
    BootTweaks::Deserialize(fmt::format(R"({{"lowPerfDevices_iOS": ["another", "{}"]}})", Device::GetModel()));
    const TaskHandle notice = World::StartTask(BootNotices::TestDevicePerformance());
    EXPECT_EQ(Answer(), "The game may run poorly on this device.");
    EXPECT_FALSE(notice.IsRunning());
}

TEST_F(BootNoticesTest, QuestionsBeforeTheLoginAreThereInEachLanguage)
{
    const auto languages = FromJsonFile<Map<std::string, Map<std::string, std::string>>>("sample/texts/MinimalTextJSON.json");
    ASSERT_GT(languages.size(), 1);
    // English sets the keys that the others need; extra keys elsewhere pass.
    for (const auto& [language, texts] : languages)
        for (const auto& [key, text] : *languages.TryGet("en"))
            EXPECT_TRUE(texts.contains(key)) << language << ": " << key;
}
