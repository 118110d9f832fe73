// ArenaManager.h: which match is on in the arena, and what the player is promised for it.
//
//     const auto scheduled = ArenaManager::Instance()->ScheduledMatch();
//     const ArenaPayout payout = WorkOutPayout(ArenaManager::Instance()->MakeMatch(*scheduled, ArenaMatch::smallestEnergy));
#pragma once

#include <array>

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "missions/play/arena/ArenaMatch.h"
#include "missions/play/arena/ArenaMatchDefinition.h"

class IDataFileProvider;
class MissionInstance;

/// The player's victories in a row.
struct ArenaStreak {
    int victories = 0;
    int count = 0; ///< how many of them count for his reward
    int limit = 0; ///< of those that count with his weapon; 0 if it has none
};
/// With his weapon of that type.
ArenaStreak FetchArenaStreak(std::string_view weaponType);
/// That its mission asks for. Until that is loaded, or if it asks for none, the match's own, which otherwise only chooses the perks.
std::string GetArenaWeaponType(const ArenaMatchDefinition& match);

class ArenaManager final : public MonoSingletonAuto<ArenaManager>, public IGameFlow
{
    REFLECTED_OBJECT(ArenaManager)

public:
    using Definition = std::shared_ptr<const ArenaMatchDefinition>;

    // ---- Schedules, see MatchScheduleManager

    static constexpr std::string_view regular = "Arena", onboarding = "ArenaOnboarding", showcase = "ArenaShowcase";
    static constexpr std::array contexts{regular, onboarding, showcase};

    /// The one for this player: new ones have their own.
    static std::string_view GetArenaContext();
    /// Null for none.
    Definition ScheduledMatch() const;
    /// Of the player's schedule, or of that one. Null if there is none.
    static Definition GetArenaMatchDefinition(std::string_view friendlyID)
    {
        return GetArenaMatchDefinition(GetArenaContext(), friendlyID);
    }
    static Definition GetArenaMatchDefinition(std::string_view context, std::string_view friendlyID);
    /// Of all schedules, each with the onboarding's first.
    static std::vector<Definition> ArenaMatchDefinitions();
    /// For developers: from now on it's that one. Empty to end that.
    static void SetScheduledMatchOverride(std::string friendlyID);

    // ---- A match

    /// As it would begin now, but for its opponents. The event is the code of that whose showcase it is.
    ArenaMatch MakeMatch(const ArenaMatchDefinition& match, int energy, std::string event = {}) const;
    /// Makes up as many opponents as are missing. They are others each time, but each has the same score whenever he comes.
    void AddOpponents(ArenaMatch& match, const ArenaMatchDefinition& definition) const;
    /// By which cash grows in a region, counted from 0.
    static float GetRegionFactor(std::int64_t regionIndex);

    /// Whose result the player has yet to see to its end. Null for none.
    TRANSIENT std::shared_ptr<MissionInstance> playedMission;

    // ---- Files

    void LoadData(IDataFileProvider& provider);
    void SetFakeOpponents(std::vector<ArenaMatchFakeOpponent> opponents) { fakeOpponents = std::move(opponents); }
    Task<> OnBootStart(int bootCount) override;

private:
    /// Matches and timetable take effect together, whichever comes first.
    void Register();

    std::optional<std::vector<ArenaMatchScheduleItem>> newItems;
    std::optional<std::vector<ArenaMatchDefinition>> newDefinitions;
    std::vector<ArenaMatchFakeOpponent> fakeOpponents;
    TRANSIENT std::shared_ptr<const MissionScoringProfileManager> scoringProfiles; ///< null if there are none
};
