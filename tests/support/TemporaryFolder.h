// TemporaryFolder.h: a folder of a test's own, deleted at its end.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

#include "engine/Files.h"

class TemporaryFolder
{
public:
    TemporaryFolder()
    {
        std::string name = std::filesystem::temp_directory_path() / "test-XXXXXX";
        if (!mkdtemp(name.data()))
            throw std::runtime_error("can't make " + name);
        path = name;
    }
    ~TemporaryFolder() { std::filesystem::remove_all(path); }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    std::filesystem::path path;
};

/// One that takes the place of the program's persistent folder meanwhile.
class TemporaryPersistentFolder : public TemporaryFolder
{
public:
    TemporaryPersistentFolder() : earlier(std::exchange(Files::persistentFolder, path)) {}
    ~TemporaryPersistentFolder() { Files::persistentFolder = earlier; }

private:
    std::filesystem::path earlier;
};
