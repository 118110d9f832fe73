#include "standin/ServerRecords.h"

#include "core/Hashes.h"
#include "engine/Files.h"

std::filesystem::path ServerRecords::GetFile(const reflect::Type& kind, const std::string& id) const
{
    return folder / kind.name / (MD5Digits(id) + ".json");
}

void ServerRecords::Changes::Keep() const
{
    for (const auto& [file, entry] : entries) {
        const std::string text = ToJson(*entry.type, entry.value.get());
        if (Files::Read(file) == text)
            continue;
        std::filesystem::create_directories(file.parent_path());
        Files::Replace(file, text);
    }
}
