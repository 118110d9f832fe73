// Camera.h: shows what stands before it, on the screen or in a texture.
#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/GlobalState.h"
#include "engine/Math.h"

class RenderTexture;

/// It looks along the forward direction of its scene object. Its fields may change at any time and count from the next picture on.
class Camera final : public Component
{
    REFLECTED_OBJECT(Camera)

public:
    /// What is done before drawing: the background colour, only forget distances, or nothing. There are no skies yet: colour.
    enum class ClearFlags { Skybox = 1, SolidColor = 2, Depth = 3, Nothing = 4 };

    void WhenEnabled() override;
    void WhenDisabled() override;

    float depth = 0; ///< cameras draw in this order, lower ones first
    ClearFlags clearFlags = ClearFlags::SolidColor;
    Color backgroundColor = Color::black;
    int cullingMask = -1; ///< a bit for each layer that it shows

    bool orthographic = false;
    float orthographicSize = 5; ///< half the height of the view, in metres
    float fieldOfView = 60;     ///< vertical, in degrees
    float nearClip = 0.3f;
    float farClip = 1000;
    std::optional<float> aspect; ///< width / height, where it is not that of the viewport
    /// Takes the place of the six above. From a view along -z to depths from -1 to 1.
    TRANSIENT std::optional<Matrix4x4> customProjection;

    /// How it is told which of two transparent things lies behind the other: by the distance of their middles from the camera, or how far
    /// they lie along the view or along an axis. By default as the projection has it.
    enum class SortMode { Default = 0, Perspective = 1, Orthographic = 2, CustomAxis = 3 };
    SortMode sortMode = SortMode::Default;
    Vector3 sortAxis = Vector3::forward; ///< in the world
    // Only kept: nothing is hidden by what stands before it, and no colour is brighter than white.
    bool useOcclusionCulling = true;
    bool allowHDR = true;

    Rect viewport{0, 0, 1, 1}; ///< the part of the target that it fills, from 0 to 1, y upwards
    Ref<RenderTexture> target; ///< the screen, if null; nothing is drawn once it was destroyed

    /// Draws now, if there is a window and the viewport isn't empty. Enabled cameras are drawn in each frame by themselves.
    void Render();
    /// The step "Draw" of the frame.
    static void DrawFrame();

    /// A screen is that of the camera's target, in pixels from the lower left corner; a viewport goes from 0 to 1. In both, z is the
    /// distance in metres along the view.
    Vector3 WorldToViewport(Vector3 world) const;
    Vector3 WorldToScreen(Vector3 world) const { return ViewportToScreen(WorldToViewport(world)); }
    Vector3 ViewportToWorld(Vector3 point) const;
    Vector3 ScreenToWorld(Vector3 point) const { return ViewportToWorld(ScreenToViewport(point)); }
    Vector3 ViewportToScreen(Vector3 point) const;
    Vector3 ScreenToViewport(Vector3 point) const;
    /// From the near end of the view through the point.
    Ray ViewportToRay(Vector2 point) const;
    Ray ScreenToRay(Vector2 point) const;

    /// The part of the screen or target that it fills, in pixels from the lower left corner.
    Rect GetPixelRect() const;
    float GetAspect() const;
    /// The camera looks along -z in its own coordinates, as projections expect.
    Matrix4x4 GetWorldToCamera() const;
    Matrix4x4 GetProjection() const;
    /// Left, right, bottom, top, near, far; the normals point inwards.
    std::array<Plane, 6> GetPlanes() const { return GetFrustumPlanes(GetProjection() * GetWorldToCamera()); }

    /// In the order in which they draw. Only until a camera is enabled or disabled.
    static std::span<Camera* const> GetEnabled();
    /// The first enabled one whose scene object has the tag "MainCamera", or null.
    static Camera* GetMain();

    /// Once in each frame, before the first camera.
    static inline Global<Event<void()>> beforeFrame;
    /// For each picture of each camera: before it looks for what to show, before it begins to draw, and when it is done.
    static inline Global<Event<void(Camera&)>> beforeCulling;
    static inline Global<Event<void(Camera&)>> beforeDrawing;
    static inline Global<Event<void(Camera&)>> afterDrawing;
};
