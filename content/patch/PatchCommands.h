// PatchCommands.h: turns the installed files of a pack into those of another version, as the commands of a patch say. For these see
// CmdTypes in PatchCommon.h.
#pragma once

#include <optional>

#include "content/patch/PatchFile.h"
#include "content/patch/PatchStep.h"

/// Held by a std::shared_ptr.
class PatchCommands : public std::enable_shared_from_this<PatchCommands>
{
public:
    /// The folder is the pack's. Commands come from bufPatch.
    PatchCommands(std::shared_ptr<PatchStep> step, std::string packFolder);

    /// Ends with AllDone. Throws if anything isn't as it should be; what was done till then stays. They may arrive in any pieces, and in
    /// one window after the other.
    Task<> PatchTaskAsync();
    /// No window comes after this one: who still waits for more fails.
    void EndInput() { isInputOver = true; }

private:
    enum FileInd : std::uint8_t { FileIndNew, FileIndOld, FileIndCnt };

    Task<> Execute(CmdTypes type);
    Task<> CmdDupFile();
    Task<> CmdPatFile1();
    Task<> CmdPatFile2();
    Task<> CmdAddFile();

    Task<std::string> GetBytes(std::size_t size);
    /// Of 1, 2, 4 or 8 bytes, of which the lower four count.
    Task<std::uint32_t> GetNumber(std::size_t size);
    /// A number with sign that must not be negative.
    Task<std::int64_t> GetLength(std::size_t size);
    Task<> GetPath(FileInd which, bool mkDir);

    // Between two files that are open, or from the commands. Checksums are those of what was written.
    Task<> CopyBytes(std::int64_t length);
    Task<> WriteBytes(std::int64_t length);
    Task<> GetFileCrc();
    void Write(std::string_view bytes);

    EndOfFrame WaitForInput() const;
    void Take(std::size_t length);

    const std::shared_ptr<PatchStep> step;
    const std::string baseDir;
    std::string curDirs[FileIndCnt];
    std::string filenames[FileIndCnt];
    std::string paths[FileIndCnt]; ///< of both together
    std::string lastDirCreated;
    std::optional<PatchFile> oldFile;
    std::optional<PatchFile> newFile;
    std::string copyBuffer;
    std::int32_t count = 0; ///< items of the command that are still to come
    std::uint32_t expCrc = 0;
    std::uint32_t actCrc = 0;
    bool isInputOver = false;
};
