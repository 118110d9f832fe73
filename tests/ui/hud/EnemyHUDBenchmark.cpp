// A frame with 30 markers, whose health bars move, takes at most twice as long as one in which a plain loop does the same to as many
// roots, and no memory.
#include "ai/brain/AIBrain.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/graphics/Camera.h"
#include "tests/engine/Allocations.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/EnemyHUD.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/UIMeshSpawner.h"

namespace
{

constexpr int count = 30;

/// Each at his place before the camera.
class Crowd
{
public:
    Crowd()
    {
        // Objects of an earlier benchmark have to be gone first, and the package folder must be
        // set before the loads below, whose paths don't contain it.
        World::Reset();
        Files::packageFolder = "sample";
        UIManager::Create();
        auto& camera = SceneObject::Create("Camera").AddComponent<Camera>();
        UIMeshSpawner::gameCamera = &camera;
        for (int i = 0; i < count; ++i) {
            auto& marker = World::Instantiate(*Assets::Load<SceneObject>("templates/hud/EnemyMarker.json")).RequireComponent<EnemyHUD>();
            marker.WhenCreated();
            markers.push_back(&marker);
        }
    }
    ~Crowd()
    {
        World::Reset();
        Files::packageFolder.clear();
    }
    // A copy would reset the world a second time and leave the other one with dangling markers.
    Crowd(const Crowd&) = delete;
    Crowd& operator=(const Crowd&) = delete;

    std::vector<EnemyHUD*> markers;
};

/// From 0.3 to 0.7, another one in each frame.
float GetHealth(int frame)
{
    return 0.5f + 0.2f * std::sin(float(frame) * 0.1f);
}

void FrameOfMovedRoots(benchmark::State& state)
{
    const Crowd crowd;
    for (EnemyHUD* marker : crowd.markers) {
        // Switched off, the markers don't work on the same roots beside the loop.
        marker->SetEnabled(false);
        marker->uiGridHealth->SetVisibility(UIElement::VisibilityType::Visible);
    }
    int frame = 0;
    const auto runFrame = [&] {
        const float health = GetHealth(++frame);
        for (EnemyHUD* marker : crowd.markers) {
            // At a health of 0.3 this is x = 130, at 0.7 it is 170, so the roots move in step with
            // their bars.
            marker->uiRoot->GetTransform().SetLocalPosition({100 + 100 * health, -100, 0});
            marker->uiImageHealthFill->SetFillAmount(health);
            marker->uiImageHealthFill->SetVertexColour({1, health, 0, 1});
            marker->uiBorderHealthBG->SetVertexColour({0, 0, 0, 1});
        }
        World::Frame(0.01f);
    };
    // One wave of GetHealth takes about 63 frames, so 200 go through three of them. Whatever grows
    // with the values has grown before allocations count.
    for (int i = 0; i < 200; ++i)
        runFrame();
    MeasureWithoutAllocating(state, runFrame);
}

void FrameOfMarkers(benchmark::State& state)
{
    const Crowd crowd;
    std::vector<AIBrain*> brains;
    for (int i = 0; i < count; ++i) {
        SceneObject& figure = SceneObject::Create("Figure");
        // Six in a row and five rows, half a unit apart. Figure 8 stands at x = 2 / 2 - 1 = 0 and
        // y = 1 / 2 - 1 = -0.5.
        figure.GetTransform().SetPosition({float(i % 6) / 2 - 1, float(i / 6) / 2 - 1, 10});
        auto& brain = figure.AddComponent<AIBrain>();
        // The brain just holds the health here. Its own work in a frame would otherwise count as
        // the marker's.
        brain.SetEnabled(false);
        brains.push_back(&brain);
        crowd.markers[std::size_t(i)]->Attach(brain, figure.GetTransform(), {});
    }
    int frame = 0;
    const auto runFrame = [&] {
        const float health = GetHealth(++frame);
        for (AIBrain* brain : brains) {
            brain->SetFullHealth(100 * health, 100);
            // The small step keeps the place changing from frame to frame. After the first 200 it
            // adds up to 0.2.
            brain->GetTransform().SetPosition(brain->GetTransform().GetPosition() + Vector3{0, 0, 0.001f});
        }
        for (EnemyHUD* marker : crowd.markers)
            marker->ForceHealthShow();
        World::Frame(0.01f);
    };
    for (int i = 0; i < 200; ++i)
        runFrame();
    // Hidden markers would cost less and make the result look better than it is, so they have to
    // show before the time is taken.
    for (const EnemyHUD* marker : crowd.markers)
        if (!marker->uiRoot->GetSceneObject().IsActive() || marker->uiGridHealth->GetVisibility() != UIElement::VisibilityType::Visible)
            state.SkipWithError("A health bar doesn't show.");
    MeasureWithoutAllocating(state, runFrame);
}

BENCHMARK(FrameOfMovedRoots)->Unit(benchmark::kMicrosecond);
BENCHMARK(FrameOfMarkers)->Unit(benchmark::kMicrosecond);

} // namespace
