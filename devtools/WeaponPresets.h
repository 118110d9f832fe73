// WeaponPresets.h: named sets of what a weapon can do, for whoever tunes weapons.
//
//     auto stats = std::make_shared<WeaponStats>(*weapon.GetWeaponStats());
//     WeaponPresets::Instance()->ActivatePresetByName("IdealRifle", *stats);
//     weapon.SetWeaponStats(stats);
#pragma once

#include <filesystem>

#include "core/Singletons.h"
#include "devtools/SettingsPreset.h"

struct WeaponStats;

/// They stay between runs. With an index that is not in the list, nothing happens.
class WeaponPresets final : public MonoSingletonAuto<WeaponPresets>
{
    REFLECTED_OBJECT(WeaponPresets)

public:
    void OnCreate() override;

    /// What the file has. A damaged one is put aside under another name, and the list is empty.
    void Load();
    void Save() const;
    static std::filesystem::path FullPath();

    /// Returns its index. Several may have the same name: see GetPresetNameUnique.
    int AddPreset(const std::string& name, const WeaponStats& ws);
    /// Nothing happens to a locked one.
    void UpdatePreset(int index, const std::string& name, const WeaponStats& ws);
    void ActivatePreset(int index, WeaponStats& ws) const;
    void ActivatePresetByName(std::string_view name, WeaponStats& ws) const;
    /// Returns the index of the one to show next, which is the same for a locked one. -1 if there is none, or was none at the index.
    int DeletePreset(int index);

    int GetNumPresets() const { return static_cast<int>(presets.size()); }
    /// Empty if there is none.
    std::string GetPresetName(int index) const;
    /// Null if there is none.
    const SettingsPreset* GetPreset(int index) const;
    std::vector<std::string> GetPresetNames() const;
    /// The first of that name, in any case, or -1.
    int GetPresetIndexByName(std::string_view name) const;
    /// The name itself if nobody has it, or else "Preset1" and so on.
    std::string GetPresetNameUnique(const std::string& name) const;
    /// The names of the fields that presets may carry.
    static const std::vector<std::string>& GetRestrictedStatsList();

private:
    bool Has(int index) const { return index >= 0 && index < GetNumPresets(); }

    std::vector<SettingsPreset> presets;
};
