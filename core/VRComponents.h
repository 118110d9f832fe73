// VRComponents.h: components without behaviour, which scenes may hold.
#pragma once

#include "engine/Component.h"

namespace Zub::VR
{

// Six component types without fields or methods of their own: each is a Component plus a
// REFLECTED_OBJECT line that repeats the name of its class, so the two names have to change
// together.
class VRCameraFOV : public Component
{
    REFLECTED_OBJECT(VRCameraFOV)
};
class VRController : public Component
{
    REFLECTED_OBJECT(VRController)
};
class VRControllerModelDaydream : public Component
{
    REFLECTED_OBJECT(VRControllerModelDaydream)
};
class VRControllerPointer : public Component
{
    REFLECTED_OBJECT(VRControllerPointer)
};
class VRModifier : public Component
{
    REFLECTED_OBJECT(VRModifier)
};
class VRRenderTexture : public Component
{
    REFLECTED_OBJECT(VRRenderTexture)
};

} // namespace Zub::VR
