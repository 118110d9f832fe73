#include "engine/navigation/Seeker.h"

#include "engine/Time.h"
#include "engine/navigation/NavigationGraph.h"

void Seeker::RequestPath(Vector3 from, Vector3 to)
{
    if (IsActiveAndEnabled())
        request = {from, to, request ? request->frame : Time::frameCount};
}

void Seeker::EachFrame()
{
    if (!request || request->frame == Time::frameCount)
        return;
    lastPath = FindPath(*std::exchange(request, std::nullopt));
    const NavigationPath path = lastPath; // Who hears of it may ask for the next one.
    pathCallback.Broadcast("Seeker::pathCallback", path);
}

NavigationPath Seeker::FindPath(const Request& wanted) const
{
    const std::shared_ptr<const NavigationGraph> graph = NavigationGraph::GetActive();
    const auto from = graph ? graph->FindNearest(wanted.from) : std::nullopt;
    const auto end = from ? graph->FindNearest(wanted.to) : std::nullopt;
    if (!end)
        return {};
    const auto to = NavigationGraph::IsPathPossible(*from, *end) ? end : graph->FindNearest(wanted.to, from->island);
    const bool isPartial = !IsNear(to->position, end->position);
    std::vector<Vector3> corners = graph->FindPath(*from, *to);
    if (simplifies) {
        for (std::size_t i = 0; i + 2 < corners.size();) {
            const auto node = graph->FindNearest(corners[i]);
            if (node && !graph->IsObstructed(*node, corners[i + 2]))
                corners.erase(corners.begin() + static_cast<std::ptrdiff_t>(i) + 1);
            else
                ++i;
        }
    }
    if (corners.empty())
        return {};
    if (startsExactly)
        corners.front() = wanted.from;
    if (endsExactly && !isPartial)
        corners.back() = wanted.to;
    return {std::move(corners), isPartial};
}

#include "engine/navigation/Seeker.described.h"
