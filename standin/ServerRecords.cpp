#include "standin/ServerRecords.h"

#include "core/Hashes.h"
#include "engine/Files.h"

std::filesystem::path ServerRecords::GetFile(const reflect::Type& kind, const std::string& id) const
{
    return folder / kind.name / (MD5Digits(id) + ".json");
}

std::vector<std::filesystem::path> ServerRecords::GetFiles(const reflect::Type& kind) const
{
    std::vector<std::filesystem::path> files;
    if (std::filesystem::exists(folder / kind.name))
        for (const auto& file : std::filesystem::directory_iterator(folder / kind.name))
            if (file.path().extension() == ".json")
                files.push_back(file.path());
    return files;
}

bool ServerRecords::Changes::Keep() const
{
    bool hasChanged = false;
    for (const auto& [file, entry] : entries) {
        if (!entry.value) {
            hasChanged |= std::filesystem::remove(file);
            continue;
        }
        const std::string text = ToJson(*entry.type, entry.value.get());
        if (Files::Read(file) == text)
            continue;
        std::filesystem::create_directories(file.parent_path());
        Files::Replace(file, text);
        hasChanged = true;
    }
    return hasChanged;
}
