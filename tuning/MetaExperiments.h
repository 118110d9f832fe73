// MetaExperiments.h: the server's experiments: which constants it varies, when, and for whom.
#pragma once

#include <vector>

#include "engine/GlobalState.h"
#include "server/ServerTime.h"

class IDataFileProvider;

struct MetaExperiments {
    REFLECTED(MetaExperiments)

    std::string experimentName;
    std::string startDate; ///< as in "2024-03-01", on the server's clock
    std::int32_t startHour = 0;
    std::string endDate;
    std::int32_t endHour = 0;
    std::vector<std::string> groupNames;    ///< of the players who have each variant
    std::int32_t randomIndex = 0;           ///< which of the player's random numbers puts him into his group
    std::vector<std::string> testVariables; ///< the names of the constants
    std::vector<std::string> testCountries; ///< where players must have installed the game; empty for everywhere
    TRANSIENT ServerTime startDT;           ///< of the dates and hours above
    TRANSIENT ServerTime endDT;
    bool newOnly = false;          ///< only for players who first logged in after the start
    bool persist = false;          ///< whether players keep their variants after the end
    std::int32_t winningIndex = 0; ///< what all others have after the end; -1 if it isn't settled, which gives them the first variant

    /// Which of so many variants the player has while it runs, and which afterwards.
    std::int32_t GetIndexDuring(std::int32_t length) const;
    std::int32_t GetIndexAfter(std::int32_t length) const;
};

class MetaExperimentsManager
{
public:
    static inline Global<std::vector<MetaExperiments>> experiments;

    /// Requests the file with all of them.
    static void LoadData(IDataFileProvider& provider);

    /// The experiment that varies the constant of that name for this player, or null. It stays only until the next load.
    static const MetaExperiments* FindField(std::string_view field);
};
