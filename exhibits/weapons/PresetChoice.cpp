/*
 * Gives the weapons on the stand the player's stats as changed by a chosen preset, and draws the
 * values on the screen. EachFrame chooses again when the stand has moved on to another weapon,
 * then reads the keys, then hands out the stats. Choose sets weapon, stats and text together, so
 * they belong to the same choice.
 */
#include "exhibits/weapons/PresetChoice.h"

#include "devtools/WeaponPresets.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "exhibits/weapons/WeaponStand.h"
#include "ui/framework/view/GUIHelpers.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

void PresetChoice::WhenEnabled()
{
    Overlay::drawing->Add(Bind<&PresetChoice::Draw>(this));
}

void PresetChoice::WhenDisabled()
{
    Overlay::drawing->Remove(Bind<&PresetChoice::Draw>(this));
}

void PresetChoice::EachFrame()
{
    if (stand->GetWeapon().empty())
        return;
    if (weapon != stand->GetWeapon())
        Choose(preset);
    // Choose has run by now, which K relies on: it reads stats, null before the first choice.
    ObeyKeys();
    // Models may arrive after the choice, so each frame looks for those that don't have these
    // stats yet.
    for (WeaponController* gun : stand->GetWeapons())
        if (gun->GetWeaponStats() != stats)
            gun->SetWeaponStats(stats);
}

void PresetChoice::ObeyKeys()
{
    WeaponPresets& presets = *WeaponPresets::Instance();
    const int count = std::max(presets.GetNumPresets(), 1); // All may have been deleted.
    if (Input::WentDown(KeyCode::DownArrow))
        Choose((preset + 1) % count);
    // Adding count keeps the remainder from being negative: from 0 of 5, (0 + 5 - 1) % 5 = 4.
    if (Input::WentDown(KeyCode::UpArrow))
        Choose((preset + count - 1) % count);
    if (Input::WentDown(KeyCode::K))
        Choose(presets.AddPreset(presets.GetPresetNameUnique(weapon), *stats));
    if (Input::WentDown(KeyCode::Backspace))
        Choose(presets.DeletePreset(preset));
}

void PresetChoice::Choose(int index)
{
    const WeaponPresets& presets = *WeaponPresets::Instance();
    preset = index;
    weapon = stand->GetWeapon();
    // Begins with the profile's values again, not with stats, which the last preset has changed.
    const auto changed = WeaponStats::FromProfileWeapon(weapon, "");
    presets.ActivatePreset(preset, *changed);
    stats = changed;

    SettingsPreset shown;
    shown.ReadSettingsFromObject(*stats, WeaponPresets::GetRestrictedStatsList());
    text = presets.GetPresetName(preset);
    for (const auto& [key, value] : *shown.settings)
        text += fmt::format("\n{}: {}", key, value);
}

void PresetChoice::Draw()
{
    constexpr int letter = 16;
    constexpr float margin = 16;
    // The text grows upwards from the lower edge: 100 high on a screen of 1080, it starts at 1080
    // - 100 - 16 = 964.
    const float height = Overlay::MeasureText(text, {.size = letter}).y;
    GUIHelpers::OutlineGUIText({margin, static_cast<float>(Screen::height) - height - margin}, text, Color::white, Color::black,
                               {.size = letter});
}

#include "exhibits/weapons/PresetChoice.described.h"
