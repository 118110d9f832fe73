// MarkUpManager.h: finds markers by name, and those that can be used now.
#pragma once

#include "core/Singletons.h"

class MarkUp;

/// Stands in a level. Types are those of MarkUp::MarkUpType.
class MarkUpManager final : public MonoSingleton<MarkUpManager>
{
    REFLECTED_OBJECT(MarkUpManager)

public:
    void RegisterMarkup(MarkUp& marker);
    /// Forgets them all.
    void Reset();

    /// The first that has registered by that name, or null.
    MarkUp* FindMarkupByName(std::string_view name);
    /// Those that can be used and be walked to, the nearest first.
    std::vector<MarkUp*> GetValidMarkupLists_Reachable(int type, Vector3 from);
    /// As of the last evaluation.
    bool MarkupIsValid(const MarkUp& marker, int type);

    /// Finds out anew which can be used. The reason is for developers.
    void ReEvaluateMarkUps(std::string_view reason);
    /// All look for cover again.
    void ForceCoverReEvaluation();
    /// A level script has just made all look for cover again.
    bool HasForcedCoverReEvaluation();

    bool delayReassess = true; ///< they take a moment before they do
};
