// XUIAudioHelper.h: the sounds of the interface.
#pragma once

#include <string_view>

// Names the sounds of the interface by fixed numbers and plays or stops them through their event
// names. The numbers run from 0 to 36 without a gap, because GetEventName uses them as indexes
// into its table. Renumbering would change what stored values mean. An SFX added after Collect
// needs a name at the end of that table, and the static_assert there must then refer to the new
// last one.
class XUIAudioHelper
{
public:
    /// Stored by these numbers.
    enum class SFX {
        None = 0,
        Select = 1,
        Spend_HardCurrency = 2,
        Spend_SoftCurrency = 3,
        InsufficientFunds = 4,
        MissionIntro_Loadout = 5,
        Continue = 6,
        Loadout_ThermalOn = 7,
        Loadout_ThermalOff = 8,
        Weapon_SelectStat = 9,
        Weapon_Upgrade = 10,
        Menu_Scroll = 11,
        Menu_DropDown = 12,
        Back = 13,
        Weapon_Change = 14,
        Weapon_Upgrade_Begin = 15,
        Weapon_Upgrade_Complete = 16,
        CardReward_YouGot = 17,
        CardReward_YouGotCard = 18,
        Weapon_UpgradeWarning = 19,
        Loadout = 20,
        Card_Info = 21,
        Card_UpgradeButton = 22,
        Weapon_Select = 23,
        Crate_Open = 24,
        ProgressBar = 25,
        Rewards = 26,
        Tally = 27,
        Spinner_Start = 28,
        Spinner_OutcomePositive = 29,
        Spinner_OutcomeNegative = 30,
        Equip = 31,
        RequirementNotMet = 32,
        Spinner_IncreaseChance = 33,
        Tally_NoRestrict = 34,
        ActivateFrenzy = 35,
        Collect = 36
    };

    /// By which the sounds of the content know it. Empty for none.
    static std::string_view GetEventName(SFX sfx);
    static void Play(SFX sfx);
    static void Stop(SFX sfx);
};
