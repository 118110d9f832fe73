// Motions.h: components that move or change an object by a formula, or by chance.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class Material;
class Mesh;
class Rigidbody;

/// Swims on waves that come along the z axis.
class OceanMove final : public Component
{
    REFLECTED_OBJECT(OceanMove)

public:
    float amplitude = 20;
    float waveLength = 80;     ///< in metres
    float speed = -1;          ///< of the waves, in radians a second
    float yOffset = 0;         ///< the height of the water, which is 0.8 m above the object
    float rotationMul = 0.03f; ///< how far it pitches in each frame, in degrees for each metre above the water
    float amplitudeMul = 1;    ///< how high it goes, compared with the waves

    void WhenStarted() override;
    void EachFrame() override;

private:
    Vector3 worldPos; ///< where it began
};

/// Three stars that sway, each with a flare that grows and shrinks. It goes on while the game stands still.
class StarMotionSway final : public Component
{
    REFLECTED_OBJECT(StarMotionSway)

public:
    Ref<Transform> starTrans_1, starTrans_2, starTrans_3;
    Ref<Transform> flare_1, flare_2, flare_3;
    Color flareCol = Color::white;
    // How large the second and third flare are, compared with the first.
    float flare_2_mul = 1;
    float flare_3_mul = 1;
    // About each axis: how fast, in radians a second, and how far, in degrees.
    float timeScaleX = 0.8f;
    float timeScaleY = 0.5f;
    float valueScaleX = 3;
    float valueScaleY = 12;

    void WhenStarted() override;
    void EachFrameLate() override;

private:
    float time = 0;
    std::array<Ref<Material>, 3> materials; ///< of the flares
};

/// Thrown in anew when it has come to rest, or fallen off.
class PhysicsObject final : public Component
{
    REFLECTED_OBJECT(PhysicsObject)

public:
    void WhenStarted() override;
    void EachFrame() override;

private:
    void PutBack();

    Ref<Rigidbody> compRigidbody;
    float startY = 0;
    float idleTime = 0; ///< in seconds
};

/// Shows another mesh every few seconds.
class RandomMeshFilter final : public Component
{
    REFLECTED_OBJECT(RandomMeshFilter)

public:
    std::vector<Ref<Mesh>> Textmeshes;

    void WhenEnabled() override;
    void EachFrame() override;

private:
    float interval = 0;
    float left = 0; ///< until the next one
};
