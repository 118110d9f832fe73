/*
 * Checks that changes written on linked templates end up in the right copy once the game has built
 * it. A test writes JSON sources into a temporary folder; Load compiles them, stores the documents
 * under "built" and instantiates the last source named. The result is then compared with the JSON,
 * object by object. Load resets the world first, so references from an earlier Load must not be
 * used after the next one.
 */
#include "authoring/LinkRecorder.h"

#include "authoring/SceneCompiler.h"
#include "core/Helper.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "tests/sceneio/Cabinet.h"
#include "tests/support/TemporaryFolder.h"
#include "ui/framework/element/UIDecorator.h"

namespace
{

class LinkRecorderTest : public testing::Test
{
protected:
    LinkRecorderTest()
    {
        World::Reset();
        // The template that the tests link. Two children are named Box, but the second has an id
        // of its own, so the name Box still means the first.
        Write("room.json", R"({"components": {"Cabinet": {"byName": {"top": {"contents": "Box"}}}}, "children": [
            {"name": "Box", "components": {"Cabinet": {"drawers": [{"label": "socks", "contents": "room"}, {"label": "hats"}], "secret": {}}}},
            {"name": "Box", "id": "second", "components": {"Cabinet": [{}, {"room": "room"}]}}]})");
    }

    void Write(const std::string& file, std::string_view text) const { Files::ReplaceInCache(folder.path / file, text); }
    /// What the game makes of the last of these files.
    SceneObject& Load(const std::vector<std::string>& sources) const
    {
        // The sources are compiled together, and the documents are stored before the reset, so
        // that the game finds them when it loads the last one.
        for (const auto& [path, document] : SceneCompiler(folder.path).Compile(sources))
            Files::ReplaceInCache(folder.path / "built" / path, document);
        World::Reset();
        return World::Instantiate(*Assets::Load<SceneObject>(sources.back()));
    }
    static std::vector<Cabinet*> GetCabinets(const SceneObject& object) { return object.GetComponentsInChildren<Cabinet>(true); }

    TemporaryPackageFolder folder;
    LogCapture log;
};

TEST_F(LinkRecorderTest, TheGameMakesWhatTheAuthorSaw)
{
    // A link is an object of its own with the copy as its child, hence "Left" and below it "room".
    // The position belongs to the link, the price to the root of the copy. Rug and Lamp are added
    // to the left copy alone.
    Write("suite.json", R"({"children": [
        {"name": "Left", "link": "room.json", "position": [1, 0, 0], "children": [{"name": "room", "components": {"Cabinet": {"price": 2}},
            "children": [{"name": "Rug", "components": {"Cabinet": {"price": 3}}}, {"name": "Lamp"}]}]},
        {"name": "Right", "link": "room.json"}]})");
    // One value for nearly each kind of field. The names reach in all directions: Rug comes from
    // suite.json, Gift is added right here, hall is the outermost object, and the long path leads
    // into the other copy of the room.
    const std::string changes = R"("position": [0, 0, 5], "layer": "Weapon", "components": {"Cabinet": {
            "locked": true, "shelves": -3, "serial": 7, "weight": 0.5, "text": "Ünï", "wood": "Elm", "doors": 6, "handle": [1, 2],
            "size": [4, 5, 6], "paint": [1, 0.5, 0, 1], "front": [1, 2, 3, 4], "margin": [1, 0, 0, 2],
            "heights": [1, 2], "drawers": [{"label": "shoes", "contents": "Rug"}, {}, {"width": 8}], "secret": {"label": "gold"},
            "room": "Left/room", "wall": "hall", "neighbours": ["Suite/suite/Right/room/Box", "Rug", "Gift", "hall"],
            "shape": "triangle.json"}, "MeshFilter": {"mesh": "triangle.json"}},
        "children": [{"name": "Gift", "components": {"Cabinet": {"room": "Left/room"}}}])";
    Write("triangle.json", R"({"class": "Mesh", "vertices": [[0, 0, 0], [0, 1, 0], [1, 0, 0]], "parts": [[0, 1, 2]]})");
    // Goes through two links, suite.json and the room in it, down to Box. Rug already has the
    // price 3 from suite.json, and the outer change to 4 has to win.
    const std::string inside = R"("children": [{"name": "Left", "children": [{"name": "room", "children": [{"name": "Box", )" + changes +
                               R"(}, {"name": "Rug", "components": {"Cabinet": {"price": 4}}}]}]}])";
    // What stands outside a link refers into its copy, too, as Gift does, which the link's copy gets.
    Write("hall.json",
          R"({"components": {"Cabinet": {"room": "Suite/suite/Right/room/Box", "neighbours": ["hall", "Rug"],
            "drawers": [{}, {"contents": "Left/room/Box"}], "wall": "Gift"}}, "children": [{"name": "Suite", "link": "suite.json", "children": [{"name": "suite", )" +
              inside + "}]}]}");
    // hall.json is named first so that it is compiled before the templates it links, and again at
    // the end because Load instantiates the last one.
    SceneObject& hall = Load({"hall.json", "suite.json", "room.json", "hall.json"});
    // The message is evaluated only on failure, so an empty log isn't indexed.
    ASSERT_TRUE(log.lines.empty()) << log.lines[0].second;

    const SceneObject& left = *Helper::FindInChildren(&hall, "Left");
    EXPECT_EQ(left.GetTransform().GetLocalPosition(), Vector3(1, 0, 0));
    const SceneObject& room = left.GetTransform().GetChildren()[0]->GetSceneObject();
    EXPECT_EQ(room.RequireComponent<Cabinet>().price, 2);
    // The template's two boxes come first, then the added Rug and Lamp in the order in which they
    // were written.
    ASSERT_EQ(room.GetTransform().GetChildren().size(), 4);
    EXPECT_EQ(room.GetTransform().GetChildren()[2]->GetName(), "Rug");
    EXPECT_EQ(room.GetTransform().GetChildren()[3]->GetName(), "Lamp");
    auto& rug = room.GetTransform().GetChildren()[2]->GetSceneObject().RequireComponent<Cabinet>();
    EXPECT_EQ(rug.price, 4);

    const SceneObject& boxObject = room.GetTransform().GetChildren()[0]->GetSceneObject();
    EXPECT_EQ(boxObject.GetLayer(), 11);
    EXPECT_EQ(boxObject.GetTransform().GetLocalPosition(), Vector3(0, 0, 5));
    const auto& box = boxObject.RequireComponent<Cabinet>();
    EXPECT_TRUE(box.locked);
    EXPECT_EQ(box.shelves, -3);
    EXPECT_EQ(box.serial, 7);
    EXPECT_EQ(box.weight, 0.5f);
    EXPECT_EQ(box.text, "Ünï");
    EXPECT_EQ(box.wood, Cabinet::Wood::Elm);
    EXPECT_EQ(int(box.doors), 6);
    EXPECT_EQ(box.handle, Vector2(1, 2));
    EXPECT_EQ(box.size, Vector3(4, 5, 6));
    EXPECT_EQ(box.paint, Color(1, 0.5f, 0, 1));
    EXPECT_EQ(box.front, Rect(1, 2, 3, 4));
    EXPECT_EQ(box.margin, RectOffset(1, 0, 0, 2));
    EXPECT_EQ(box.heights, (std::vector<float>{1, 2}));
    // The empty element keeps its place with default values, so the third one isn't moved up.
    EXPECT_EQ(box.drawers, (std::vector<Cabinet::Drawer>{{.label = "shoes", .contents = &rug}, {}, {.width = 8}}));
    EXPECT_EQ(box.secret->label, "gold");
    // The type of the field decides what a name yields: here the scene object, for wall its
    // transform, and for the contents of a drawer its Cabinet.
    EXPECT_EQ(box.room, &room);
    EXPECT_EQ(box.wall, &hall.GetTransform());
    const SceneObject& gift = boxObject.GetTransform().GetChildren()[0]->GetSceneObject();
    const SceneObject& right = *Helper::FindInChildren(&hall, "Right");
    ASSERT_EQ(box.neighbours.size(), 4);
    // This is the first box in the right copy, not the one in the left copy that bears the same
    // name.
    EXPECT_EQ(&box.neighbours[0]->GetSceneObject(), &right.GetTransform().GetChildren()[0]->GetChildren()[0]->GetSceneObject());
    EXPECT_EQ(&box.neighbours[1]->GetSceneObject(), &rug.GetSceneObject());
    EXPECT_EQ(&box.neighbours[2]->GetSceneObject(), &gift);
    EXPECT_EQ(&box.neighbours[3]->GetSceneObject(), &hall);
    EXPECT_EQ(gift.RequireComponent<Cabinet>().room, &room);

    const auto& own = hall.RequireComponent<Cabinet>();
    EXPECT_EQ(own.room, &box.neighbours[0]->GetSceneObject());
    // A list of plain components gets the transform, although both objects have a Cabinet, too.
    EXPECT_EQ(own.neighbours, (std::vector<Ref<Component>>{&hall.GetTransform(), &rug.GetTransform()}));
    EXPECT_EQ(own.drawers.at(1).contents, &box);
    EXPECT_EQ(own.wall, &gift.GetTransform());
    EXPECT_EQ(box.shape, Assets::Load<Mesh>("triangle.json"));
    // A component that the link adds comes after those of the template.
    EXPECT_TRUE(boxObject.GetComponents().back()->GetType().name == "MeshFilter");
}

TEST_F(LinkRecorderTest, LinksShowWhatTheirTemplateIsByThen)
{
    Write("hall.json", R"({"children": [{"link": "room.json", "children": [{"name": "room", "children": [
        {"name": "Box", "components": {"Cabinet": {"price": 2}}}]}]}]})");
    Load({"room.json", "hall.json"});
    // Box moves from the first place to the second, its Cabinet now comes after a MeshFilter, and
    // the other cabinets are gone.
    Write("room.json", R"({"children": [{"name": "New"}, {"name": "Box", "components": {"MeshFilter": {}, "Cabinet": {"serial": 5}}}]})");
    // Both are compiled, but only room.json is stored. The hall keeps the document that was made
    // from the old room.
    for (const auto& [path, document] : SceneCompiler(folder.path).Compile({"hall.json", "room.json"}))
        if (path == "room.json")
            Files::ReplaceInCache(folder.path / "built" / path, document);
    World::Reset();
    const SceneObject& hall = World::Instantiate(*Assets::Load<SceneObject>("hall.json"));
    ASSERT_EQ(GetCabinets(hall).size(), 1);
    // The serial comes from the new template, the price from the old record. So a record finds its
    // object and component again even when their places have changed.
    EXPECT_EQ(GetCabinets(hall)[0]->serial, 5);
    EXPECT_EQ(GetCabinets(hall)[0]->price, 2);
}

TEST_F(LinkRecorderTest, ElementsStayInTheTreeOfTheInterface)
{
    Write("button.json", R"({"components": {"UIDecorator": {}}})");
    Write("screen.json", R"({"children": [{"link": "button.json"}, {"link": "room.json"}]})");
    const SceneObject& screen = Load({"button.json", "room.json", "screen.json"});
    // The link's own object becomes an element when its template is one. Otherwise it would stand
    // as a gap between the screen and the button.
    EXPECT_TRUE(screen.GetTransform().GetChildren()[0]->GetSceneObject().GetComponent<UIElement>());
    EXPECT_FALSE(screen.GetTransform().GetChildren()[1]->GetSceneObject().GetComponent<UIElement>());
}

TEST_F(LinkRecorderTest, WhatCanNotBeRecordedIsAnError)
{
    // The two link each other, so following the links would not end.
    Write("self.json", R"({"children": [{"link": "other.json"}]})");
    Write("other.json", R"({"children": [{"link": "self.json"}]})");
    // A link records single fields well, but not the map byName, nor a reference from such a map
    // into a link. The serial of 5000000000 is more than 32 bits can hold.
    Write(
        "hall.json",
        R"({"components": {"Cabinet": {"byName": {"top": {"contents": "Room/room/Box"}}}}, "children": [{"name": "Room", "link": "room.json", "children": [
        {"name": "room", "active": false, "components": {"Cabinet": {"byName": {"low": {}}, "volume": 0.5, "serial": 5000000000, "age": 3}}}]}]})");
    Load({"self.json", "room.json", "hall.json"});
    for (const char* problem : {
             "The template self.json contains itself",
             "hall.json: hall: byName: Box belongs to a link",
             "hall.json: room: active: ",
             "hall.json: room: byName: a link can't record this",
             "hall.json: room: volume: a link can't record this",
             "hall.json: room: serial: a link can't record a number that large",
             "hall.json: room: age: a link can't record this",
         })
        EXPECT_TRUE(log.Has(problem, LogLevel::Error)) << problem;
    // One error for each mistake, and none that follows from another.
    EXPECT_EQ(log.Count(LogLevel::Error), 7);
}

} // namespace
