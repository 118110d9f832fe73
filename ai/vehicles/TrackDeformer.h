// TrackDeformer.h: lets the track of a tank follow its wheels up and down.
#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"
#include "flow/sessions/MissionOrder.h"

class Mesh;

/// It bends the mesh of the MeshFilter beside it, of which it takes a copy: others may show the same one.
class TrackDeformer final : public Component
{
    REFLECTED_OBJECT(TrackDeformer)

public:
    static constexpr int frameOrder = MissionOrder::cutscenes; ///< after all that moves wheels

    std::vector<Ref<Transform>> Anchor_Array; ///< such as the wheels
    // An anchor moves the vertices that are no further from it at first, in the mesh's own units.
    float toleranceX = 0.5f;
    float toleranceZ = 0.5f;

    void WhenCreated() override;
    void WhenDestroyed() override;
    void EachFrame() override;

private:
    struct Anchor {
        Ref<Transform> transform;
        float height = 0; ///< at first, in its parent's space
        std::vector<int> vertices;
    };

    Ref<Mesh> thisMesh; ///< null without one
    std::vector<Anchor> anchors;
    std::vector<Vector3> initialVertices;
    std::vector<Vector3> currentVertices;
};
