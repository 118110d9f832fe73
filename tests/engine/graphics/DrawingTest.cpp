/*
 * Builds small scenes from quads, boxes, lines and texts, lets the cameras draw a frame and checks
 * the outcome. Most tests hand the frame to ExpectFrame with the path of a picture; where one
 * pixel is enough, they call World::Frame(0) and read the screen back. The fixture's helpers
 * create assets and objects in the world and return references, so that a test can go on changing
 * them until the frame is drawn. Handlers of camera and overlay events have to be added before the
 * frame that should call them. The order in which objects are created matters too, because the
 * hierarchy can decide what lies on top.
 */
#include "engine/graphics/Drawing.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/graphics/Lines.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Overlay.h"
#include "engine/graphics/Texture.h"
#include "tests/support/PictureTest.h"

namespace
{

/// The pictures are 16 metres wide and 9.6 high, with the origin in the middle.
class DrawingTest : public PictureTest
{
protected:
    // Half the height is 4.8, which makes the 9.6 metres of the picture; the 16 metres across
    // follow from its shape. The camera looks along z from -10, so a thing at z = 0 is 10 metres
    // away and one with a smaller z is nearer. Each call creates another camera, and two of them
    // are alike until the test changes one.
    static Camera& MakeFlatCamera()
    {
        Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
        camera.GetTransform().SetPosition({0, 0, -10});
        camera.orthographic = true;
        camera.orthographicSize = 4.8f;
        camera.backgroundColor = {0.2f, 0.2f, 0.2f, 1};
        return camera;
    }

    // The tint is stored at half its value: white goes into _TintColor as 0.5, a red of 0.8 as
    // 0.4. A test that sets _TintColor without this helper has to halve the colour itself.
    static Material& MakeMaterial(const char* shader, Color tint = Color::white)
    {
        Material& material = World::CreateAsset<Material>(*Shader::Find(shader));
        material.SetColor("_TintColor", tint * 0.5f);
        return material;
    }

    // Each call adds an object behind those already in the hierarchy. The position counts from the
    // parent, or from the origin of the world if there is none. Mesh and material go in as
    // pointers, so several calls can share them, as in the Level test.
    static MeshRenderer& Show(Mesh& mesh, Material& material, Vector3 position, Transform* parent = nullptr)
    {
        SceneObject& object = SceneObject::Create("Object", parent);
        object.GetTransform().SetLocalPosition(position);
        object.AddComponent<MeshFilter>().mesh = &mesh;
        MeshRenderer& renderer = object.AddComponent<MeshRenderer>();
        renderer.SetMaterial(&material);
        return renderer;
    }

    /// The second coordinates count from the upper left corner, as those of images do.
    static Mesh& MakeQuad(float width = 3, float height = 3)
    {
        Mesh& mesh = World::CreateAsset<Mesh>();
        mesh.MarkDynamic();
        const float x = width / 2, y = height / 2;
        // The corners go round from the lower left over the lower right and upper right to the
        // upper left. Tests that set colours or coordinates for each corner depend on this order,
        // and so do the two triangles, which meet at the diagonal from corner 1 to corner 3.
        mesh.SetVertices(std::array<Vector3, 4>{{{-x, -y, 0}, {x, -y, 0}, {x, y, 0}, {-x, y, 0}}});
        mesh.SetUvs(std::array<Vector2, 4>{{{0, 0}, {1, 0}, {1, 1}, {0, 1}}});
        mesh.SetUvs2(std::array<Vector2, 4>{{{0, 1}, {1, 1}, {1, 0}, {0, 0}}});
        mesh.SetTriangles(std::array{0, 1, 3, 1, 2, 3});
        return mesh;
    }

    // Every face gets 4 vertices of its own, 24 in all with 36 indices, because a corner shared by
    // three faces could hold only one normal. The face towards -z has to stay the last one: the
    // test of mirrored objects keeps just the last 6 indices.
    static Mesh& MakeBox(float side)
    {
        std::vector<Vector3> vertices, normals;
        std::vector<int> triangles;
        for (const Vector3 normal : {Vector3{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}) {
            // Moving the components round by one gives a vector at a right angle to the normal,
            // since only one component of it isn't 0. For the normal {1, 0, 0}, up is {0, 0, 1}
            // and right is {0, -1, 0}, so the first corner is {1, 1, -1} times half the side.
            const Vector3 up{normal.y, normal.z, normal.x}, right = Cross(normal, up);
            const int first = int(vertices.size());
            for (const Vector3 corner : {normal - right - up, normal - right + up, normal + right + up, normal + right - up}) {
                vertices.push_back(corner * (side / 2));
                normals.push_back(normal);
            }
            for (const int corner : {0, 1, 2, 0, 2, 3})
                triangles.push_back(first + corner);
        }
        Mesh& mesh = World::CreateAsset<Mesh>();
        mesh.SetVertices(vertices);
        mesh.SetNormals(normals);
        mesh.SetTriangles(triangles);
        return mesh;
    }

    /// Red and green below, blue and white above.
    static Texture2D& MakeFourColors()
    {
        const Image image{2, 2, {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 255}};
        // It starts as a single pixel with nothing but alpha, so the pictures also depend on
        // SetImage bringing the size of 2 x 2 and the colours along. The Nearest filter keeps the
        // four fields from blending into each other.
        Texture2D& texture = World::CreateAsset<Texture2D>(1, 1, Texture::Format::Alpha);
        texture.SetFilter(Texture::Filter::Nearest);
        texture.SetImage(image);
        return texture;
    }
};

// Shows four groups side by side, each with three squares that overlap along a diagonal, so that
// the picture tells which one was drawn last.
TEST_F(DrawingTest, Order)
{
    MakeFlatCamera();
    const auto showThree = [](float x, auto change) {
        // The elements of a braced list are evaluated from left to right, so the hierarchy holds
        // red, green and blue in this order. The change comes only after all three exist;
        // otherwise a new sibling index would be undone by the objects that follow.
        MeshRenderer* renderers[] = {
            &Show(MakeQuad(), MakeMaterial("Zub/GUI/TransparentSolid", {1, 0, 0, 1}), {x - 0.7f, 0.7f, 0}),
            &Show(MakeQuad(), MakeMaterial("Zub/GUI/TransparentSolid", {0, 1, 0, 0.7f}), {x, 0, 0}),
            &Show(MakeQuad(), MakeMaterial("Zub/GUI/TransparentSolid", {0, 0, 1, 1}), {x + 0.7f, -0.7f, 0}),
        };
        change(*renderers[0], *renderers[1], *renderers[2]);
    };
    // By their place in the hierarchy, by distance, by sorting order, by queue: each goes before the one named earlier.
    showThree(-5.7f, [](auto& red, auto&, auto&) { red.GetTransform().SetSiblingIndex(100); });
    // With the camera at z = -10, red is now 8 metres away, green 9 and blue 10. What is further
    // away is drawn first, which turns the order of the hierarchy round and puts red on top.
    showThree(-1.9f, [](auto& red, auto& green, auto&) {
        red.GetTransform().SetPosition(red.GetTransform().GetPosition() + Vector3{0, 0, -2});
        green.GetTransform().SetPosition(green.GetTransform().GetPosition() + Vector3{0, 0, -1});
    });
    // Red is the furthest at 12 metres and would be drawn first, but the sorting orders are 0 for
    // blue, 1 for red and 2 for green, so green ends on top and blue at the bottom.
    showThree(1.9f, [](auto& red, auto& green, auto&) {
        red.GetTransform().SetPosition(red.GetTransform().GetPosition() + Vector3{0, 0, 2});
        red.sortingOrder = 1;
        green.sortingOrder = 2;
    });
    // Blue has the highest sorting order of the three, and still red has to cover it, because its
    // later queue counts before the sorting order.
    showThree(5.7f, [](auto& red, auto&, auto& blue) {
        blue.sortingOrder = 5;
        red.GetMaterial()->SetQueue(3001);
    });
    ExpectFrame("engine/graphics/pictures/Order.png");
}

TEST_F(DrawingTest, SortModes)
{
    Camera& camera = MakeFlatCamera();
    camera.orthographic = false;
    // Draws a frame and names the colour of the pixel in the middle of the screen, where all the
    // quads of this test that are in view overlap. Red is asked first, so the quads need pure
    // colours for the answer to be clear.
    const auto expectOnTop = [&](Camera::SortMode mode, Vector3 axis, const char* color) {
        camera.sortMode = mode;
        camera.sortAxis = axis;
        World::Frame(0);
        const Image screen = RenderTexture::ReadScreen();
        const std::uint8_t* middle = &screen.pixels[(height / 2 * width + width / 2) * 4];
        EXPECT_EQ(std::string_view(middle[0] > 128 ? "red" : middle[1] > 128 ? "green" : "blue"), color) << int(mode) << ' ' << axis.z;
    };
    // Red is the nearer one along the view, but its middle lies further away.
    MeshRenderer& red = Show(MakeQuad(12), MakeMaterial("Zub/GUI/TransparentSolid", {1, 0, 0, 1}), {5, 0, 0});
    // From the camera at z = -10, the middle of red at {5, 0, 0} is about 11.2 metres away and
    // that of green 11, so by distance green is drawn later. Along the view red has a depth of 10
    // and green of 11, so by depth red is.
    MeshRenderer& green = Show(MakeQuad(), MakeMaterial("Zub/GUI/TransparentSolid", {0, 1, 0, 1}), {0, 0, 1});
    expectOnTop(Camera::SortMode::Default, {}, "green");
    expectOnTop(Camera::SortMode::Perspective, {}, "green");
    expectOnTop(Camera::SortMode::Orthographic, {}, "red");
    // Along this axis red lies at 0 and green at 1. What is further along the axis is drawn first,
    // so turning the axis round swaps the two.
    expectOnTop(Camera::SortMode::CustomAxis, Vector3::forward, "red");
    expectOnTop(Camera::SortMode::CustomAxis, -Vector3::forward, "green");

    // In one plane the hierarchy decides, however the plane is turned.
    World::DestroyImmediate(&green);
    // Far along the axis used below, red is drawn before the quads of the plane and stays under
    // them.
    red.GetTransform().SetPosition({0, 0, 100});
    Transform& plane = SceneObject::Create("Plane").GetTransform();
    plane.SetRotation(Quaternion::Euler(13, 31, 7));
    // Counting down makes the blue quad, number 0, the last child and so the one on top. The
    // turned positions may differ by rounding when measured along the axis, so such tiny
    // differences have to count as the same place, or the hierarchy wouldn't decide.
    for (int i = 20; i >= 0; --i) {
        const Color color = i > 0 ? Color{1, 0, 0, 1} : Color{0, 0, 1, 1};
        Show(MakeQuad(9, 9), MakeMaterial("Zub/GUI/TransparentSolid", color), {i * 0.17f - 2, 1 - i * 0.13f, 0}, &plane);
    }
    expectOnTop(Camera::SortMode::CustomAxis, plane.GetForward(), "blue");
}

TEST_F(DrawingTest, InterfaceElements)
{
    MakeFlatCamera();
    int shown = 0;
    const auto show = [&](Material& material) -> MeshRenderer& {
        material.SetTexture("_MainTex", &MakeFourColors());
        // Four to a row, the second row below the first: number 5 stands at x = -6 + 4 * 1 = -2
        // and y = -2.
        const Vector3 position{-6 + 4.f * (shown % 4), shown < 4 ? 2.f : -2.f, 0};
        ++shown;
        return Show(MakeQuad(), material, position);
    };
    const auto fill = [&](float x, float y, Vector4 first, Vector4 second, float both) {
        Material& material = MakeMaterial("Zub/GUI/Transparent");
        material.SetFloat("_XFill", x);
        material.SetFloat("_YFill", y);
        material.SetVector("_P1", first);
        material.SetVector("_P2", second);
        material.SetFloat("_AGTPI", both);
        show(material);
    };

    show(MakeMaterial("Zub/GUI/Transparent", {1, 0.5f, 1, 0.5f}));
    Material& colored = MakeMaterial("Zub/GUI/Diffuse");
    colored.SetKeywords({"VERTEX_COLOUR_ON"});
    const Color half{0.5f, 0.5f, 0.5f, 0.5f}, dark{0.1f, 0.1f, 0.1f, 0.5f};
    // The first two corners are the lower ones, so the vertex colours fall from 0.5 at the bottom
    // to 0.1 at the top.
    show(colored).GetMesh()->SetColors(std::array{half, half, dark, dark});
    Material& pressed = MakeMaterial("Zub/GUI/DiffuseSolid", {1, 0.8f, 0.4f, 1});
    pressed.SetFloat("_Pressed", 1);
    show(pressed);
    Material& additive = MakeMaterial("Zub/GUI/Transparent", {0.5f, 0.5f, 0.5f, 1});
    // A factor of One keeps the background in full and adds the square to it. The scale of 2 lets
    // the coordinates run from 0 to 2, so the picture also shows what the texture does beyond 1.
    additive.SetFloat("_DstBlend", float(BlendFactor::One));
    additive.SetTextureScale("_MainTex", {2, 2});
    show(additive);
    // The same 0.4 gives 30 % with a negative direction and 70 % with a positive one: (1 - 0.4) /
    // 2 and (1 + 0.4) / 2.
    fill(0.4f, 1, {-1, 0, 0, 0}, {-1, 0, 0, 0}, 0); // 30 % from the left.
    fill(1, 0.4f, {0, 1, 0, 0}, {0, 1, 0, 0}, 0);   // 70 % from the top.
    fill(0, 0, {1, 0, 0, 0}, {0, 1, 0, 0}, 1);      // A quarter of a turn from the top.
    fill(0, 0, {1, 0, 0, 0}, {0, -1, 0, 0}, 0);     // Three quarters of a turn.
    ExpectFrame("engine/graphics/pictures/InterfaceElements.png");
}

TEST_F(DrawingTest, Borders)
{
    MakeFlatCamera();
    const auto show = [](float x, Vector4 radii, float lineWeight) {
        Material& material = MakeMaterial("Zub/GUI/ShapedBorder");
        // The shader is told the size in units of a tenth of a metre, which has to fit the quad of
        // 4 x 7 metres below, as the radii and the line weight are in the same units.
        material.SetFloat("_Width", 40);
        material.SetFloat("_Height", 70);
        material.SetVector("_Radius", radii);
        material.SetFloat("_LineWeight", lineWeight);
        Mesh& mesh = MakeQuad(4, 7);
        mesh.SetColors(std::vector<Color>(4, {1, 0.8f, 0, 1}));
        Show(mesh, material, {x, 0, 0});
    };
    show(-5, {0, 5, 10, 20}, 0);
    show(0, {0, 5, 10, 20}, 3);
    // A radius of 99 is more than half of the shorter side, 20, so this border shows how radii
    // that don't fit are cut down.
    show(5, {99, 99, 99, 99}, 6);
    ExpectFrame("engine/graphics/pictures/Borders.png");
}

/// An atlas with three glyphs of 4 x 4 pixels: a solid one with an outline of a pixel, and a coloured one in two halves.
TEST_F(DrawingTest, Texts)
{
    MakeFlatCamera();
    // Two bytes for each pixel, so a glyph of 4 x 4 takes 32 of them. The coloured glyph needs
    // four channels and is split: red and green at x = 4, blue and alpha at x = 8.
    Texture2D& atlas = World::CreateAsset<Texture2D>(16, 4, Texture2D::Format::RedGreen);
    atlas.SetFilter(Texture::Filter::Nearest);
    std::vector<std::uint8_t> glyph(32), redGreen(32), blueAlpha(32);
    for (int pixel = 0; pixel < 16; ++pixel) {
        // True for the 2 x 2 pixels in the middle: pixel 6 is in row 1 and column 2 and counts,
        // pixel 7 in column 3 doesn't. The ring around them is left for the outline.
        const bool isInner = pixel / 4 % 3 != 0 && pixel % 4 % 3 != 0;
        glyph[pixel * 2] = isInner ? 255 : 0;
        glyph[pixel * 2 + 1] = 255;
        redGreen[pixel * 2] = 255;
        // The rows get a green of 0, 80, 160 and 240, and the first column no alpha, so a glyph
        // that is mirrored or upside down would show.
        redGreen[pixel * 2 + 1] = std::uint8_t(pixel / 4 * 80);
        blueAlpha[pixel * 2 + 1] = pixel % 4 == 0 ? 0 : 255;
    }
    atlas.SetPixels(0, 0, 4, 4, glyph);
    atlas.SetPixels(4, 0, 4, 4, redGreen);
    atlas.SetPixels(8, 0, 4, 4, blueAlpha);

    const auto show = [&](const char* shader, float x, float firstU, float v, std::vector<std::string> keywords) {
        Material& material = MakeMaterial(shader);
        material.SetTexture("_MainTex", &atlas);
        material.SetColor("_Color", {1, 0.5f, 1, 1});
        material.SetColor("_OutlineColor", {0, 1, 0, 1});
        material.SetColor("_ShadowColor", {0, 0, 0, 0.5f});
        material.SetKeywords(std::move(keywords));
        Mesh& mesh = MakeQuad(3.2f, 3.2f); // 8 pixels for each of the atlas.
        // A glyph is 4 of the 16 pixels wide, a quarter of the atlas, and as high as all of it.
        // Quarters are exact in a float, even added to 256, so the edges fall exactly between
        // pixels.
        const float lastU = firstU + 0.25f;
        mesh.SetUvs(std::array<Vector2, 4>{{{firstU, v}, {lastU, v}, {lastU, v + 1}, {firstU, v + 1}}});
        return &Show(mesh, material, {x, 0, 0});
    };
    show("Zub/GUI/Text", -6, 0, 0, {"MULTICOLOUR_TEXT", "OUTLINE_ON"});
    show("Zub/GUI/Text", -2, 0, 0, {"MULTICOLOUR_TEXT"});
    // The second half begins 4 / 16 of the atlas further on.
    show("Zub/GUI/Text", 2, 256 + 0.25f, 3, {"MULTICOLOUR_TEXT", "DUAL_TEX_CHANNEL"});
    // Second coordinates come packed: the first one times 4096 plus the second, each from 0 to 511.
    MeshRenderer& patterned = *show("Zub/GUI/PatternedText", 6, 0, 0, {"MULTICOLOUR_TEXT"});
    patterned.GetMaterial()->SetTexture("_MainTex2", &MakeFourColors());
    // The four corners stand for (0, 0), (511, 0), (511, 511) and (0, 511). The largest packed
    // value, 511 * 4096 + 511 = 2093567, is below 2^24, up to which a float holds every whole
    // number.
    patterned.GetMesh()->SetUvs2(std::array<Vector2, 4>{{{0, 1}, {511 * 4096, 1}, {511 * 4096 + 511, 1}, {511, 1}}});
    ExpectFrame("engine/graphics/pictures/Texts.png");
}

TEST_F(DrawingTest, Level)
{
    RenderSettings::fog = true;
    RenderSettings::fogColor = Color{0.6f, 0.7f, 0.9f, 1};
    // The boxes stand at z = 0 to 15 and the camera at -8, which is 8 to 23 metres along z and so
    // inside the fog: the further a box, the closer it comes to the background, which has the
    // colour of the fog.
    RenderSettings::fogStart = 5.f;
    RenderSettings::fogEnd = 25.f;
    Light& sun = SceneObject::Create("Sun").AddComponent<Light>();
    sun.GetTransform().SetRotation(Quaternion::Euler(50, 30, 0));
    Light& torch = SceneObject::Create("Torch").AddComponent<Light>();
    torch.type = LightType::Spot;

    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    camera.GetTransform().SetPosition({0, 3, -8});
    camera.GetTransform().LookAt({0, 0, 0});
    camera.backgroundColor = RenderSettings::fogColor;
    Material& material = MakeMaterial("Lit");
    material.SetColor("_Color", {1, 0.6f, 0.3f, 1});
    Mesh& box = MakeBox(2);
    for (int i = 0; i < 4; ++i)
        Show(box, material, {-3.f + 2.5f * i, 0, 5.f * i});

    // A smaller picture in the corner: another layer, over what is there.
    Camera& second = MakeFlatCamera();
    // The higher depth makes this camera draw after the first one. It clears only the depth, so
    // the first picture stays behind its box and the grey background of MakeFlatCamera isn't
    // painted.
    second.depth = 1;
    second.clearFlags = Camera::ClearFlags::Depth;
    second.viewport = {0.75f, 0, 0.25f, 0.25f};
    second.cullingMask = 1 << 5;
    // The masks are each other's complement, so each object belongs to exactly one of the two
    // cameras. Without this the small box would also stand among the large ones.
    camera.cullingMask = ~second.cullingMask;
    Show(box, material, {0, 0, 0}).GetSceneObject().SetLayer(5);
    ExpectFrame("engine/graphics/pictures/Level.png");
}

/// What a camera drew into a texture is shown upright, and stays solid where something transparent was drawn.
TEST_F(DrawingTest, PictureInPicture)
{
    // Twice as wide as high, like the quad of 12 x 6 that shows it, so the picture isn't
    // stretched.
    RenderTexture& target = World::CreateAsset<RenderTexture>(64, 32);
    Camera& inner = MakeFlatCamera();
    // A disabled camera takes no part in the frames; it draws once, when Render is called below.
    // The masks 2 and 1 keep the layers 1 and 0 apart, so neither camera sees the quad of the
    // other.
    inner.SetEnabled(false);
    inner.target = &target;
    inner.cullingMask = 2;
    Material& material = MakeMaterial("Zub/GUI/Transparent", {1, 1, 1, 0.5f});
    material.SetTexture("_MainTex", &MakeFourColors());
    Show(MakeQuad(8, 8), material, {0, 0, 0}).GetSceneObject().SetLayer(1);
    inner.Render();

    Camera& outer = MakeFlatCamera();
    outer.cullingMask = 1;
    // If the half transparent quad had lowered the alpha of the texture, this white would shine
    // through the picture.
    outer.backgroundColor = Color::white;
    Material& picture = MakeMaterial("Zub/GUI/Transparent");
    picture.SetTexture("_MainTex", &target);
    Show(MakeQuad(12, 6), picture, {0, 0, 0});
    ExpectFrame("engine/graphics/pictures/PictureInPicture.png");

    // Once the texture is gone, its camera doesn't turn to the screen.
    World::DestroyImmediate(&target);
    // Were this camera to draw on the screen now, it would come last and cover everything with
    // red, whose green is 0. The pixel tested lies in the corner, outside the quad that showed the
    // texture.
    inner.backgroundColor = {1, 0, 0, 1};
    inner.depth = 1;
    inner.SetEnabled(true);
    World::Frame(0);
    EXPECT_EQ(RenderTexture::ReadScreen().pixels[1], 255) << "The white around the picture.";
}

// A light without a rotation shines along z, straight onto the face turned to the camera, so its
// pixel must reach the full 255, while the background has only 51.
TEST_F(DrawingTest, MirroredAndFlatObjectsLookAsBrightAsOthers)
{
    MakeFlatCamera();
    SceneObject::Create("Sun").AddComponent<Light>();
    Mesh& front = MakeBox(4);
    // Keeps the face towards -z alone, so that no other side can stand in for it when it is left
    // out by mistake. The indices are copied into a vector first, because they come from the very
    // mesh that is about to change.
    front.SetTriangles(std::vector(front.GetTriangles().last(6).begin(), front.GetTriangles().end()));
    MeshRenderer& renderer = Show(front, MakeMaterial("Lit"), {0, 0, 0});
    const auto expectSquare = [&](Vector3 scale) {
        renderer.GetTransform().SetLocalScale(scale);
        World::Frame(0);
        const Image screen = RenderTexture::ReadScreen();
        EXPECT_EQ(screen.pixels[(height / 2 * width + width / 2) * 4], 255) << scale.x << ", " << scale.y << ", " << scale.z;
    };
    // One negative factor reverses the winding of the triangles, which could make the face count
    // as a back; two cancel out. With a factor of 0 the matrix has no inverse, so the normal can't
    // be taken from one.
    for (const Vector3 scale : {Vector3{1, 1, 1}, {-1, 1, 1}, {-1, -1, 1}, {1, 1, 0}})
        expectSquare(scale);
    // Mirroring and flattening have to work for a dynamic mesh as well; until here this one wasn't
    // marked.
    front.MarkDynamic();
    expectSquare({-1, 1, 1});
    expectSquare({1, 1, 0});
}

/// A camera that draws into a texture for the moment; what it saw goes through a smaller one to the left half of the picture.
TEST_F(DrawingTest, StepsOfAnEffect)
{
    Camera& camera = MakeFlatCamera();
    Material& material = MakeMaterial("Zub/GUI/Transparent");
    material.SetTexture("_MainTex", &MakeFourColors());
    Show(MakeQuad(14, 8), material, {0, 0, 0});
    RenderTexture* first = nullptr;
    // The target is set for each picture anew, just before drawing, and taken away again in the
    // handler below.
    Camera::beforeDrawing->Add(Bind([&](Camera&) { camera.target = first = &RenderTexture::Borrow(width, height); }));
    Camera::afterDrawing->Add(Bind([&](Camera&) {
        RenderTexture& small = RenderTexture::Borrow(16, 8);
        small.SetFilter(Texture::Filter::Nearest);
        // The copy has to come before the texture is given back, since from then on another Borrow
        // may hand it out. Shrunk to 16 x 8 and filtered with Nearest, the picture falls into
        // visible blocks.
        Drawing::Copy(*camera.target, &small);
        camera.target->GiveBack();
        camera.target = nullptr;
        Material& tint = MakeMaterial("Zub/GUI/Transparent", {1, 1, 0, 1});
        // The coordinates run from 0 to 2 across the screen, so the whole texture fits into the
        // left half. The yellow tint takes the blue away.
        tint.SetTextureScale("_MainTex", {2, 1});
        Drawing::Copy(small, nullptr, tint);
        small.GiveBack();
        small.GiveBack();
    }));
    ExpectFrame("engine/graphics/pictures/StepsOfAnEffect.png");

    // Who gives back finds the same one again, as long as it is used from time to time.
    RenderTexture& again = RenderTexture::Borrow(width, height);
    EXPECT_EQ(&again, first);
    EXPECT_NE(&again, &RenderTexture::Borrow(width, height));
    again.GiveBack();
    const Ref<RenderTexture> unused = &again;
    // The camera goes first: its handlers would borrow a texture of this size in every frame and
    // so keep it in use. After 100 frames without a borrower it is destroyed, and the reference
    // turns empty.
    World::DestroyImmediate(&camera);
    for (int frame = 0; frame < 100; ++frame)
        World::Frame(0);
    EXPECT_FALSE(unused);
}

// Each line shows another texture mode, with four colours that tell how the texture is spread
// along it.
TEST_F(DrawingTest, Lines)
{
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    camera.GetTransform().SetPosition({0, 2, -10});
    Material& material = MakeMaterial("Overlay");
    material.SetTexture("_MainTex", &MakeFourColors());
    const auto show = [&](LineRenderer::TextureMode mode, std::vector<Vector3> points) -> LineRenderer& {
        LineRenderer& line = SceneObject::Create("Line").AddComponent<LineRenderer>();
        line.SetMaterial(&material);
        line.points = std::move(points);
        line.textureMode = mode;
        return line;
    };
    // Into the distance, as wide on the ground as it would be on a wall.
    show(LineRenderer::TextureMode::Stretch, {{-4, 0, -5}, {-4, 0, 30}});
    LineRenderer& arrow = show(LineRenderer::TextureMode::Tile, {{-1, 0, 0}, {1, 0, 0}, {1, 2, 0}});
    // The points count from the object, which is moved and twice as large: {-1, 0, 0} lands at
    // {-2, 2, 0} and {1, 2, 0} at {2, 6, 0}. A start width of 0 gives it a pointed end.
    arrow.pointsInWorld = false;
    arrow.startWidth = 0;
    arrow.GetTransform().SetPosition({0, 2, 0});
    arrow.GetTransform().SetLocalScale({2, 2, 2});
    // The sharp bend at {5, 0, 0} shows how two segments are joined; the line starts with an alpha
    // of 0.
    LineRenderer& fading = show(LineRenderer::TextureMode::RepeatPerSegment, {{4, 6, 0}, {5, 0, 0}, {6, 4, 0}});
    fading.colors.alphaKeys = {{0, 0}, {1, 0.5f}};
    show(LineRenderer::TextureMode::DistributePerSegment, {{1, 1, 1}}); // One point, and so no line.
    ExpectFrame("engine/graphics/pictures/Lines.png");
}

// The lines are drawn once and must show in the pictures of both cameras, but no longer in the
// next frame.
TEST_F(DrawingTest, LinesForOnePicture)
{
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    camera.GetTransform().SetPosition({0, 2, -10});
    Camera& map = MakeFlatCamera();
    map.viewport = {0.75f, 0, 0.25f, 0.25f};
    map.depth = 1;
    Show(MakeQuad(), MakeMaterial("Zub/GUI/TransparentSolid", {0, 0, 1, 1}), {0, 0, -1});
    const Vector3 corners[] = {{-4, -3, 0}, {4, -3, 0}, {4, 3, 0}, {-4, 3, 0}};
    // The remainder closes the frame: the line for i = 3 leads from the last corner back to the
    // first.
    for (int i = 0; i < 4; ++i)
        Lines::Draw(corners[i], corners[(i + 1) % 4], {1, 1, 0, 1});
    Lines::Draw({1, 0, -50}, {1, 0, 50}, {1, 0, 0, 1}); // From behind the camera.
    // Both cameras stand at z = -10, so this one lies behind them from end to end and mustn't show
    // at all.
    Lines::Draw({1, 0, -50}, {2, 0, -20}, Color::white);
    ExpectFrame("engine/graphics/pictures/LinesForOnePicture.png");
    World::DestroyImmediate(&map);
    World::Frame(0);
    EXPECT_EQ(RenderTexture::ReadScreen().pixels[0], 0) << "They are gone.";
}

/// Tracers stand in the world of the camera that has just drawn; a fade covers the screen. Values of a renderer's own only change that one.
TEST_F(DrawingTest, QuadsAtOnce)
{
    MakeFlatCamera();
    Material& material = MakeMaterial("Zub/GUI/TransparentSolid", {0, 0, 1, 1});
    Show(MakeQuad(), material, {-6, 3, 0});
    // The colour goes in without MakeMaterial, so it is already halved and stands for a tint of
    // {1, 0.5f, 0}. The third square shares the material and must stay blue.
    Show(MakeQuad(), material, {-2, 3, 0}).ownValues.SetColor("_TintColor", {0.5f, 0.25f, 0, 0.5f});
    Show(MakeQuad(), material, {2, 3, 0});

    Camera::afterDrawing->Add(Bind([](Camera&) {
        const Material& colored = MakeMaterial("Zub/Unlit/VertexColourAlpha");
        const auto drawQuad = [&](Vector3 lowerLeft, Vector3 upperRight, Color lower, Color upper) {
            const auto corner = [](float x, float y, Color color) { return Vertex{.position = {x, y, 0}, .color = color}; };
            Drawing::Quads(std::array{corner(lowerLeft.x, lowerLeft.y, lower), corner(lowerLeft.x, upperRight.y, upper),
                                      corner(upperRight.x, upperRight.y, upper), corner(upperRight.x, lowerLeft.y, lower)},
                           colored);
        };
        drawQuad({-7, -3, 0}, {7, -2, 0}, {1, 1, 0, 1}, {1, 0, 0, 0});
        // From here on coordinates run from 0 to 1 across the screen, so the next quad darkens the
        // right half. The strip before it still needs the view of the camera and has to be drawn
        // first.
        Drawing::SetFlatView();
        drawQuad({0.5f, 0, 0}, {1, 1, 0}, {0, 0, 0, 0.5f}, {0, 0, 0, 0.5f});
    }));
    ExpectFrame("engine/graphics/pictures/QuadsAtOnce.png");
}

// Works without a camera. Later calls paint over earlier ones, so the large rectangle has to come
// first.
TEST_F(DrawingTest, Overlay)
{
    Overlay::drawing->Add(Bind([] {
        Overlay::Rectangle({10, 8, 140, 80}, {0.2f, 0.3f, 0.6f, 1});
        Overlay::Rectangle({120, 14, 24, 24}, Color::white, &MakeFourColors());
        const Overlay::TextStyle title{.size = 18, .color = {1, 1, 0, 1}, .bold = true};
        // The pale rectangle drawn with this size lies right under the text, so the picture shows
        // whether measuring and drawing agree.
        const Vector2 size = Overlay::MeasureText("Äпщ", title);
        Overlay::Rectangle({20, 12, size.x, size.y}, {1, 1, 1, 0.3f});
        Overlay::Text("Äпщ", {20, 12}, title);
        Overlay::Text("Two lines,\nlarge enough", {20, 40}, {.size = 14});
        // Arabic runs from right to left and joins its letters, Thai stacks marks above them, and
        // digits and brackets stand in between.
        Overlay::Text("سلام ซื้อ (1)", {20, 72}, {.size = 14});
    }));
    ExpectFrame("engine/graphics/pictures/Overlay.png");
}

// Writes down each call in one string, which then shows both the order and that a camera is
// finished before the next one begins.
TEST_F(DrawingTest, CallsAroundEachCamera)
{
    std::string calls;
    Camera::beforeFrame->Add(Bind([&] { calls += "frame"; }));
    Camera::beforeCulling->Add(Bind([&](Camera& camera) { calls += " cull " + camera.GetName(); }));
    Camera::beforeDrawing->Add(Bind([&](Camera&) { calls += " draw"; }));
    Camera::afterDrawing->Add(Bind([&](Camera&) { calls += " done"; }));
    for (const char* name : {"A", "B"})
        MakeFlatCamera().GetSceneObject().SetName(name);
    World::Frame(0);
    EXPECT_EQ(calls, "frame cull A draw done cull B draw done");

    // One that fails, or goes away, leaves the others alone.
    calls.clear();
    // Runs after the handler that writes "draw", so A still gets its "draw" but no "done".
    Camera::beforeDrawing->Add(Bind([](Camera& camera) {
        if (camera.GetName() == "A")
            throw std::runtime_error("on purpose");
    }));
    MakeFlatCamera().GetSceneObject().SetName("C");
    // Already the culling of A removes B, before its turn comes, so B leaves no trace in the
    // string. When C is culled, the search finds nothing any more.
    Camera::beforeCulling->Add(Bind([](Camera&) { World::DestroyImmediate(World::FindSceneObject("B")); }));
    // Has to exist before the frame, in which the exception ends up in the log instead of leaving
    // World::Frame.
    const LogCapture log;
    World::Frame(0);
    EXPECT_EQ(calls, "frame cull A draw cull C draw done");
    EXPECT_TRUE(log.Has("on purpose"));
}

} // namespace
