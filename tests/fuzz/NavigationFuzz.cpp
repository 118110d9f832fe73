/*
 * Reads a navigation graph and, if it is accepted, searches it between two fixed places.
 * FindNearest may find nothing, so the path and the obstruction are asked for only with both ends.
 */
#include "engine/Json.h"
#include "engine/navigation/NavigationGraph.h"
#include "tests/fuzz/Fuzz.h"

/// Whatever is accepted can be searched.
FUZZ(Navigation)
{
    std::shared_ptr<const NavigationGraph> graph;
    try {
        graph = NavigationGraph::FromJson(input);
    } catch (const std::invalid_argument&) {
        return;
    } catch (const JsonError&) {
        return;
    }
    const auto from = graph->FindNearest({1, 0, 1});
    const auto to = graph->FindNearest({50, 3, 20});
    if (from && to) {
        graph->FindPath(*from, *to);
        graph->IsObstructed(*from, to->position);
    }
}
