/*
 * Builds streams of patch commands byte by byte, publishes them as a patch from version 1 to 2 and
 * checks what applying them does to a small installed pack. The helpers return pieces of a stream,
 * and a case is the sum of them in the order in which they are to be read. Patch() lays out the
 * pack again, writes the stream to the server folder and runs the fixture's Apply, whose exception
 * then belongs to the latest case. The first test holds streams that must succeed, the second
 * streams that must fail for a given reason.
 */
#include "content/patch/PatchCommands.h"

#include "engine/Log.h"
#include "engine/Utf8.h"
#include "tests/content/patch/PatchTest.h"

using namespace std::string_literals;

namespace
{

// Takes the memory of the value as it lies, so the type of the argument decides the width:
// Bytes(4) is an int of four bytes. Cast first where the format wants another width. Zero bytes
// survive because the length is passed along.
template<class Number>
std::string Bytes(Number number)
{
    return {reinterpret_cast<const char*>(&number), sizeof number};
}

std::string Entry(std::string_view text, std::uint16_t mark)
{
    // The length counts bytes, not characters, and shares its 16 bits with the mark. "f" is one
    // unit, so a name starts with 2 and a folder with 0x8002. Texts of 16384 units or more would
    // run into the mark.
    const std::u16string units = ToUtf16(text);
    return Bytes(static_cast<std::uint16_t>(units.size() * 2 | mark)) +
           std::string(reinterpret_cast<const char*>(units.data()), units.size() * 2);
}
std::string Folder(std::string_view text)
{
    return Entry(text, 0x8000);
}
std::string Name(std::string_view text)
{
    return Entry(text, 0);
}
// The count tells how many entries follow, and 0 is allowed. Entries are added by the caller, so a
// count that doesn't match them makes a broken stream, which the failing cases use.
std::string Begin(CmdTypes type, std::uint16_t count = 1)
{
    return Bytes(type) + Bytes(count);
}
std::string Sum(std::string_view content)
{
    return Bytes(PatchCommon::Crc32(content));
}
std::string WithLength(std::string_view body)
{
    return Bytes(static_cast<std::uint32_t>(body.size())).append(body);
}
std::string Copy(std::int64_t offset, std::int64_t length)
{
    return Bytes(PatchDelta::copy) + Bytes(offset) + Bytes(length);
}
std::string Data(std::string_view bytes)
{
    return Bytes(PatchDelta::data) + Bytes(std::uint64_t(bytes.size())).append(bytes);
}

// Any filler will do: the delta that must succeed is applied with these question marks in front.
const std::string metadata(PatchDelta::metadataSize, '?');
// The closing command is its type alone, with no count behind it.
const std::string end = Bytes(CmdTypes::AllDone);

/// The pack has two files before the commands, a and f/b.
class PatchCommandsTest : public PatchTest
{
protected:
    bool Patch(const std::string& commands, std::size_t fileSize = 1000, bool crcCheckFile = true)
    {
        // Files made by the case before would otherwise show up in the next ReadPack().
        std::filesystem::remove_all(game.path / "ui");
        Files::ReplaceInCache(game.path / "ui/a", "0123456789");
        Files::ReplaceInCache(game.path / "ui/f/b", "b");
        // Version 1 has to be installed, or the patch from 1 to 2 would not fit.
        Files::ReplaceInCache(game.path / "ui/_pver_.ver", "000001");
        WritePatch(commands, fileSize);
        const auto info = MakeInfo(2);
        info->settings.crcCheckFile = crcCheckFile;
        return Run(*apply, info);
    }

    const std::shared_ptr<Apply> apply = std::make_shared<Apply>();
};

} // namespace

TEST_F(PatchCommandsTest, DoWhatTheySay)
{
    const PackFiles same{{"a", "0123456789"}, {"f/b", "b"}};
    // A move or copy names its target first, then its source, and the folder of the target doesn't
    // hold for the source: after new/deep/c the plain name "a" is the one at the top. In PatFile1,
    // copying 2 bytes from 5, adding "xy" and copying 2 from 0 turns 0123456789 into 56xy01.
    // PatFile2 overwrites in place, with a count one less than the bytes: position 4, count 1,
    // "yz", then position 0, count 0, "x", gives x123yz6789.
    const struct {
        std::string commands;
        PackFiles expected;
    } cases[] = {
        {"", same},
        {Begin(CmdTypes::AddFile, 0) + Begin(CmdTypes::DelFile) + Name("missing"), same},
        {Begin(CmdTypes::MovFile) + Name("a") + Folder("f") + Name("b") + Sum("b"), {{"a", "b"}}},
        {Begin(CmdTypes::DupFile) + Folder("none") + Folder(R"(new\deep)") + Name("c") + Name("a") + Sum("0123456789"),
         {{"a", "0123456789"}, {"f/b", "b"}, {"new/deep/c", "0123456789"}}},
        // The folder stays for the next files, also when it was deleted meanwhile.
        {Begin(CmdTypes::AddFile, 2) + Folder("f") + Name("c") + Sum("cc") + WithLength("cc") + Name("b") + Sum("") + WithLength("") +
             Begin(CmdTypes::DelFold) + Folder("f") + Name("") + Begin(CmdTypes::AddFile) + Folder("f") + Name("d") + Sum("d") +
             WithLength("d"),
         {{"a", "0123456789"}, {"f/d", "d"}}},
        // What the game doesn't know in a delta it skips, and it reads the lower half of long numbers.
        {Begin(CmdTypes::PatFile1) + Name("a") + Sum("56xy01") +
             WithLength(metadata + Copy(5 + (1LL << 32), 2) + "\x01" + Data("xy") + Copy(0, 2)),
         {{"a", "56xy01"}, {"f/b", "b"}}},
        {Begin(CmdTypes::PatFile2) + Name("a") + Sum("x123yz6789") + WithLength(Bytes(4) + "\1\0yz"s + Bytes(0) + "\0\0x"s),
         {{"a", "x123yz6789"}, {"f/b", "b"}}},
    };
    for (const auto& [commands, expected] : cases)
        for (const std::size_t fileSize : {1000, 5}) { // They may be cut anywhere.
            // With 5 bytes to a file, and each file halved into fragments by WritePatch(),
            // lengths, sums and names are torn apart, so the reader has to carry its state across
            // these borders.
            EXPECT_TRUE(Patch(commands + end, fileSize)) << GetMessage(apply->ResultException());
            EXPECT_EQ(ReadPack(), expected);
            EXPECT_EQ(GetInstalledVersion(), "000002");
        }
    EXPECT_TRUE(Patch(Begin(CmdTypes::AddFold) + Folder("made") + Name("") + end));
    // ReadPack() lists files alone, so an empty folder has to be looked for directly.
    EXPECT_TRUE(std::filesystem::is_directory(game.path / "ui/made"));
    EXPECT_TRUE(Patch(Begin(CmdTypes::AddFile) + Name("a") + Sum("other") + WithLength("a") + end, 1000, false)) << "unchecked";
}

TEST_F(PatchCommandsTest, WhatCannotBeRightFails)
{
    // Lies beside "ui", where ../outside leads from the pack.
    Files::Replace(game.path / "outside/file", "x");
    // Sum and content agree here, so the path is what's left to refuse in the cases that use it.
    const std::string newFile = Sum("x") + WithLength("x");
    // The reason is searched for as a part of the message. Keep the rest of a stream valid, or
    // another check may fail first. Copy(5, 6), for example, ends at 11 while the old file has 10
    // bytes.
    const struct {
        std::string commands, reason;
    } cases[] = {
        {"", "before AllDone"},
        {Begin(CmdTypes::DelFile, 2) + Name("a"), "before AllDone"},
        {end + end, "before the data"},
        {"\x09\0\0"s + end, "unknown command 9"},
        {Begin(CmdTypes::AddFile) + Name("a") + Sum("other") + WithLength("x") + end, "crcFile exp=0x"},
        {Begin(CmdTypes::AddFile) + Name("a") + Sum("") + Bytes(-1) + end, "negative"},
        {Begin(CmdTypes::AddFile) + Name("a") + Sum("") + Bytes(1 << 30) + end, "before AllDone"},
        {Begin(CmdTypes::AddFile) + Name("../outside/file") + newFile + end, "out of the pack"},
        {Begin(CmdTypes::AddFile) + Name(R"(f\..\..\outside\file)") + newFile + end, "out of the pack"},
        {Begin(CmdTypes::AddFile) + Folder("f/..\0"s) + Name("../outside/file") + newFile + end, "out of the pack"},
        {Begin(CmdTypes::AddFile) + Name((game.path / "outside/file").string()) + newFile + end, "out of the pack"},
        {Begin(CmdTypes::DelFold) + Folder("../outside") + Name("") + end, "out of the pack"},
        {Begin(CmdTypes::MovFile) + Name("c") + Folder("../outside") + Name("file") + Sum("x") + end, "out of the pack"},
        {Begin(CmdTypes::MovFile) + Name("a") + Name("missing") + Sum("") + end, "No such file"},
        {Begin(CmdTypes::DupFile) + Name("a") + Folder("f") + Name("b") + Sum("b") + end, "File exists"},
        {Begin(CmdTypes::DelFile) + "\1\0a"s + end, "half a character"},
        {Begin(CmdTypes::PatFile1) + Name("a") + Sum("") + WithLength(metadata + Copy(5, 6)) + end, "beyond the end"},
        {Begin(CmdTypes::PatFile1) + Name("a") + Sum("") + WithLength(metadata + Copy(-1, 1)) + end, "negative"},
        {Begin(CmdTypes::PatFile1) + Name("a") + Sum("") + WithLength(metadata + Copy(0, -1)) + end, "negative"},
        {Begin(CmdTypes::PatFile1) + Name("a") + Sum("") + WithLength("short") + std::string(100, '\x08'), "too short"},
        {Begin(CmdTypes::PatFile1) + Name("a") + Sum("") + Bytes(43) + metadata + Data("x") + end, "longer than it says"},
        {Begin(CmdTypes::PatFile2) + Name("a") + Sum("") + WithLength(Bytes(-1) + "\0\0x"s) + end, "negative"},
        {Begin(CmdTypes::PatFile2) + Name("missing") + Sum("") + WithLength("") + end, "No such file"},
    };
    for (const auto& [commands, reason] : cases) {
        SCOPED_TRACE(reason);
        const LogCapture log;
        EXPECT_FALSE(Patch(commands));
        const std::string message = GetMessage(apply->ResultException());
        EXPECT_NE(message.find(reason), message.npos) << message;
        // Patch() had installed 000001. After a failure no version may be left, since a pack
        // changed halfway is neither the old nor the new one.
        EXPECT_EQ(GetInstalledVersion(), "");
        // A DelFold or MovFile that got out of the pack would have taken this file away.
        EXPECT_EQ(ReadPack(game.path / "outside"), (PackFiles{{"file", "x"}}));
    }
}
