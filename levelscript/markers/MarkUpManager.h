// MarkUpManager.h: finds markers by name, and those that can be used now.
#pragma once

#include <array>
#include <optional>

#include "core/Singletons.h"
#include "engine/Map.h"

class MarkUp;

/// Stands in a level. Types are those of MarkUp::MarkUpType, added up. By type it finds only covers and waypoints, and of several with
/// one name only the first.
class MarkUpManager final : public MonoSingleton<MarkUpManager>
{
    REFLECTED_OBJECT(MarkUpManager)

public:
    /// Under its present name. It counts as one that can't be used until the next evaluation.
    void RegisterMarkup(MarkUp& marker);
    /// Forgets its name, too, whoever else has it.
    void RemoveMarkup(MarkUp& marker);
    /// Destroys them all, but for those that are persistent.
    void Reset();

    /// The first that has registered by that name, or null.
    MarkUp* FindMarkupByName(std::string_view name);

    // ---- Which can be used, as of the last evaluation

    std::vector<MarkUp*> GetValidMarkupLists(int types);
    /// Those that are active and can be walked to, the nearest first.
    std::vector<MarkUp*> GetValidMarkupLists_Reachable(int types, Vector3 from);
    /// Null if there is none.
    MarkUp* FindNearestMarkup(int types, Vector3 position);
    MarkUp* FindRandomMarkup(int types);
    bool MarkupIsValid(const MarkUp& marker, int types);

    /// All that can be walked to, whoever uses them now. The nearest comes first.
    std::vector<MarkUp*> GetMarkupLists_Reachable(int types, Vector3 from);

    /// Finds out anew which can be used. The reason is for developers.
    void ReEvaluateMarkUps(std::string_view reason);
    /// All look for cover again.
    void ForceCoverReEvaluation();
    /// Whether they have to, in that frame and the next.
    bool HasForcedCoverReEvaluation() const;

    /// Whether they take a moment before they do. Until the scenario ends, then as the level has it.
    void SetDelayReassess(bool delay);

    bool delayReassess = true;
    TRANSIENT std::string reevaluateReason;

private:
    std::vector<MarkUp*> GetMarkers(int types) const;
    void FindValid();

    Map<std::int32_t, Ref<MarkUp>> markers; ///< by instance id
    Map<std::string, Ref<MarkUp>> markersByName;
    std::array<Map<std::string, Ref<MarkUp>>, 3> markersByType;
    std::array<std::vector<Ref<MarkUp>>, 3> validByType; ///< as of so many changes: see MarkUp::changesOfUse. Dozens ask in each frame
    int knownChanges = -1;
    std::optional<bool> ownDelayReassess; ///< the level's, while a script has changed it
    int forcedFrame = -2;                 ///< when all had to look for cover again
};
