// Scalers.h: components that decide by how large something is, or how large it becomes.
#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"

/// Is the smaller, the larger another object is.
class InverseScaler final : public Component
{
    REFLECTED_OBJECT(InverseScaler)

public:
    Ref<Transform> inverseTransform;

    void EachFrameLate() override;
};

/// Grows from one size to another whenever it is enabled.
class ScaleOverSingleFrame final : public Component
{
    REFLECTED_OBJECT(ScaleOverSingleFrame)

public:
    Ref<Transform> scaledObject;
    Vector3 minscalevalue;
    Vector3 maxscalevalue;
    float lerpSpeed = 0; ///< the share of the way for each second

    void WhenEnabled() override;
    void EachFrame() override;

private:
    void Apply();

    Vector3 scalevalue;
    float lerpvalue = 0; ///< 1 at the end
};

/// Hides objects where it is shown too small for them.
class DisableObjectScaled final : public Component
{
    REFLECTED_OBJECT(DisableObjectScaled)

public:
    float minimumscale = 0; ///< they need more than that
    std::vector<Ref<SceneObject>> uicontrols;

    void WhenEnabled() override;
};
