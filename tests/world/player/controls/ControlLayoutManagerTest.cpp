/*
 * Checks how control layouts are read from the stored preferences, kept per screen size and
 * applied to the controls on the screen. A layout is a line of text under a key made of width,
 * height and index, which ControlLayoutManager turns into a LayoutGroup. PerformLayout then places
 * the controls, mirrored for left-handers. Most of the state is global (preferences, screen size,
 * settings), so each test begins with an Interface and stores its texts before it asks the
 * manager.
 */
#include "world/player/controls/ControlLayoutManager.h"

#include "data/PlayerPrefsHelper.h"
#include "platform/SettingsManager.h"
#include "tests/ui/framework/Interface.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/XUIInGameControl.h"

namespace
{

constexpr Size phone{1280, 720};

void Store(std::string_view what, std::string text)
{
    // The size in the key must be that of the screen during the test, or the manager won't find
    // the text.
    PlayerPrefsHelper::WriteString(fmt::format("CtrlLayout_{}_{}_{}", phone.width, phone.height, what), std::move(text));
}

TEST(ControlLayoutManagerTest, ReadsOnlyWhatIsWhole)
{
    // The text is a leading -1, then the two flips and the spacing, then items of an id and four
    // numbers. In the second row RELOAD has a letter for a number and THERMAL too few, so only
    // FIRE counts. A wrong head spoils the whole text.
    constexpr std::pair<const char*, std::size_t> stored[] = {{"-1|T~F~2|FIRE~1.5~-2~0.5~1|RELOAD~0~0~1~1", 2},
                                                              {"-1|T~F~2|FIRE~1.5~-2~0.5~1|RELOAD~0~x~1~1|THERMAL~0~0", 1},
                                                              {"-1|T~F~2|FIRE~left~0~1~1", 0},
                                                              {"-1|T~F|FIRE~0~0~1~1", 0},
                                                              {"-2|T~F~2|FIRE~0~0~1~1", 0},
                                                              {"-1", 0},
                                                              {"", 0}};
    for (const auto& [text, count] : stored) {
        const Interface ui;
        Store("0", text);
        const ControlLayoutManager::LayoutGroup* group = ControlLayoutManager::Instance()->GetLayoutGroup(0);
        EXPECT_EQ(group ? group->layouts.size() : 0, count) << text;
        // A text without a usable item has to give null and not an empty group, on which
        // at("FIRE") would throw.
        if (group) {
            EXPECT_TRUE(group->flipControls && !group->flipZoomControl && group->controlSpacing == 2);
            EXPECT_EQ(group->layouts.at("FIRE"), (ControlLayoutManager::LayoutItem{1.5f, -2, 0.5f, 1}));
        }
    }
}

TEST(ControlLayoutManagerTest, KeepsOneForEachSizeOfTheScreen)
{
    const Interface ui;
    Store("1", "-1|F~F~0|FIRE~1~1~1~1");
    // This makes layout 1 the default, which is the one that UpdateLayout replaces.
    PlayerPrefsHelper::WriteInt(fmt::format("CtrlLayout_{}_{}_DefIdx", phone.width, phone.height), 1);
    ControlLayoutManager& manager = *ControlLayoutManager::Instance();
    ControlLayoutManager::LayoutGroup changed;
    changed.layouts["FIRE"] = {7, 8, 0.25f, 2};
    manager.UpdateLayout(changed);

    // Another width means other keys, under which nothing is stored. The manager only notices the
    // change when ValidateStoredLayouts is called.
    Screen::width = 800;
    manager.ValidateStoredLayouts();
    EXPECT_EQ(manager.GetLayoutGroup(1), nullptr);
    manager.UpdateLayout(changed); // There is no default one to take its place.
    EXPECT_EQ(manager.GetLayoutGroup(1), nullptr);
    Screen::width = static_cast<int>(phone.width);
    manager.ValidateStoredLayouts();
    // Back at the first size, the changed layout is found and not the text stored at the
    // beginning, so the update was kept and the one made at the width of 800 did no harm.
    ASSERT_TRUE(manager.GetLayoutGroup(1));
    EXPECT_EQ(manager.GetLayoutGroup(1)->layouts.at("FIRE"), changed.layouts.at("FIRE"));
}

TEST(ControlLayoutManagerTest, LeftHandersFireAtTheLeft)
{
    const Interface ui;
    MetaConstsManager::isLoaded = true;
    PlayerPrefsHelper::profileID = "player";
    std::vector<XUIInGameControl*> controls;
    for (const char* id : {"FIRE", "RELOAD", "POWERUP1"}) {
        auto& control = UIElement::Create<UIElement>(ui.root).GetSceneObject().AddComponent<XUIInGameControl>();
        control.layoutID = id;
        control.uiElement = control.GetSceneObject().GetComponent<UIElement>();
        // An offset other than zero shows that PerformLayout resets it.
        control.SetOffset({50, 50});
        controls.push_back(&control);
    }
    SettingsManager::Instance()->SetControlSpacing(1);
    for (const bool isFlipped : {false, true}) {
        SettingsManager::Instance()->SetFlipControls(isFlipped);
        ControlLayoutManager::PerformLayout({}, controls);
        // Flipping mirrors seven columns, so column c becomes 6 - c: FIRE goes from 6 to 0 and
        // RELOAD from 5 to 1.
        EXPECT_EQ(controls[0]->uiElement->GetColumn(), isFlipped ? 0 : 6);
        EXPECT_EQ(controls[1]->uiElement->GetColumn(), isFlipped ? 1 : 5);
        EXPECT_EQ(controls[1]->uiElement->GetMargin().left, isFlipped ? 32 : 8);
        EXPECT_EQ(controls[0]->GetOffset(), Vector2::zero) << "The usual place always holds.";
    }
}

} // namespace
