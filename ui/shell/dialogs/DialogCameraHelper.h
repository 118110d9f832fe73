// DialogCameraHelper.h: hides the world behind whatever covers it, as long as this lives.
//
//     std::optional<DialogCameraHelper> cameras;
//     cameras.emplace(DialogCameraHelper::AllBut({Layers::ZubUI_Confirmation}), &GetSceneObject());
//
// A dialog calls HideWorld instead, which ends with it.
#pragma once

#include <initializer_list>
#include <vector>

#include "core/Layers.h"
#include "engine/Object.h"

class Camera;
class SceneObject;

/// The order in which several begin and end doesn't matter.
class DialogCameraHelper
{
public:
    static constexpr int Only(std::initializer_list<Layers> layers)
    {
        int mask = 0;
        for (const Layers layer : layers)
            mask |= 1 << static_cast<int>(layer);
        return mask;
    }
    static constexpr int AllBut(std::initializer_list<Layers> layers) { return ~Only(layers) & 0x7FFFFFFF; }

    /// Turns off all cameras that show one of these layers, and turns on those in the covering object, also in its inactive parts. Its
    /// template has them off. The others of its cameras are left alone.
    explicit DialogCameraHelper(int hiddenLayers, const SceneObject* cover = nullptr, const std::vector<Camera*>& others = {});
    ~DialogCameraHelper();
    DialogCameraHelper(const DialogCameraHelper&) = delete;
    DialogCameraHelper& operator=(const DialogCameraHelper&) = delete;

private:
    std::vector<Ref<Camera>> dialogCameras;
    std::vector<Ref<Camera>> backgroundCameras;
};
