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

/// One that takes the place of a folder of the program meanwhile.
template<std::filesystem::path& replaced>
class TemporaryInPlaceOf : public TemporaryFolder
{
public:
    TemporaryInPlaceOf() : earlier(std::exchange(replaced, path)) {}
    ~TemporaryInPlaceOf() { replaced = earlier; }

private:
    std::filesystem::path earlier;
};
using TemporaryPersistentFolder = TemporaryInPlaceOf<Files::persistentFolder>;
using TemporaryPackageFolder = TemporaryInPlaceOf<Files::packageFolder>;
