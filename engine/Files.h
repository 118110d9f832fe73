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

    /// Where the program may write. It stays between runs; Main and tests set it.
    static inline std::filesystem::path persistentFolder;
    /// What was installed with the program, to be read only.
    static inline std::filesystem::path packageFolder;
};
