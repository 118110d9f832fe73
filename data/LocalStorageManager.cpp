/*
 * Keeps content on the device as files in folders below one storage root. Reads and writes find
 * their file through FullPath, which turns an address into a path. The cache calls put 32
 * characters of a hash in front of the data, so that a copy can later be compared with the hash
 * that is wanted. They report failures in their results, while ReadFile and WriteFile let
 * exceptions through. OnCreate clears old folders and relies on the cache folder's name being set
 * by then.
 */
#include "data/LocalStorageManager.h"

#include "core/Hashes.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"

namespace
{

constexpr std::size_t hashSize = 32;
/// In bytes. Disks take 255, of which a file that is being written needs some for its prefix.
constexpr std::size_t longestName = 255 - Files::unfinishedPrefix.size();

/// Of a name that is too long a part, and a hash by which it differs from others.
std::string MakeFileName(std::string_view name)
{
    // The hash is taken of the whole name, so two long names that share their first 200 bytes
    // still get different files.
    return name.size() <= longestName ? std::string(name) : fmt::format("{}-{}", name.substr(0, 200), MD5Digits(name));
}

std::filesystem::path StorageRoot()
{
    return Files::persistentFolder / "StorageRoot";
}

template<class Predicate>
void DeleteEntries(const std::filesystem::path& folder, Predicate predicate)
{
    std::error_code error; // Most often there is no such folder.
    // The paths are gathered before anything is deleted, as the standard leaves open whether an
    // iterator sees changes made to its folder meanwhile.
    std::vector<std::filesystem::path> chosen;
    for (const std::filesystem::directory_entry& entry : std::filesystem::directory_iterator(folder, error))
        if (predicate(entry, entry.path().filename().string()))
            chosen.push_back(entry.path());
    for (const std::filesystem::path& path : chosen) {
        // An entry that can't be deleted is logged, and the others still get their turn.
        std::filesystem::remove_all(path, error);
        if (error)
            Log::Warning(fmt::format("can't delete {}: {}", path.string(), error.message()));
    }
}

} // namespace

std::filesystem::path LocalStorageManager::FullPath(std::string_view filename, std::string_view folder)
{
    std::filesystem::path path = StorageRoot() / folder;
    while (!filename.empty()) {
        const std::string_view part = filename.substr(0, filename.find_first_of("/\\"));
        // The last part has no separator behind it, so size + 1 would be more than is left, which
        // remove_prefix doesn't allow.
        filename.remove_prefix(std::min(part.size() + 1, filename.size()));
        // Such parts are dropped and not resolved: "img//../a.png" becomes img/a.png.
        const bool leadsElsewhere = part.empty() || part == "." || part == "..";
        if (!leadsElsewhere && part != "https:" && !part.ends_with(".com"))
            path /= MakeFileName(part);
    }
    return path;
}

bool LocalStorageManager::FileExists(std::string_view filename, std::string_view folder) const
{
    std::error_code error; // The whole path may be too long for any file.
    return std::filesystem::is_regular_file(FullPath(filename, folder), error);
}

std::optional<std::string> LocalStorageManager::ReadFile(std::string_view filename, std::string_view folder) const
{
    return Files::Read(FullPath(filename, folder));
}

Texture2D* LocalStorageManager::ReadTexture(std::string_view filename, std::string_view folder) const
{
    const std::optional<std::string> content = ReadFile(filename, folder);
    return content ? &World::CreateAsset<Texture2D>(Image::Decode(*content)) : nullptr;
}

void LocalStorageManager::WriteFile(std::string_view filename, std::string_view folder, std::string_view content) const
{
    const std::filesystem::path path = FullPath(filename, folder);
    if (path == FullPath("", folder))
        throw std::invalid_argument(fmt::format("\"{}\" is no name for a file", filename));
    Files::Replace(path, content);
}

std::pair<std::optional<std::string>, std::string> LocalStorageManager::ReadCacheFile(std::string_view filename,
                                                                                      std::string_view hash) const
{
    try {
        std::optional<std::string> content = ReadFile(filename, *cacheFolder);
        // Exactly 32 characters are a whole file, whose data is empty.
        if (!content || content->size() < hashSize)
            return {std::nullopt, fmt::format("{} {}", filename, content ? "is cut off" : "is not in the cache")};
        const std::string found = content->substr(0, hashSize);
        // A wanted hash of fewer than 32 characters never matches, since the stored part always
        // has 32.
        if (found != hash.substr(0, hashSize))
            return {std::nullopt, fmt::format("Hash Mismatch FH : {} SH : {}", found, hash)};
        content->erase(0, hashSize);
        return {std::move(content), "ok"};
    } catch (const std::exception& error) {
        return {std::nullopt, error.what()};
    }
}

bool LocalStorageManager::WriteCacheFile(std::string_view filename, std::string_view hash, std::string_view data) const
{
    try {
        // Nothing in the file marks where the hash ends. With a shorter one, ReadCacheFile would
        // take the first bytes of the data for a part of it.
        if (hash.size() < hashSize)
            throw std::invalid_argument("the hash is too short");
        WriteFile(filename, *cacheFolder, std::string(hash.substr(0, hashSize)).append(data));
        return true;
    } catch (const std::exception& error) {
        Log::Error(fmt::format("[RC] WriteCacheFile exception {} {}", filename, error.what()));
        return false;
    }
}

void LocalStorageManager::OnCreate()
{
    // A folder stays if the cache folder's name occurs anywhere in its own. Files directly below
    // the root stay, too.
    DeleteEntries(StorageRoot(), [](const std::filesystem::directory_entry& entry, const std::string& name) {
        return entry.is_directory() && name.find(*cacheFolder) == name.npos;
    });
}

void LocalStorageManager::DeleteCacheDir() const
{
    DeleteEntries(Files::persistentFolder, [](const std::filesystem::directory_entry& entry, const std::string& name) {
        return entry.is_regular_file() && (name.find("_UI_Skin") != name.npos || name.find("_UI_Layout") != name.npos);
    });
    // Unlike DeleteEntries, this throws if something can't be deleted.
    std::filesystem::remove_all(StorageRoot() / *cacheFolder);
}

#include "data/LocalStorageManager.described.h"
