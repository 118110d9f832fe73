// FolderLock.h: lets one server at a time change a folder.
#pragma once

#include <filesystem>

/// While one server has it, others wait. A crash gives it back.
class FolderLock
{
public:
    explicit FolderLock(const std::filesystem::path& folder);
    FolderLock(const FolderLock&) = delete;
    ~FolderLock();

private:
    const int file;
};
