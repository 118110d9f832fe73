#include "engine/Files.h"

#include <cerrno>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace
{

[[noreturn]] void Fail(const char* what, const std::filesystem::path& path)
{
    throw std::filesystem::filesystem_error(what, path, std::error_code(errno, std::generic_category()));
}

class OpenFile
{
public:
    OpenFile(const std::filesystem::path& path, int flags) : number(open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
    ~OpenFile()
    {
        if (number != -1)
            close(number);
    }
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;

    operator int() const { return number; }

private:
    int number;
};

/// Waits until the file, or a folder's list of names, is on the disk.
void Flush(int file, const std::filesystem::path& path)
{
    if (fsync(file) != 0)
        Fail("can't flush", path);
}

void Write(const std::filesystem::path& path, std::string_view content)
{
    const OpenFile file(path, O_WRONLY | O_CREAT | O_TRUNC);
    if (file == -1)
        Fail("can't create", path);
    while (!content.empty()) {
        const ssize_t written = write(file, content.data(), content.size());
        if (written == -1)
            Fail("can't write", path);
        content.remove_prefix(written);
    }
    Flush(file, path);
}

} // namespace

std::optional<std::string> Files::Read(const std::filesystem::path& path)
{
    const OpenFile file(path, O_RDONLY);
    if (file == -1 && (errno == ENOENT || errno == ENOTDIR))
        return std::nullopt;
    struct stat status;
    if (file == -1 || fstat(file, &status) != 0)
        Fail("can't open", path);

    std::string content(status.st_size, '\0');
    std::size_t length = 0;
    while (length < content.size()) {
        const ssize_t count = read(file, content.data() + length, content.size() - length);
        if (count == -1)
            Fail("can't read", path);
        if (count == 0)
            break; // Somebody has shortened it.
        length += count;
    }
    content.resize(length);
    return content;
}

void Files::Replace(const std::filesystem::path& path, std::string_view content)
{
    const std::filesystem::path folder = path.has_parent_path() ? path.parent_path() : ".";
    std::filesystem::create_directories(folder);

    std::filesystem::path beside = path;
    beside += ".new";
    try {
        Write(beside, content);
        std::filesystem::rename(beside, path);
    } catch (...) {
        unlink(beside.c_str()); // It may be what filled the disk.
        throw;
    }
    if (const OpenFile list(folder, O_RDONLY | O_DIRECTORY); list != -1)
        Flush(list, folder);
}
