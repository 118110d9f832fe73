#include "standin/Pictures.h"

#include "core/Hashes.h"
#include "core/StringHelper.h"
#include "engine/Files.h"
#include "engine/Json.h"

std::optional<std::string> ReadPicture(const std::filesystem::path& content, const std::string& path)
{
    if (path != "pictures/Hashes.JSON")
        return Files::Read(content / path);
    JsonValue::List hashes;
    std::error_code missing;
    for (const auto& file : std::filesystem::recursive_directory_iterator(content / "pictures", missing)) {
        if (!file.is_regular_file())
            continue;
        const std::string name = StringHelper::ToLower(file.path().lexically_relative(content).generic_string());
        hashes.emplace_back(fmt::format("{:x}", static_cast<std::uint32_t>(StringHelper::GetHashCode(name))));
        hashes.emplace_back(MD5Digits(Files::Read(file).value()));
    }
    return JsonValue(std::move(hashes)).ToText();
}
