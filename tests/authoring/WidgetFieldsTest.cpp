/*
 * Checks that compiling scene documents fills the fields of widgets from the objects beneath them,
 * and that binding goes from the inside out. A test writes JSON documents into a temporary folder;
 * Load compiles them, stores the results under "built" and loads the last one. Both WhenBound
 * methods append names to one shared string, LampSwitch::bound, so the order of binding can be
 * read from it. The captured log tells whether a field could not be filled.
 */
#include "authoring/WidgetFields.h"

#include "authoring/SceneCompiler.h"
#include "core/Helper.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "tests/authoring/Lamp.h"
#include "tests/support/TemporaryFolder.h"

// Reads uiLabel, so the field must be filled before this is called.
void LampSwitch::WhenBound()
{
    *bound += uiLabel->GetName() + " ";
}

// Writes to the string of the switch and not to one of its own; only so does the order between
// lamps and switches show.
void Lamp::WhenBound()
{
    *LampSwitch::bound += GetName() + " ";
}

namespace
{

class WidgetFieldsTest : public testing::Test
{
protected:
    WidgetFieldsTest()
    {
        World::Reset();
        Write("spark.json", "{}");
        Write("switch.json", R"({"components": {"UIDecorator": {}, "LampSwitch": {}},
            "children": [{"name": "Border", "children": [{"name": "Label", "components": {"UIDecorator": {}}}]}]})");
        // The names "Bulb" and "UI Bulb" both belong to the field uiBulb, which is a list. There
        // is no "Shade" here: shop.json adds one to each of its lamps.
        Write("lamp.json", R"({"components": {"UIDecorator": {}, "Lamp": {"prefabSpark": "spark.json"}}, "children": [
            {"name": "Switch: Main", "link": "switch.json"},
            {"name": "Stand", "children": [{"name": "Bulb", "components": {"UIDecorator": {}}}, {"name": "UI Bulb", "components": {"UIDecorator": {}}}]}]})");
    }

    void Write(const std::string& file, std::string_view text) const { Files::ReplaceInCache(folder.path / file, text); }
    /// The last of these as the game has it.
    SceneObject* Load(const std::vector<std::string>& sources) const
    {
        // The sources must not be empty, since the last of them is what gets loaded.
        for (const auto& [path, document] : SceneCompiler(folder.path).Compile(sources))
            Files::ReplaceInCache(folder.path / "built" / path, document);
        World::Reset();
        return Assets::Load<SceneObject>(sources.back());
    }

    // Members are built before the body of the constructor runs, so the folder exists for its
    // calls of Write and the log already listens.
    TemporaryPackageFolder folder;
    LogCapture log;
};

TEST_F(WidgetFieldsTest, WidgetsOfAScreenHaveTheirPartsAndBindFromBelow)
{
    // The left lamp comes by "template" and keeps the name "Lamp: Left". The right one comes by
    // "link", which puts an object named "lamp" under "Lamp: Right", so what is added to it has to
    // go through "lamp".
    Write("shop.json", R"({"components": {"LampShop": {}}, "children": [
        {"name": "Lamp: Left", "template": "lamp.json", "children": [
            {"name": "Shade", "components": {"UIDecorator": {}}},
            {"name": "Switch: Main/Border/Label", "tag": "Brass"}]},
        {"name": "Hidden", "active": false, "children": [{"name": "Lamp: Right", "link": "lamp.json", "children": [
            {"name": "lamp", "children": [{"name": "Shade", "components": {"UIDecorator": {}}}]},
            {"name": "Switch: Main/Border/Label", "tag": "Steel"}]}]}]})");
    const SceneObject* original = Load({"spark.json", "switch.json", "lamp.json", "shop.json"});
    ASSERT_TRUE(log.lines.empty()) << log.lines[0].second;

    SceneObject& shop = World::InstantiateInactive(*original);
    Widget::BindAll(shop);
    // The switch in each lamp tells its "Label" first, then the lamp tells its own name. The right
    // lamp is bound although its parent "Hidden" is inactive.
    EXPECT_EQ(*LampSwitch::bound, "Label Lamp: Left Label lamp ");
    shop.SetActive(true);
    Widget::BindAll(shop);
    EXPECT_EQ(*LampSwitch::bound, "Label Lamp: Left Label lamp ") << "Each binds once.";

    const UIElementCollection_LampShop& lamps = shop.RequireComponent<LampShop>().elements;
    for (const Lamp* lamp : {lamps.xuiLampLeft.Get(), lamps.xuiLampRight.Get()}) {
        ASSERT_TRUE(lamp);
        EXPECT_EQ(lamp->uiBulb.size(), 2);
        EXPECT_EQ(lamp->uiShade->GetName(), "Shade");
        EXPECT_EQ(lamp->prefabSpark, Assets::Load<SceneObject>("spark.json"));
        EXPECT_TRUE(Helper::FindInChildren(&lamp->GetSceneObject(), "Stand"));
        // Both lamps share lamp.json and switch.json, yet the tag given in shop.json reaches only
        // the label of its own lamp.
        EXPECT_EQ(lamp->switchMain->uiLabel->GetSceneObject().GetTag(), lamp == lamps.xuiLampLeft ? "Brass" : "Steel");
    }
    EXPECT_EQ(lamps.xuiLampRight->GetTransform().GetParent()->GetName(), "Lamp: Right");

    LampSwitch::bound->clear();
    // Make binds at once, without a call of BindAll. Under the inactive "Hidden" the new lamp is
    // active itself but not in the scene.
    auto& made = Widget::Make<Lamp>(*Assets::Load<SceneObject>("lamp.json"), *Helper::FindInChildren<Transform>(&shop, "Hidden"));
    EXPECT_EQ(*LampSwitch::bound, "Label lamp(Clone) ");
    EXPECT_FALSE(made.GetSceneObject().IsActive());
    EXPECT_TRUE(made.GetSceneObject().IsActiveSelf());
}

TEST_F(WidgetFieldsTest, WhatIsMissingIsToldWithFileObjectAndField)
{
    // One fault for each field: "Switch: Main" lacks a LampSwitch, "Shade" and "UI_Shade" both fit
    // uiShade, and prefabSpark is not given. "Bulb" exists, but beneath "Other", which has a
    // LampSwitch of its own, so the lamp does not find it.
    Write("spot.json", R"({"components": {"Lamp": {}}, "children": [
        {"name": "Switch: Main", "components": {"UIDecorator": {}}},
        {"name": "Shade", "components": {"UIDecorator": {}}}, {"name": "UI_Shade", "components": {"UIDecorator": {}}},
        {"name": "Other", "template": "switch.json", "children": [{"name": "Bulb"}]}]})");
    Write("shop.json", R"({"components": {"LampShop": {}}, "children": [{"name": "Lamp: Left", "template": "spot.json"}]})");
    Load({"switch.json", "spot.json", "shop.json"});
    for (const char* problem : {
             "spot.json: spot: Lamp.switchMain: Switch: Main is nothing that this field can refer to",
             "spot.json: spot: Lamp.uiBulb: there is no object of that name",
             "spot.json: spot: Lamp.uiShade: 2 objects have that name",
             "spot.json: spot: Lamp.prefabSpark: the path of a template is expected",
             "shop.json: shop: LampShop.xuiLampRight: there is no object of that name",
         })
        EXPECT_TRUE(log.Has(problem, LogLevel::Error)) << problem;
    // Four faults of spot.json and one of shop.json: those of the template are not told again for
    // its copy in the shop.
    EXPECT_EQ(log.Count(LogLevel::Error), 5);
}

} // namespace
