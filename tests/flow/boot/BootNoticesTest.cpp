#include "flow/boot/BootNotices.h"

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
        TextManager::Load(R"({"en": {"SRVERR_TITLE_ServerMaintainance": "Maintenance",
                                     "SRVERR_BODY_ServerMaintainance": "Wait\\n<TIME>"}})");
    }

    /// Returns the text that the player has read.
    static std::string Answer()
    {
        const std::string text = MessageBox::GetTop() ? MessageBox::GetTop()->text : "";
        MessageBox::Answer(0);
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
    EXPECT_TRUE(text.starts_with("Wait\n") && text.find("TIME>") == text.npos) << text;
    EXPECT_EQ(Answer(), text) << "It stays as long as the player does";
    EXPECT_TRUE(outage.IsRunning());
}

TEST_F(BootNoticesTest, ASlowDeviceIsNamedOnce)
{
    BootTweaks::Deserialize(R"({"lowPerfDevices_iOS": ["another"]})");
    EXPECT_FALSE(World::StartTask(BootNotices::TestDevicePerformance()).IsRunning());
    BootTweaks::Deserialize(fmt::format(R"({{"lowPerfDevices_iOS": ["another", "{}"]}})", Device::GetModel()));
    const TaskHandle notice = World::StartTask(BootNotices::TestDevicePerformance());
    EXPECT_EQ(Answer(), "TX_MSG_LowPerfDevice");
    EXPECT_FALSE(notice.IsRunning());
}
