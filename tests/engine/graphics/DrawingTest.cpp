#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Overlay.h"
#include "tests/support/PictureTest.h"

namespace
{

class DrawingTest : public PictureTest
{
protected:
    /// Shows 16 x 9.6 metres around the origin.
    static Camera& MakeFlatCamera()
    {
        Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
        camera.GetTransform().SetPosition({0, 0, -10});
        camera.orthographic = true;
        camera.orthographicSize = 4.8f;
        return camera;
    }

    static Material& MakeMaterial(const char* shader) { return World::CreateAsset<Material>(*Shader::Find(shader)); }

    /// A square with a side of 4 metres.
    static MeshRenderer& MakeQuad(Vector3 position, Color tint, Material* material = nullptr)
    {
        Mesh& mesh = World::CreateAsset<Mesh>();
        mesh.MarkDynamic();
        mesh.SetVertices(std::array<Vector3, 4>{{{-2, -2, 0}, {2, -2, 0}, {2, 2, 0}, {-2, 2, 0}}});
        mesh.SetUvs(std::array<Vector2, 4>{{{0, 0}, {1, 0}, {1, 1}, {0, 1}}});
        mesh.SetTriangles(std::array{0, 1, 3, 1, 2, 3});
        if (!material) {
            material = &MakeMaterial("Zub/GUI/Transparent");
            material->SetColor("_TintColor", tint * 0.5f);
        }
        SceneObject& object = SceneObject::Create("Quad");
        object.GetTransform().SetPosition(position);
        object.AddComponent<MeshFilter>().mesh = &mesh;
        MeshRenderer& renderer = object.AddComponent<MeshRenderer>();
        renderer.SetMaterial(material);
        return renderer;
    }
};

TEST_F(DrawingTest, Order)
{
    MakeFlatCamera();
    MakeQuad({-4, 1, 0}, {1, 0, 0, 1});
    MakeQuad({-3, 0, -1}, {0, 1, 0, 0.5f});
    MakeQuad({-2, -1, 1}, {0, 0, 1, 1});
    ExpectFrame("engine/graphics/pictures/Order.png");
}

TEST_F(DrawingTest, Overlay)
{
    Overlay::drawing->Add(Bind([] {
        Overlay::Rectangle({10, 8, 140, 80}, {0.2f, 0.3f, 0.6f, 1});
        const Overlay::TextStyle title{.size = 18, .color = {1, 1, 0, 1}, .bold = true};
        const Vector2 size = Overlay::MeasureText("Äпщ", title);
        Overlay::Rectangle({20, 12, size.x, size.y}, {1, 1, 1, 0.3f});
        Overlay::Text("Äпщ", {20, 12}, title);
        Overlay::Text("Two lines,\nlarge enough", {20, 40}, {.size = 14});
    }));
    ExpectFrame("engine/graphics/pictures/Overlay.png");
}

} // namespace
