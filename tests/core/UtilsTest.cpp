/*
 * Covers helpers that have little to do with each other: command lines, numbers and names as text,
 * stopwatches, and text files read line by line. Time passes only through the world's frames, so
 * the logged durations are exact.
 */
#include "core/Utils.h"

#include "engine/Log.h"
#include "engine/World.h"
#include "tests/support/TemporaryFolder.h"

using namespace Zub;

TEST(UtilsTest, CommandLinesAreSplitIntoArguments)
{
    // A quote opens an argument only at its start and closes it only before a delimiter or the
    // end, so quotes inside are kept. One that is never closed stays in the text and takes the
    // rest of the line with it. A preserved empty string keeps its two quotes.
    struct Case {
        const char* commandLine;
        std::vector<std::string> arguments;
        const char* extraDelimiters = "";
        bool preserveEmptyStrings = false;
    };
    const Case cases[] = {
        {R"(a "b c",d)", {"a", "b c", "d"}}, {",, a\t", {"a"}},
        {R"("a;b";c)", {"a;b", "c"}, ";"},   {R"(a"b c)", {"a\"b", "c"}},
        {R"("a "b" c")", {R"(a "b" c)"}},    {R"(a "b c)", {"a", "\"b c"}},
        {R"(a "" b)", {"a", "b"}},           {R"(a "" b)", {"a", "\"\"", "b"}, "", true},
    };
    for (const Case& each : cases)
        EXPECT_EQ(Utils::SplitArgString(each.commandLine, each.extraDelimiters, each.preserveEmptyStrings), each.arguments)
            << each.commandLine;
}

TEST(UtilsTest, NumbersAndNames)
{
    EXPECT_EQ(Utils::SizeAsMb(0x80000000), "2048.00");
    // 131072 / 1048576 is 0.125, which is shown as 0.13.
    EXPECT_EQ(Utils::SizeAsMb(0x20000), "0.13");
    EXPECT_EQ(Utils::AsPercent(1, 3), "33.33");
    for (const auto& [name, isValid] : std::map<std::string, bool>{{"", true}, {"_a1", true}, {"1a", false}, {"a b", false}, {"é", false}})
        EXPECT_EQ(Utils::IsValidIdentifier(name), isValid) << name;
    EXPECT_FALSE(Utils::IsValidString("a/b"));
    EXPECT_TRUE(Utils::IsValidString("a\\b"));
}

TEST(UtilsTest, StopwatchesLogOnce)
{
    World::Reset();
    LogCapture log;
    {
        Utils::DebugTimeSpan span("Login");
        // 62.5 seconds are 1 minute, 2 seconds and 500 milliseconds.
        World::Frame(62.5f);
        span.Log();
        EXPECT_TRUE(log.Has("[01 : 02 : 500] - Login"));
        Utils::DebugTimeSpan::enableLogging = false;
        const Utils::DebugTimeSpan silent("silent");
        const Utils::DebugTimeSpan urgent("urgent", true);
    }
    // One line is from Log(), after which the span's destructor adds none, and one from the urgent
    // span, which ignores the switch.
    EXPECT_EQ(log.lines.size(), 2);
    EXPECT_TRUE(log.Has("urgent"));
}

TEST(UtilsTest, TextFilesTellTheLineOfAnError)
{
    const TemporaryFolder folder;
    // The temporary writer is destroyed at the end of this statement, before the reader opens the
    // file.
    Utils::DwoStreamWriter(folder.path / "list").WriteLine("first");
    Utils::DwoStreamReader reader(folder.path / "list");
    EXPECT_EQ(reader.ReadLine(), "first");
    EXPECT_EQ(reader.ReadLine(), std::nullopt);
    try {
        reader.Error("The list is short.");
    } catch (const Utils::ZubException& problem) {
        EXPECT_EQ(problem.what(), fmt::format("File: {}\nLine: 2\n\nThe list is short.", (folder.path / "list").string()));
    }
    EXPECT_THROW(Utils::DwoStreamReader("no file"), std::ios_base::failure);

    std::ofstream(folder.path / "open end") << "first\r\n\nthird";
    Utils::DwoStreamReader openEnd(folder.path / "open end");
    // {""} is an empty line and {} the end of the file, which can be read repeatedly.
    for (const std::optional<std::string>& line : {std::optional<std::string>("first"), {""}, {"third"}, {}, {}})
        EXPECT_EQ(openEnd.ReadLine(), line);
}
