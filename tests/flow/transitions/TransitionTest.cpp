/*
 * Checks the fades and the loading icon by running frames of a fixed length and looking at the
 * result. The camera clears to white, so the brightness of one pixel tells how far a fade has
 * come: 1 without it, 0 when it covers the screen. The icon is judged by its panel's visibility
 * and by the events it logs.
 */
#include "core/FlowAnalytics.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"
#include "flow/transitions/TransitionLoadingIcon.h"
#include "flow/transitions/TransitionManager.h"
#include "tests/support/PictureTest.h"
#include "ui/framework/element/UIDecorator.h"

namespace
{

constexpr auto fade = TransitionManager::Type::fade;

class TransitionTest : public PictureTest
{
protected:
    TransitionTest()
    {
        auto& camera = SceneObject::Create("Camera").AddComponent<Camera>();
        camera.backgroundColor = Color::white;
    }

    static void Run(float seconds)
    {
        // Twenty frames make a second. Rounding keeps the count exact where the float product is
        // slightly off: 0.25 gives 5 frames, 2.1 gives 42.
        for (int frame = 0; frame < std::lround(seconds * 20); ++frame)
            World::Frame(0.05f);
    }
    /// From 0 for black.
    static float GetBrightness() { return RenderTexture::ReadScreen().pixels[0] / 255.f; }
};

} // namespace

TEST_F(TransitionTest, AHeldFadeStaysUntilItsStopped)
{
    // A fade takes half a second. If it followed this scale, 0.25 seconds would count as 0.025 and
    // the screen would still be almost white.
    Time::scale = 0.1f; // Only concerns the game.
    EXPECT_TRUE(TransitionManager::TransitionComplete());
    TransitionManager::StartTransitionOutAndHold(fade);
    Run(0.25f);
    EXPECT_FALSE(TransitionManager::TransitionComplete());
    EXPECT_NEAR(GetBrightness(), 0.5f, 0.02f);
    Run(0.25f);
    EXPECT_TRUE(TransitionManager::TransitionComplete());

    TransitionManager::StartTransitionIn(fade); // Too early.
    Run(1);
    EXPECT_EQ(GetBrightness(), 0);
    TransitionManager::ForceStopTransition();
    // Half the speed makes the fade last a whole second, so it's halfway after 0.5.
    TransitionManager::Instance()->SetTimeScale(0.5f);
    TransitionManager::StartTransitionIn(fade);
    Run(0.5f);
    EXPECT_NEAR(GetBrightness(), 0.5f, 0.02f);
    Run(0.5f);
    EXPECT_EQ(GetBrightness(), 1);
    TransitionManager::StartTransitionOut(fade); // The one before has ended by itself.
    EXPECT_FALSE(TransitionManager::TransitionComplete());
}

TEST_F(TransitionTest, TheLoadingIconOnlyShowsWhenItTakesLong)
{
    std::string events;
    FlowAnalytics::logged->Add(
        Bind([&](const FlowEvent& event) { events += fmt::format("{} {} {}|", event.type, event.data, event.period.value_or("")); }));
    auto& panel = SceneObject::Create("Panel").AddComponent<UIDecorator>();
    auto& icon = SceneObject::Create("Icon").AddComponent<TransitionLoadingIcon>();
    icon.displayGrid = &panel;
    const auto isShown = [&] { return panel.GetVisibility() == UIElement::VisibilityType::Visible; };
    Run(0.1f);
    EXPECT_FALSE(isShown());

    TransitionLoadingIcon::Show(true, "map", 2);
    // The second call for the same context adds no event, as the expected text below shows.
    TransitionLoadingIcon::Show(true, "map", 2);
    Run(1.5f);
    TransitionLoadingIcon::Show(false, "map");
    // Together with the 1.5 seconds before, this passes the delay of 2, so an icon that was still
    // pending would show up by now.
    Run(1);
    EXPECT_FALSE(isShown());
    EXPECT_EQ(events, "showLoading map |hideLoading map 00:01:00|");

    TransitionLoadingIcon::Show(true, "map", 2);
    Run(2.1f);
    EXPECT_TRUE(isShown());
    TransitionLoadingIcon::Show(false, "map");
    Run(0.05f);
    EXPECT_FALSE(isShown());
}
