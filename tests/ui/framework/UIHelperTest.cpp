/*
 * Checks the helper that all menus share: finding common elements by name, lending faders to
 * dialogs, wiring buttons by name and ending server waits. BootScreen builds a tree with five
 * inactive faders, collects them with UIElementContainer::FindIn and hands the list to a UIHelper,
 * so a slot returned by ShowFader is an index into that same list. A lent fader is free again only
 * after HideFader and the frames of its fading. The button and wait functions are static, and work
 * on a given root or on shared state instead of a helper object.
 */
#include "ui/framework/lookup/UIHelper.h"

#include "engine/Log.h"
#include "tests/ui/framework/TouchScreen.h"
#include "ui/framework/motion/UIFader.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

/// What the program boots with, as far as faders go.
struct BootScreen : TouchScreen {
    BootScreen()
    {
        root->SetName("UIRoot:Overlays");
        // Border:Fader_3 is a decoy: its name isn't among those that FindIn takes up, so the list
        // has four entries, at slots 0 to 3.
        for (const char* name : {"Border:Fader_1", "Border:Fader_3", "Border:DarkFader_1", "Border:BlackFader_1", "Border:BlackFader_2"}) {
            auto& border = UIElement::Create<UIBorder>(&desk);
            border.SetName(name);
            border.GetSceneObject().AddComponent<UIFader>();
            border.GetSceneObject().SetActive(false);
        }
        elements = UIElementContainer::FindIn(root->GetSceneObject());
        helper->SetFaderImages(elements.uiElement_faderImages);
    }

    UIElementContainer elements;
    std::shared_ptr<UIHelper> helper = std::make_shared<UIHelper>();
};

} // namespace

TEST(UIHelperTest, FindsTheElementsThatAllMenusShare)
{
    const BootScreen ui;
    std::string found;
    for (const auto& image : ui.elements.uiElement_faderImages)
        found += fmt::format("{}{}{} ", image.uiBorder->GetName(), image.isDark ? " dark" : "", image.isBlack ? " black" : "");
    EXPECT_EQ(found, "Border:Fader_1 Border:DarkFader_1 dark Border:BlackFader_1 black Border:BlackFader_2 black ");
    EXPECT_EQ(ui.elements.uiElement_topStrip, nullptr);

    auto& strip = SceneObject::Create("UIRoot:TopStrip", &ui.root->GetTransform()).AddComponent<UIRoot>();
    auto& background = SceneObject::Create("UIRoot:Background", &ui.root->GetTransform()).AddComponent<UIRoot>();
    auto& backdrop = UIElement::Create<UIDecorator>(&background);
    backdrop.SetName("Grid: Backdrop Campaign");
    // The container from the constructor doesn't know elements added since, so the tree is
    // searched again.
    const auto elements = UIElementContainer::FindIn(ui.root->GetSceneObject());
    EXPECT_EQ(elements.uiElement_topStrip, &strip);
    EXPECT_EQ(elements.uiElement_backdropCampaign, &backdrop);
}

TEST(UIHelperTest, LendsFadersToDialogs)
{
    const BootScreen ui;
    UIHelper& helper = *ui.helper;
    const UIBorder& dark = *ui.elements.uiElement_faderImages[1].uiBorder;
    // No fader is both dark and black, so nothing fits and the answer is -1.
    EXPECT_EQ(helper.ShowFader(3, 50, true, true), -1);
    const int slot = helper.ShowFader(3, 50, true, false);
    ASSERT_EQ(slot, 1);
    EXPECT_EQ(helper.ShowFader(3, 50, true, false), -1) << "It's taken.";
    EXPECT_TRUE(dark.GetSceneObject().IsActive());
    EXPECT_EQ(dark.GetSceneObject().GetLayer(), 3);
    EXPECT_EQ(dark.GetZIndex(), 50);
    EXPECT_EQ(dark.GetVertexColour().a, 0);
    const auto play = [](int frames) {
        while (frames-- > 0)
            World::Frame(0.1f);
    };
    // Six frames of 0.1 s are enough for the fade from alpha 0 to the full 222 / 255, about 0.87.
    play(6);
    EXPECT_EQ(dark.GetVertexColour(), (Color{22, 12, 4, 222} / 255));

    // The -1 of a failed ShowFader may be handed back, and touches no fader.
    helper.HideFader(-1, 1);
    helper.HideFader(slot, 0);
    play(3);
    EXPECT_TRUE(helper.FaderActive());
    EXPECT_LT(dark.GetVertexColour().a, 0.5f);
    play(3);
    EXPECT_FALSE(helper.FaderActive());
    EXPECT_FALSE(dark.GetSceneObject().IsActive());
    EXPECT_EQ(helper.FindFreeFaderSlot(true, false), slot);

    const int first = helper.ShowFader(3, 50, false, true), second = helper.ShowFader(3, 51, false, true);
    EXPECT_EQ(second, first + 1);
    World::Frame(0.1f);
    EXPECT_EQ(ui.elements.uiElement_faderImages[first].uiBorder->GetVertexColour(), Color::black);
    ui.root->GetSceneObject().SetActive(false); // Where nothing fades, nothing has to wait for it.
    helper.HideFader(first, 1);
    helper.HideFader(second, 1);
    EXPECT_FALSE(helper.FaderActive());
}

TEST(UIHelperTest, MenusWireButtonsByName)
{
    const TouchScreen ui;
    auto& button = ui.Add<UIButton>(ui.desk, {100, 40});
    button.SetName("Button: Buy");
    auto& price = UIElement::Create<UITextBlock>(&button);
    price.SetName("TextBlock: Price");
    World::Frame(0.1f);
    int calls = 0;
    const UIHelper::ButtonHandler count = Bind([&](UIControl&) { ++calls; });
    const SceneObject* root = &ui.root->GetSceneObject();
    UIHelper::SetTextBlockText(root, "TextBlock: Price", "100");
    // This name belongs to a button, and the text block below it must not be changed in its place.
    UIHelper::SetTextBlockText(root, "Button: Buy", "200");
    EXPECT_EQ(price.GetText(), "100");
    UIHelper::AddButtonReleaseHandler(root, "Button: Buy", count);
    UIHelper::AddButtonClickHandler(root, "Button: Buy", count);
    const LogCapture log;
    // Without the space the name matches no button: that's logged and no handler is added, so the
    // tap counts 2 and not 3.
    UIHelper::AddButtonClickHandler(root, "Button:Buy", count);
    EXPECT_TRUE(log.Has("Button:Buy", LogLevel::Warning));
    ui.Tap(ui.middle);
    EXPECT_EQ(calls, 2);
    UIHelper::RemoveButtonReleaseHandler(root, "Button: Buy", count);
    ui.Tap(ui.middle);
    EXPECT_EQ(calls, 3);
    UIHelper::ResetButtonEventsAll(root, "Button: Buy");
    ui.Tap(ui.middle);
    EXPECT_EQ(calls, 3);
}

TEST(UIHelperTest, EveryWaitEndsOnce)
{
    World::Reset();
    UIHelper::ShowServerWaitDialog(1); // There is nobody yet to show it.
    std::string told;
    UIHelper::pushWaitState = Bind([&](float delay) { told += fmt::format("push {} ", delay); });
    UIHelper::popWaitState = Bind([&] { told += "pop "; });
    {
        // The scope pushes when it's made. Dismiss pops at once, and the end of the block must not
        // pop a second time.
        auto wait = UIHelper::WaitScope(-1);
        wait.Dismiss();
        const auto other = UIHelper::WaitScope(2);
    }
    EXPECT_EQ(told, "push -1 pop push 2 pop ");

    auto flushed = std::make_unique<UIHelper::ServerWaitScope>(1);
    // A raised flush counter makes older scopes void: the one above was made before, so its end
    // pops nothing, while the next one still holds its wait.
    ++*UIHelper::waitFlushes;
    const auto next = UIHelper::WaitScope(3);
    told.clear();
    flushed.reset();
    EXPECT_EQ(told, "") << "It would end the next one's.";
}
