// UI3DScaler.h: fits 3D objects into the interface.
#pragma once

#include "engine/Component.h"
#include "engine/GlobalState.h"
#include "engine/Math.h"

class Camera;
class UIElement;

/// Gives an object the scale that the elements around it have, and shows its renderers only while these can be seen.
class UI3DScaler final : public Component
{
    REFLECTED_OBJECT(UI3DScaler)

public:
    bool constantUpdate = false;      ///< in each frame, rather than only in its first one
    bool useParentRenderSize = false; ///< it's as large as it was made for an element 1,000 scaled units wide

    /// From now on the camera of that name is only switched on while there are scalers that are enabled after this call, or never again.
    static void ManageCamera(bool manage, std::string_view cameraName);

    void WhenStarted() override;
    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFrame() override;

private:
    /// A value that the scaler multiplies. Who sets it meanwhile sets what is multiplied.
    template<class T>
    struct Scaled {
        T Update(T current, float factor)
        {
            if (current != shown)
                original = current;
            return shown = T(original * factor);
        }

        T original = {};
        T shown = {};
    };

    void DoScale();
    void SetRenderers(bool state);
    static void EnableCamera(bool enabled);

    bool isWaiting = false; ///< for the element's first layout
    Scaled<Vector3> scale;
    Scaled<Vector2> position;
    Scaled<int> zIndex;
    Ref<UIElement> parentElement; ///< whose visibility counts
    std::optional<bool> previousVisibility;

    static inline Global<Ref<Camera>> cameraUI3D; ///< null if nobody manages one
    static inline Global<int> activeCount = 0;
};
