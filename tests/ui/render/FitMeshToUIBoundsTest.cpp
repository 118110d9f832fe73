/*
 * Checks that FitMeshToUIBounds scales a model evenly by the tighter of width and height, whatever
 * its depth. One model gets several meshes in turn, with a frame after each to let the scale
 * follow.
 */
#include "ui/render/FitMeshToUIBounds.h"

#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "tests/ui/framework/Interface.h"

TEST(FitMeshToUIBoundsTest, ShowsTheWholeModelWithinTheElement)
{
    const Interface ui;
    auto& element = UIElement::Create<UIElement>(ui.root);
    element.SetWidth(100);
    element.SetHeight(100);
    element.SetScale({1, 0.5f});
    auto& fit = element.GetSceneObject().AddComponent<FitMeshToUIBounds>();
    World::Frame(0.1f); // It waits for a model.
    SceneObject& model = SceneObject::Create("Model");
    fit.uielement = &element;
    fit.GO = &model;
    auto& mesh = World::CreateAsset<Mesh>();
    model.AddComponent<MeshFilter>().mesh = &mesh;

    struct Case {
        Vector3 size;
        bool stretched;
        Vector3 scale;
    };
    // The element is 100 x 100. For 4 x 2, 100 / 4 = 25 is less than 100 / 2 = 50, so 25 is taken.
    // A width of 0 sets no limit, which leaves 100 / 5 = 20, and stretching halves its y to 10.
    // The last case expects the scale of the one before it, so their order matters.
    for (const Case& each : {Case{{4, 2, 1}, false, {25, 25, 25}},
                             {{4, 5, 20}, false, {20, 20, 20}},
                             {{0, 5, 1}, true, {20, 10, 20}},
                             {{0, 0, 1}, false, {20, 10, 20}}}) { // Nothing fits a needle seen from its tip.
        // Two opposite corners are enough to give the mesh its bounds.
        mesh.SetVertices(std::array{Vector3{}, each.size});
        fit.postApplyElementScale = each.stretched;
        World::Frame(0.1f);
        EXPECT_TRUE(IsNear(model.GetTransform().GetLocalScale(), each.scale)) << each.size.x << " x " << each.size.y;
    }
    EXPECT_EQ(model.GetTransform().GetPosition(), element.GetTransform().GetPosition());
}
