// PatchFile.h: a file that is read or written piece by piece. Whole files: see engine/Files.h.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

/// Whatever fails throws std::filesystem::filesystem_error.
class PatchFile
{
public:
    enum class Use {
        Read,
        Create,    ///< or empty it, and write
        CreateNew, ///< only if it isn't there
        Change     ///< write into what is there
    };
    PatchFile(std::string name, Use use);
    ~PatchFile();
    PatchFile(const PatchFile&) = delete;
    PatchFile& operator=(const PatchFile&) = delete;

    std::int64_t GetSize() const;
    /// How many bytes came: fewer than there is room for only at the end of the file.
    std::size_t Read(std::span<char> room) const;
    void Write(std::string_view bytes) const;
    /// From the beginning, for the next Read or Write.
    void Seek(std::int64_t offset) const;

private:
    [[noreturn]] void Fail(const char* what) const;

    std::string path;
    int number;
};
