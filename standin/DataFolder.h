// DataFolder.h: the data files that the stand-in server sends.
#pragma once

#include <filesystem>
#include <optional>
#include <set>
#include <string>

/// Sees the folder as it was when this was made. A text file that ends in ".wad" names the members of a data pack, one a line: what is
/// sent under its name is the pack, and its members are sent in no other way.
class DataFolder
{
public:
    explicit DataFolder(std::filesystem::path folder);

    /// With "/" between folders.
    const std::set<std::string>& GetNames() const { return names; }
    /// Nothing unless it is one of the names. Texts that nobody has translated yet are in English.
    std::optional<std::string> Read(const std::string& name) const;

private:
    std::filesystem::path folder;
    std::set<std::string> names;
};
