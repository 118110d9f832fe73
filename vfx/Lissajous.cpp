/*
 * Adds two sine waves to the resting rotation of a camera, and traces the same kind of curve as a
 * chain of thin quads once that camera has drawn. Sway and figure share the phase delta but have
 * clocks of their own, time2 and time. The callback is there only while the component is enabled.
 */
#include "vfx/Lissajous.h"

#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Drawing.h"
#include "engine/graphics/Material.h"

void Lissajous::WhenEnabled()
{
    Camera::afterDrawing->Add(Bind<&Lissajous::DrawFigure>(this));
}

void Lissajous::WhenDisabled()
{
    Camera::afterDrawing->Remove(Bind<&Lissajous::DrawFigure>(this));
}

void Lissajous::WhenStarted()
{
    cameraRot = GetTransform().GetLocalRotation();
}

void Lissajous::EachFrame()
{
    constexpr float fullTurn = 2 * std::numbers::pi_v<float>;
    delta += deltaScalar * timeScalar;
    // A whole turn less gives the same sine, so the sway doesn't jump.
    if (delta > fullTurn)
        delta -= fullTurn;
    time2 += Time::delta * timeScalar;
    GetTransform().SetLocalRotation(cameraRot *
                                    Quaternion::Euler(scalarA * std::sin(delta + angleA * time2), scalarB * std::sin(angleB * time2), 0));
}

void Lissajous::DrawFigure(Camera& camera)
{
    // The event is shared by the cameras, and the figure belongs on this one alone.
    if (&camera.GetSceneObject() != &GetSceneObject())
        return;
    constexpr int lineCount = 1000;
    const Vector2 pixels = camera.GetPixelRect().GetSize();
    static std::vector<Vertex> corners; // Kept for its memory alone.
    corners.clear();
    for (int i = 0; i < lineCount; ++i) {
        time += Time::delta * timeScalar;
        const Vector2 next = Vector2{float(std::sin(delta + angleA * time)), float(std::sin(angleB * time))} * 0.5f;
        const Vector2 along = Normalize(Vector2{(next.x - lastPos.x) * pixels.x, (next.y - lastPos.y) * pixels.y});
        // The direction was measured in pixels; half a pixel to each side is divided back into
        // parts of the view. For a level line at a height of 1080 that is 1/2160 up and down.
        const Vector2 aside{-along.y / pixels.x / 2, along.x / pixels.y / 2}; // The lines are a pixel thick.
        for (const Vector2 corner : {lastPos - aside, lastPos + aside, next + aside, next - aside})
            corners.push_back({.position = {corner.x + 0.5f, corner.y + 0.5f, 0}, .color = {1, 0, 0, 1}});
        // Kept between frames too, so the next figure goes on where this one ended.
        lastPos = next;
    }
    if (!lineMat && !plainLine)
        plainLine = &World::CreateAsset<Material>(*Shader::Find("Zub/Unlit/VertexColourAlpha"));
    Drawing::SetTarget(camera.target, camera.GetPixelRect());
    Drawing::SetFlatView();
    Drawing::Quads(corners, lineMat ? *lineMat : *plainLine);
}

void Lissajous::WhenDestroyed()
{
    // Made here when there was no lineMat, so it must be destroyed here.
    World::Destroy(plainLine);
}

#include "vfx/Lissajous.described.h"
