/*
 * Reads, replaces and flushes whole files by POSIX calls. New content goes into a file with an
 * unfinished name in the same folder, which then takes the real name by a rename, so a reader
 * meets the old content or the new one, not a mixture. Replace also waits for the disk, first for
 * the content and after the rename for the folder's list. ReplaceInCache leaves out both waits,
 * and a Flush of the folder can make up for them. What a crash leaves under unfinished names is
 * for DeleteUnfinished.
 */
#include "engine/Files.h"

#include <atomic>
#include <cerrno>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace
{

// Takes the reason from errno, so nothing that may change errno can stand between the failed call
// and this one.
[[noreturn]] void Fail(const char* what, const std::filesystem::path& path)
{
    throw std::filesystem::filesystem_error(what, path, std::error_code(errno, std::generic_category()));
}

// Holds a file number for a scope, so that a throw closes it too. Failing to open doesn't throw:
// whoever makes one compares it with -1 and can still read errno.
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

/// A new file in the folder. Other threads, and a second running program, get other names.
std::filesystem::path FindFreeName(const std::filesystem::path& folder)
{
    static std::atomic<int> count = 0;
    return folder / fmt::format("{}{}-{}", Files::unfinishedPrefix, getpid(), ++count);
}

void Write(const std::filesystem::path& path, std::string_view content, bool flush)
{
    const OpenFile file(path, O_WRONLY | O_CREAT | O_TRUNC);
    if (file == -1)
        Fail("can't create", path);
    // The system may take only a part: if it takes 4 of 10 bytes, the next round goes on with the
    // other 6.
    while (!content.empty()) {
        const ssize_t written = write(file, content.data(), content.size());
        if (written == -1)
            Fail("can't write", path);
        content.remove_prefix(written);
    }
    // Before the rename, or a crash of the system could leave the real name on content that never
    // reached the disk.
    if (flush)
        Flush(file, path);
}

/// Returns the folder in which the file is.
std::filesystem::path WriteAndRename(const std::filesystem::path& path, std::string_view content, bool flush)
{
    if (path.filename().string().starts_with(Files::unfinishedPrefix)) {
        // No system call has failed here, so the reason is set by hand for Fail.
        errno = EINVAL;
        Fail("can't write under a name for unfinished files", path);
    }
    std::filesystem::path folder = path.has_parent_path() ? path.parent_path() : ".";
    std::filesystem::create_directories(folder);

    // In the same folder, since a rename can't reach another file system.
    const std::filesystem::path unfinished = FindFreeName(folder);
    try {
        Write(unfinished, content, flush);
        std::filesystem::rename(unfinished, path);
    } catch (...) {
        unlink(unfinished.c_str()); // It may be what filled the disk.
        throw;
    }
    return folder;
}

} // namespace

std::optional<std::string> Files::Read(const std::filesystem::path& path)
{
    const OpenFile file(path, O_RDONLY);
    if (file == -1 && (errno == ENOENT || errno == ENOTDIR || errno == ENAMETOOLONG))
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
    const std::filesystem::path folder = WriteAndRename(path, content, true);
    if (const OpenFile list(folder, O_RDONLY | O_DIRECTORY); list != -1)
        ::Flush(list, folder);
}

void Files::ReplaceInCache(const std::filesystem::path& path, std::string_view content)
{
    WriteAndRename(path, content, false);
}

void Files::Flush(const std::filesystem::path& folder)
{
    const OpenFile list(folder, O_RDONLY | O_DIRECTORY);
    if (list == -1 || syncfs(list) != 0) // The whole disk at once takes hardly longer than one file.
        Fail("can't flush", folder);
}

void Files::DeleteUnfinished(const std::filesystem::path& folder)
{
    std::error_code error; // What can't be looked at or deleted stays.
    // Collected first, since it is unspecified whether a walk notices what is deleted during it.
    std::vector<std::filesystem::path> found;
    for (std::filesystem::recursive_directory_iterator entry(folder, std::filesystem::directory_options::skip_permission_denied, error),
         end;
         entry != end; entry.increment(error))
        if (entry->path().filename().string().starts_with(unfinishedPrefix))
            found.push_back(entry->path());
    for (const std::filesystem::path& path : found)
        std::filesystem::remove(path, error);
}
