/*
 * Checks how scene documents, JSON texts with objects under "g" and their components under "c",
 * are read and written. The fixture resets the world and captures the log, so a test starts
 * without objects and can check which errors were reported. Tests of single fields go through
 * Read, which wraps them in a document with one component; the others spell out their documents or
 * build the objects themselves. An odd value is expected to cost a line in the log, a text that
 * can't be parsed throws. Writing is checked against exact texts and by reading the result back.
 */
#include "sceneio/SceneSerialization.h"

#include "core/Core.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "sceneio/SceneMarkers.h"
#include "tests/sceneio/Cabinet.h"
#include "timeline/TimelineController.h"
#include "timeline/TimelineThread.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/view/UICollisionPlane.h"
#include "ui/render/UIDeviceBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

class SceneSerializationTest : public testing::Test
{
protected:
    SceneSerializationTest() { World::Reset(); }

    /// The fields of the only component of the only object.
    static std::string WithFields(std::string_view type, std::string_view fields)
    {
        // Doubled braces are how fmt writes single ones. The object has id 1 and the component id
        // 2, which fields may use to refer to them.
        return fmt::format(R"({{"root": true, "g": [{{"n": "Box", "i": 1, "c": [{{"t": "{}", "i": 2, "p": {}}}]}}]}})", type, fields);
    }
    template<class T>
    static T& Read(std::string_view fields)
    {
        const auto roots = SceneSerialization::Deserialize(WithFields(reflect::TypeOf<T>()->name, fields), {.file = "box"});
        // Only the list of roots ends here; the objects live on in the world, so the reference
        // stays good until the next reset.
        return roots.at(0)->template RequireComponent<T>();
    }

    // Members are made before the constructor's body runs, so messages from World::Reset would be
    // caught, too.
    LogCapture log;
};

/// As another program may write it, with five digits and short names.
TEST_F(SceneSerializationTest, ValuesAreReadInTheirForms)
{
    // "Shelves" shows that a capital at the start doesn't matter. "nothing" names no field and
    // "hooks" a transient one; both are passed over without a line in the log.
    const auto& box = Read<Cabinet>(R"({
        "locked": true, "Shelves": 5, "serial": 9007199254740993, "price": 2, "weight": 1.2346E+05, "volume": 0.5, "text": "Ünï \"x\"\n",
        "wood": "Elm", "doors": "Left, Back", "handle": {"y": 2.0}, "size": {"x": 3.0}, "corners": {"w": 4.0}, "paint": {"r": 1.0, "g": 0.5},
        "front": {"r": 40.0, "b": 60.0, "l": 10.0, "t": 20.0}, "margin": {"r": 5},
        "creak": {"wmb": "Once", "wme": "Loop", "k": [{"t": 1.0, "v": 2.0, "it": 3.0, "ot": 4.0}]},
        "stain": {"a": [{"a": 0.5, "t": 1.0}], "c": [{"c": {"r": 1.0}, "t": 0.0}], "m": "Fixed"},
        "key": "AP8B", "heights": [1.0, 2, 0.25], "full": [true, false], "drawers": [{"label": "socks"}, {}],
        "secret": {"width": 3.0}, "byName": {"top": {"label": "hats"}}, "age": 70, "nothing": {"price": 9.0}, "hooks": "no"})");
    EXPECT_TRUE(box.locked);
    EXPECT_EQ(box.shelves, 5);
    // This is 2^53 + 1, which no double can hold: a detour through one would end in 2.
    EXPECT_EQ(box.serial, 9007199254740993);
    EXPECT_EQ(box.price, 2);
    EXPECT_EQ(box.weight, 123460);
    EXPECT_EQ(box.volume, 0.5);
    EXPECT_EQ(box.text, "Ünï \"x\"\n");
    EXPECT_EQ(box.wood, Cabinet::Wood::Elm);
    // Left is 1 and Back is 4.
    EXPECT_EQ(int(box.doors), 5);
    EXPECT_EQ(box.handle, Vector2(0, 2));
    EXPECT_EQ(box.size, Vector3(3, 0, 0)) << "What a vector leaves out is 0, whatever the field's default is.";
    EXPECT_EQ(box.corners, Vector4(0, 0, 0, 4));
    // The alpha left out becomes 0, although the field starts out white.
    EXPECT_EQ(box.paint, Color(1, 0.5f, 0, 0));
    // The text gives edges and Rect wants a size: the width is 40 - 10 = 30, the height 60 - 20 =
    // 40.
    EXPECT_EQ(box.front, Rect(10, 20, 30, 40));
    EXPECT_EQ(box.margin, RectOffset(0, 5, 0, 0));
    EXPECT_EQ(box.creak, (AnimationCurve{{{1, 2, 3, 4}}, AnimationCurve::WrapMode::Once, AnimationCurve::WrapMode::Loop}));
    EXPECT_EQ(box.stain, (Gradient{{{0.5f, 1}}, {{{1, 0, 0, 0}, 0}}, Gradient::Mode::Fixed}));
    EXPECT_EQ(box.key, (std::vector<std::uint8_t>{0, 255, 1}));
    EXPECT_EQ(box.heights, (std::vector<float>{1, 2, 0.25f}));
    EXPECT_EQ(box.full, (std::vector<bool>{true, false}));
    EXPECT_EQ(box.drawers, (std::vector<Cabinet::Drawer>{{.label = "socks"}, {}}));
    // What a Drawer leaves out keeps its default, here the label "empty", unlike the parts of a
    // vector.
    EXPECT_EQ(*box.secret, Cabinet::Drawer{.width = 3});
    EXPECT_EQ(box.byName.at("top").label, "hats");
    EXPECT_EQ(box.age, 70);
    EXPECT_EQ(box.hooks, "");
    // The message is put together only if the check fails, so lines[0] isn't touched while the
    // list is empty.
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
}

TEST_F(SceneSerializationTest, AnOddValueCostsOnlyItself)
{
    // 70000 doesn't fit the 16 bits of shelves, whose limit is 32767. The 2 among the neighbours
    // is the Cabinet's own id, and the 1 for finish is that of the object Box, which is no Shader.
    const auto& box = Read<Cabinet>(R"({"locked": 1, "shelves": 70000, "price": "dear", "wood": "Ebony", "heights": [1.0, "high", 3.0],
        "size": 4, "drawers": [{"label": 3, "width": 9.0}, 5], "key": "?", "room": 99, "neighbours": [2, "Nobody", {}], "finish": 1,
        "creak": {"wmb": "Never", "k": [{"t": 1.0}]}, "byName": [], "text": "There"})");
    EXPECT_EQ(box.price, 1);
    EXPECT_EQ(box.wood, Cabinet::Wood::Pine);
    // The bad element becomes 0 and keeps its place, so those after it don't move up.
    EXPECT_EQ(box.heights, (std::vector<float>{1, 0, 3}));
    // A value of the wrong kind leaves the default alone, while an object with parts missing would
    // have set them to 0.
    EXPECT_EQ(box.size, Vector3(1, 2, 0.5f));
    // The first drawer loses only its label and still gets its width. The second is no object at
    // all, but the list keeps an element with defaults for it.
    EXPECT_EQ(box.drawers, (std::vector<Cabinet::Drawer>{{.width = 9}, {}}));
    EXPECT_EQ(box.neighbours.size(), 3);
    EXPECT_EQ(box.neighbours[0], &box);
    // The unknown wrap mode doesn't cost the curve its keys.
    EXPECT_EQ(box.creak.keys.size(), 1);
    EXPECT_EQ(box.text, "There");
    // Each message leads to the value: the file, the object, then the component with its field,
    // and the index where a list is involved.
    for (const char* problem : {
             "Cabinet.locked: true or false is expected",
             "Cabinet.shelves: the number is too large",
             "Cabinet.price: a number is expected",
             "Cabinet.wood: Cabinet+Wood has no Ebony",
             "Cabinet.heights[1]: a number is expected",
             "Cabinet.size: an object is expected",
             "Cabinet.drawers[0].label: a text is expected",
             "Cabinet.drawers[1]: an object is expected",
             "Cabinet.key: this is no Base64",
             "Cabinet.neighbours[2]: an id or the path of an asset is expected",
             "Cabinet.finish: Box is nothing that this field can refer to",
             "Cabinet.creak.wmb: AnimationCurve+WrapMode has no Never",
             "Cabinet.byName: an object is expected",
         })
        EXPECT_TRUE(log.Has(fmt::format("box: Box: {}", problem), LogLevel::Error)) << problem;
    // The 13 problems above and Nobody make 14, so the unknown id 99 for the room is no error:
    // such a reference is just null.
    EXPECT_EQ(log.Count(LogLevel::Error), 14) << "The asset Nobody is missing, too.";
}

TEST_F(SceneSerializationTest, ObjectsReferToWhatComesLater)
{
    auto& material = World::CreateAsset<Material>();
    // Hall's Cabinet refers to Shelf and its components, which come later. A Transform shares the
    // id of its object, so 4 stands for both Shelf and its transform. The component types null and
    // Ghost can't be made, and the parents 2 and 44 don't exist.
    const auto roots = SceneSerialization::Deserialize(
        R"({"version": "1.0", "root": false, "remap": true, "g": [
            {"n": "Hall", "i": 1, "p": 2, "l": "Weapon", "c": [
                {"t": "Transform", "i": 1, "p": {"p": {"x": 1.0}, "r": {"y": 90.0}, "s": {"x": 1.0, "y": 2.0, "z": 1.0}}},
                {"t": "Cabinet", "i": 3, "p": {"^A": {"l": 4}, "room": 4, "wall": 4, "neighbours": [6, 0, 5, 77], "drawers": [{"contents": 6}]}},
                {"t": "MeshRenderer", "i": 7, "p": {"mat": ["paint", "", "paint"], "scm": "TwoSided", "so": 3}}]},
            {"n": "Shelf", "i": 4, "p": 1, "l": "", "a": false, "tag": "Wood", "c": [
                {"t": null, "i": 8, "p": {"locked": true}},
                {"t": "Ghost", "i": 9, "p": {"locked": true}},
                {"t": "Cabinet", "i": 5, "e": false, "p": {"shelves": 1}},
                {"t": "Cabinet", "i": 6, "p": {"shelves": 2}}]},
            {"n": "Cellar", "i": 10, "p": 44, "l": "Nowhere"}]})",
        {.file = "house", .loadAsset = [&](const std::string& path) -> Object* { return path == "paint" ? &material : nullptr; }});
    // Hall and Cellar name parents that aren't there and become roots; Shelf finds its parent and
    // doesn't.
    ASSERT_EQ(roots.size(), 2);
    const SceneObject& hall = *roots[0];
    EXPECT_TRUE(hall.IsTemplate());
    EXPECT_EQ(hall.GetLayer(), 11);
    EXPECT_EQ(hall.GetTransform().GetLocalPosition(), Vector3(1, 0, 0));
    // A turn of 90 degrees about y takes forward to the right. Rounding in the rotation makes an
    // exact comparison too strict.
    EXPECT_LT(Distance(hall.GetTransform().GetForward(), Vector3::right), 1e-5f);
    EXPECT_EQ(hall.GetTransform().GetLocalScale(), Vector3(1, 2, 1));

    const SceneObject& shelf = hall.GetTransform().GetChildren()[0]->GetSceneObject();
    EXPECT_FALSE(shelf.IsActiveSelf());
    EXPECT_EQ(shelf.GetTag(), "Wood");
    const auto cabinets = shelf.GetComponentsInChildren<Cabinet>(true);
    // The entries without a usable type are dropped, and the two after them are still read, in
    // their order.
    ASSERT_EQ(cabinets.size(), 2);
    EXPECT_FALSE(cabinets[0]->IsEnabled());
    EXPECT_EQ(cabinets[1]->shelves, 2);

    const auto& cabinet = hall.RequireComponent<Cabinet>();
    // With "remap" on, "^A" is the short name of margin in a Cabinet.
    EXPECT_EQ(cabinet.margin.left, 4);
    EXPECT_EQ(cabinet.room, &shelf);
    // The same 4 gave the object for room; the type of the field decides which of the two is
    // meant.
    EXPECT_EQ(cabinet.wall, &shelf.GetTransform());
    // 0 means nothing and 77 is unknown: both become null and keep their places in the list.
    EXPECT_EQ(cabinet.neighbours, (std::vector<Ref<Component>>{cabinets[1], nullptr, cabinets[0], nullptr}));
    EXPECT_EQ(cabinet.drawers[0].contents, cabinets[1]);
    const auto& renderer = hall.RequireComponent<MeshRenderer>();
    // An empty path is a null material, not a gap that closes, so the third stays third.
    EXPECT_EQ(renderer.materials, (std::vector<Ref<Material>>{&material, nullptr, &material}));
    EXPECT_EQ(renderer.shadowCastingMode, Renderer::ShadowCastingMode::TwoSided);

    for (const char* problem : {"house: g[1].c[0].t: a text is expected", "there is no component Ghost", "Layers has no Nowhere"})
        EXPECT_TRUE(log.Has(problem, LogLevel::Error)) << problem;
}

TEST_F(SceneSerializationTest, ASceneMayStartTheServices)
{
    // Nothing here has an id, which is fine as long as nobody refers to it. A null for
    // BuildSettings must pass without a warning as well.
    const auto roots = SceneSerialization::Deserialize(
        R"({"g": [{"n": "Start", "c": [{"t": "_Global"}, {"t": "ZubSettings", "p": {"BuildSettings": null}}]}]})");
    // Reading gives a template, so the test puts a copy into the world and runs a frame before it
    // looks for the services.
    World::Instantiate(*roots.at(0));
    World::Frame(0.1f);
    EXPECT_TRUE(Core::IsInitialised());
    EXPECT_EQ(log.Count(LogLevel::Error) + log.Count(LogLevel::Warning), 0u);
}

TEST_F(SceneSerializationTest, CamerasAndLightsHaveShortNames)
{
    const auto& camera = Read<Camera>(R"({"cf": 3, "bg": {"b": 1.0}, "cm": 5, "o": true, "os": 2.0, "fv": 30.0, "nc": 1.0, "fc": 9.0,
        "rx": 0.25, "ry": 0.5, "rw": 0.125, "rh": 0.75, "d": 4.0, "oc": false, "hd": false})");
    EXPECT_EQ(camera.clearFlags, Camera::ClearFlags::Depth);
    EXPECT_EQ(camera.backgroundColor, Color(0, 0, 1, 0));
    // One field is put together from the four separate numbers rx, ry, rw and rh.
    EXPECT_EQ(camera.viewport, Rect(0.25f, 0.5f, 0.125f, 0.75f));
    EXPECT_EQ(camera.farClip, 9);
    const auto& light = Read<Light>(R"({"ty": "Point", "r": 7.0, "i": 0.5, "st": "Soft", "sr": "FromQualitySettings", "cm": 1})");
    EXPECT_EQ(light.type, LightType::Point);
    // Short names belong to their type: r is the range here, but red in a color and the right edge
    // in a Rect.
    EXPECT_EQ(light.range, 7);
    EXPECT_EQ(light.shadows, Light::ShadowType::Soft);
    // Names that fit no field aren't logged, so an empty log only shows that the values were of
    // the right kinds; the names need the checks above.
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
}

TEST_F(SceneSerializationTest, ScreensAndTimelinesHaveShortNames)
{
    // The timeline on Grid refers to components of Border, 5 and 6, which come after it in the
    // text. "^1" holds the grid's rows and "^8" its render transform.
    const auto roots = SceneSerialization::Deserialize(R"({"root": true, "remap": true, "g": [
            {"n": "Grid", "i": 1, "c": [
                {"t": "UIGrid", "i": 2, "p": {"^1": [{"unit": "Auto", "min": 2.0}, {"unit": "Pixel", "v": 90.0, "max": 100.0}, {}],
                                              "^8": {"a": 5.0, "rz": 6.0, "px": 0.0, "sx": 2.0, "oy": 3.0}}},
                {"t": "TimelineController", "i": 3, "p": {"threadAnimations": [{"tc": 6, "tid": 7, "st": 1.0, "h": true, "ap": [
                    {"n": "Transform.localPosition", "o": 5, "t": "MaterialFloat", "ct": "EasingFunction", "cv": 4,
                     "c": [{"c": {"wmb": "Default", "wme": "PingPong", "k": [{"t": 1.0, "v": 2.0, "it": 0.0, "ot": 0.0}]}, "h": 77}]}]}]}}]},
            {"n": "Border", "i": 4, "p": 1, "c": [
                {"t": "UIDeviceBorder", "i": 5, "p": {"adjustmentInformation": [{"id": "phone", "n": true, "ct": true}]}},
                {"t": "TimelineThread", "i": 6, "p": {}}]}]})");
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
    const auto& grid = roots.at(0)->RequireComponent<UIGrid>();
    using enum UIGridUnitType;
    // What a row leaves out keeps its default: a size of 1 for the first, no upper limit, and a
    // minimum of 0 for the second.
    EXPECT_EQ(grid.GetRowDefinitions(), (std::vector<UIGridRow>{{{Auto, 1}, 2, INFINITY}, {{Pixel, 90}, 0, 100}, {}}));
    const UITransform& place = grid.GetRenderTransform();
    EXPECT_EQ(place.angle, 5);
    EXPECT_EQ(place.rotation, Vector3(0, 0, 6));
    // px sets x alone and y stays at 0.5. These single numbers keep the defaults of their
    // neighbours, unlike a vector that is written as an object.
    EXPECT_EQ(place.pivot, Vector2(0, 0.5f));
    EXPECT_EQ(place.scale, Vector2(2, 1));
    EXPECT_EQ(place.offset, Vector2(0, 3));

    const SceneObject& below = grid.GetTransform().GetChildren()[0]->GetSceneObject();
    const UIDeviceBorder::AdjustmentInformation& border = below.RequireComponent<UIDeviceBorder>().adjustmentInformation.at(0);
    EXPECT_TRUE(border.notch && border.cornerTop && !border.cornerLeft);
    // The text doesn't mention it, so this is the default.
    EXPECT_EQ(border.cornerPercentage, 100);
    const TimelineThreadAnimation& thread = grid.GetSceneObject().RequireComponent<TimelineController>().threadAnimations.at(0);
    EXPECT_EQ(thread.threadComponent, below.GetComponent<TimelineThread>());
    // Only the end time is missing in the text; 30 is its default.
    EXPECT_TRUE(thread.threadID == 7 && thread.startTime == 1 && thread.endTime == 30 && thread.isHidden);
    const TimelineAnimationProperty& property = thread.animationProperties.at(0);
    EXPECT_EQ(property.propertyObject, below.GetComponent<UIDeviceBorder>());
    EXPECT_EQ(property.curveType, TimelineAnimationProperty::CurveTypes::EasingFunction);
    EXPECT_EQ(property.curves.at(0).GetKeys().size(), 1);
    EXPECT_EQ(property.curves[0].hashcode, 77);
}

TEST_F(SceneSerializationTest, WhatIsWrittenReadsBackInFull)
{
    SceneObject& hall = SceneObject::CreateTemplate("Hall");
    SceneObject& shelf = SceneObject::CreateTemplate("Shelf");
    shelf.GetTransform().SetParent(&hall.GetTransform());
    // 1000.0625 needs eight digits, so a writer that stops at five or six would lose its end.
    shelf.GetTransform().SetLocalPosition({1000.0625f, 1e-7f, 0});
    shelf.GetTransform().SetLocalRotation(Quaternion::Euler(10, 20, 30));
    // The writer can't fall back on a name here and has to keep the number itself.
    shelf.SetLayer(3); // Without a name.
    // All its fields stay at their defaults, among them the NAN that the last check looks for.
    auto& empty = hall.AddComponent<Cabinet>();
    auto& box = shelf.AddComponent<Cabinet>();
    box.SetEnabled(false);
    box.locked = true;
    box.serial = INT64_MIN;
    box.price = INFINITY;
    box.weight = 0.1f + 0.2f;
    box.volume = 1 / 3.0;
    // JSON allows neither a bare control character nor a single backslash in a string, so both
    // have to be escaped.
    box.text = "\u0001\u2028\\";
    // No Wood has this number, so it must survive without a name. The 6 below is Right and Back
    // together, 2 | 4.
    box.wood = static_cast<Cabinet::Wood>(100);
    box.doors = static_cast<Cabinet::Doors>(6);
    box.size = {0, 1e-9f, 0};
    box.paint = {1, 1, 1, 0};
    box.front = {1, 2, 3, 4};
    box.creak = AnimationCurve::Linear(0, 1, 2, 3);
    box.stain.colorKeys.clear();
    box.key = {1, 2, 3, 255};
    box.full = {true};
    // An empty label differs from the default "empty" and has to be written. The second drawer has
    // nothing but defaults and still needs its place in the list.
    box.drawers = {{.label = "", .contents = &empty}, {}};
    box.secret = std::make_shared<Cabinet::Drawer>();
    // The key looks like the short name of a property, but keys of a map are data and must come
    // back unchanged.
    box.byName["^A"].width = 1;
    // 0 isn't the same as no age at all.
    box.age = 0;
    box.room = &hall;
    box.neighbours = {nullptr, &empty, &shelf.GetTransform()};
    box.finish = Shader::Find("Lit");
    // This mesh has no path by which it could be loaded again, so its vertices and both lists of
    // triangles must travel in the text.
    box.shape = &World::CreateAsset<Mesh>();
    box.shape->SetName("Wedge");
    box.shape->SetVertices(std::vector<Vector3>{{}, {0, 1, 0}, {1, 0, 0}});
    box.shape->SetTriangles(std::vector{0, 1, 2}, 0);
    box.shape->SetTriangles(std::vector{2, 1, 0, 0, 2, 1}, 1);

    const std::string text = SceneSerialization::Serialize(hall);
    const auto roots = SceneSerialization::Deserialize(text);
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
    ASSERT_EQ(roots.size(), 1) << text;
    // Comparing texts covers the fields without a check of their own. A value that the writer
    // loses would be missing from both, though, which is why the delicate ones are checked one by
    // one below.
    EXPECT_EQ(SceneSerialization::Serialize(*roots[0], {.format = true}), SceneSerialization::Serialize(hall, {.format = true}));

    const SceneObject& copy = roots[0]->GetTransform().GetChildren()[0]->GetSceneObject();
    const auto& read = copy.RequireComponent<Cabinet>();
    EXPECT_EQ(copy.GetTransform().GetLocalPosition(), shelf.GetTransform().GetLocalPosition());
    EXPECT_EQ(copy.GetTransform().GetLocalRotation(), shelf.GetTransform().GetLocalRotation());
    EXPECT_EQ(copy.GetLayer(), 3);
    EXPECT_FALSE(read.IsEnabled());
    EXPECT_EQ(read.price, INFINITY);
    EXPECT_EQ(read.weight, box.weight);
    EXPECT_EQ(read.wood, box.wood);
    EXPECT_EQ(read.doors, box.doors);
    EXPECT_EQ(read.size, box.size);
    EXPECT_EQ(read.stain, box.stain);
    EXPECT_EQ(read.byName.at("^A").width, 1);
    EXPECT_EQ(read.neighbours[1], &roots[0]->RequireComponent<Cabinet>());
    // The third index of the second list, 2, 1, 0, 0, 2, 1.
    EXPECT_EQ(read.shape->GetTriangles(1)[2], 0);
    // A comparison with == would fail even for a perfect copy.
    EXPECT_TRUE(std::isnan(roots[0]->RequireComponent<Cabinet>().weight));
}

TEST_F(SceneSerializationTest, DocumentsHoldNoMoreThanTheyNeed)
{
    SceneObject& hall = SceneObject::Create("Hall");
    hall.AddComponent<SceneSerializer>();
    auto& box = hall.AddComponent<Cabinet>();
    box.margin.left = 3;
    SceneObject& hidden = SceneObject::Create("Hidden", &hall.GetTransform());
    // The hint takes out Hidden alone; Image below it is still written. The other hint does the
    // opposite: Image stays and Below goes.
    hidden.AddComponent<SceneSerializerHint>().doNotSerialize = true;
    SceneObject& image = SceneObject::Create("Image", &hidden.GetTransform());
    image.AddComponent<UIImage>().SetMargin({1, 0, 0, 0});
    image.AddComponent<MeshRenderer>();
    image.AddComponent<UICollisionPlane>();
    image.AddComponent<SceneSerializerHint>().doNotSerializeChildren = true;
    SceneObject::Create("Below", &image.GetTransform());
    box.neighbours = {&hidden.GetTransform(), &image.GetTransform()};

    // Objects and components share one count: Hall and its Transform are 1, the Cabinet 2, Image 3
    // and its UIImage 4. Image gets parent 0 because Hidden isn't in the document, and the
    // reference to Hidden becomes 0 as well. The serializer, the hints, the MeshRenderer and the
    // UICollisionPlane leave no trace.
    EXPECT_EQ(SceneSerialization::Serialize(hall),
              R"({"version":"1.0","root":true,"remap":true,"g":[)"
              R"({"n":"Hall","i":1,"p":0,"l":"Default","c":[{"t":"Transform","i":1,"p":{}},)"
              R"({"t":"Cabinet","i":2,"p":{"^A":{"l":3},"neighbours":[0,3]}}]},)"
              R"({"n":"Image","i":3,"p":0,"l":"Default","c":[{"t":"UIImage","i":4,"p":{"^A":{"l":1}}}]}]})");
    // The writer called each hook once, in this order.
    EXPECT_EQ(box.hooks, "will finalise");
    // Without the root only its children could be written, and Image's hint rules them out.
    EXPECT_EQ(SceneSerialization::Serialize(image, {.includeRoot = false, .format = true, .remapPropertyNames = false}),
              "{\n  \"version\": \"1.0\",\n  \"root\": false,\n  \"remap\": false,\n  \"g\": []\n}");

    auto& line = SceneObject::CreateTemplate("Line").AddComponent<UITextBlock>();
    line.SetText("Shown");
    line.SetTextManagerMessage("TX_SHOWN");
    // The text comes from the message, so only the message's key is written and "Shown" isn't.
    EXPECT_TRUE(SceneSerialization::Serialize(line.GetSceneObject()).ends_with(R"("p":{"^N":"TX_SHOWN"}}]}]})"));
}

TEST_F(SceneSerializationTest, ObjectsComeBelowAParent)
{
    SceneObject& parent = SceneObject::Create("Parent");
    auto& box = parent.AddComponent<Cabinet>();
    box.price = 8;
    SceneObject::Create("Older", &parent.GetTransform());
    // The opening brace is missing so that each call can put its own start before it. No object
    // has the id 7.
    const std::string objects = R"("g": [{"n": "First", "i": 1, "c": [{"t": "Cabinet", "p": {"shelves": 9}}, {"t": "Cabinet"}]},
                                         {"n": "Second", "i": 2, "p": 7}]})";
    // Without "root", the document's top objects become new children of parent, and the first of
    // them is returned.
    SceneObject* first = SceneSerialization::Deserialize("{" + objects, parent.GetTransform());
    // Older, First and Second, whose unknown parent 7 makes it a top object, too.
    ASSERT_EQ(parent.GetTransform().GetChildren().size(), 3);
    EXPECT_EQ(first, &parent.GetTransform().GetChildren()[1]->GetSceneObject());
    // It comes switched off, so whoever reads a document this way has to activate the object.
    EXPECT_FALSE(first->IsActiveSelf());
    EXPECT_EQ(parent.GetName(), "Parent");
    EXPECT_TRUE(World::FindSceneObject("Second"));

    // With "root", the first object isn't made anew but read into parent itself, which takes its
    // name and is switched off in turn.
    EXPECT_EQ(SceneSerialization::Deserialize("{\"root\": true, " + objects, parent.GetTransform()), &parent);
    EXPECT_EQ(parent.GetName(), "First");
    EXPECT_FALSE(parent.IsActive());
    EXPECT_EQ(box.shelves, 9);
    EXPECT_EQ(box.price, 8) << "What the document doesn't name stays.";
    // The Transform, the Cabinet that was there and took the first entry, and a new one for the
    // second.
    EXPECT_EQ(parent.GetComponents().size(), 3);
    // Only Second is added to the three from before, as First went into parent.
    EXPECT_EQ(parent.GetTransform().GetChildren().size(), 4);
}

TEST_F(SceneSerializationTest, WhatIsNoDocumentMakesNothing)
{
    SceneObject& parent = SceneObject::Create("Parent");
    const std::string text = WithFields("Cabinet", "{}");
    // A text cut short, an empty one, a list at the top and a broken object inside: each must
    // throw before anything is made.
    for (const std::string& broken : {text.substr(0, text.size() - 3), std::string(), std::string("[1]"), std::string("{\"g\": [\n{]}")})
        EXPECT_THROW(SceneSerialization::Deserialize(broken, parent.GetTransform()), JsonError) << broken;
    EXPECT_EQ(SceneSerialization::Deserialize("{}", parent.GetTransform()), nullptr);
    EXPECT_EQ(SceneSerialization::Deserialize(R"({"root": true, "g": []})", parent.GetTransform()), nullptr);
    // A successful reading into parent would have switched it off; here nothing may have touched
    // it.
    EXPECT_TRUE(parent.IsActive());
    // Only parent itself is left, so no half of a document stays behind.
    EXPECT_EQ(World::FindAllLoaded<SceneObject>().size(), 1);

    std::string deep = R"({"g": [)";
    // Each object names the one before it as its parent, which makes a single chain of 20,000
    // levels; the first has parent 0 and is a root.
    for (int i = 1; i <= 20'000; ++i)
        deep += fmt::format(R"({}{{"i": {}, "p": {}}})", i == 1 ? "" : ",", i, i - 1);
    // The chain is cut into 40 trees, 500 levels each on average, rather than failing or dropping
    // the text.
    EXPECT_EQ(SceneSerialization::Deserialize(deep + "]}").size(), 40) << "No function can go that deep.";
}

TEST_F(SceneSerializationTest, AssetsAreNamedBeforeTheyAreNeeded)
{
    // "a.json" looks like a path but stands in a text field, so the field's type has to decide.
    // "Lit" names a shader, which isn't loaded by path. b.json occurs twice and is listed once,
    // the empty path not at all, and d.json is found inside a nested object.
    const std::string text = WithFields(
        "Cabinet",
        R"({"text": "a.json", "shape": "b.json", "neighbours": ["c.json", "b.json", ""], "finish": "Lit", "secret": {"contents": "d.json"}})");
    EXPECT_EQ(SceneSerialization::FindAssets(text), (std::vector<std::string>{"b.json", "c.json", "d.json"}));
    // Looking for assets only reads the text; it must not build the objects.
    EXPECT_TRUE(World::FindAllLoaded<SceneObject>().empty());
    EXPECT_TRUE(log.lines.empty());
}

} // namespace
