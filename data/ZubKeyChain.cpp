#include "data/ZubKeyChain.h"

#include <simdjson.h>

#include "data/DesktopKeyChain.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Map.h"

namespace
{

using Entries = Map<std::string, std::string>;

std::filesystem::path FilePath()
{
    return Files::persistentFolder / "KeyChain" / "Entries.json";
}

Entries ReadEntries()
{
    const std::optional<std::string> text = Files::Read(FilePath());
    try {
        return text ? FromJson<Entries>(*text) : Entries();
    } catch (const JsonError&) {                                       // Whose message may hold a part of the text.
        std::filesystem::rename(FilePath(), FilePath() += ".damaged"); // So that new entries can be made.
        throw std::runtime_error("The file of the key chain is damaged.");
    }
}

void WriteEntries(const Entries& entries)
{
    const std::filesystem::path folder = FilePath().parent_path();
    std::filesystem::create_directories(folder);
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
    Files::Replace(FilePath(), ToJson(entries));
}

/// Nothing if the file is to be used. What has begun there stays there.
std::optional<DesktopKeyChain> FindDesktop(const std::string& gameName)
{
    if (gameName.empty() || std::filesystem::exists(FilePath()) || !DesktopKeyChain::IsThere())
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
    return Find(key).value_or(std::string(fallback));
}

void ZubKeyChain::WriteString(const std::string& key, const std::string& value)
{
    if (!simdjson::validate_utf8(value) || value.find('\0') != value.npos)
        throw std::runtime_error("The key chain was given bytes that are no text.");
    if (const auto desktop = FindDesktop(*gameName)) {
        desktop->Write(key, value);
        return;
    }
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
    if (entries.erase(key))
        WriteEntries(entries);
}
