// DataFileServices.h: data files that are installed with the program and then used, and replaced, in the persistent folder.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/Reflect.h"
#include "engine/Task.h"

/// An entry of a list of files to copy.
struct ManifestFile {
    REFLECTED(ManifestFile)

    std::string p;      ///< the file in the package folder
    std::string d;      ///< the folder for it in the persistent folder
    std::int32_t l = 0; ///< its length
};

class DataFileServices
{
public:
    /// The file of a path or a "file://" address. Nothing if it can't be read.
    static Task<std::optional<std::string>> ReadAllBytesAsync(std::string path);

    /// Copies what a manifest of the package lists, a file in each frame. The first failure ends the task; files copied before it stay.
    static Task<> DeployFromStreamingAssets(std::string manifestPath);

    /// Whether the files of exactly this version were copied. Each project remembers its own.
    static bool CheckStreamingAssetsCacheContentVersion(std::string_view project, std::string_view version);
    static void WriteStreamingAssetsCacheContentVersion(std::string_view project, std::string_view version);
};
