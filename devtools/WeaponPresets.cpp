/*
 * Keeps a list of named weapon settings in memory and mirrors it in a JSON file. OnCreate loads
 * the file and falls back to the built-in presets if that leaves the list empty. Adding, updating
 * and deleting save the whole list at once, while activating only writes settings into the given
 * stats. GetRestrictedStatsList limits the fields both when stats are read into a preset and when
 * they are written back.
 */
#include "devtools/WeaponPresets.h"

#include "core/StringHelper.h"
#include "data/ZubJson.h"
#include "engine/Files.h"
#include "world/weapons/WeaponStats.h"

namespace
{

using List = std::vector<SettingsPreset>;

/// In the form of the file.
constexpr std::string_view firstPresets = R"([
    {"version": 2, "name": "None", "locked": true},
    {"version": 2, "name": "IdealRifle", "settings": [
        {"key": "firingMode", "value": "Semi"},
        {"key": "rateOfFire", "value": "2"},
        {"key": "hasScopeOverlay", "value": "True"},
        {"key": "opticalZoomMin", "value": "2"},
        {"key": "opticalZoomMax", "value": "30"},
        {"key": "clipCapacity", "value": "10"},
        {"key": "shotRange", "value": "500"},
        {"key": "shotDamage", "value": "1000"},
        {"key": "shotAccuracy", "value": "1.0"},
        {"key": "shotRecoil", "value": "0"},
        {"key": "maxThermalTime", "value": "10"},
        {"key": "hasAimDrift", "value": "False"},
        {"key": "hasRecoil", "value": "False"},
        {"key": "blastCount", "value": "1"},
        {"key": "blastAngle", "value": "0"}]},
    {"version": 2, "name": "IdealAuto", "settings": [
        {"key": "firingMode", "value": "Auto"},
        {"key": "rateOfFire", "value": "10"},
        {"key": "hasScopeOverlay", "value": "False"},
        {"key": "opticalZoomMin", "value": "2"},
        {"key": "opticalZoomMax", "value": "10"},
        {"key": "clipCapacity", "value": "50"},
        {"key": "shotRange", "value": "500"},
        {"key": "shotDamage", "value": "1000"},
        {"key": "shotAccuracy", "value": "1.0"},
        {"key": "shotRecoil", "value": "0"},
        {"key": "maxThermalTime", "value": "10"},
        {"key": "hasAimDrift", "value": "False"},
        {"key": "hasRecoil", "value": "False"},
        {"key": "blastCount", "value": "1"},
        {"key": "blastAngle", "value": "0"}]}
])";

List Parse(std::string_view text)
{
    return ZubJson::ToObject<List>(text, ZubJson::JsonLib::RezeZovo);
}

/// What somebody has tuned by hand may still be saved from it.
void PutAside(const std::filesystem::path& file)
{
    std::filesystem::path aside;
    // Counts up until a name is free, so that the rename doesn't replace a file put aside earlier.
    // The path starts out empty, which makes the loop run at least once.
    for (int i = 1; aside.empty() || std::filesystem::exists(aside); ++i)
        aside = file.parent_path() / fmt::format("WeaponPresets.damaged{}.json", i);
    std::filesystem::rename(file, aside);
    Log::Warning(fmt::format("It is now {}.", aside.string()));
}

} // namespace

void WeaponPresets::OnCreate()
{
    Load();
    // The first entry stands for the whole file: no other version is looked at.
    if (!presets.empty() && presets.front().version < SettingsPreset::latestVersion)
        presets.clear(); // The earlier form had other settings.
    // So it is on the first run, after a damaged file and after an old one. The built-in presets
    // stay in memory only, until a change calls Save.
    if (presets.empty())
        presets = Parse(firstPresets);
}

std::filesystem::path WeaponPresets::FullPath()
{
    return Files::persistentFolder / "WeaponPresets.json";
}

void WeaponPresets::Load()
{
    // Cleared first, so that the list is empty if there is no file or if Parse throws.
    presets.clear();
    const auto text = Files::Read(FullPath());
    if (!text)
        return;
    try {
        presets = Parse(*text);
    } catch (const JsonError&) {
        Log::Exception("WeaponPresets.json");
        // If it stayed in place, the next Save would replace it.
        PutAside(FullPath());
    }
}

void WeaponPresets::Save() const
{
    Files::Replace(FullPath(), ZubJson::ToJson(presets, ZubJson::JsonLib::RezeZovo));
}

int WeaponPresets::AddPreset(const std::string& name, const WeaponStats& ws)
{
    // The new entry isn't locked, so UpdatePreset fills it in and saves the list.
    presets.emplace_back();
    UpdatePreset(GetNumPresets() - 1, name, ws);
    return GetNumPresets() - 1;
}

void WeaponPresets::UpdatePreset(int index, const std::string& name, const WeaponStats& ws)
{
    if (!Has(index) || presets[index].locked)
        return;
    // A new entry has version 0 until here. With that in front of the list, OnCreate would drop
    // all presets at the next start.
    presets[index].version = SettingsPreset::latestVersion;
    presets[index].name = name;
    presets[index].ReadSettingsFromObject(ws, GetRestrictedStatsList());
    Save();
}

void WeaponPresets::ActivatePreset(int index, WeaponStats& ws) const
{
    // A locked preset may be activated too, as that changes only the stats.
    if (Has(index))
        presets[index].WriteSettingsToObject(ws, GetRestrictedStatsList());
}

void WeaponPresets::ActivatePresetByName(std::string_view name, WeaponStats& ws) const
{
    // An unknown name gives -1, which ActivatePreset passes over.
    ActivatePreset(GetPresetIndexByName(name), ws);
}

int WeaponPresets::DeletePreset(int index)
{
    if (!Has(index))
        return -1;
    if (presets[index].locked)
        return index;
    presets.erase(presets.begin() + index);
    Save();
    // The index now belongs to the one that followed, if any. Of three presets, deleting 1 returns
    // min(1, 1) = 1, and deleting 2 returns min(2, 1) = 1. If the only one goes, it is min(0, -1)
    // = -1.
    return std::min(index, GetNumPresets() - 1);
}

std::string WeaponPresets::GetPresetName(int index) const
{
    return Has(index) ? presets[index].name : "";
}

const SettingsPreset* WeaponPresets::GetPreset(int index) const
{
    // This points into the vector, so it must not be kept: adding, deleting or loading presets can
    // leave it dangling.
    return Has(index) ? &presets[index] : nullptr;
}

std::vector<std::string> WeaponPresets::GetPresetNames() const
{
    std::vector<std::string> names;
    for (const SettingsPreset& preset : presets)
        names.push_back(preset.name);
    return names;
}

int WeaponPresets::GetPresetIndexByName(std::string_view name) const
{
    const auto found =
        std::ranges::find_if(presets, [&](const SettingsPreset& preset) { return StringHelper::EqualsIgnoreCase(preset.name, name); });
    return found == presets.end() ? -1 : static_cast<int>(found - presets.begin());
}

std::string WeaponPresets::GetPresetNameUnique(const std::string& name) const
{
    std::string unique = name;
    // An empty name counts as taken. The lookup ignores case, so beside "None" the name "none" is
    // taken as well and becomes "Preset1", or "Preset2" if that exists too.
    for (int i = 1; unique.empty() || GetPresetIndexByName(unique) >= 0; ++i)
        unique = fmt::format("Preset{}", i);
    return unique;
}

// A stat that is left out here is neither stored in a preset nor applied from one, even if the
// file has a key for it. The list must not become empty, as SettingsPreset takes that for every
// field it can hold.
const std::vector<std::string>& WeaponPresets::GetRestrictedStatsList()
{
    // Weapons have no blasts any more, but files still name them.
    static const std::vector<std::string> names{"firingMode",     "rateOfFire",  "hasScopeOverlay", "opticalZoomMin", "opticalZoomMax",
                                                "clipCapacity",   "shotRange",   "shotDamage",      "shotAccuracy",   "shotRecoil",
                                                "maxThermalTime", "hasAimDrift", "hasRecoil",       "blastCount",     "blastAngle"};
    return names;
}

#include "devtools/WeaponPresets.described.h"
