/*
 * Maps the sounds of the interface to event names and plays or stops them by name. The number of
 * an SFX is its index in the table, so both must keep the same order: Spend_HardCurrency is 2 and
 * gives Hud/SpendGold. An empty name stands for no sound, and Play and Stop then do nothing.
 */
#include "ui/widgets/XUIAudioHelper.h"

#include "engine/sound/Sound.h"

std::string_view XUIAudioHelper::GetEventName(SFX sfx)
{
    static constexpr std::string_view names[] = {
        "", // None
        "Hud/Select",
        "Hud/SpendGold",
        "Hud/SpendCash",
        "Hud/InsufficientFunds",
        "Hud/Loadout",
        "Hud/Continue",
        "Hud/Loadout_ThermalOn",
        "Hud/Loadout_ThermalOff",
        "Hud/WeaponStatSelect",
        "Hud/UpgradeWeapon",
        "Hud/MenuScroll",
        "Hud/MenuDropdown",
        "Hud/Back",
        "Hud/ChangeWeapon",
        "Hud/WeaponUpgrade_Begin",
        "Hud/WeaponUpgrade_Complete",
        "Hud/YouGot",
        "Hud/YouGot_DrawCard",
        "Hud/UpgradeWarning",
        "Hud/Loadout",
        "Hud/Info",
        "Hud/Card_UpgradeButton",
        "Hud/WeaponSelect",
        "Hud/CrateOpen",
        "Hud/ProgressBar",
        "Hud/Rewards",
        "Hud/Tally",
        "Hud/RaidBoss_Spinner_Start",
        "Hud/RaidBoss_Spinner_OutcomePositive",
        "Hud/RaidBoss_Spinner_OutcomeNegative",
        "Hud/Equip",
        "Hud/RequirementNotMet",
        "Hud/RaidBoss_Spinner_IncreaseChance",
        "Hud/Tally_NoRestrict",
        "Hud/ActivateFrenzy",
        "Hud/Collect",
    };
    // Catches a missing or surplus name, but not two that are swapped.
    static_assert(std::size(names) == static_cast<std::size_t>(SFX::Collect) + 1);
    const auto number = static_cast<std::size_t>(sfx);
    // A number outside the table gives no sound. A negative one becomes a huge size_t and fails
    // the same test.
    return number < std::size(names) ? names[number] : "";
}

void XUIAudioHelper::Play(SFX sfx)
{
    if (const std::string_view name = GetEventName(sfx); !name.empty())
        Sound::Play(name);
}

void XUIAudioHelper::Stop(SFX sfx)
{
    if (const std::string_view name = GetEventName(sfx); !name.empty())
        Sound::Stop(name);
}
