/*
 * Lists the files that can be sent when it is made, and puts together what is sent anew at each
 * Read. The list takes in built layouts and leaves out what packs contain. Read goes by that list,
 * then either gathers a pack or reads one file; both ways lead through ReadFile, which puts in the
 * times.
 */
#include "standin/DataFolder.h"

#include <sstream>

#include <zstd.h>

#include "data/Archive.h"
#include "data/LittleEndian.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "standin/DataTimes.h"

namespace
{

constexpr std::string_view layouts = "Common/UI/Layouts/";

bool IsPack(std::string_view name)
{
    return name.ends_with(".wad");
}

// Splits at any white space, so a member's name can't contain a space. A missing pack has no
// members.
std::vector<std::string> ReadMembers(const std::filesystem::path& pack)
{
    std::istringstream list(Files::Read(pack).value_or(""));
    return {std::istream_iterator<std::string>(list), {}};
}

/// Texts of another language, with the English ones where nobody has translated them yet.
std::string AddEnglish(const std::string& translated, const std::filesystem::path& english)
{
    try {
        // English comes first and is overwritten key by key, even by an empty translation.
        auto texts = FromJson<Map<std::string, std::string>>(Files::Read(english).value_or("{}"));
        for (auto& [key, text] : FromJson<Map<std::string, std::string>>(translated))
            texts[key] = text;
        return ToJson(texts);
    } catch (const JsonError&) {
        return translated; // The game tells what is wrong with it.
    }
}

} // namespace

DataFolder::DataFolder(std::filesystem::path path, DateTime start, DateTime now) : folder(std::move(path)), start(start), now(now)
{
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.is_regular_file())
            names.insert(file.path().lexically_relative(folder).generic_string());
    if (const auto built = GetBuiltLayouts(); std::filesystem::exists(built))
        for (const auto& file : std::filesystem::directory_iterator(built))
            names.insert(std::string(layouts) + file.path().filename().string());
    // Goes through a copy, as erasing the current name would invalidate the iterator of the set.
    for (const std::string& name : std::set(names))
        if (IsPack(name))
            for (const std::string& member : ReadMembers(folder / name))
                names.erase(member);
}

std::optional<std::string> DataFolder::ReadFile(const std::filesystem::path& path) const
{
    std::optional<std::string> file = Files::Read(folder / path);
    // The folder's own file wins over a built one, which is looked up by its file name alone.
    if (!file && path.generic_string().starts_with(layouts))
        file = Files::Read(GetBuiltLayouts() / path.filename());
    return file ? std::optional(WorkOutTimes(*file, start, now)) : std::nullopt;
}

std::string DataFolder::MakePack(const std::vector<std::string>& members) const
{
    std::map<std::string, std::string> files;
    for (const std::filesystem::path member : members) {
        // Not Read, which refuses members since the constructor took their names away.
        std::optional<std::string> content = ReadFile(member);
        if (!content)
            throw std::runtime_error(fmt::format("A data pack has a member that isn't there: {}", member.string()));
        // Only the file name is kept, so the members of one pack must differ in it.
        files[member.filename()] = *std::move(content);
    }
    const std::string archive = WriteArchive(files);
    std::string pack(sizeof(std::uint32_t), '\0');
    WriteUint32(pack.data(), static_cast<std::uint32_t>(archive.size()));
    const std::size_t header = pack.size();
    // Makes room for the worst case, then cuts down to the size of the frame.
    pack.resize(header + ZSTD_compressBound(archive.size()));
    pack.resize(header + ZSTD_compress(pack.data() + header, pack.size() - header, archive.data(), archive.size(), ZSTD_CLEVEL_DEFAULT));
    return pack;
}

std::optional<std::string> DataFolder::Read(const std::string& name) const
{
    if (!names.contains(name))
        return std::nullopt;
    if (IsPack(name))
        return MakePack(ReadMembers(folder / name));
    std::optional<std::string> file = ReadFile(name);
    return file && name.starts_with("LocalisedText_") ? AddEnglish(*file, folder / "LocalisedText_en.JSON") : std::move(file);
}
