/*
 * Answers how a figure settles on a cover and, on a cover path, where it may go next.
 * PostScenarioSetup gathers the following covers by their names, and GetNextPathCover picks one
 * from that list each time it is asked.
 */
#include "levelscript/markers/SMk_Cover.h"

#include "core/Collections.h"
#include "levelscript/markers/MarkUp.h"
#include "missions/scenario/ScenarioManager.h"

using Flags = SMk_Cover::CoverBehaviourFlags;

bool SMk_Cover::BlendToCover() const
{
    return coverType == SMk_CoverType::Melee || !IsFlagSet(Flags::VagueStopPos);
}

bool SMk_Cover::BlendToFacing() const
{
    return FaceTargetDirection() || IsFlagSet(Flags::FaceNodeDir);
}

bool SMk_Cover::FaceTargetDirection() const
{
    return coverType == SMk_CoverType::Melee || AnyFlagsSet(Flags::FaceTargetDir | Flags::MeleeFacing);
}

void SMk_Cover::PrepFromLoad()
{
    SMk_Base::PrepFromLoad();
    // Done once for each record: if FaceTargetDir is cleared later, a further call doesn't bring
    // it back.
    if (!IsFlagSet(Flags::Initialised))
        coverBehaviourFlags |= Flags::Initialised | Flags::FaceTargetDir;
}

void SMk_Cover::PostScenarioSetup()
{
    childCover.clear();
    const ScenarioManager* scenario = ScenarioManager::Instance();
    if (!scenario || !MarkUpVal() || coverType != SMk_CoverType::CoverPath)
        return;
    for (const auto& cover : scenario->coverList)
        if (cover.get() != this && cover->MarkUpVal() && IsFollowedBy(*cover))
            childCover.push_back(cover);
}

// Without a wildcard, "A1" leads to "A12", but not to "A123", which is two characters longer. With
// the wildcard "B" and a length of 2, it leads to "B123", but not to "B1234".
bool SMk_Cover::IsFollowedBy(const SMk_Cover& cover) const
{
    const int added = static_cast<int>(cover.markupID.size()) - static_cast<int>(markupID.size());
    return cover.markupID.find(GetNextWildCard()) != std::string::npos &&
           (nextCoverWildcard.empty() ? added == 1 : nextCoverWildcardLength < 1 || added <= nextCoverWildcardLength);
}

std::shared_ptr<SMk_Cover> SMk_Cover::GetNextPathCover()
{
    std::vector<std::shared_ptr<SMk_Cover>> all, unused;
    for (const auto& child : childCover) {
        const std::shared_ptr<SMk_Cover> cover = child.lock();
        const MarkUp* marker = cover ? cover->MarkUpVal() : nullptr;
        if (!marker || !marker->IsActiveAndEnabled())
            continue;
        all.push_back(cover);
        if (!marker->IsUsed())
            unused.push_back(cover);
    }
    // Used covers are taken only if no other is left, so that a figure doesn't stop halfway along
    // the path.
    return all.empty() ? nullptr : GetRandom(unused.empty() ? all : unused, Rand::GetRandState());
}

#include "levelscript/markers/SMk_Cover.described.h"
