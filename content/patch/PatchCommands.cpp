/*
 * Carries out a stream of commands on the files of one pack. The stream repeats a command byte, a
 * two-byte count and that many entries until AllDone comes. Execute reads an entry's paths and, if
 * the command leaves a file behind, its checksum, and then does the work. The stream is read once
 * from front to back, so each method has to take exactly the bytes that belong to it, or all that
 * follows is misread. The current folders last from one entry to the next, while oldFile, newFile
 * and actCrc serve a single entry.
 */
#include "content/patch/PatchCommands.h"

#include "content/patch/MyPath.h"
#include "core/EnumHelper.h"
#include "engine/Utf8.h"

namespace
{

[[noreturn]] void Fail(std::string_view what)
{
    throw std::runtime_error(fmt::format("[pta] {}", what));
}

/// Whether the text could name anything outside the folder to which it is added.
bool LeadsOutside(const std::string& text)
{
    if (text.starts_with('/') || text.starts_with('\\') || text.find('\0') != text.npos)
        return true;
    // Whole components are compared, so "a/../b" is caught and "a..b" passes. MakePath comes first
    // so that "a\..\b" falls into components too.
    const std::filesystem::path path = MyPath::MakePath(text);
    return std::ranges::find(path, "..") != path.end();
}

} // namespace

// Both current folders start as the pack's own, so an entry may give a file name without naming a
// folder first.
PatchCommands::PatchCommands(std::shared_ptr<PatchStep> step, std::string packFolder)
    : step(std::move(step)), baseDir(MyPath::MakePathEnsureEndSeparator(std::move(packFolder))), curDirs{baseDir, baseDir},
      copyBuffer(this->step->info->settings.fileCopyChunkSize, '\0')
{
}

Task<> PatchCommands::PatchTaskAsync()
{
    for (;;) {
        const auto type = static_cast<CmdTypes>(co_await GetNumber(1));
        if (type == CmdTypes::AllDone)
            co_return;
        // AllDone has the highest number of the known commands.
        if (type > CmdTypes::AllDone)
            Fail(fmt::format("unknown command {}", static_cast<int>(type)));
        count = static_cast<std::int32_t>(co_await GetNumber(2));
        while (count > 0) {
            // Counted before the work, so that "cnt" in a checksum failure is the number of
            // entries still to come: 2 for the first of 3.
            --count;
            co_await Execute(type);
            co_await step->LetOthersWork();
        }
    }
}

Task<> PatchCommands::Execute(CmdTypes type)
{
    co_await GetPath(FileIndNew, type != CmdTypes::DelFold);
    if (type == CmdTypes::DelFile) {
        std::filesystem::remove(paths[FileIndNew]);
        co_return;
    }
    if (type == CmdTypes::DelFold) {
        MyPath::DeleteDir(curDirs[FileIndNew]);
        // Otherwise GetPath could take the deleted folder for present and not create it again.
        lastDirCreated.clear();
        co_return;
    }
    if (type == CmdTypes::AddFold) {
        // GetPath creates only a folder that the entry itself names; one carried over from an
        // earlier entry may be missing.
        std::filesystem::create_directories(curDirs[FileIndNew]);
        co_return;
    }

    // The order is that of the stream: new path, old path, checksum.
    if (type == CmdTypes::MovFile || type == CmdTypes::DupFile)
        co_await GetPath(FileIndOld, false);
    expCrc = co_await GetNumber(4);
    actCrc = 0;
    if (type == CmdTypes::MovFile) {
        std::filesystem::rename(paths[FileIndOld], paths[FileIndNew]);
        // The bytes of a moved file never pass through Write, so its checksum has to be read from
        // the disk.
        co_await GetFileCrc();
    } else if (type == CmdTypes::DupFile) {
        co_await CmdDupFile();
    } else if (type == CmdTypes::PatFile1) {
        co_await CmdPatFile1();
    } else if (type == CmdTypes::PatFile2) {
        co_await CmdPatFile2();
    } else {
        co_await CmdAddFile();
    }
    // Lets go of both files before the next entry, which may rename, delete or open them.
    oldFile.reset();
    newFile.reset();
    if (step->info->settings.crcCheckFile && expCrc != actCrc)
        Fail(fmt::format("crcFile exp=0x{:08x} act=0x{:08x} typ={} cnt={} f0={} f1={}", expCrc, actCrc, EnumHelper::EnumName(type), count,
                         filenames[FileIndNew], filenames[FileIndOld]));
}

Task<> PatchCommands::CmdDupFile()
{
    oldFile.emplace(paths[FileIndOld], PatchFile::Use::Read);
    newFile.emplace(paths[FileIndNew], PatchFile::Use::CreateNew);
    co_await CopyBytes(oldFile->GetSize());
}

Task<> PatchCommands::CmdPatFile1()
{
    // Counts the bytes of the delta still to be read, not those written. A data command with 16
    // bytes takes 1 + 8 + 16 = 25; a copy takes 1 + 8 + 8 = 17, however much it copies.
    std::int64_t left = co_await GetLength(4) - static_cast<std::int64_t>(PatchDelta::metadataSize);
    if (left < 0)
        Fail("a delta is too short");
    co_await GetBytes(PatchDelta::metadataSize);
    // Copies may refer to any place in the old file, so that has to stay unchanged until the new
    // one is complete. Only the rename at the end replaces it, and a delta of the wrong length
    // never gets there.
    const std::string temporary = MyPath::MakeAbsPath(curDirs[FileIndNew], "_tmp_.zub");
    oldFile.emplace(paths[FileIndNew], PatchFile::Use::Read);
    newFile.emplace(temporary, PatchFile::Use::Create);
    while (left > 0) {
        const std::uint32_t command = co_await GetNumber(1);
        --left;
        if (command == PatchDelta::copy) {
            oldFile->Seek(co_await GetLength(8));
            const std::int64_t length = co_await GetLength(8);
            left -= 16;
            co_await CopyBytes(length);
        } else if (command == PatchDelta::data) {
            const std::int64_t length = co_await GetLength(8);
            left -= 8 + length;
            co_await WriteBytes(length);
        }
    }
    if (left < 0)
        Fail("a delta is longer than it says");
    std::filesystem::rename(temporary, paths[FileIndNew]);
}

Task<> PatchCommands::CmdPatFile2()
{
    newFile.emplace(paths[FileIndNew], PatchFile::Use::Change);
    std::int64_t left = co_await GetLength(4);
    while (left > 0) {
        newFile->Seek(co_await GetLength(4));
        // The length is stored less one: 0 to 65535 stand for 1 to 65536 bytes. The 6 below are
        // the offset and this field.
        const std::int64_t length = 1 + co_await GetLength(2);
        left -= 6 + length;
        co_await WriteBytes(length);
    }
    if (left < 0)
        Fail("a change is longer than it says");
    // Write has seen only the changed parts, but the checksum is that of the whole file.
    co_await GetFileCrc();
}

Task<> PatchCommands::CmdAddFile()
{
    newFile.emplace(paths[FileIndNew], PatchFile::Use::Create);
    co_await WriteBytes(co_await GetLength(4));
}

Task<std::string> PatchCommands::GetBytes(std::size_t size)
{
    std::string bytes;
    // A field may be spread over several arrivals: if 3 of 4 bytes are queued, they are taken, and
    // the last is waited for.
    while (bytes.size() < size) {
        const std::string_view queued = step->bufPatch.GetQueued().substr(0, size - bytes.size());
        bytes += queued;
        if (queued.empty())
            co_await WaitForInput();
        else
            Take(queued.size());
    }
    co_return bytes;
}

Task<std::uint32_t> PatchCommands::GetNumber(std::size_t size)
{
    const std::string bytes = co_await GetBytes(size);
    std::uint32_t number = 0;
    // The bytes fill number from its front, so on a little-endian machine 02 01 gives 0x0102,
    // which is 258. Of an eight-byte field the first four count; the others are taken from the
    // stream all the same.
    std::memcpy(&number, bytes.data(), std::min(size, sizeof number));
    co_return number;
}

Task<std::int64_t> PatchCommands::GetLength(std::size_t size)
{
    const auto length = static_cast<std::int32_t>(co_await GetNumber(size));
    // Four bytes from 0x80000000 upwards come out negative and are refused; a two-byte length
    // can't.
    if (length < 0)
        Fail("a length is negative");
    co_return length;
}

// Reads names until one of a file ends the path. The top bit of the word marks a folder, and the
// other 15 give the length in bytes: 0x8006 announces a folder of three UTF-16 units, 0x0008 a
// file name of four. Commands on folders need that closing name too, though it may be empty.
Task<> PatchCommands::GetPath(FileInd which, bool mkDir)
{
    constexpr std::uint32_t isFolder = 0x8000;
    for (;;) {
        const std::uint32_t word = co_await GetNumber(2);
        const std::string bytes = co_await GetBytes(word & ~isFolder);
        std::u16string units(bytes.size() / 2, u'\0');
        // Has to come before the memcpy: 5 bytes give 2 units, which hold only 4.
        if (bytes.size() % 2 != 0)
            Fail("half a character is left in a path");
        std::memcpy(units.data(), bytes.data(), bytes.size());
        std::string text = ToUtf8(units);
        if (LeadsOutside(text))
            Fail("a path leads out of the pack: " + text);
        if (!(word & isFolder)) {
            paths[which] = MyPath::MakeAbsPath(curDirs[which], text);
            filenames[which] = std::move(text);
            co_return;
        }
        // Folders are seen from the pack's folder, not from the current one: "a" and then "b"
        // leads to "b", not to "a/b".
        curDirs[which] = MyPath::MakeAbsPath(baseDir, text);
        if (mkDir && curDirs[which] != lastDirCreated) {
            std::filesystem::create_directories(curDirs[which]);
            lastDirCreated = curDirs[which];
        }
    }
}

Task<> PatchCommands::CopyBytes(std::int64_t length)
{
    while (length > 0) {
        const std::span<char> chunk = std::span(copyBuffer).first(std::min<std::size_t>(length, copyBuffer.size()));
        if (oldFile->Read(chunk) < chunk.size())
            Fail("a copy goes beyond the end of the old file");
        Write({chunk.data(), chunk.size()});
        length -= std::ssize(chunk);
        co_await step->LetOthersWork();
    }
}

Task<> PatchCommands::WriteBytes(std::int64_t length)
{
    while (length > 0) {
        // The limit gives others their turn even when a great deal is queued.
        const std::size_t most = std::min<std::size_t>(length, step->info->settings.fileCopyChunkSize);
        const std::string_view queued = step->bufPatch.GetQueued().substr(0, most);
        if (queued.empty()) {
            co_await WaitForInput();
            continue;
        }
        // Written straight from the queue, and therefore before Take removes these bytes from it.
        Write(queued);
        length -= std::ssize(queued);
        Take(queued.size());
        co_await step->LetOthersWork();
    }
}

void PatchCommands::Write(std::string_view bytes)
{
    newFile->Write(bytes);
    if (step->info->settings.crcCheckFile)
        actCrc = PatchCommon::Crc32(bytes, actCrc);
}

Task<> PatchCommands::GetFileCrc()
{
    if (!step->info->settings.crcCheckFile)
        co_return;
    // Starts anew, because CmdPatFile2 has already run its changes through actCrc.
    actCrc = 0;
    oldFile.emplace(paths[FileIndNew], PatchFile::Use::Read);
    while (const std::size_t length = oldFile->Read(copyBuffer)) {
        actCrc = PatchCommon::Crc32(std::string_view(copyBuffer).substr(0, length), actCrc);
        co_await step->LetOthersWork();
    }
}

EndOfFrame PatchCommands::WaitForInput() const
{
    // The callers have found the queue empty, so once the input is over, waiting would never end.
    if (isInputOver)
        Fail("the commands end before AllDone");
    return PatchStep::WaitForOthers();
}

void PatchCommands::Take(std::size_t length)
{
    step->bufPatch.Dequeue(length);
    // Progress counts bytes of the patch that are used up, so copying from an old file doesn't
    // advance it.
    step->Report(&PatchProgress::patch, length);
}
