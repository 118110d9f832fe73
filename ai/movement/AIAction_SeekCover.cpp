/*
 * Chooses a cover for a figure, claims its marker and hands it to AIAction_MoveTo, which does the
 * walking. Markers are gathered by name, narrowed to those that can be reached, and tried until
 * one yields a cover. EvaluateWeight also does the upkeep: it counts down reassessCoverDelay and
 * chooses anew when the marker is lost or the manager asks for it. On a cover path, an arrival
 * reported by AIPathBrain sends the figure on to the next point. LateInit has to run first, since
 * it finds the action that walks.
 */
#include "ai/movement/AIAction_SeekCover.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/movement/AIAction_InCover.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "ai/movement/AIPathBrain.h"
#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/MarkUpManager.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"

namespace
{

using CoverType = SMk_Cover::SMk_CoverType;

const AIActionRegistration<AIAction_SeekCover> seekCover("enemyseekcover");

bool Contains(std::string_view text, std::string_view part)
{
    return text.find(part) != std::string_view::npos;
}

bool StopsAt(const SMk_Cover& cover)
{
    return cover.coverType != CoverType::Exit && cover.coverType != CoverType::Exit_Multiple && cover.coverType != CoverType::CoverPath;
}

} // namespace

// ---- What others ask

bool AIAction_SeekCover::WantsCover() const
{
    const AIBrainStatus* status = OwnerBrain().BrainStatus();
    // A brain without a status counts as alert here, while PostCharacterSetup does nothing without
    // one.
    return seekCoverOnPassive || !status || status->IsAlert();
}

bool AIAction_SeekCover::AtCover() const
{
    // True only with actionMoveTo set, so EvaluateWeight may use that pointer unchecked after it.
    return actionMoveTo && actionMoveTo->AtCoverPointTarget();
}

bool AIAction_SeekCover::WithinChosenCoverRadius(float radius) const
{
    return chosenCover && Distance(OwnerBrain().GetTransform().GetPosition(), chosenCover->markUpPos) < radius;
}

Vector3 AIAction_SeekCover::CoverTargetPosition() const
{
    return actionMoveTo ? actionMoveTo->vTargetPosition : Vector3();
}

float AIAction_SeekCover::DistanceToTargetPosition() const
{
    const Vector3 way = CoverTargetPosition() - OwnerBrain().GetTransform().GetPosition();
    // Height counts only if the cover asks for it: 3 m away and 4 m up is 3 m without the flag and
    // 5 m with it.
    const bool withHeight = chosenCover && chosenCover->IsFlagSet(SMk_Cover::CoverBehaviourFlags::HeightCheckDistance);
    return withHeight ? Length(way) : Zub::Math::MagnitudeXZ(way);
}

bool AIAction_SeekCover::AtTargetPoint(bool finalCoverCheck) const
{
    if (!actionMoveTo || (finalCoverCheck && chosenCover && chosenCover->coverType == CoverType::CoverPath))
        return false;
    return DistanceToTargetPosition() < actionMoveTo->atTargetPosDist;
}

void AIAction_SeekCover::CheckForCoverPointMove()
{
    const MarkUp* marker = chosenCover ? chosenCover->MarkUpVal() : nullptr;
    // The bound is squared: the marker must be more than about 0.63 m from where the figure was
    // sent, so a small drift changes nothing.
    if (marker && SquaredLength(CoverTargetPosition() - marker->GetTransform().GetPosition()) > 0.4f)
        SetNewCover(chosenCover);
}

// ---- It chooses

void AIAction_SeekCover::UpdateCoverPointListByName()
{
    const std::shared_ptr<SMk_Spawn> spawn = OwnerBrain().MarkUpSpawner();
    ScenarioManager* scenario = ScenarioManager::Instance();
    if (!spawn || !scenario || (coverWildcard.empty() && spawn->coverID.empty()))
        return;
    const std::string& id = spawn->coverID;
    std::string pattern = coverWildcard;
    bool isPart = true;
    int length = -1;
    // coverWildcard goes before the spawn point's words. With a markupID of GUARD_03, AUTOCOVER
    // looks for GUARD_03, WILDCARD and COVERPATH for GUARD, the latter with length 6. The first
    // word found wins, so their order matters.
    if (pattern.empty()) {
        const std::string family = spawn->markupID.substr(0, spawn->markupID.find('_'));
        if (Contains(id, "AUTOCOVER"))
            pattern = spawn->markupID;
        else if (Contains(id, "WILDCARD"))
            pattern = family;
        else if (Contains(id, "COVERPATH")) {
            pattern = family;
            length = static_cast<int>(family.size()) + 1;
        } else if (Contains(id, "NONE"))
            return;
        else {
            pattern = id;
            isPart = false;
        }
    }
    for (MarkUp* marker : scenario->GetMarkupByName(pattern, isPart, length))
        coverMarkups.emplace_back(marker);
}

std::vector<MarkUp*> AIAction_SeekCover::FindCandidates() const
{
    const AIBrain& brain = OwnerBrain();
    const std::shared_ptr<SMk_Spawn> spawn = brain.MarkUpSpawner();
    // The spawn point's list is worked out at first need. If it stays empty, the manager is asked
    // what can be reached from where the figure stands now.
    if (spawn && spawn->reachableCover.empty())
        spawn->PrecalcReachableCover();
    std::vector<MarkUp*> candidates;
    if (spawn && !spawn->reachableCover.empty()) {
        for (MarkUp* marker : spawn->reachableCover)
            if (marker && marker->ValidateMarkUp())
                candidates.push_back(marker);
    } else if (MarkUpManager* markers = MarkUpManager::Instance())
        candidates = markers->GetValidMarkupLists_Reachable(MarkUp::CoverPoint, brain.GetTransform().GetPosition());
    if (candidates.empty())
        return candidates;
    // Names narrow the list but keep its order, on which bestCover relies. If no names were found,
    // each candidate passes, except with NONE, which clears them all.
    if (!coverMarkups.empty())
        std::erase_if(candidates, [this](const MarkUp* marker) { return std::ranges::find(coverMarkups, marker) == coverMarkups.end(); });
    else if (spawn && Contains(spawn->coverID, "NONE"))
        candidates.clear();
    return candidates;
}

void AIAction_SeekCover::AssessCover(MarkUp* exclude)
{
    // A cover whose marker is still active in the scene is kept, so repeated calls change nothing.
    // Otherwise the names are dropped as well and looked up again.
    if (chosenCover) {
        const MarkUp* marker = chosenCover->MarkUpVal();
        if (marker && marker->GetSceneObject().IsActive())
            return;
        OwnerBrain().CleanUpMarkUps();
        coverMarkups.clear();
        chosenCover = nullptr;
    }
    if (coverMarkups.empty())
        UpdateCoverPointListByName();
    ScenarioManager* scenario = ScenarioManager::Instance();
    std::vector<MarkUp*> candidates = scenario ? FindCandidates() : std::vector<MarkUp*>();
    std::erase(candidates, exclude);
    // FindCover may give null, which leaves chosenCover null. That marker is struck off and
    // another tried, so the loop ends after at most one try for each candidate. Without a scenario
    // there are no candidates, so the pointer is set in here.
    while (!candidates.empty() && !chosenCover) {
        const auto chosen = candidates.begin() + (bestCover ? 0 : Rand::RandomInt(static_cast<int>(candidates.size())));
        SetNewCover(scenario->FindCover(*chosen));
        candidates.erase(chosen);
    }
    noCover = !chosenCover;
    if (chosenCover)
        Claim(*chosenCover);
}

// The cover comes by value, so a caller may pass chosenCover itself to send the figure there anew.
// Null only clears the choice: AIAction_MoveTo isn't told.
void AIAction_SeekCover::SetNewCover(std::shared_ptr<SMk_Cover> newCover)
{
    chosenCover = std::move(newCover);
    if (!chosenCover || !actionMoveTo)
        return;
    constexpr float facingFar = 5, facingClose = 1; // In metres.
    actionMoveTo->SetNewSMkTarget(chosenCover, StopsAt(*chosenCover), chosenCover->BlendToCover(), chosenCover->BlendToFacing(), facingFar,
                                  facingClose);
}

void AIAction_SeekCover::Claim(const SMk_Cover& cover) const
{
    MarkUpOwner* owner = OwnerBrain().GetMarkUpOwner();
    if (owner && cover.MarkUpVal() && cover.coverType != CoverType::Exit_Multiple)
        owner->ClaimMarkup(*cover.MarkUpVal());
}

void AIAction_SeekCover::ReassessCover(bool excludeCurrent)
{
    // On a cover path the choice stands, and ForceNewCover then only changes what a later choice
    // goes by.
    if (OwnerBrain().IsDead() || (chosenCover && chosenCover->coverType == CoverType::CoverPath))
        return;
    // Has to be read before chosenCover is reset below. If this marker was the only candidate, the
    // figure ends up without a cover.
    MarkUp* exclude = excludeCurrent && chosenCover ? chosenCover->MarkUpVal() : nullptr;
    if (actionMoveTo)
        actionMoveTo->ClearAtTarget();
    if (actionInCover)
        actionInCover->InvalidateCover();
    OwnerBrain().CleanUpMarkUps();
    chosenCover = nullptr;
    AssessCover(exclude);
}

void AIAction_SeekCover::ForceNewCover(std::string newWildcard)
{
    coverWildcard = std::move(newWildcard);
    coverMarkups.clear();
    // Stays off afterwards, so later choices are random too. An empty wildcard brings back the
    // names from the spawn point.
    bestCover = false;
    ReassessCover(true);
}

// ---- Its life

void AIAction_SeekCover::LateInit()
{
    actionMoveTo = OwnerBrain().FindAction<AIAction_MoveTo>();
    actionInCover = OwnerBrain().FindAction<AIAction_InCover>();
    noCover = false;
    chosenCover = nullptr;
}

void AIAction_SeekCover::PostCharacterSetup()
{
    const AIBrainStatus* status = OwnerBrain().BrainStatus();
    if (status && status->IsAlert())
        AssessCover(nullptr);
}

void AIAction_SeekCover::ChangeOfBrainStatus(AIStatus status, bool /*initialisation*/)
{
    if (!OwnerBrain().IsDead() && (status == AIStatus::Alert || (seekCoverOnPassive && status == AIStatus::Passive)))
        AssessCover(nullptr);
}

void AIAction_SeekCover::HandleLocationReached()
{
    const MarkUp* marker = chosenCover ? chosenCover->MarkUpVal() : nullptr;
    const AIPathBrain* path = OwnerBrain().PathBrain();
    // All actions hear of an arrival, so it checks that the path led to the marker of its own
    // cover.
    if (!marker || chosenCover->coverType != CoverType::CoverPath || !path || path->GetTarget() != &marker->GetTransform())
        return;
    if (actionInCover) {
        // This copy keeps the cover alive while its script runs, and shows afterwards whether
        // another was chosen.
        const std::shared_ptr<SMk_Cover> reached = chosenCover;
        AIAction_InCover::TellCover(*reached);
        if (!HasBrain() || chosenCover != reached) // Its script may have other plans for the figure.
            return;
    }
    const std::shared_ptr<SMk_Cover> next = chosenCover->GetNextPathCover();
    if (!next)
        return;
    OwnerBrain().CleanUpMarkUps();
    if (next->coverType != CoverType::CoverPath)
        Claim(*next);
    SetNewCover(next);
}

// ---- Its frame

bool AIAction_SeekCover::UpdateCoverReassessments()
{
    MarkUp* marker = chosenCover ? chosenCover->MarkUpVal() : nullptr;
    MarkUpManager* markers = MarkUpManager::Instance();
    const MarkUpOwner* self = OwnerBrain().GetMarkUpOwner();
    const bool isOwner =
        marker && std::ranges::any_of(marker->markupOwners, [self](const Ref<MarkUpOwner>& owner) { return owner && owner == self; });
    // Without a usable marker the delay is cut to one frame's time at most: 0.5 s becomes 0.016 s,
    // and -1 becomes 0. The subtraction below then brings it to 0 or less, so it chooses in this
    // very frame, and again in the next evaluation if it finds none.
    if (!marker || (!isOwner && !(markers && markers->MarkupIsValid(*marker, MarkUp::CoverPoint))))
        reassessCoverDelay = std::min(std::max(reassessCoverDelay, 0.f), Time::delta);
    if (reassessCoverDelay < 0)
        return false;
    reassessCoverDelay -= Time::delta;
    if (reassessCoverDelay > 0)
        return true;
    reassessCoverDelay = -1;
    ReassessCover(false);
    return true;
}

int AIAction_SeekCover::EvaluateWeight()
{
    AIBrain& brain = OwnerBrain();
    if (brain.IsDead() || !WantsCover())
        return Evaluation(ActionWeights::INACTIVE, "DEAD OR CALM");
    if (UpdateCoverReassessments())
        return Evaluation(ActionWeights::INACTIVE, "CHOOSES");
    const MarkUpManager* markers = MarkUpManager::Instance();
    if (markers && markers->HasForcedCoverReEvaluation()) {
        // While the delay runs, UpdateCoverReassessments ends this method earlier, so a request
        // that still stands can't set it back to half a second.
        if (markers->delayReassess)
            reassessCoverDelay = 0.5f;
        else
            ReassessCover(false);
    }
    // Reached only if the forced choice just above found nothing: without a marker,
    // UpdateCoverReassessments would have returned true already.
    if (!chosenCover)
        return Evaluation(ActionWeights::INACTIVE, "NO COVER");
    const AIBrainStatus* status = brain.BrainStatus();
    if (!AtCover())
        return Evaluation(status && status->IsAlert() ? ActionWeights::SEEKCOVER : ActionWeights::INACTIVE, "ON ITS WAY");
    if (actionMoveTo->IsComingToRest())
        return Evaluation(ActionWeights::SEEKCOVER, "ARRIVES");
    const MarkUp* marker = chosenCover->MarkUpVal();
    if (!marker || !marker->IsActiveAndEnabled())
        ReassessCover(false);
    return Evaluation(ActionWeights::INACTIVE, "AT ITS COVER");
}

void AIAction_SeekCover::BrainActiveUpdate()
{
    if (chosenCover && actionMoveTo && actionMoveTo->GetSMkTarget() != chosenCover) // It was calm for a while, and went elsewhere.
        SetNewCover(chosenCover);
}

std::string AIAction_SeekCover::ActionStatus()
{
    return fmt::format("{}\nCover {} of {} by name\nChooses {} by {}\nNone found: {}, anew in {:.2f} s", AIAction::ActionStatus(),
                       chosenCover ? chosenCover->markupID : "NONE", coverMarkups.size(), bestCover ? "the nearest" : "any",
                       coverWildcard.empty() ? "its spawn point" : coverWildcard, noCover, reassessCoverDelay);
}

#include "ai/movement/AIAction_SeekCover.described.h"
