/*
 * Follows weapon presets from the built-in list through changes, saving and reloading to files
 * with old, odd or broken content. Changes are written to one JSON file, and a restart is imitated
 * by resetting the world and asking for the instance again. A preset is applied to a gun setting
 * by setting, so what it doesn't name keeps its value.
 */
#include "devtools/WeaponPresets.h"

#include "tests/support/TemporaryFolder.h"
#include "world/weapons/WeaponStats.h"

namespace
{

using Names = std::vector<std::string>;

class WeaponPresetsTest : public testing::Test
{
protected:
    // Members are built before this body runs, so the temporary folder is already in place when
    // the world is reset.
    WeaponPresetsTest() { World::Reset(); }

    /// As after a restart of the game.
    static WeaponPresets& Restart()
    {
        // The reset drops the old instance, and references to it with it; the next call reads the
        // file anew.
        World::Reset();
        return *WeaponPresets::Instance();
    }
    static WeaponPresets& RestartWith(std::string_view file)
    {
        // The file has to be in place before the restart, because the new instance reads it.
        Files::Replace(WeaponPresets::FullPath(), file);
        return Restart();
    }

    const TemporaryPersistentFolder folder;
    const LogCapture log;
    // The presets that exist as long as no usable file is found.
    const Names first{"None", "IdealRifle", "IdealAuto"};
};

TEST_F(WeaponPresetsTest, GoToAGunAndBack)
{
    WeaponPresets& presets = *WeaponPresets::Instance();
    EXPECT_EQ(presets.GetPresetNames(), first);
    WeaponStats gun;
    gun.reloadTime = 7;
    // "None" has no settings, 3 and -1 lie outside the list, and the last name doesn't exist.
    presets.ActivatePreset(0, gun);
    presets.ActivatePreset(3, gun);
    presets.ActivatePreset(-1, gun);
    presets.ActivatePresetByName("unknown", gun);
    EXPECT_EQ(gun.shotDamage, 100) << "None of these changes anything.";
    // Names are matched without regard to case.
    presets.ActivatePresetByName("idealauto", gun);
    EXPECT_EQ(gun.firingMode, WeaponStats::FiringMode::Auto);
    EXPECT_EQ(gun.clipCapacity, 50);
    EXPECT_FALSE(gun.hasRecoil);
    EXPECT_EQ(gun.reloadTime, 7);
    // Applying presets writes nothing; the file first appears when the list changes.
    EXPECT_FALSE(std::filesystem::exists(WeaponPresets::FullPath()));

    gun.rateOfFire = 0.5f;
    // A large value checks that numbers survive the way through text unchanged.
    gun.shotDamage = 1e7f;
    EXPECT_EQ(presets.AddPreset("Mine", gun), 3);
    const WeaponPresets& later = Restart();
    EXPECT_EQ(later.GetNumPresets(), 4);
    WeaponStats other;
    later.ActivatePresetByName("Mine", other);
    EXPECT_EQ(other.firingMode, WeaponStats::FiringMode::Auto);
    EXPECT_EQ(other.rateOfFire, 0.5f);
    EXPECT_EQ(other.shotDamage, 1e7f);
    EXPECT_EQ(later.GetPreset(3)->settings->size(), 13);
    // The built-in presets are saved as well, and "None" has null for its settings, not an empty
    // list.
    EXPECT_TRUE(Files::Read(WeaponPresets::FullPath())
                    ->starts_with(R"([{"version":2,"name":"None","locked":true,"settings":null},{"version":2,"name":"IdealRifle")"));
    EXPECT_EQ(log.Count(LogLevel::Warning), 0);
}

TEST_F(WeaponPresetsTest, LockedOnesStay)
{
    WeaponPresets& presets = *WeaponPresets::Instance();
    presets.UpdatePreset(0, "Changed", {});
    presets.UpdatePreset(5, "Changed", {});
    // The result is the index to select afterwards: a locked preset stays selected, and an index
    // outside the list gives -1.
    EXPECT_EQ(presets.DeletePreset(0), 0);
    EXPECT_EQ(presets.DeletePreset(5), -1);
    EXPECT_EQ(presets.GetPresetNames(), first);
    EXPECT_EQ(presets.GetPresetNameUnique("New"), "New");
    presets.UpdatePreset(1, "Preset1", {});
    // An empty name and one that is taken in another case are both replaced by a numbered one.
    // Preset1 is in use since the line above, so the number is 2.
    for (const char* taken : {"", "idealAUTO"})
        EXPECT_EQ(presets.GetPresetNameUnique(taken), "Preset2");
    // The next preset moves up to index 1; once the last is deleted, the selection falls back to
    // 0.
    EXPECT_EQ(presets.DeletePreset(1), 1);
    EXPECT_EQ(presets.DeletePreset(1), 0) << "It was the last one.";
    // Deleted built-in presets don't return after a restart, since the saved list replaces them.
    EXPECT_EQ(Restart().GetPresetNames(), Names{"None"});
}

TEST_F(WeaponPresetsTest, ReadWhatOthersHaveWritten)
{
    // A single entry without a version makes the whole list useless, even beside a current one.
    // The built-in presets come back without a warning.
    for (const char* useless : {"", "null", "[]", R"([{"name": "Old"}, {"version": 2, "name": "New"}])"})
        EXPECT_EQ(RestartWith(useless).GetPresetNames(), first) << useless;
    EXPECT_EQ(log.Count(LogLevel::Warning), 0);

    // Settings are applied in order, and one that can't be used leaves the gun as it is: "many" is
    // no number, and the later "9" doesn't undo firing mode 3. Spaces and case around true don't
    // matter, and neither do the extra key and the null name.
    const WeaponPresets& presets = RestartWith(R"([ {"settings": [
        {"value": "3", "key": "firingMode"}, {"value": "many", "key": "clipCapacity"}, {"value": "9", "key": "firingMode"},
        {"value": " tRUE ", "key": "hasRecoil"}, {"value": "9", "key": "reloadTime"}, {"value": "250", "key": "shotRange"}],
        "comment": 1, "name": null, "version": 2} ])");
    WeaponStats gun;
    gun.hasRecoil = false;
    presets.ActivatePreset(0, gun);
    EXPECT_EQ(gun.firingMode, WeaponStats::FiringMode::Auto);
    EXPECT_EQ(gun.clipCapacity, 10);
    EXPECT_TRUE(gun.hasRecoil);
    EXPECT_EQ(gun.reloadTime, 2) << "Presets may not change it.";
    EXPECT_EQ(gun.shotRange, 250) << "What follows a mistake counts.";
    EXPECT_EQ(log.Count(LogLevel::Warning), 2);
}

TEST_F(WeaponPresetsTest, ADamagedFileIsPutAside)
{
    // The first text breaks off, the second is valid JSON with a wrong type; both count as damage,
    // not as an old file.
    const std::string damaged[] = {R"([{"version": 2, "name": "Mi)", R"([{"version": "two"}])"};
    for (const std::string& file : damaged)
        EXPECT_EQ(RestartWith(file).GetPresetNames(), first);
    // Each damaged file is moved under the next free number, so the second doesn't overwrite the
    // first and its content can still be recovered.
    EXPECT_EQ(Files::Read(folder.path / "WeaponPresets.damaged1.json"), damaged[0]);
    EXPECT_EQ(Files::Read(folder.path / "WeaponPresets.damaged2.json"), damaged[1]);
    EXPECT_FALSE(std::filesystem::exists(WeaponPresets::FullPath()));
}

} // namespace
