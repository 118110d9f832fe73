// UIViewport.h: an element that shows what cameras see.
#pragma once

#include "ui/framework/element/UIDecorator.h"
#include "ui/framework/viewport/UICameraPicture.h"

class Camera;
class Shader;

/// Their pictures keep their proportions wherever the element is, also half off the screen.
class UIViewport final : public UIDecorator
{
    REFLECTED_OBJECT(UIViewport)

public:
    enum class RenderModeType : std::uint8_t {
        Camera,       ///< they draw on the part of the screen where the element is
        RenderTexture ///< into a picture, which is clipped and covered as others are
    };

    CALLABLE RenderModeType GetRenderMode() const { return renderMode; }
    CALLABLE void SetRenderMode(RenderModeType value) { Change(renderMode, value, UIProperty::RenderMode); }
    /// The side of the picture, in layout units.
    CALLABLE int GetTextureSize() const { return textureSize; }
    CALLABLE void SetTextureSize(int value) { Change(textureSize, value, UIProperty::TextureSize); }
    /// Draws the picture: "Zub/GUI/Transparent", unless another one is set.
    CALLABLE Shader* GetRenderShader() const;
    CALLABLE void SetRenderShader(Shader* value);
    /// Scales the objects of the cameras, and what is below them, by how much wider the element is than the reference: width / height.
    CALLABLE bool GetFitToAspect() const { return fitToAspect; }
    CALLABLE void SetFitToAspect(bool value) { Change(fitToAspect, value, UIProperty::FitToAspect); }
    CALLABLE float GetReferenceAspect() const { return referenceAspect; }
    CALLABLE void SetReferenceAspect(float value) { Change(referenceAspect, value, UIProperty::ReferenceAspect); }
    /// Only kept: the tools that make layouts use it.
    CALLABLE bool GetEditorPreview() const { return editorPreview; }
    CALLABLE void SetEditorPreview(bool value) { Change(editorPreview, value, UIProperty::EditorPreview); }

    /// They draw in this order. Those that are null are left out.
    std::span<const Ref<Camera>> GetViewCameras() const { return viewCameras; }
    void SetViewCameras(std::vector<Ref<Camera>> value);

    void ForceCleanup() override;
    void WhenCreated() override;
    void WhenEnabled() override;
    void WhenDisabled() override;
    void WhenDestroyed() override;
    void EachFrameLate() override;

protected:
    bool HasMesh() const override { return renderMode == RenderModeType::RenderTexture; }
    void BuildMesh(UIClipper::ClipStatus status) override { picture.Show(status, GetRenderShader()); }

    std::vector<Ref<Camera>> viewCameras;
    int textureSize = 1024;
    Ref<Shader> renderShader;
    RenderModeType renderMode = RenderModeType::Camera;
    bool editorPreview = true;
    bool fitToAspect = false;
    float referenceAspect = 1.78f;

private:
    void SwitchCameras();

    static const UIPropertyHandlers<UIViewport> propertyHandlers;

    UICameraPicture picture{*this};
};
