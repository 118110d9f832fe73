// FileChanges.h: files of the server that change together, as a present leaves one player and reaches another.
#pragma once

#include <filesystem>
#include <string>

#include "engine/Map.h"
#include "engine/Reflect.h"

struct FileChanges {
    REFLECTED(FileChanges)

    Map<std::string, std::string> written; ///< their whole texts, by their paths within the server's folder
    std::vector<std::string> removed;

    bool IsEmpty() const { return written.empty() && removed.empty(); }
    /// They are on the disk when the function returns. A crash at any moment leaves all of them or none, once Finish was called.
    void Keep(const std::filesystem::path& folder) const;
    /// Ends what a crash has interrupted. Another server may use the folder at the same time.
    static void Finish(const std::filesystem::path& folder);

private:
    void Apply(const std::filesystem::path& folder) const;
};
