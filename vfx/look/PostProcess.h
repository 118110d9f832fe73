// PostProcess.h: effects that change the whole picture of a camera.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class Camera;
class Material;
class RenderTexture;

/// Beside a camera, after which it shows the camera's picture on the screen. It needs a PrePostProcess that has the camera draw into a
/// texture, with the same effect.
class PostProcess final : public Component
{
    REFLECTED_OBJECT(PostProcess)

public:
    /// Depth of field blurs what lies nearer or further away than the focus. Bloom lets bright things shine beyond their edges, and Thermal
    /// shows what is hot. WeaponFieldOfView is the picture in a scope, without more.
    enum class PostProcessType { None = 0, BloomDOF = 1, Bloom = 2, Thermal = 3, WeaponFieldOfView = 4, Blur = 5 };

    void WhenCreated() override;
    void WhenDestroyed() override;
    /// RenderTargetManager calls these, and those of PrePostProcess, for each picture of the camera.
    void AfterDrawing(Camera& camera);

    PostProcessType postProcessType = PostProcessType::None;
    TRANSIENT Ref<Material> postProcessMatDOF; ///< its own
    Ref<Transform> focusTransform;             ///< what the camera focuses on
    float depthDist = 0;                       ///< the same in metres, if there is none
    float DOFApature = 1;                      ///< how soon things are out of focus: at 1, those twice as far away are half blurred
    float blurSize = 4;                        ///< in pixels of the picture
    int blurDownsample = 2;                    ///< by how many bits the blurred picture is smaller
    int numBlurs = 1;
    float bloomStrength = 0.45f;
    float bloomCutoff = 0.4f;    ///< what is darker doesn't shine
    bool flipProjection = false; ///< shows the picture upside down
    bool blitToSelf = false;     ///< puts the result into the texture and not on the screen
    Color tintColor = Color::white;

private:
    void ShareSettings() const;
    /// Gives the texture back.
    RenderTexture& Blur(RenderTexture& small) const;
};

/// Beside a camera: prepares its picture.
class PrePostProcess final : public Component
{
    REFLECTED_OBJECT(PrePostProcess)

public:
    void WhenCreated() override;
    void BeforeCulling(Camera& camera);
    void BeforeDrawing(Camera& camera);
    void AfterDrawing(Camera& camera);

    bool renderToTexture = false;
    PostProcess::PostProcessType preProcessType = PostProcess::PostProcessType::None;
};
