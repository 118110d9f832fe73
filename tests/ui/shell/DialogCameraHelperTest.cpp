/*
 * Lays two camera helpers over each other and lists which cameras are on after each step. A helper
 * switches off the cameras of the layers it hides and switches on those of its dialog. They are
 * removed in the order they came, so the lower one goes while the upper still covers the world.
 */
#include "ui/shell/dialogs/DialogCameraHelper.h"

#include <optional>

#include "engine/World.h"
#include "engine/graphics/Camera.h"

namespace
{

Camera& MakeCamera(Layers layer, bool isEnabled, Transform* parent = nullptr)
{
    auto& camera = SceneObject::Create("Camera", parent).AddComponent<Camera>();
    camera.cullingMask = DialogCameraHelper::Only({layer});
    camera.SetEnabled(isEnabled);
    return camera;
}

} // namespace

TEST(DialogCameraHelperTest, HidesTheWorldUntilTheLastThatCoversItHasGone)
{
    World::Reset();
    const Camera& world = MakeCamera(Layers::Default, true);
    const Camera& off = MakeCamera(Layers::Default, false);
    const Camera& interface = MakeCamera(Layers::ZubUI, true);
    SceneObject& dialog = SceneObject::Create("Dialog");
    const Camera& own = MakeCamera(Layers::Default, false, &dialog.GetTransform());
    // This one also belongs to the dialog but is handed over as an exception, so it stays off.
    Camera& other = MakeCamera(Layers::Default, false, &dialog.GetTransform());
    const auto getShown = [&] {
        std::string shown;
        for (const auto& [name, camera] : {std::pair("world", &world), std::pair("off", &off), std::pair("interface", &interface),
                                           std::pair("own", &own), std::pair("other", static_cast<const Camera*>(&other))})
            if (camera->IsActiveAndEnabled())
                shown += fmt::format("{} ", name);
        return shown;
    };

    constexpr int hiddenLayers = DialogCameraHelper::AllBut({Layers::ZubUI});
    std::optional<DialogCameraHelper> lower(std::in_place, hiddenLayers, &dialog, std::vector{&other});
    EXPECT_EQ(getShown(), "interface own ");
    std::optional<DialogCameraHelper> upper(std::in_place, hiddenLayers);
    EXPECT_EQ(getShown(), "interface ");
    // The world must not return yet, nor the dialog's own camera.
    lower.reset();
    EXPECT_EQ(getShown(), "interface ");
    upper.reset();
    // The camera that was off from the start stays off.
    EXPECT_EQ(getShown(), "world interface ");
}
