// Physics.h: questions to all colliders, and what holds for all bodies.
#pragma once

#include <optional>
#include <vector>

#include "engine/GlobalState.h"
#include "engine/Math.h"
#include "engine/physics/CastHit.h"

/// Colliders are where their objects are at the moment of the question. Layers are a bit for each layer.
class Physics
{
public:
    static constexpr std::uint32_t allLayers = ~0u;

    static std::optional<CastHit> Cast(const Ray& ray, float distance, std::uint32_t layers = allLayers);
    /// The nearest hit of each collider, the nearest first. The list is emptied first.
    static void CastAll(const Ray& ray, float distance, std::uint32_t layers, std::vector<CastHit>& hits);
    /// As CastAll, for a sphere that moves along the ray.
    static void SweepAll(float radius, const Ray& ray, float distance, std::uint32_t layers, std::vector<CastHit>& hits);

    /// At first, all layers collide with all.
    static bool DoLayersCollide(int a, int b);
    static void SetLayersCollide(int a, int b, bool collide);

    /// In metres per second, each second.
    static inline Global<Vector3> gravity{Vector3{0, -9.81f, 0}};
    /// While it is off, bodies stand still; questions are answered all the same.
    static inline Global<bool> isRunning = true;

    /// Moves all bodies by a step of Time::delta and tells of their contacts. The frame loop calls it.
    static void Step();
    /// Makes the shapes of new colliders, which takes long for the meshes of a level, so that no question has to wait for them. The frame
    /// loop calls it at the end of each frame.
    static void MakeShapes();
};
