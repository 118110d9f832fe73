// TextGraph.h: graphs that people have written as text.
#pragma once

#include "engine/Component.h"

namespace Zub
{
class GraphController;
}

/// Gives a graph to the GraphController beside it, which must come after it.
class TextGraph final : public Component
{
    REFLECTED_OBJECT(TextGraph)

public:
    std::string graph;                ///< the path of its text
    std::vector<Ref<Object>> objects; ///< which the text calls 0, 1, ...

    void WhenCreated() override;

    /// Stores the graph in the controller. Throws std::runtime_error if there is none.
    static void Store(const std::string& graph, std::span<Object* const> objects, Zub::GraphController& controller);
};
