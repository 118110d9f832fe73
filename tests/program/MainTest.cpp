/*
 * Runs the program as a process of its own against a local server and judges it from outside: by
 * its exit code, its error output, the answers it prints and the picture it writes. Each test
 * builds a command line through Run, which waits for the end, and then reads the files left in the
 * test's folder. Faults for the server have to be set before Run, as the program connects while it
 * starts.
 */
#include <sys/wait.h>

#include "engine/Files.h"
#include "engine/graphics/Image.h"
#include "engine/web/WebRequest.h"
#include "server/GlobalVersion.h"
#include "tests/support/StandInTest.h"

namespace
{

class MainTest : public StandInTest
{
protected:
    /// The server packs its content when the first game asks, which can take a busy machine longer than a game waits.
    MainTest()
    {
        UseSample();
        // Asks for the tweak file before any game does, so the waiting happens here.
        WebRequest request(fmt::format("{}BootTweak?v={}", server->GetAddress(), GlobalVersion::TweakFileName()));
        request.Send();
        AwaitThat([&] { return request.IsDone(); });
    }

    /// Starts the program as a player would, and returns its exit code.
    int Run(const std::string& environment, const std::string& options)
    {
        // The link leads to the running test binary, and the program is expected in the same
        // folder.
        const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "tolvo";
        // A shell reads this line, so options may hold quotes and redirections, and environment
        // takes assignments such as NAME=value. Stored data stays in the test's folder. Each run
        // overwrites the error file, so it has to be read before the next.
        const std::string command = fmt::format("XDG_DATA_HOME={} {} {} --server {} {} 2> {}", folder.path.string(), environment,
                                                program.string(), server->GetAddress(), options, errorFile.string());
        // system returns a wait status, from which the exit code has to be taken.
        return WEXITSTATUS(std::system(command.c_str()));
    }

    std::filesystem::path errorFile = folder.path / "errors";
    std::filesystem::path screenshot = folder.path / "screenshot.png";
};

TEST_F(MainTest, WritesWhatItDrew)
{
    ASSERT_EQ(Run("", fmt::format("--headless --frames 3 --screenshot {}", screenshot.string())), 0) << *Files::Read(errorFile);
    const Image image = Image::Decode(Files::Read(screenshot).value());
    EXPECT_EQ(image.width, 1280);
    EXPECT_EQ(image.height, 720);
    // Compares the bytes with themselves, shifted by one pixel of 4 bytes: byte 4 with byte 0,
    // byte 5 with byte 1 and so on. This holds to the end only if each pixel equals the one before
    // it.
    const bool allPixelsAreAlike = std::equal(image.pixels.begin() + 4, image.pixels.end(), image.pixels.begin());
    EXPECT_FALSE(allPixelsAreAlike);
}

TEST_F(MainTest, NeedsNoGraphicsForHeadlessFrames)
{
    // Names a video driver and a driver folder that don't exist, so an attempt to use graphics has
    // to fail.
    const std::string noGraphics = "SDL_VIDEODRIVER=missing LIBGL_DRIVERS_PATH=/missing";
    EXPECT_EQ(Run(noGraphics, "--headless --frames 3"), 0);
    const std::string log = *Files::Read(errorFile);
    EXPECT_TRUE(log.find("Warning: ") == log.npos && log.find("Error: ") == log.npos) << "In the sample content: " << log;
    // The same surroundings without --headless need a screen, and a screenshot needs OpenGL even
    // with it; both end with 1 and say why.
    EXPECT_EQ(Run(noGraphics, "--frames 3"), 1);
    EXPECT_TRUE(Files::Read(errorFile)->starts_with("There is no screen")) << *Files::Read(errorFile);
    EXPECT_EQ(Run(noGraphics, fmt::format("--headless --frames 3 --screenshot {}", screenshot.string())), 1);
    EXPECT_NE(Files::Read(errorFile)->find("no OpenGL ES 3"), std::string::npos) << *Files::Read(errorFile);
}

TEST_F(MainTest, EndsWithAQuestionThatNobodyCanAnswer)
{
    // The fault has no limit here, so a restart wouldn't help, and without --commands there is
    // nobody to touch a button.
    SetFaults(R"({"faults": [{"message": "Connect", "error": "Server refused"}]})");
    EXPECT_EQ(Run("", "--headless --frames 3"), 1);
    EXPECT_NE(Files::Read(errorFile)->find("Message box: Something went wrong"), std::string::npos) << *Files::Read(errorFile);
}

TEST_F(MainTest, PlaysByCommands)
{
    const std::filesystem::path commands = folder.path / "commands", answers = folder.path / "answers";
    // Neither the touch on Nowhere nor the fight can be done, yet the program goes on and ends
    // with 0: a command that fails is an answer, not an error.
    Files::Replace(commands, fmt::format("await Prepare\ntouch prepare\nawait Room for a perk\ntouch Nowhere\nfight 1\npicture {}\n",
                                         screenshot.string()));
    ASSERT_EQ(Run("", fmt::format("--headless --size 700x500 --commands < {} > {}", commands.string(), answers.string())), 0);
    const std::string told = *Files::Read(answers);
    // Only the start is compared, as the answer to the picture command follows.
    EXPECT_TRUE(told.starts_with("await Prepare: done\ntouch prepare: done\nawait Room for a perk: done\ntouch Nowhere: It doesn't show.\n"
                                 "fight 1: There is no mission.\n"))
        << told;
    EXPECT_EQ(Image::Decode(Files::Read(screenshot).value()).width, 700);
}

TEST_F(MainTest, CommandsAnswerQuestionsOfTheSystem)
{
    // Just the first connection fails. The restart that the commands choose then gets through, and
    // the first screen comes up.
    SetFaults(R"({"faults": [{"message": "Connect", "error": "Server refused", "times": 1}]})");
    const std::filesystem::path commands = folder.path / "commands", answers = folder.path / "answers";
    Files::Replace(commands, "await restart\ntouch restart\nawait Prepare\n");
    ASSERT_EQ(Run("", fmt::format("--headless --commands < {} > {}", commands.string(), answers.string())), 0);
    EXPECT_EQ(*Files::Read(answers), "await restart: done\ntouch restart: done\nawait Prepare: done\n");
}

/// So the server has heard of it, whatever was copied with it.
TEST_F(MainTest, TellsWhoseInvitationIsWrong)
{
    const std::filesystem::path commands = folder.path / "commands", answers = folder.path / "answers";
    Files::Replace(commands, "await No other player has this link\ntouch OK\nawait Prepare\n");
    // The quotes make the whole message one argument, with the words before the link left in.
    ASSERT_EQ(Run("", fmt::format("--headless --commands --invited-by 'Play with me: https://tolvo.example/join/wrong' < {} > {}",
                                  commands.string(), answers.string())),
              0);
    EXPECT_EQ(*Files::Read(answers), "await No other player has this link: done\ntouch OK: done\nawait Prepare: done\n");
}

// Each entry is a command line of its own and has to end with 1, whether a value is missing, is no
// number, is zero or empty, or names an unknown scene.
TEST_F(MainTest, RefusesWrongOptions)
{
    for (const char* options :
         {"--frames", "--frames x", "--frames 0", "--size 700", "--wrong", "--scene", "--invited-by ''", "--headless --scene Missing"})
        EXPECT_EQ(Run("", options), 1) << options;
}

} // namespace
