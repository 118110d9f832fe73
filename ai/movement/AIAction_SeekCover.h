// AIAction_SeekCover.h: sends alert figures to a cover of their own.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ai/brain/AIAction.h"
#include "engine/Math.h"

class AIAction_InCover;
class AIAction_MoveTo;
class MarkUp;
class SMk_Cover;

/// Which ones a figure may take, its spawn point tells: see SMk_Spawn::coverID. Once it is there, AIAction_InCover goes on.
class AIAction_SeekCover : public AIAction
{
    REFLECTED_OBJECT(AIAction_SeekCover)

public:
    bool bestCover = true;           ///< the one nearest to its spawn point, not any
    std::string coverWildcard;       ///< what the names of its covers have in common, in place of what the spawn point says
    bool seekCoverOnPassive = false; ///< it needn't be alert

    /// Null if it has none.
    const std::shared_ptr<SMk_Cover>& ChosenCoverPoint() const { return chosenCover; }
    /// It is on its way to one, or there.
    bool HasCover() const { return chosenCover && WantsCover(); }
    bool AtCover() const;
    /// In metres.
    bool WithinChosenCoverRadius(float radius) const;
    float DistanceToTargetPosition() const;
    Vector3 CoverTargetPosition() const;
    /// With finalCoverCheck, not where its way only leads on.
    bool AtTargetPoint(bool finalCoverCheck) const;

    /// Another one, if there is one whose name contains the text.
    void ForceNewCover(std::string newWildcard);
    void ForceNewRandomCover() { ForceNewCover({}); }
    /// Its cover stands on something that moves.
    void ChosenCoverPointMoved() { SetNewCover(chosenCover); }
    void CheckForCoverPointMove();

    void LateInit() override;
    void PostCharacterSetup() override;
    int EvaluateWeight() override;
    void BrainActiveUpdate() override;
    void HandleLocationReached() override;
    void ChangeOfBrainStatus(AIStatus status, bool initialisation) override;
    std::string ActionStatus() override;

protected:
    bool WantsCover() const;
    /// Keeps the one that it has, or chooses one.
    void AssessCover(MarkUp* exclude);
    void ReassessCover(bool excludeCurrent);

    TRANSIENT AIAction_MoveTo* actionMoveTo = nullptr;
    TRANSIENT std::shared_ptr<SMk_Cover> chosenCover;

private:
    bool UpdateCoverReassessments();
    /// By name. Empty if any will do.
    void UpdateCoverPointListByName();
    std::vector<MarkUp*> FindCandidates() const;
    void SetNewCover(std::shared_ptr<SMk_Cover> newCover);
    void Claim(const SMk_Cover& cover) const;

    TRANSIENT AIAction_InCover* actionInCover = nullptr;
    TRANSIENT std::vector<Ref<MarkUp>> coverMarkups; ///< that it may take; all if it is empty
    TRANSIENT bool noCover = false;                  ///< it has found none
    TRANSIENT float reassessCoverDelay = 0;          ///< until it chooses anew, in seconds; never below 0
};
