/*
 * Keeps texts by name, either in the desktop's key chain or in a JSON file with a backup beside
 * it. Each access asks FindDesktop anew which of the two it is, and a file or backup that exists
 * decides for the file. There, a change reads all entries, alters the map and writes both copies
 * whole. ReadEntries takes the first copy that is undamaged and renews the other from it.
 */
#include "data/ZubKeyChain.h"

#include "core/Hashes.h"
#include "data/DesktopKeyChain.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Map.h"

namespace
{

using Entries = Map<std::string, std::string>;

std::filesystem::path FilePath()
{
    return Files::persistentFolder / "KeyChain" / "Entries.json";
}

/// Without what is in there, a player's profile is lost to him.
std::filesystem::path BackupPath()
{
    return FilePath() += ".bak";
}

void WriteEntries(const Entries& entries)
{
    const std::filesystem::path folder = FilePath().parent_path();
    std::filesystem::create_directories(folder);
    // Set at every write, so a folder that was there before gets these permissions too: all for
    // the owner, none for others.
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
    const std::string text = ToJson(entries);
    // One after the other: if the first write fails, the backup still has the previous entries.
    for (const std::filesystem::path& path : {FilePath(), BackupPath()})
        Files::Replace(path, MD5Digits(text) + text); // The digits show any damage.
}

/// Nothing if the text is damaged. Earlier versions wrote it without the digits.
std::optional<Entries> ParseEntries(std::string_view text)
{
    constexpr std::size_t hashSize = 32;
    // The digits of a hash are never a brace, so the first character tells the two forms apart.
    const bool isPlain = text.starts_with('{');
    // The size has to be tested first, as substr throws if the text is shorter than the digits.
    if (!isPlain && (text.size() < hashSize || MD5Digits(text.substr(hashSize)) != text.substr(0, hashSize)))
        return std::nullopt;
    try {
        return FromJson<Entries>(isPlain ? text : text.substr(hashSize));
    } catch (const JsonError&) { // Whose message may hold a part of the text.
        return std::nullopt;
    }
}

Entries ReadEntries()
{
    // Stays true only if neither copy gave a text. Without it, two damaged copies would look like
    // an empty key chain, and the next write would replace them.
    bool isNew = true;
    for (const std::filesystem::path& path : {FilePath(), BackupPath()}) {
        const std::optional<std::string> text = Files::Read(path);
        if (!text)
            continue;
        isNew = false;
        std::optional<Entries> entries = ParseEntries(*text);
        if (!entries) {
            Log::Error(fmt::format("The key chain in {} is damaged.", path.string()));
            continue;
        }
        // Getting as far as the backup means that the first file is missing or damaged. Otherwise
        // the backup is compared, and written again if it is missing or differs.
        if (path == BackupPath() || Files::Read(BackupPath()) != text) {
            try {
                WriteEntries(*entries);
            } catch (const std::exception&) {
                Log::Exception("ZubKeyChain"); // What was read is still there.
            }
        }
        return *std::move(entries);
    }
    if (isNew)
        return {};
    // This call still fails, but the next one finds neither file and starts empty, or with the
    // desktop's key chain if that is there.
    for (const std::filesystem::path& path : {FilePath(), BackupPath()})
        if (std::filesystem::exists(path))
            std::filesystem::rename(path, std::filesystem::path(path) += ".damaged"); // So that new entries can be made.
    throw std::runtime_error("The file of the key chain is damaged.");
}

/// Nothing if the file is to be used. What has begun there stays there.
std::optional<DesktopKeyChain> FindDesktop(const std::string& gameName)
{
    // Entries in a file would be out of reach if the desktop's key chain took over later, so
    // either copy is enough to stay with the file.
    if (gameName.empty() || std::filesystem::exists(FilePath()) || std::filesystem::exists(BackupPath()) || !DesktopKeyChain::IsThere())
        return std::nullopt;
    return DesktopKeyChain(gameName, Files::persistentFolder);
}

} // namespace

std::optional<std::string> ZubKeyChain::Find(const std::string& key)
{
    if (const auto desktop = FindDesktop(*gameName))
        return desktop->Read(key);
    const Entries entries = ReadEntries();
    const std::string* value = entries.TryGet(key);
    return value ? std::optional(*value) : std::nullopt;
}

std::string ZubKeyChain::ReadString(const std::string& key, std::string_view fallback)
{
    // The fallback is for a missing key only; an entry with an empty text is returned as it is.
    return Find(key).value_or(std::string(fallback));
}

void ZubKeyChain::WriteString(const std::string& key, const std::string& value)
{
    if (const auto desktop = FindDesktop(*gameName)) {
        desktop->Write(key, value);
        return;
    }
    // The file is written whole, so the other entries have to be read first. If that throws,
    // nothing is written.
    Entries entries = ReadEntries();
    entries[key] = value;
    WriteEntries(entries);
}

void ZubKeyChain::DeleteKey(const std::string& key)
{
    if (const auto desktop = FindDesktop(*gameName)) {
        desktop->Delete(key);
        return;
    }
    Entries entries = ReadEntries();
    // A key that isn't there causes no write. Otherwise deleting it could create the file, and
    // FindDesktop would choose the file from then on.
    if (entries.erase(key))
        WriteEntries(entries);
}
