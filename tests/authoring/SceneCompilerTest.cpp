/*
 * Checks how JSON sources become templates, scenes and graphs that the game can load, and how
 * mistakes in them are told. Write puts a source into a temporary folder, Compile stores the
 * documents made from it under "built" and resets the world, and the tests load the result through
 * Assets or Scene. Materials and meshes are loaded without being compiled first. The captured log
 * matters as much as the objects, since a mistake is logged while the rest of the template is
 * still built.
 */
#include "authoring/SceneCompiler.h"

#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "tests/engine/Machine.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

class SceneCompilerTest : public testing::Test
{
protected:
    SceneCompilerTest() { World::Reset(); }

    void Write(const char* file, std::string_view text) { Files::ReplaceInCache(folder.path / file, text); }
    /// Makes documents of the sources, which the game then finds.
    void Compile(const std::vector<std::string>& sources)
    {
        for (const auto& [path, document] : SceneCompiler(folder.path).Compile(sources))
            Files::ReplaceInCache(folder.path / "built" / path, document);
        // Comes after the documents are stored, so that what a test loads next starts from a fresh
        // world.
        World::Reset();
    }

    TemporaryPackageFolder folder;
    LogCapture log;
};

TEST_F(SceneCompilerTest, TemplateWithReferences)
{
    // Shows the ways to refer to something: by name (Arm), by id (second), by path (third/Hand),
    // by the file's own name for the root, and by file for another template. The id also keeps the
    // two objects named Leg apart.
    Write("machine.json", R"({
        "position": [1, 2, 3], "rotation": [0, 90, 0],
        "components": {
            "Machine": {"speed": 2.5, "motto": "Onwards", "self": "machine", "parts": ["Arm", "second", "third/Hand"],
                        "joint": {"below": [{"part": "Arm", "strength": 3}]}, "neighbour": "other.json", "enabled": false}
        },
        "children": [
            {"name": "Arm", "active": false, "layer": "Weapon", "tag": "Iron", "components": {"Part": {"owner": "machine", "size": 4}}},
            {"name": "Leg", "components": {"Part": {}}},
            {"name": "Leg", "id": "second", "components": {"Part": [{"size": 5}, {"size": 6}]}},
            {"name": "third", "template": "leg.json", "components": {"Part": {"size": 8}},
             "children": [{"name": "Hand", "tag": "Glass"}, {"name": "Ring"}]}
        ]})");
    // The child "third" is a copy of this with changes: its size 7 becomes 8, and the tag Wood
    // stays. Hand exists here already, so it keeps its size 9 and gets the tag Glass, while Ring
    // is new.
    Write("leg.json",
          R"({"components": {"Part": {"size": 7}}, "tag": "Wood", "children": [{"name": "Hand", "components": {"Part": {"size": 9}}}]})");
    Write("other.json", R"({"components": {"Machine": {"neighbour": "machine.json"}}})"); // They refer to each other.

    Compile({"machine.json", "leg.json", "other.json"});
    // This logs the one error that is counted at the end.
    auto* machine = Assets::Load<Machine>("machine.json");
    EXPECT_EQ(machine, nullptr) << "It is the scene object that is stored.";
    auto* object = Assets::Load<SceneObject>("machine.json");
    ASSERT_TRUE(object);
    machine = object->GetComponent<Machine>();
    ASSERT_TRUE(machine);
    EXPECT_EQ(object->GetName(), "machine");
    EXPECT_TRUE(object->IsTemplate());
    EXPECT_EQ(object->GetTransform().GetLocalPosition(), Vector3(1, 2, 3));
    // A quarter turn about the y axis makes forward point to the right. The tolerance is for
    // rounding in the rotation.
    EXPECT_LT(Distance(object->GetTransform().GetForward(), Vector3::right), 1e-5f);
    EXPECT_EQ(machine->speed, 2.5f);
    EXPECT_EQ(machine->self, object);
    EXPECT_FALSE(machine->IsEnabled());

    const auto children = object->GetTransform().GetChildren();
    SceneObject& arm = children[0]->GetSceneObject();
    EXPECT_FALSE(arm.IsActiveSelf());
    EXPECT_EQ(arm.GetLayer(), 11);
    EXPECT_EQ(arm.GetTag(), "Iron");
    EXPECT_EQ(arm.GetComponent<Part>()->owner->GetOwnerName(), "machine");
    std::string sizes;
    for (const Part* part : object->GetComponentsInChildren<Part>(true))
        sizes += std::to_string(part->size);
    // One digit for each Part, from top to bottom: Arm 4, although inactive, the first Leg 0 by
    // default, the second 5 and 6, third 8 and its Hand 9.
    EXPECT_EQ(sizes, "405689");
    EXPECT_EQ(children[3]->GetSceneObject().GetTag(), "Wood");
    ASSERT_EQ(children[3]->GetChildren().size(), 2);
    EXPECT_EQ(children[3]->GetChildren()[0]->GetSceneObject().GetTag(), "Glass");
    EXPECT_EQ(children[3]->GetChildren()[1]->GetName(), "Ring");

    std::string parts;
    for (const Part* part : machine->parts)
        parts += std::to_string(part->size);
    // Arm gives 4, "second" the first of its two parts, 5, and the Hand from the template 9.
    EXPECT_EQ(parts, "459");
    EXPECT_EQ(machine->joint.below.at(0).part, machine->parts.at(0));
    // The circle closes on the same machine, not on another copy of it.
    EXPECT_EQ(machine->neighbour->neighbour, machine);
    EXPECT_EQ(log.Count(LogLevel::Error), 1) << log.lines.back().second; // The first Load.
}

TEST_F(SceneCompilerTest, MistakesAreLoggedAndCostOnlyThemselves)
{
    // Mistakes of many kinds around one good field, the motto. The twins have no id, so their name
    // is ambiguous, and Bare has no Part that an owner could refer to. The template also contains
    // itself and a file that doesn't exist.
    Write("a.json", R"({"layer": 40, "components": {
            "Machine": {"spede": 1, "speed": "fast", "neighbour": "Nobody", "self": "gone.json", "parts": ["Twin"], "motto": "Onwards"},
            "Mashine": {}, "Part": {"owner": "Bare"}},
        "children": [{"name": "Twin", "layer": "Twins"}, {"name": "Twin"}, {"name": "Bare", "children": [{"name": "Arm/Hand"}]}, {"template": "a.json"}, {"template": "gone.json"}]})");
    Compile({"a.json"});
    auto* object = Assets::Load<SceneObject>("a.json");
    ASSERT_TRUE(object);
    EXPECT_EQ(object->GetComponent<Machine>()->motto, "Onwards");
    // The missing template leaves an object in its place, so its siblings keep their order.
    EXPECT_EQ(object->GetTransform().GetChildren()[4]->GetName(), "Missing gone.json");
    // A message names the file, the object and, where there is one, the field. The two templates
    // in the list of children have no name, which the message says instead.
    for (const char* problem : {
             "a.json: a: There is no layer 40.",
             "a.json: Twin: Layers has no Twins",
             "a.json: a: Machine.spede: there is no such field",
             "a.json: a: Machine.speed: ",
             "a.json: a: Machine.neighbour: there is no object Nobody",
             "a.json: a: Machine.parts: [0]: several objects are named Twin",
             "a.json: a: Part.owner: Bare is nothing that this field can refer to",
             "a.json: a: There is no component Mashine",
             "a.json: an object without a name: The template a.json contains itself.",
             "a.json: an object without a name: there is no file gone.json",
             "a.json: a: Machine.self: there is no file gone.json",
             "a.json: Bare: there is no Arm/Hand below it",
         })
        EXPECT_TRUE(log.Has(problem, LogLevel::Error)) << problem;

    Write("paint.json", R"({"class": "Material", "shader": "Lit", "_Colour": [1, 0, 0]})");
    // The unknown property is reported, but the material is still loaded.
    EXPECT_TRUE(Assets::Load<Material>("paint.json"));
    EXPECT_TRUE(log.Has("paint.json: paint: Material: the shader \"Lit\" has no property _Colour", LogLevel::Error));

    // Machine is a component, and a file that names a class must name one of assets, so nothing is
    // loaded.
    Write("machine.json", R"({"class": "Machine"})");
    EXPECT_EQ(Assets::Load<Machine>("machine.json"), nullptr);
    EXPECT_TRUE(log.Has("machine.json: There is no class Machine of assets.", LogLevel::Error));
    World::FindObject<Machine>();

    // The value is missing in the second line, and the message has to give that line.
    Write("broken.json", "{\n\"name\": }");
    Compile({"broken.json"});
    EXPECT_TRUE(log.Has("broken.json:2", LogLevel::Error));
    EXPECT_EQ(Assets::Load<SceneObject>("broken.json"), nullptr);
    const std::size_t told = log.lines.size();
    EXPECT_EQ(Assets::Load<SceneObject>("broken.json"), nullptr);
    EXPECT_EQ(log.lines.size(), told) << "It is looked for once.";
}

TEST_F(SceneCompilerTest, GraphsAreStoredWithTheirObject)
{
    // The compiler takes the graph from its file into the document of the menu. In a node, "c"
    // lists where an output leads, by the id and the input of the target, and "d" gives values to
    // inputs. Here enabling the object triggers node 2, which sets the local position.
    Write("menu.json", R"({"components": {"TextGraph": {"graph": "graph.json", "objects": ["menu"]}}})");
    Write("graph.json", R"({"nodes": [
        {"id": 1, "t": "GraphNodeEventOnEnable", "c": [{"oC": "EX", "tID": 2, "tC": "EX"}]},
        {"id": 2, "t": "GraphNodeSetUVector3", "d": [
            {"iC": "INA1", "v": "0"}, {"iC": "INB", "v": "Transform"}, {"iC": "INC", "v": "LocalPosition"}, {"iC": "IND", "v": "1, 2, 3"}]}]})");
    Compile({"menu.json"});
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
    std::filesystem::remove(folder.path / "graph.json"); // The game doesn't need it.
    const SceneObject& menu = World::Instantiate(*Assets::Load<SceneObject>("menu.json"));
    World::Frame(0.1f);
    EXPECT_EQ(menu.GetTransform().GetLocalPosition(), Vector3(1, 2, 3));

    // The types, inputs, outputs, targets and values are wrong one by one. TM is wrong twice: its
    // value is no number, and the connection from EX brings nothing it can take.
    Write("graph.json", R"({"nodes": [
        {"id": 1, "t": "GraphNodeEventOnEnabel"},
        {"id": 2, "t": "GraphNodeFlowYield", "d": [{"iC": "TIME", "v": "1"}, {"iC": "TM", "v": "one"}],
         "c": [{"oC": "OUT", "tID": 2, "tC": "EX"}, {"oC": "EX", "tID": 9, "tC": "EX"}, {"oC": "EX", "tID": 2, "tC": "IN"},
               {"oC": "EX", "tID": 2, "tC": "TM"}]},
        {"id": 3, "t": "GraphNodeFlowBranch", "d": [{"iC": "CON", "v": "ture"}]},
        {"id": 3, "t": "GraphNodeEventKey", "d": [{"iC": "KC", "v": "Spaec"}]},
        {"id": 4, "t": "GraphNodeSetTransform", "d": [{"iC": "IN", "v": "1"}, {"iC": "LP", "v": "1, 2"}]}]})");
    // The graph is part of the menu's document, so a changed graph needs the menu to be compiled
    // again.
    Compile({"menu.json"});
    // A mistake doesn't end the checks. The second node 3 is told for its id and for its key as
    // well.
    for (const char* mistake : {
             "graph.json: node 1 (GraphNodeEventOnEnabel): there is no such type of node",
             "graph.json: node 2 (GraphNodeFlowYield): there is no input TIME",
             "graph.json: node 2 (GraphNodeFlowYield): TM takes no \"one\"",
             "graph.json: node 2 (GraphNodeFlowYield): there is no output OUT",
             "graph.json: node 2 (GraphNodeFlowYield): EX leads to node 9, which there isn't",
             "graph.json: node 2 (GraphNodeFlowYield): EX leads to IN of node 2, which has no such input",
             "graph.json: node 2 (GraphNodeFlowYield): EX brings nothing that TM of node 2 takes",
             "graph.json: node 3 (GraphNodeFlowBranch): CON takes no \"ture\"",
             "graph.json: node 3 (GraphNodeEventKey): another one has that id, too",
             "graph.json: node 3 (GraphNodeEventKey): KC takes no \"Spaec\"",
             "graph.json: node 4 (GraphNodeSetTransform): IN takes no \"1\"",
             "graph.json: node 4 (GraphNodeSetTransform): LP takes no \"1, 2\"",
         })
        EXPECT_TRUE(log.Has(mistake, LogLevel::Error)) << mistake;
    Write("graph.json", R"({"nodes": [{"id": 1, "typ": "GraphNodeFlowYield"}]})");
    Compile({"menu.json"});
    // Either wording will do, as long as the log shows that the misspelt field was noticed.
    EXPECT_TRUE(log.Has("GraphNodeJSON has no such field", LogLevel::Error) || log.Has("typ", LogLevel::Error));
}

TEST_F(SceneCompilerTest, SceneFileAndOtherAssets)
{
    // A scene is a list of roots instead of a single object. It lies in the folder "scenes" and is
    // loaded by its bare name, without folder or extension.
    Write("scenes/yard.json", R"([{"name": "Gate", "components": {"MeshFilter": {"mesh": "triangle.json"}}}, {"name": "Lamp"}])");
    Write("triangle.json", R"({"class": "Mesh", "vertices": [[0, 0, 0], [0, 1, 0], [1, 0, 0]], "parts": [[0, 1, 2]]})");
    Compile({"scenes/yard.json"});
    const auto load = Scene::Load("yard", SceneLoadMode::Add);
    // Loading goes on from frame to frame, and frames of 0 seconds let it finish without time
    // passing in the world.
    while (!load->IsDone())
        World::Frame(0);
    ASSERT_TRUE(load->GetScene());
    EXPECT_EQ(load->GetScene()->GetRoots().size(), 2);
    const auto* mesh = Assets::Load<Mesh>("triangle.json");
    ASSERT_TRUE(mesh);
    // The mesh has one part, number 0, a triangle of its three vertices.
    EXPECT_TRUE(mesh->CanDraw(0));
    // Stricter than counting errors: not even a warning may be logged.
    EXPECT_EQ(log.lines.size(), 0);
}

} // namespace
