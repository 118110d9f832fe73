/*
 * Turns the progress reported for groups into a target and a smoothed value, for each context and
 * for the whole. Groups are added to contexts first, then SetProgress raises them, and Update
 * carries the result into what is displayed. Sizes are kept apart and serve DisplaySizes alone.
 */
#include "content/ProgressData.h"

#include "engine/Time.h"

namespace
{

// Short of 1, since averaged and weighted floats may end just below it.
constexpr float complete = 0.999f;

} // namespace

void ProgressData::Update()
{
    float sum = 0;
    for (auto& [name, context] : contexts) {
        context.target = 0;
        for (const std::string& group : context.groups)
            context.target += groupProgress[group];
        // Groups at 0.5 and 1 give 0.75, which a weight of 0.4 turns into 0.3 of the sum. The
        // divisor is at least 1 for a context without groups. Weights aren't normalised, so they
        // should add up to 1.
        context.target /= std::max<float>(context.groups.size(), 1);
        context.current = std::min(context.target, context.current + Time::delta);
        sum += context.target * ProgressContextWeight(name);
    }
    // A group added later lowers its context's average; the maximum keeps the whole bar from going
    // back.
    progressTarget = std::max(progressTarget, sum);
    progressCurrent = std::min(progressTarget, progressCurrent + Time::delta);
}

void ProgressData::SetContextWeight(std::string_view context, float weight)
{
    weights[std::string(context)] = weight;
}

void ProgressData::AddProgressGroup(std::string_view context, std::string_view group)
{
    // The context is created even if the group is empty.
    std::vector<std::string>& groups = contexts[std::string(context)].groups;
    if (group.empty() || std::ranges::find(groups, group) != groups.end())
        return;
    groups.emplace_back(group);
    groupProgress[std::string(group)] = 0;
}

void ProgressData::SetGroupDataSize(std::string_view group, std::int64_t bytes)
{
    groupSizes[std::string(group)] = bytes;
}

// Ignores groups that were never added, and values below the one known.
void ProgressData::SetProgress(std::string_view group, float progress)
{
    if (float* known = groupProgress.TryGet(std::string(group)); known && progress > *known)
        *known = progress;
}

bool ProgressData::ProgressComplete() const
{
    return forceComplete || progressCurrent >= complete;
}

bool ProgressData::ProgressTargetComplete() const
{
    return forceComplete || progressTarget >= complete;
}

IProgress::Completion ProgressData::ProgressComplete(std::span<const std::string> names) const
{
    // Without names, both stay true.
    Completion completion{true, true};
    for (const std::string& name : names) {
        const Context& context = contexts.at(name);
        completion.target &= forceComplete || context.target > complete;
        completion.displayed &= forceComplete || context.current > complete;
    }
    return completion;
}

float ProgressData::ProgressCurrent(const std::string& context) const
{
    const Context* known = contexts.TryGet(context);
    return known ? known->current : 0;
}

float ProgressData::ProgressContextWeight(const std::string& context) const
{
    const float* weight = weights.TryGet(context);
    return weight ? *weight : 1;
}

ProgressData::Sizes ProgressData::DisplaySizes() const
{
    Sizes sizes;
    for (const auto& [group, size] : groupSizes) {
        const float* progress = groupProgress.TryGet(group);
        if (!progress)
            continue;
        sizes.total += size;
        // Doubles, because a float holds whole numbers exactly only up to 16777216, which byte
        // sizes soon pass.
        sizes.done += static_cast<std::int64_t>(static_cast<double>(*progress) * static_cast<double>(size));
    }
    return sizes;
}
