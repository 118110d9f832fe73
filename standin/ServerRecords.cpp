/*
 * Maps records to files and turns what a message did to them into a list of file changes. Write
 * compares with the disk and changes nothing there itself.
 */
#include "standin/ServerRecords.h"

#include "core/Hashes.h"
#include "engine/Files.h"

std::filesystem::path ServerRecords::GetFile(const reflect::Type& kind, const std::string& id) const
{
    // The digest makes a valid file name of any id, and the folder keeps equal ids of different
    // kinds apart.
    return folder / "records" / kind.name / (MD5Digits(id) + ".json");
}

std::vector<std::filesystem::path> ServerRecords::GetFiles(const reflect::Type& kind) const
{
    const std::filesystem::path place = folder / "records" / kind.name;
    std::vector<std::filesystem::path> files;
    // The folder may not exist before the first record of its kind.
    if (std::filesystem::exists(place))
        for (const auto& file : std::filesystem::directory_iterator(place))
            if (file.path().extension() == ".json")
                files.push_back(file.path());
    return files;
}

FileChanges ServerRecords::Changes::Write() const
{
    FileChanges changes;
    for (const auto& [file, entry] : entries) {
        const std::string name = file.lexically_relative(records.folder).string();
        const std::optional<std::string> before = Files::Read(file);
        if (!entry.value) {
            // A record that was made and removed within the same message has no file, and so needs
            // no change.
            if (before)
                changes.removed.push_back(name);
        } else if (std::string text = ToJson(*entry.type, entry.value.get()); before != text) {
            changes.written[name] = std::move(text);
        }
    }
    return changes;
}
