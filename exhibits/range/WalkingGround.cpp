/*
 * Reads a navigation graph from a file and keeps it active until this component is destroyed. A
 * file that can't be read ends in an exception.
 */
#include "exhibits/range/WalkingGround.h"

#include "engine/Assets.h"
#include "engine/navigation/NavigationGraph.h"

void WalkingGround::WhenCreated()
{
    const std::optional<std::string> file = Assets::ReadFile(graph);
    if (!file)
        throw std::runtime_error(fmt::format("There is no file {}.", graph));
    NavigationGraph::SetActive(NavigationGraph::FromJson(*file));
}

void WalkingGround::WhenDestroyed()
{
    NavigationGraph::SetActive(nullptr);
}

#include "exhibits/range/WalkingGround.described.h"
