/*
 * Checks how UIManager lends mesh components, blocks control events and is made anew, and how
 * UIContent scales a picture. Released components are destroyed only after some frames, so the
 * test lets World::Frame run and looks at Refs, which turn null once their object is gone. Blocks
 * are set and lifted by push and pop, and end with the manager that holds them.
 */
#include "engine/World.h"
#include "engine/graphics/MeshRenderer.h"
#include "tests/ui/framework/Probe.h"
#include "ui/framework/element/UIContent.h"

namespace
{

class VisibilityCounter final : public UIElement
{
    REFLECTED_OBJECT(VisibilityCounter)

public:
    int changes = 0;

protected:
    void VisibilityChanged(bool /*visible*/) override { ++changes; }
};
DESCRIBE(VisibilityCounter, UIElement){};

} // namespace

TEST(UIManagerTest, DestroysMeshComponentsSomeFramesAfterTheirRelease)
{
    const Interface ui;
    auto& probe = UIElement::Create<Probe>(ui.root);
    const Ref<MeshRenderer> renderer = &UIManager::ObtainMeshRenderer(probe);
    const Ref<MeshFilter> filter = &UIManager::ObtainMeshFilter(probe);
    const auto runFrames = [](int count) {
        for (int i = 0; i < count; ++i)
            World::Frame(0.1f);
    };
    UIManager::ReleaseMeshInfo(probe, false);
    runFrames(3);
    // Obtaining it again takes the release back: 3 + 4 = 7 frames pass and it's still there,
    // though a release that stands destroys it in the sixth.
    EXPECT_EQ(&UIManager::ObtainMeshRenderer(probe), renderer);
    runFrames(4);
    EXPECT_TRUE(renderer && filter);
    UIManager::ReleaseMeshInfo(probe, false);
    runFrames(5);
    EXPECT_TRUE(renderer && filter);
    runFrames(1);
    EXPECT_FALSE(renderer || filter);
}

TEST(UIManagerTest, BlocksTheEventsOfControls)
{
    const Interface ui;
    const LogCapture log;
    UIManager::PushBlockControlEvents();
    EXPECT_FALSE(UIManager::GetProcessControlEvents());
    UIManager::PopBlockControlEvents();
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
    UIManager::PopBlockControlEvents(); // One too many must not block them for good.
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
    EXPECT_TRUE(UIManager::GetProcessControlEvents());
}

TEST(UIManagerTest, CanBeMadeAnew)
{
    const Interface ui;
    UIManager::PushBlockControlEvents();
    // The block pushed above goes with the old manager; the new one starts unblocked.
    World::DestroyImmediate(&UIManager::Instance()->GetSceneObject());
    UIManager::Create();
    EXPECT_TRUE(UIManager::GetProcessControlEvents());
    auto& element = UIElement::Create<VisibilityCounter>(ui.root);
    element.SetVisibility(UIElement::VisibilityType::Hidden);
    EXPECT_EQ(element.changes, 1);
}

TEST(UIContentTest, ScalesPicturesToTheirSpace)
{
    using enum UIContent::Stretch;
    using enum UIContent::StretchDirection;
    struct Case {
        Size available, content;
        UIContent::Stretch stretch;
        UIContent::StretchDirection direction;
        Size wanted;
    };
    // The content would have to grow 200 / 100 = 2 times in width and 200 / 50 = 4 times in
    // height. Uniform takes the smaller factor, UniformToFill the larger, and DownOnly stops at 1.
    // An infinite axis takes the other's factor, or 1 if both are infinite, and a content width of
    // 0 gives 1 instead of a division by it.
    for (const Case& each : {
             Case{{200, 200}, {100, 50}, Uniform, Both, {2, 2}},
             Case{{200, 200}, {100, 50}, UniformToFill, Both, {4, 4}},
             Case{{200, 200}, {100, 50}, Fill, Both, {2, 4}},
             Case{{200, 200}, {100, 50}, FillHorizontal, Both, {2, 1}},
             Case{{200, 200}, {100, 50}, Uniform, DownOnly, {1, 1}},
             Case{{INFINITY, 300}, {100, 100}, Fill, Both, {3, 3}},
             Case{{200, 200}, {0, 50}, Fill, UpOnly, {1, 4}},
             Case{{INFINITY, INFINITY}, {100, 50}, Fill, Both, {1, 1}},
         })
        EXPECT_EQ(UIContent::ComputeScaleFactor(each.available, each.content, each.stretch, each.direction), each.wanted);
}
