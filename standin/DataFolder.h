// DataFolder.h: the data files that the stand-in server sends.
#pragma once

#include <filesystem>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "core/UnixTime.h"

/// Layouts of offers are there, too: the build makes them of templates beside the folder, "built/templates/offers/OfferPanel.json" for
/// "Common/UI/Layouts/OfferPanel.json".
///
/// Sees the folder as it was when this was made. A text file that ends in ".wad" names the members of a data pack, one a line: what is
/// sent under its name is the pack, and its members are sent in no other way.
class DataFolder
{
public:
    /// The times that its files name are as seen from the start, or from when something last returned: see DataTimes.h.
    DataFolder(std::filesystem::path folder, DateTime start, DateTime now);

    /// With "/" between folders.
    const std::set<std::string>& GetNames() const { return names; }
    /// Nothing unless it is one of the names. Texts that nobody has translated yet are in English.
    std::optional<std::string> Read(const std::string& name) const;

private:
    std::filesystem::path GetBuiltLayouts() const { return folder.parent_path() / "built/templates/offers"; }
    std::optional<std::string> ReadFile(const std::filesystem::path& path) const;
    /// The size of the archive, then the archive as a Zstandard frame. The client knows the folder of the members.
    std::string MakePack(const std::vector<std::string>& members) const;

    std::filesystem::path folder;
    DateTime start;
    DateTime now;
    std::set<std::string> names;
};
