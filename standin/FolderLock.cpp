/*
 * Holds an exclusive lock on a folder from constructor to destructor, waiting while another has
 * it.
 */
#include "standin/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

FolderLock::FolderLock(const std::filesystem::path& folder) : file(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC))
{
    if (file == -1 || flock(file, LOCK_EX) != 0) {
        // Taken before close, which may change errno.
        const std::error_code error(errno, std::generic_category());
        if (file != -1)
            close(file);
        throw std::filesystem::filesystem_error("can't lock", folder, error);
    }
}

FolderLock::~FolderLock()
{
    // Also gives up the lock.
    close(file);
}
