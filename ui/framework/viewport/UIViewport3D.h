// UIViewport3D.h: an element that shows a 3D scene within the interface, such as a character or a globe.
#pragma once

#include "engine/graphics/Camera.h"
#include "ui/framework/element/UIDecorator.h"
#include "ui/framework/viewport/UICameraPicture.h"

class Material;
class Shader;

/// Without a camera it does nothing.
class UIViewport3D final : public UIDecorator
{
    REFLECTED_OBJECT(UIViewport3D)

public:
    enum class CameraLockType : std::uint8_t {
        Free,
        // The camera looks at the middle of its parent, so that what is as high as the element, and as far away, fills the view.
        LockToElement,       ///< by the angle of its view
        LockToElementKeepFOV ///< by its distance
    };
    enum class RenderModeType : std::uint8_t {
        Camera,       ///< it draws on the part of the screen where the element is
        RenderTexture ///< into a picture, which is clipped and covered as others are
    };
    enum class OneShotRenderModeType : std::uint8_t {
        Off,
        Capture,     ///< the next picture will be the last one
        UsingCapture ///< nothing changes any more
    };

    CALLABLE Camera* GetViewCamera() const { return viewCamera; }
    CALLABLE void SetViewCamera(Camera* value);
    CALLABLE CameraLockType GetCameraLock() const { return cameraLock; }
    CALLABLE void SetCameraLock(CameraLockType value) { Change(cameraLock, value, UIProperty::CameraLock); }
    /// The camera gets it.
    CALLABLE Camera::SortMode GetSortMode() const { return sortMode; }
    CALLABLE void SetSortMode(Camera::SortMode value) { Change(sortMode, value, UIProperty::SortMode); }
    CALLABLE RenderModeType GetRenderMode() const { return renderMode; }
    CALLABLE void SetRenderMode(RenderModeType value) { Change(renderMode, value, UIProperty::RenderMode); }
    /// The side of the picture, in layout units. In code, GetRenderSize tells the size of the element.
    KNOWN_AS("GetRenderSize")
    CALLABLE int GetTextureSize() const { return renderSize; }
    KNOWN_AS("SetRenderSize")
    CALLABLE void SetTextureSize(int value) { Change(renderSize, value, UIProperty::RenderSize); }
    /// Draws the picture: "Zub/GUI/Diffuse", unless another one is set.
    CALLABLE Shader* GetRenderShader() const;
    CALLABLE void SetRenderShader(Shader* value);
    /// Draws it in place of the shader. It gets the picture as its texture.
    CALLABLE Material* GetOverrideMaterial() const { return overrideMaterial; }
    CALLABLE void SetOverrideMaterial(Material* value);
    /// Only kept: the tools that make layouts use it.
    CALLABLE bool GetEditorPreview() const { return editorPreview; }
    CALLABLE void SetEditorPreview(bool value) { Change(editorPreview, value, UIProperty::EditorPreview); }
    OneShotRenderModeType GetOneShotRenderMode() const { return oneShotRenderMode; }
    void SetOneShotRenderMode(OneShotRenderModeType value) { oneShotRenderMode = value; }

    bool NotLatePass = false;       ///< it follows the element before others move, rather than after the layout
    int ShaderGlobalMaximumLOD = 0; ///< Shader::maximumDetail while the picture is drawn, if not 0
    /// Width / height. A picture that is narrower shows more above and below, rather than less at the sides.
    float narrowestFullPicture = 0;

    void ForceCleanup() override;
    void WhenStarted() override;
    void WhenEnabled() override;
    void WhenDisabled() override;
    void WhenDestroyed() override;
    void EachFrame() override;
    void EachFrameLate() override;

protected:
    bool HasMesh() const override { return true; }
    void BuildMesh(UIClipper::ClipStatus status) override { picture.Show(status, GetRenderShader(), overrideMaterial); }

    Ref<Camera> viewCamera;
    CameraLockType cameraLock = CameraLockType::Free;
    Camera::SortMode sortMode = Camera::SortMode::Default;
    RenderModeType renderMode = RenderModeType::Camera;
    bool editorPreview = true;
    std::int32_t renderSize = 1024;
    Ref<Shader> renderShader;
    Ref<Material> overrideMaterial;
    bool storyBoardFudge = false; ///< the camera draws over the whole height of the screen

private:
    void DoUpdate();
    /// The rectangle is that of the element, in scaled units.
    void LockCamera(const Rect& rect);
    void DrawPicture();

    static const UIPropertyHandlers<UIViewport3D> propertyHandlers;

    bool viewCameraEnabled = true; ///< whether the camera's object was active before
    OneShotRenderModeType oneShotRenderMode = OneShotRenderModeType::Off;
    UICameraPicture picture{*this};
};
