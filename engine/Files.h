// Files.h: whole files, and the folders in which the program keeps them.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

/// Contents are bytes; a text is one of UTF-8. Other failures than those named throw std::filesystem::filesystem_error.
class Files
{
public:
    /// Nothing if there is no such file.
    static std::optional<std::string> Read(const std::filesystem::path& path);

    /// Writes the whole file, in a folder that is made if need be. A crash at any moment leaves the earlier content or the new one.
    static void Replace(const std::filesystem::path& path, std::string_view content);
    /// The same without waiting for the disk, in less than half the time: for caches whose files tell whether they are whole, and for many
    /// files that Flush puts on the disk together. A crash of the program still leaves one of the two contents, but should the system
    /// itself end before it has written the file, that may be empty or cut off.
    static void ReplaceInCache(const std::filesystem::path& path, std::string_view content);
    /// Waits until all that was written in the folder and below it is on the disk.
    static void Flush(const std::filesystem::path& folder);

    /// A file that is being replaced lies beside itself under such a name until it is whole. No other file can be written under one.
    static constexpr std::string_view unfinishedPrefix = ".unfinished-";
    /// Deletes those that a crash has left in the folder and below it. The program does it when it begins.
    static void DeleteUnfinished(const std::filesystem::path& folder);

    /// Where the program may write. It stays between runs; Main and tests set it.
    static inline std::filesystem::path persistentFolder;
    /// What was installed with the program, to be read only.
    static inline std::filesystem::path packageFolder;
};
