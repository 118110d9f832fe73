// DownloadObb.h: the file that the store delivers beside the package. Builds that use one wait for it before they boot.
#pragma once

#include <filesystem>

#include "engine/Task.h"

class ExpansionStore;

class DownloadObb
{
public:
    /// Ends when the file is there, or at once if this build has none. If it can't be had, the player is told and can try again.
    static Task<> DownloadObb_Async();

private:
    /// That of this version.
    static std::filesystem::path GetMainFile(const ExpansionStore& store);
    static void DeleteOldFiles(const ExpansionStore& store);
};
