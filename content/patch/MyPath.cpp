/*
 * Rewrites paths and addresses as mere text, without looking at the disk, and deletes folders with
 * their content. MakePathEnsureEndSeparator and MakeAbsPath build on MakePath, so their separators
 * agree. DeleteDir turns away a few targets and leaves the others to DeleteFolder, which calls
 * itself for the folders below.
 */
#include "content/patch/MyPath.h"

#include <filesystem>

#include <strings.h>

#include "engine/Log.h"

namespace
{

bool BeginsWith(std::string_view url, std::string_view protocol)
{
    return url.size() >= protocol.size() && strncasecmp(url.data(), protocol.data(), protocol.size()) == 0;
}

void DeleteFolder(const std::filesystem::path& folder)
{
    try {
        // Without these rights the owner could neither list the folder nor remove anything from
        // it.
        std::filesystem::permissions(folder, std::filesystem::perms::owner_all, std::filesystem::perm_options::add);
        for (const auto& entry : std::filesystem::directory_iterator(folder)) {
            std::error_code error;
            // is_directory follows links, so a link to a folder has to be told apart: the link is
            // removed, and its target stays.
            if (entry.is_directory() && !entry.is_symlink())
                DeleteFolder(entry.path());
            else if (std::filesystem::remove(entry.path(), error); error)
                Log::Warning(fmt::format("[pta] DelDir1 {} {} {}", folder.string(), entry.path().string(), error.message()));
        }
        // If something below couldn't be deleted, the loop went on with the rest, but the folder
        // isn't empty now; this throws, and each folder above logs its own failure in turn.
        std::filesystem::remove(folder);
    } catch (const std::filesystem::filesystem_error& error) {
        Log::Warning(fmt::format("[pta] DelDir2 {} {}", folder.string(), error.what()));
    }
}

} // namespace

std::string MyPath::MakePath(std::string path)
{
    std::size_t from = 0;
    if (path.starts_with(R"(\\)")) {
        // In "\\server\share\a" the name ends at index 8, so replacing starts at 9 and the
        // backslash before "share" stays.
        const std::size_t nameEnd = path.find('\\', 2);
        from = nameEnd == path.npos ? 2 : nameEnd + 1;
    }
    std::replace(path.begin() + static_cast<std::ptrdiff_t>(from), path.end(), '\\', '/');
    return path;
}

std::string MyPath::MakePathEnsureEndSeparator(std::string path)
{
    path = MakePath(std::move(path));
    // MakePath can leave a backslash at the end, as in "\\server\".
    if (!path.empty() && !path.ends_with('/') && !path.ends_with('\\'))
        path += '/';
    return path;
}

std::string MyPath::MakeAbsPath(std::string rootPath, std::string_view path)
{
    const bool isAbsolute = path.starts_with('/') || path.starts_with('\\');
    return MakePath((isAbsolute ? "" : MakePathEnsureEndSeparator(std::move(rootPath))).append(path));
}

bool MyPath::IsPlainName(std::string_view name)
{
    // The length of 3 is given because the zero would otherwise end the list of characters.
    return !name.empty() && name != "." && name != ".." && name.find_first_of(std::string_view("/\\\0", 3)) == name.npos;
}

bool MyPath::UsesHttpProtocol(std::string_view url)
{
    return BeginsWith(url, "https://") || BeginsWith(url, "http://");
}

std::string MyPath::StripFileProtocol(std::string_view url)
{
    constexpr std::string_view protocol = "file://";
    if (BeginsWith(url, protocol)) {
        url.remove_prefix(protocol.size());
        if (url.size() > 2 && url[0] == '/' && url[2] == ':') // "/C:/a", which isn't below the root.
            url.remove_prefix(1);
    }
    return std::string(url);
}

void MyPath::DeleteDir(const std::string& dirName)
{
    // "a/.." becomes "." here, which the comparison below then catches.
    const std::filesystem::path folder = std::filesystem::path(dirName).lexically_normal();
    std::error_code error;
    if (!dirName.empty() && dirName != "\\" && folder != "." && folder != "/" && std::filesystem::is_directory(folder, error))
        DeleteFolder(folder);
}
