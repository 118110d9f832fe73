/*
 * Changes several files as one by means of a journal: it is written first, the changes follow, and
 * it goes last. Finish applies a journal that was left behind, which works however far the changes
 * had come, as they are whole texts and removals.
 */
#include "standin/FileChanges.h"

#include "engine/Files.h"
#include "engine/Json.h"
#include "standin/FolderLock.h"

namespace
{

constexpr const char* journalName = "Unfinished.json";

} // namespace

void FileChanges::Keep(const std::filesystem::path& folder) const
{
    if (written.size() + removed.size() < 2) {
        Apply(folder); // One file changes as a whole anyway.
        return;
    }
    const FolderLock lock(folder);
    Files::Replace(folder / journalName, ToJson(*this));
    try {
        Apply(folder);
    } catch (const std::filesystem::filesystem_error&) { // The server goes on, and may change the files again.
        // Otherwise a later Finish would put these texts over newer ones.
        std::filesystem::remove(folder / journalName);
        throw;
    }
    std::filesystem::remove(folder / journalName);
}

void FileChanges::Finish(const std::filesystem::path& folder)
{
    std::filesystem::create_directories(folder);
    // Waits for a server that is still at work on its journal, which isn't left over.
    const FolderLock lock(folder);
    if (!std::filesystem::exists(folder / journalName))
        return;
    FromJsonFile<FileChanges>(folder / journalName).Apply(folder);
    std::filesystem::remove(folder / journalName);
}

void FileChanges::Apply(const std::filesystem::path& folder) const
{
    for (const auto& [file, text] : written)
        Files::Replace(folder / file, text);
    for (const std::string& file : removed)
        std::filesystem::remove(folder / file);
}

#include "standin/FileChanges.described.h"
