/*
 * Queues SDL events, input or requests to the platform classes, lets World::Frame deal with what
 * is queued, and then looks at recorded calls, collected answers, the captured log or pixels.
 * Input and window events take effect in the frame that follows them, so the frames between the
 * steps belong to what is tested. The fixture resets the world before a test but has no teardown,
 * so tests that open a window do so offscreen and close it themselves.
 */
#include <SDL.h>

#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/Window.h"
#include "engine/input/Input.h"
#include "engine/input/TextEntry.h"
#include "engine/platform/Application.h"
#include "engine/platform/Clipboard.h"
#include "engine/platform/Device.h"
#include "engine/platform/MessageBox.h"
#include "engine/platform/Notifications.h"
#include "tests/support/Recorder.h"

using namespace std::chrono_literals;

namespace
{

class PlatformTest : public testing::Test
{
protected:
    // Members are constructed before this body runs, so the log already captures what the reset
    // itself writes.
    PlatformTest() { World::Reset(); }

    LogCapture log;
};

} // namespace

TEST_F(PlatformTest, PassesOnWhatHappensToTheWindow)
{
    SceneObject::Create("o").AddComponent<Recorder>();
    int warnings = 0;
    Application::lowMemory->Add(Bind([&] { ++warnings; }));
    Window::Open("Test", 320, 180, Window::Place::Offscreen);
    // The first frame brings the calls of a new component. They are taken out here, so that the
    // comparison below begins with the window events.
    World::Frame(0.1f);
    Recorder::TakeCalls();

    // SDL copies a pushed event, so the local one may end with its round. The five events of both
    // loops wait in the queue, in this order, for the next frame.
    for (const auto happening : {SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_RESTORED, SDL_WINDOWEVENT_FOCUS_LOST}) {
        SDL_Event event{.type = SDL_WINDOWEVENT};
        event.window.event = happening;
        SDL_PushEvent(&event);
    }
    for (const auto type : {SDL_APP_LOWMEMORY, SDL_QUIT}) {
        SDL_Event event{.type = type};
        SDL_PushEvent(&event);
    }
    // The quit event is still in the queue. The frame handles it and sets the exit code to 0,
    // which differs from having none.
    EXPECT_FALSE(World::GetExitCode());
    World::Frame(0.1f);
    // Only the beginning is compared, as other calls of the same frame may follow.
    EXPECT_TRUE(Recorder::TakeCalls().starts_with("o:pause o:resume o:unfocus "));
    EXPECT_EQ(warnings, 1);
    EXPECT_EQ(World::GetExitCode(), 0);
    Window::Close();
}

TEST_F(PlatformTest, ShowsMessageBoxesInFrontOfTheGame)
{
    std::string answers;
    // Each answer adds the button's index, the typed text and a blank: "0 " for a plain box, "0Ann
    // " for one with text. The callbacks refer to the local string, so the boxes have to be
    // answered within this test.
    const auto show = [&](const char* title, std::vector<std::string> buttons, bool editable = false) {
        MessageBox::Show(
            {.title = title, .buttons = std::move(buttons), .editable = editable, .answered = Bind([&](int button, std::string text) {
                                                                                      answers += fmt::format("{}{} ", button, text);
                                                                                  })});
    };
    // A box without buttons could not be answered, so it is refused and doesn't get onto the
    // stack.
    EXPECT_THROW(show("none", {}), std::invalid_argument);
    show("lower", {"Yes", "Later", "No"});
    show("upper", {"OK"});
    EXPECT_EQ(MessageBox::GetTop()->title, "upper");

    // Takes fractions of the screen, with y growing upwards. Press and release arrive in one
    // frame, and the box keeps them from the game even if the click lands beside it.
    const auto click = [](float x, float y) {
        Input::Send(MouseMove{{x * Screen::width, y * Screen::height}, {}});
        Input::Send(KeyChange{KeyCode::Mouse0, true});
        Input::Send(KeyChange{KeyCode::Mouse0, false});
        World::Frame(0.1f);
        EXPECT_FALSE(Input::WentDown(KeyCode::Mouse0));
    };
    click(0.1f, 0.1f); // beside it
    EXPECT_EQ(answers, "");
    MessageBox::Answer(0);
    World::Frame(0.1f);
    EXPECT_EQ(answers, "0 ");
    // Goes down by 2% of the height until a click hits and the box disappears. At x = 0.65 that is
    // "No", the button with index 2.
    for (float y = 0.5f; MessageBox::GetTop() && y > 0; y -= 0.02f) // The buttons are below the middle, the last one on the right.
        click(0.65f, y);
    EXPECT_EQ(answers, "0 2 ");

    // The upper box interrupts the typing: "An" stays in the covered box, "x" and Return are
    // dropped, and the "n" typed later completes "Ann". Return then answers with button 0.
    show("name?", {"OK", "Cancel"}, true);
    Input::Send(TypedText{"An"});
    World::Frame(0.1f);
    show("upper", {"OK"});
    Input::Send(TypedText{"x"}); // For nobody, as is the key.
    Input::Send(KeyChange{KeyCode::Return, true});
    World::Frame(0.1f);
    MessageBox::Answer(0);
    World::Frame(0.1f);
    EXPECT_EQ(answers, "0 2 0 ");

    Input::Send(TypedText{"n"});
    Input::Send(KeyChange{KeyCode::Return, true});
    World::Frame(0.1f);
    EXPECT_EQ(answers, "0 2 0 0Ann ");
    // The box used up the key, and with the last box gone nothing takes text any more.
    EXPECT_FALSE(Input::WentDown(KeyCode::Return));
    EXPECT_EQ(TextEntry::GetCurrent(), nullptr);
}

/// Chinese has no blanks, and a long address has none either.
TEST_F(PlatformTest, ATextStaysWithinItsBox)
{
    Window::Open("", 640, 360, Window::Place::Offscreen);
    // Formatting an empty string to a width of 200 repeats the fill character, which gives a line
    // without a place to break, like the 200 letters W.
    for (const std::string& text : {fmt::format("{:中>200}", ""), std::string(200, 'W')}) {
        MessageBox::Show({.title = "!", .text = text, .buttons = {"OK"}});
        World::Frame(0.1f);
        World::Frame(0.1f);
        const Image screen = RenderTexture::ReadScreen();
        // One of the four bytes per pixel is enough to find white. At a width of 640 the margin is
        // 640 / 25 = 25 columns, from x = 615 on.
        int brightest = 0; // In the margin on the right. The letters are white.
        for (int y = 0; y < screen.height; ++y)
            for (int x = screen.width - screen.width / 25; x < screen.width; ++x)
                brightest = std::max<int>(brightest, screen.pixels[(std::size_t(y) * screen.width + x) * 4]);
        // Six bytes are two whole Chinese characters in UTF-8, so the message isn't cut within
        // one.
        EXPECT_LT(brightest, 128) << text.substr(0, 6);
        MessageBox::Answer(0);
        World::Frame(0.1f);
    }
    Window::Close();
}

TEST_F(PlatformTest, KeepsNotificationsInOrder)
{
    const std::chrono::system_clock::time_point now{std::chrono::milliseconds(Time::UnixMilliseconds())};
    // The order of the calls differs from that of the times. Equal times keep the order in which
    // they were scheduled, which is why both use the same now, and what is already past isn't
    // listed.
    Notifications::Schedule({.title = "later", .time = now + 2h});
    const int soon = Notifications::Schedule({.title = "soon", .time = now + 1h});
    Notifications::Schedule({.title = "also soon", .time = now + 1h});
    Notifications::Schedule({.title = "past", .time = now - 1h});
    const auto list = [] {
        std::string titles;
        for (const Notification& notification : Notifications::GetScheduled())
            titles += notification.title + ", ";
        return titles;
    };
    EXPECT_EQ(list(), "soon, also soon, later, ");
    Notifications::Cancel(soon);
    EXPECT_EQ(list(), "also soon, later, ");
    Notifications::CancelAll();
    EXPECT_EQ(list(), "");
}

TEST_F(PlatformTest, KnowsTheDevice)
{
    const MemoryStatistics before = Device::GetMemory();
    // Writing to the 128 MiB makes the system really provide the pages. Merely reserved memory
    // would not count as resident.
    const std::string block(128 << 20, 'x');
    const MemoryStatistics after = Device::GetMemory();
    EXPECT_GT(before.total, before.available);
    EXPECT_GE(after.resident - before.resident, 64 << 20) << "The rest is for what the system may take back meanwhile.";
    EXPECT_GE(after.reserved, after.resident);
    EXPECT_GT(Device::GetProcessorCount(), 0);
    EXPECT_EQ(Device::GetUniqueId(), Device::GetUniqueId());
    // The uptime is in microseconds, so 5 ms are at least 5000. The upper limit of a minute leaves
    // room for a slow machine.
    const std::int64_t uptime = Device::GetUptime();
    std::this_thread::sleep_for(5ms);
    EXPECT_GE(Device::GetUptime() - uptime, 5000);
    EXPECT_LT(Device::GetUptime() - uptime, 60'000'000);
}

TEST_F(PlatformTest, TellsTheNetworkThatATestPretends)
{
    EXPECT_NE(Device::GetNetwork(), Network::Mobile);
    // A pretended network goes before the real one until World::Reset takes it back.
    Device::pretendedNetwork = Network::Mobile;
    EXPECT_EQ(Device::GetNetwork(), Network::Mobile);
    World::Reset();
    EXPECT_NE(Device::GetNetwork(), Network::Mobile);
}

/// Without a window nothing is opened, but it is known what would be.
TEST_F(PlatformTest, OpensOnlyWebPagesAndMails)
{
    // Refused are other schemes, a scheme with nothing behind it, one that merely begins like
    // http, and mail addresses, which have to go through WriteMail.
    for (const char* address : {"file:///etc/passwd", "tel:112", "calculator", "https:", "httpx://a", "mailto:a@b.org", ""})
        Application::OpenAddress(address);
    EXPECT_FALSE(log.Has("Opening"));
    // The scheme may be in capitals. The host is logged, the query is not.
    Application::OpenAddress("HTTPS://tolvo.example/news?id=5");
    EXPECT_TRUE(log.Has("Opening HTTPS://tolvo.example"));
    EXPECT_FALSE(log.Has("id=5")); // The log leaves the device.
    // The ? and = are escaped, so that "cc=x" remains part of the recipient and doesn't become a
    // field of its own. A blank becomes %20, and é its two bytes in UTF-8, C3 and A9.
    Application::WriteMail("help@tolvo.example?cc=x", "Lost & found", "é");
    EXPECT_EQ(*Application::lastOpened, "mailto:help@tolvo.example%3Fcc%3Dx?subject=Lost%20%26%20found&body=%C3%A9");
    EXPECT_FALSE(log.Has("help@"));
}

TEST_F(PlatformTest, AnEmptyTextIsNotCopied)
{
    EXPECT_TRUE(Clipboard::SetText("é"));
    // The refusal shows in the result and leaves the earlier text in place.
    EXPECT_FALSE(Clipboard::SetText(""));
    EXPECT_EQ(Clipboard::GetText(), "é");
}
