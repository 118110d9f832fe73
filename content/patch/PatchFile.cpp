/*
 * Wraps a POSIX file descriptor, which the constructor opens and the destructor closes. Read,
 * Write and Seek share the one position that the system keeps for it, so each goes on where the
 * last one stopped. Failed calls end in Fail, which throws with the path and errno.
 */
#include "content/patch/PatchFile.h"

#include <cerrno>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace
{

int GetFlags(PatchFile::Use use)
{
    switch (use) {
    case PatchFile::Use::Read:
        return O_RDONLY;
    case PatchFile::Use::Create:
        return O_WRONLY | O_CREAT | O_TRUNC;
    case PatchFile::Use::CreateNew:
        return O_WRONLY | O_CREAT | O_EXCL;
    case PatchFile::Use::Change:
        return O_WRONLY;
    }
    throw std::invalid_argument("PatchFile");
}

} // namespace

// The path is declared before number and so is ready when open needs it. If this throws, the
// destructor doesn't run and nothing is closed.
PatchFile::PatchFile(std::string name, Use use) : path(std::move(name)), number(open(path.c_str(), GetFlags(use) | O_CLOEXEC, 0644))
{
    if (number == -1)
        Fail("can't open");
}

PatchFile::~PatchFile()
{
    close(number);
}

std::int64_t PatchFile::GetSize() const
{
    struct stat status;
    if (fstat(number, &status) != 0)
        Fail("can't look at");
    return status.st_size;
}

std::size_t PatchFile::Read(std::span<char> room) const
{
    std::size_t length = 0;
    // The system may give fewer bytes than asked for; only 0 means the end.
    while (length < room.size()) {
        const ssize_t count = read(number, room.data() + length, room.size() - length);
        if (count == -1)
            Fail("can't read");
        if (count == 0)
            break;
        length += count;
    }
    return length;
}

void PatchFile::Write(std::string_view bytes) const
{
    // Here too a call may take only a part, and the rest is tried again.
    while (!bytes.empty()) {
        const ssize_t written = write(number, bytes.data(), bytes.size());
        if (written == -1)
            Fail("can't write");
        bytes.remove_prefix(written);
    }
}

void PatchFile::Seek(std::int64_t offset) const
{
    if (lseek(number, offset, SEEK_SET) == -1)
        Fail("can't seek in");
}

void PatchFile::Fail(const char* what) const
{
    // Reads errno, so no other call may come between the failure and this one.
    throw std::filesystem::filesystem_error(what, path, std::error_code(errno, std::generic_category()));
}
