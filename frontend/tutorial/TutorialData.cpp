/*
 * Picks, for each pair of lists in a step, the one that counts for this player.
 */
#include "frontend/tutorial/TutorialData.h"

#include "missions/data/BossStrandHelper.h"

namespace
{

using Texts = std::vector<std::string>;

// Gives a reference to one of the two lists, not a copy, so it lives no longer than the step.
const Texts& Choose(const Texts& usual, const Texts& other)
{
    return !other.empty() && BossStrandHelper::IsUsingZ1RifleFlow() ? other : usual;
}

} // namespace

const Texts& TutorialData::GetCriteria() const
{
    return Choose(criteria4, criteria5);
}

const Texts& TutorialData::GetSkipCriteria() const
{
    return Choose(skipCriteria4, skipCriteria5);
}

const Texts& TutorialData::GetDataKeys() const
{
    return Choose(data2, data3);
}

#include "frontend/tutorial/TutorialData.described.h"
