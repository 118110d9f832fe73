#include "standin/DataFolder.h"

#include <sstream>

#include <zstd.h>

#include "data/LittleEndian.h"
#include "engine/Files.h"

namespace
{

bool IsPack(std::string_view name)
{
    return name.ends_with(".wad");
}

std::vector<std::string> ReadMembers(const std::filesystem::path& pack)
{
    std::istringstream list(Files::Read(pack).value_or(""));
    return {std::istream_iterator<std::string>(list), {}};
}

void AppendNumber(std::string& archive, std::size_t number)
{
    char bytes[4];
    WriteUint32(bytes, static_cast<std::uint32_t>(number));
    archive.append(bytes, sizeof bytes);
}

/// Seven bits in each byte, the lowest first.
void AppendShortNumber(std::string& archive, std::size_t number)
{
    for (; number >= 0x80; number >>= 7)
        archive += static_cast<char>(number | 0x80);
    archive += static_cast<char>(number);
}

/// The size of the archive, then the archive as a Zstandard frame. The client knows the folder of the members.
std::string MakePack(const std::filesystem::path& folder, const std::vector<std::string>& members)
{
    std::string archive;
    AppendNumber(archive, members.size());
    for (const std::filesystem::path member : members) {
        const std::optional<std::string> content = Files::Read(folder / member);
        if (!content)
            throw std::runtime_error(fmt::format("A data pack has a member that isn't there: {}", member.string()));
        const std::string name = member.filename();
        AppendShortNumber(archive, name.size());
        archive += name;
        AppendNumber(archive, content->size());
        archive += *content;
    }
    std::string pack;
    AppendNumber(pack, archive.size());
    const std::size_t start = pack.size();
    pack.resize(start + ZSTD_compressBound(archive.size()));
    pack.resize(start + ZSTD_compress(pack.data() + start, pack.size() - start, archive.data(), archive.size(), ZSTD_CLEVEL_DEFAULT));
    return pack;
}

} // namespace

DataFolder::DataFolder(std::filesystem::path path) : folder(std::move(path))
{
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.is_regular_file())
            names.insert(file.path().lexically_relative(folder).generic_string());
    for (const std::string& name : std::set(names))
        if (IsPack(name))
            for (const std::string& member : ReadMembers(folder / name))
                names.erase(member);
}

std::optional<std::string> DataFolder::Read(const std::string& name) const
{
    if (!names.contains(name))
        return std::nullopt;
    return IsPack(name) ? MakePack(folder, ReadMembers(folder / name)) : Files::Read(folder / name);
}
