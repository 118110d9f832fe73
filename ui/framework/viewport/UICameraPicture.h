// UICameraPicture.h: what a camera sees, as a picture on an element.
#pragma once

#include "engine/GlobalState.h"
#include "ui/framework/drawing/UIDrawing.h"

class Camera;
class RenderTexture;
class Shader;

/// A member of the element that shows it, as a UIDrawing is. Its texture is as large in HD as it's told for SD, times two.
class UICameraPicture
{
public:
    explicit UICameraPicture(UIElement& element) : element(element), drawing(element) {}

    /// Draws what the camera sees, at the proportions of the element, but without this picture. The side of the square texture is in layout
    /// units. Returns false if there is no picture of this moment, as the element has no size or nobody looks.
    bool Render(Camera& camera, int side);
    /// For BuildMesh: shows the picture by a shader or, if there is one, by a material, which gets the texture. Nothing if there is none
    /// yet.
    void Show(UIClipper::ClipStatus status, Shader* shader, Material* material = nullptr);
    /// Gives everything back.
    void End();

    void WhenEnabled() { drawing.WhenEnabled(); }
    void WhenDisabled() { drawing.WhenDisabled(); }

private:
    UIElement& element;
    UIDrawing drawing;
    Ref<RenderTexture> texture;
};
