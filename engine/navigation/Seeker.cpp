/*
 * Keeps one path request, answers it from the navigation graph in a later frame and broadcasts
 * lastPath, even when no way was found and it is empty.
 */
#include "engine/navigation/Seeker.h"

#include "engine/Time.h"
#include "engine/navigation/NavigationGraph.h"

void Seeker::RequestPath(Vector3 from, Vector3 to)
{
    // A waiting request keeps its frame number; renewed by a caller that asks in every frame, it
    // could make EachFrame return early each time.
    if (IsActiveAndEnabled())
        request = {from, to, request ? request->frame : Time::frameCount};
}

void Seeker::EachFrame()
{
    if (!request || request->frame == Time::frameCount)
        return;
    // The request is emptied before the broadcast, so a listener can ask again from within the
    // callback.
    FindPath(*std::exchange(request, std::nullopt));
    pathCallback.Broadcast("Seeker::pathCallback", lastPath);
}

void Seeker::FindPath(const Request& wanted)
{
    std::vector<Vector3>& corners = lastPath.corners;
    corners.clear();
    lastPath.isPartial = false;
    const std::shared_ptr<const NavigationGraph> graph = NavigationGraph::GetActive();
    const auto from = graph ? graph->FindNearest(wanted.from) : std::nullopt;
    const auto end = from ? graph->FindNearest(wanted.to) : std::nullopt;
    if (!end)
        return;
    const auto to = NavigationGraph::IsPathPossible(*from, *end) ? end : graph->FindNearest(wanted.to, from->island);
    const std::span<const Vector3> found = graph->FindPath(*from, *to);
    if (found.empty())
        return;
    corners.assign(found.begin(), found.end());
    // Both places are on the graph, so a goal slightly off it doesn't make the path partial.
    lastPath.isPartial = !IsNear(to->position, end->position);
    if (simplifies) {
        // After an erasure i stays, to try the same corner against the next one further on. The
        // first and last corners remain.
        for (std::size_t i = 0; i + 2 < corners.size();) {
            const auto node = graph->FindNearest(corners[i]);
            if (node && !graph->IsObstructed(*node, corners[i + 2]))
                corners.erase(corners.begin() + static_cast<std::ptrdiff_t>(i) + 1);
            else
                ++i;
        }
    }
    if (startsExactly)
        corners.front() = wanted.from;
    if (endsExactly && !lastPath.isPartial)
        corners.back() = wanted.to;
}

#include "engine/navigation/Seeker.described.h"
