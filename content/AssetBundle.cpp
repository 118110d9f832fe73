#include "content/AssetBundle.h"

#include <stdexcept>

#include "core/StringHelper.h"
#include "data/Archive.h"
#include "engine/Files.h"

namespace
{

std::string Read(const std::filesystem::path& file)
{
    std::optional<std::string> content = Files::Read(file);
    return content ? *std::move(content) : throw std::runtime_error("There is no such file.");
}

} // namespace

AssetBundle::AssetBundle(const std::filesystem::path& file) : data(Read(file))
{
    for (const ArchiveMember& member : ReadArchive(data)) {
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
    return found == files.end() || found->second.path != path ? std::nullopt : std::optional(found->second.content);
}
