// TextGraph.h: graphs that people have written as text, see graph/runtime/GraphJSON.h.
//
//     {"name": "Menu", "components": {"TextGraph": {"graph": "graphs/Menu.json", "objects": ["Menu", "Rows"]}}}
#pragma once

#include <filesystem>

#include "engine/Component.h"

/// Stands only in sources: the document has a GraphController with the stored graph in its place. If there is one beside it, that gets the
/// graph.
class TextGraph final : public Component
{
    REFLECTED_OBJECT(TextGraph)

public:
    std::string graph;                ///< the path of its text in the package
    std::vector<Ref<Object>> objects; ///< which the text calls 0, 1, ...

    /// For all in the object and below it. Mistakes are logged with the path of the text and the node.
    static void StoreAll(SceneObject& object, const std::filesystem::path& folder);

private:
    void Store(const std::filesystem::path& folder) const;
};
