/*
 * Checks how the map's column shares its height among the panels that are available. Make builds a
 * column of touchable panels, and Show switches some of them on, lets the column lay itself out
 * and reads the result back from the screen as text, a word for each row. Capitals are whole
 * panels and small letters are tiles. The tests compare these rows, and see that a tile passes on
 * touches and highlights as its panel would.
 */
#include "frontend/map/MapColumn.h"

#include "flow/LessonServices.h"
#include "frontend/map/MapPanels.h"
#include "tests/ui/widgets/WidgetScreen.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"

/// Says what it's touched for.
class TestMiniPanel final : public XUIMapMiniPanel
{
    REFLECTED_OBJECT(TestMiniPanel)

public:
    MapPlace GetPlace() const override { return place; }
    MapTile GetTile() const override { return {.sprite = "Event", .name = GetName()}; }
    bool IsAvailable() const override { return isAvailable; }
    void ShowHighlighted(bool highlighted) override { isHighlighted = highlighted; }

    // Plain fields, which the tests set directly; the column learns of them only through the
    // overrides above.
    MapPlace place = MapPlace::Event;
    bool isAvailable = false;
    bool isHighlighted = false;
    // Names are added and never cleared, so a second touch of F makes FF and a touch that's lost
    // or doubled shows up.
    static inline Global<std::string> touched;

protected:
    void WhenBound() override
    {
        GetSceneObject().RequireComponent<XUIButtonHelper>().WhenClicked(
            Bind(this, [](TestMiniPanel& self) { *touched += self.GetName(); }));
    }
};
DESCRIBE(TestMiniPanel, XUIMapMiniPanel){};

namespace
{

class MapColumnTest : public testing::Test
{
protected:
    /// One with panels for a supply drop, which comes last, and as many events as letters.
    void Make(std::string_view events)
    {
        SceneObject& object = SceneObject::Create("Column");
        // It stays inactive until the panels, the column and its tile prefab are in place, so that
        // it comes to life with all of them there.
        object.SetActive(false);
        object.GetTransform().SetParent(&screen.desk.GetTransform());
        object.AddComponent<UIGrid>();
        const auto add = [&](const std::string& name, MapPlace place) {
            SceneObject& each = SceneObject::Create(name);
            each.GetTransform().SetParent(&object.GetTransform());
            auto& button = each.AddComponent<UIButton>();
            button.SetWidth(218);
            button.SetHeight(64);
            each.AddComponent<XUIButtonHelper>();
            panels[name] = &each.AddComponent<TestMiniPanel>();
            panels[name]->place = place;
        };
        // Arena is added first and the supply drop last, the reverse of how they are shown. So the
        // expected rows prove that GetPlace decides the order, and not the order of the children.
        add("Z", MapPlace::Arena);
        for (const char event : events)
            add(std::string(1, event), MapPlace::Event);
        add("0", MapPlace::SupplyDrop);
        column = &object.AddComponent<XUIMapColumn>();
        column->prefabTile = Assets::Load<SceneObject>("templates/map/PanelTile.json");
        object.SetActive(true);
    }
    /// The rows, with tiles in lower case.
    std::string Show(std::string_view available)
    {
        // Only whether a letter occurs counts, not where: CAZ and ACZ switch on the same panels.
        for (const auto& [name, panel] : panels)
            panel->isAvailable = available.find(name) != available.npos;
        // The flags above tell nobody that they've changed, so the version is raised and the
        // update called by hand, before the frame in which the result is laid out.
        ++*LessonServices::version;
        column->DoUpdate();
        World::Frame(0.1f);
        // Sorted by y and then by x, so walking through it reads the screen from top to bottom and
        // each row from left to right.
        std::map<std::pair<float, float>, std::string> places;
        // A panel for which FindElement gives nothing isn't in the column and leaves no letter.
        for (const auto& [name, panel] : panels)
            if (const UIElement* element = column->FindElement(*panel)) {
                EXPECT_TRUE(element->GetIsVisibleInHierarchy());
                const Rect place = UIUtility::CalculateRenderRect(*element, true);
                // Panels are 218 wide and two tiles share a row, so 150 tells them apart. The
                // digit 0 has no small form, so the supply drop reads the same either way.
                places[{place.y, place.x}] = place.width > 150 ? name : Lower(name);
            }
        std::string rows;
        float y = -1;
        // A space goes in where y changes, but not before the first row. The exchange stands first
        // in the condition so that y is updated each time: e and z at one height give "ez".
        for (const auto& [place, name] : places)
            rows += (std::exchange(y, place.first) != place.first && !rows.empty() ? " " : "") + name;
        return rows;
    }
    static std::string Lower(std::string name)
    {
        name[0] = char(std::tolower(name[0]));
        return name;
    }

    WidgetScreen screen;
    // Both these and the column belong to the scene, not to the fixture.
    std::map<std::string, TestMiniPanel*, std::less<>> panels;
    XUIMapColumn* column = nullptr;
};

} // namespace

// There is room for six rows. Each panel beyond six turns two into tiles, counted from below:
// seven give 2 tiles (ez), eight give 4 (de fz), and eleven give 10, which leaves only the supply
// drop whole.
TEST_F(MapColumnTest, WhatDoesNotFitTurnsIntoTilesFromBelow)
{
    Make("ABCDEFGHI");
    for (const auto& [available, rows] : std::map<std::string, std::string>{
             {"", ""},
             {"0Z", "0 Z"},
             {"CAZ", "A C Z"},
             {"0ABCDZ", "0 A B C D Z"},
             {"0ABCDEZ", "0 A B C D ez"},
             {"0ABCDEFZ", "0 A B C de fz"},
             {"0ABCDEFGZ", "0 A B cd ef gz"},
             {"0ABCDEFGHIZ", "0 ab cd ef gh iz"},
         })
        EXPECT_EQ(Show(available), rows);
}

TEST_F(MapColumnTest, ATileStandsForItsPanel)
{
    Make("ABCDEF");
    // Eight panels for six rows, so D, E, F and Z are tiles; both F and E, which are compared
    // below, are among them.
    Show("0ABCDEFZ");
    column->Highlight(panels["F"]);
    WidgetScreen::Tap(UIUtility::CalculateRenderRect(*column->FindElement(*panels["F"]), true).GetCenter());
    EXPECT_EQ(*TestMiniPanel::touched, "F");
    const auto isMarked = [&](const char* name) {
        return column->FindElement(*panels[name])->GetSceneObject().RequireComponent<XUIMapTile>().uiElementSelected->GetVisibility() ==
               UIElement::VisibilityType::Visible;
    };
    EXPECT_TRUE(isMarked("F"));
    EXPECT_FALSE(isMarked("E"));
    // Now seven are left and only F and Z are tiles. F has to keep its mark though the rows around
    // it have changed.
    Show("0BCDEFZ"); // There is room for one more panel.
    EXPECT_TRUE(isMarked("F"));
    // With six all are whole panels, so the highlight has to move from F's tile to F itself, and
    // the touch below reaches it directly.
    Show("0BCDFZ");
    EXPECT_TRUE(panels["F"]->isHighlighted);
    WidgetScreen::Tap(UIUtility::CalculateRenderRect(*column->FindElement(*panels["F"]), true).GetCenter());
    EXPECT_EQ(*TestMiniPanel::touched, "FF");
}
