// PVPMatchDefinition.h: a match of two players. Which one is on, MatchScheduleManager knows by the context "PVP1v1".
#pragma once

#include <memory>
#include <string_view>

#include "missions/schedule/MatchDefinition.h"

struct MetaMissionData;

class PVPMatchDefinition : public MatchDefinition
{
    REFLECTED_OBJECT(PVPMatchDefinition)

public:
    static constexpr const char* context1v1 = "PVP1v1";

    std::string loadoutType;
    bool canRejoin = false; ///< after the game had to boot anew, not after it was closed
    // Keys of texts. The round may have none.
    std::string modeTitle;
    std::string uiInfo;
    std::string roundHUDInfo;
    std::string gameHUDInfo;
    bool pairedSpawners = false; ///< both players begin at places that belong together

    // ---- How it's played

    bool IsArmour() const { return HasMode("Armour"); }
    bool IsHeadshot() const { return HasMode("Headshot"); }
    bool IsThermal() const { return HasMode("Thermal"); }
    bool IsBestOf3() const { return HasMode("BestOf3"); }
    bool IsStandard() const { return HasMode("Standard"); }
    bool IsVehicle() const { return HasMode("Vehicle"); }
    /// Who has no health left has lost.
    bool IsHealthBased() const { return IsVehicle(); }
    /// For the server, as the next one: armour is 1, headshot 2, thermal 4.
    std::int32_t MatchModes() const;
    /// Tells maps apart by their regions and stages.
    std::uint8_t MatchMap() const;
    std::uint8_t MatchMap(const std::vector<std::string>& regions) const;

    static constexpr std::int32_t NumTeams() { return 2; }
    static constexpr std::int32_t NumTeamMembers() { return 1; }
    static constexpr std::int32_t NumPlayers() { return NumTeams() * NumTeamMembers(); }

    // In seconds.
    float AutoTagDuration() const { return static_cast<float>(autoTagTime); }
    float MaxRoundDuration() const { return static_cast<float>(roundTime); }
    bool ValidAutoTagTime() const { return roundTime >= autoTagTime; }

    /// Null if its region isn't loaded.
    std::shared_ptr<const MetaMissionData> MissionData() const;
    /// With which both play: what its mission asks for, or else "rifle".
    std::string WeaponType() const;

    // ---- In the player's language

    std::string ResolvedModeTitle() const;
    std::string ResolvedUIInfo() const;
    std::string ResolvedRoundHUDInfo() const;
    std::string ResolvedGameHUDInfo() const;

    // ---- For developers and analytics

    std::string DebugTitle() const;
    std::string AnalyticsCycleType() const;

private:
    bool HasMode(std::string_view word) const { return matchModes.find(word) != std::string::npos; }
};
