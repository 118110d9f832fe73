/*
 * Packs files into one archive that ends with a CRC32 of the bytes before it, and opens such
 * archives again. The constructor reads the whole file into memory, checks the sum and indexes the
 * members by path. Lookups then hand out views into that memory.
 */
#include "content/AssetBundle.h"

#include <stdexcept>

#include "content/patch/PatchCommon.h"
#include "core/StringHelper.h"
#include "data/Archive.h"
#include "data/LittleEndian.h"
#include "engine/Files.h"

namespace
{

std::string Read(const std::filesystem::path& file)
{
    std::optional<std::string> content = Files::Read(file);
    // Exactly std::runtime_error, as for a damaged bundle: AssetBundleRef compares the type to
    // tell these from problems that may pass.
    return content ? *std::move(content) : throw std::runtime_error("There is no such file.");
}

/// The last bytes of a bundle: the checksum of all others.
constexpr std::size_t checksumSize = sizeof(std::uint32_t);

} // namespace

std::string AssetBundle::Write(const std::map<std::string, std::string>& files)
{
    std::string bundle = WriteArchive(files);
    char checksum[checksumSize];
    WriteUint32(checksum, PatchCommon::Crc32(bundle));
    return bundle.append(checksum, checksumSize);
}

AssetBundle::AssetBundle(const std::filesystem::path& file) : data(Read(file))
{
    // A file of 3 bytes gives 3 - 3 = 0 and is refused, where 3 - 4 would wrap around.
    const std::size_t size = data.size() - std::min(data.size(), checksumSize);
    if (size == 0 || ReadUint32(data.data() + size) != PatchCommon::Crc32(std::string_view(data).substr(0, size)))
        throw std::runtime_error("The bundle is damaged.");
    for (const ArchiveMember& member : ReadArchive(data)) {
        // Of paths that differ only in case the last one stays.
        files[StringHelper::ToLower(member.path)] = {std::string(member.path), member.content};
        hasScenes |= member.path.starts_with("scenes/");
    }
}

std::string AssetBundle::FindPath(std::string_view name) const
{
    const auto found = files.find(StringHelper::ToLower(name));
    return found == files.end() ? "" : found->second.path;
}

std::optional<std::string_view> AssetBundle::GetFile(const std::string& path) const
{
    const auto found = files.find(StringHelper::ToLower(path));
    // The index ignores case, but this lookup doesn't: if the bundle has "ui/a.png", "UI/a.png"
    // gets nothing.
    return found == files.end() || found->second.path != path ? std::nullopt : std::optional(found->second.content);
}
