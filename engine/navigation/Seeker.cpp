#include "engine/navigation/Seeker.h"

#include "engine/Time.h"
#include "engine/navigation/NavigationGraph.h"

void Seeker::RequestPath(Vector3 from, Vector3 to)
{
    request = {from, to, Time::frameCount};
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
    const auto to = from ? graph->FindNearest(wanted.to, from->island) : std::nullopt;
    if (!to)
        return {};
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
    if (endsExactly && IsNear(to->position, graph->FindNearest(wanted.to)->position))
        corners.back() = wanted.to;
    return {std::move(corners)};
}

#include "engine/navigation/Seeker.described.h"
