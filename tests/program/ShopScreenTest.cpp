/*
 * Opens the shop from the map by touch, filters the wares, answers purchase questions and follows
 * the player's cash. Touches go through the real input path: an object's position is projected by
 * its UI camera and sent as a finger going down and up. Rows and dialogs are looked up again for
 * each step, since filtering and buying can replace them. With SHOTS set, an offscreen window is
 * opened and pictures are saved on the way.
 */
#include "core/Helper.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/Window.h"
#include "engine/input/Input.h"
#include "flow/menus/MenuController.h"
#include "player/ProfileManager.h"
#include "program/menus/ShopScreen.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_Question.h"
#include "ui/text/NumberFormats.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

/// The player looks at what is for sale.
class ShopScreenTest : public ProgramTest
{
protected:
    void Open()
    {
        if (getenv("SHOTS"))
            Window::Open("Test", 1136, 640, Window::Place::Offscreen);
        Start();
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        Touch("Button: Cards");
        ASSERT_TRUE(AwaitMode(MenuModes::armory));
    }
    static void Shot(const char* name)
    {
        if (getenv("SHOTS"))
            Files::Replace(fmt::format("/tmp/shots/{}.png", name), RenderTexture::ReadScreen().EncodePng());
    }
    static bool AwaitMode(MenuModes mode)
    {
        // The mode alone isn't enough: the transition must be over too, or a touch could land on a
        // screen that is still moving.
        return AwaitThat([=] { return MenuController::GetMode() == mode && !MenuController::GenericTransitionActive(); });
    }
    static void Touch(const SceneObject& object)
    {
        const UIElement& element = object.RequireComponent<UIElement>();
        const Vector3 point = element.GetRoot()->GetActiveCamera()->WorldToScreen(object.GetTransform().GetPosition());
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
            // The leading :: is needed because the function's own name hides the input type.
            Input::Send(::Touch{.fingerId = 1, .position = {point.x, point.y}, .phase = phase});
            World::Frame(0.01f);
        }
    }
    // The object must exist, as the result of the search is used unchecked.
    static void Touch(std::string_view name) { Touch(*World::FindSceneObject(name)); }
    static std::vector<XUIWareRow*> GetRows() { return World::FindSceneObject("StackPanel: Wares")->GetComponentsInChildren<XUIWareRow>(); }
    static ModalDialog_Question* FindQuestion() { return World::FindObject<ModalDialog_Question>(); }
    static void Run(float seconds)
    {
        for (float time = 0; time < seconds; time += 0.02f)
            World::Frame(0.02f);
    }

    const LogCapture log;
};

TEST_F(ShopScreenTest, ThePlayerBuysWhatHeCanPayFor)
{
    Open();
    const std::size_t all = GetRows().size();
    ProfileManager& player = *ProfileManager::Instance();
    const std::int64_t cash = player.Cash();
    Touch("Button: Affordable");
    // This needs a profile that can't pay for at least one ware, or the filter would hide nothing.
    EXPECT_LT(GetRows().size(), all);
    Touch("Button: All");
    EXPECT_EQ(GetRows().size(), all);

    // "Yes" has to come last because it spends the money. Cash is compared before each answer, so
    // the second and third rounds prove that the answers before them cost nothing.
    for (const char* answer : {"Button: No", "Button: Header Close", "Button: Yes"}) {
        Touch(GetRows().at(0)->purchaseButtonWare->GetSceneObject());
        ASSERT_TRUE(FindQuestion());
        Run(0.3f);
        EXPECT_EQ(player.Cash(), cash) << "The other answers change nothing.";
        Shot("question");
        Touch(answer);
        Run(0.3f);
        EXPECT_FALSE(FindQuestion());
    }
    // The dialog may close before the purchase has gone through, so the change in cash is awaited.
    EXPECT_TRUE(AwaitThat([&] { return player.Cash() < cash; }));
    Run(0.1f);
    EXPECT_NE(World::FindSceneObject("TextBlock: Cash")->RequireComponent<UITextBlock>().GetText(), FormatNumber(cash));

    // The price is put on the button by hand, above what the player has. With 400 in cash, the
    // question would have to end with the formatted number 99600 and "more."
    GetRows().at(0)->purchaseButtonWare->Show({.cost = "commodityCash:100000"});
    Touch(GetRows().at(0)->purchaseButtonWare->GetSceneObject());
    ASSERT_TRUE(GetRows().at(0)->purchaseButtonWare->IsAsking());
    EXPECT_TRUE(FindQuestion()->uiTextBlockQuestion->GetText().ends_with(fmt::format("{} more.", FormatNumber(100000 - player.Cash()))));
    Run(0.3f);
    Shot("missing");
    Touch("Button: Yes");
    Run(0.3f);
    // Here "Yes" must end the asking as well.
    EXPECT_FALSE(GetRows().at(0)->purchaseButtonWare->IsAsking());
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

} // namespace
