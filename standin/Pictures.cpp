/*
 * Finds what to send for a picture's path below the content folder. A path in the adverts folder
 * without ".png" is a placement and gets one of the pictures there, the list of hashes is made
 * afresh from the files, and any other path is read as it stands.
 */
#include "standin/Pictures.h"

#include <set>

#include "core/Hashes.h"
#include "core/StringHelper.h"
#include "engine/Files.h"
#include "engine/Json.h"

namespace
{

/// A placement gets the same one each time.
std::optional<std::string> ReadAdvert(const std::filesystem::path& folder, const std::string& placement)
{
    // Sorted, because a folder is listed in no fixed order and the choice goes by position.
    std::set<std::filesystem::path> adverts;
    // With an error code, a missing folder counts as empty instead of throwing.
    std::error_code missing;
    for (const auto& file : std::filesystem::directory_iterator(folder, missing))
        if (file.path().extension() == ".png")
            adverts.insert(file.path());
    if (adverts.empty())
        return std::nullopt;
    // Unsigned, so that the remainder can't be negative: a hash of -1 becomes 4294967295, which
    // with 5 adverts picks the first.
    const auto hash = static_cast<std::uint32_t>(StringHelper::GetHashCode(placement));
    return Files::Read(*std::next(adverts.begin(), static_cast<std::ptrdiff_t>(hash % adverts.size())));
}

} // namespace

std::optional<std::string> ReadPicture(const std::filesystem::path& content, const std::string& path)
{
    if (constexpr std::string_view adverts = "pictures/adverts/"; path.starts_with(adverts) && !path.ends_with(".png"))
        return ReadAdvert(content / adverts, path.substr(adverts.size()));
    if (path != "pictures/Hashes.JSON")
        return Files::Read(content / path);
    JsonValue::List hashes;
    std::error_code missing;
    for (const auto& file : std::filesystem::recursive_directory_iterator(content / "pictures", missing)) {
        if (!file.is_regular_file())
            continue;
        const std::string name = StringHelper::ToLower(file.path().lexically_relative(content).generic_string());
        // The list is flat: the hash of a name in lower case, then the digest of that file's
        // content.
        hashes.emplace_back(fmt::format("{:x}", static_cast<std::uint32_t>(StringHelper::GetHashCode(name))));
        hashes.emplace_back(MD5Digits(Files::Read(file).value()));
    }
    return JsonValue(std::move(hashes)).ToText();
}
