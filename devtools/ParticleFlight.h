// ParticleFlight.h: lets effects fly, to see what is left of them on the way.
#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"

class Camera;

/// An object flies ahead again and again, each time in the lane beside the last one. Places are relative to its parent; times are in
/// seconds.
class psController final : public Component
{
    REFLECTED_OBJECT(psController)

public:
    Ref<SceneObject> psObj;
    int numSteps = 10;          ///< the number of the last lane
    float flyTimeMax = 1;       ///< how long it flies,
    float stopTimeMax = 0.5f;   ///< then stands still,
    float deadTimeMax = 0.5f;   ///< and then isn't there
    float stepScale = 1;        ///< from lane to lane, in metres
    float flyScale = 50;        ///< in metres a second
    bool resetPosition = false; ///< it comes back where it begins; otherwise it is still at the end of its way then

    void EachFrame() override;

private:
    void PlaceObject();

    int step = 0;
    float flyTime = 0;
    float stopTime = 0;
    float deadTime = 0;
};

/// An object flies ahead once, and something bursts where it ends. Then all of it goes, with this component's own object.
class psController2 final : public Component
{
    REFLECTED_OBJECT(psController2)

public:
    Ref<SceneObject> psObj;
    Ref<SceneObject> psObj2; ///< two templates for the end of the way
    Ref<SceneObject> psObj3;
    float flyTimeMax = 1; ///< in seconds, like the next
    float stopTimeMax = 0.5f;
    float flyScale = 50; ///< in metres a second

    void WhenStarted() override;
    void EachFrame() override;

    /// Where it will burst. Only once it has started.
    Vector3 GetEnd() const { return startPos + startDir * (flyTimeMax * flyScale); }

private:
    Vector3 startPos;
    Vector3 startDir;
    float flyTime = 0;
    float stopTime = 0;
    Ref<SceneObject> go2;
    Ref<SceneObject> go3;
};

/// While the pointer is held, a new effect begins there in each frame, and flies away from the camera. It goes with its last particle.
class psTest2 final : public Component
{
    REFLECTED_OBJECT(psTest2)

public:
    Ref<SceneObject> psObj; ///< a template
    Ref<Camera> viewCamera; ///< without one, effects begin where the template has them

    void EachFrame() override;

private:
    std::vector<Ref<SceneObject>> effects;
};
