// UIImage.h: an element that shows a picture.
#pragma once

#include "ui/framework/drawing/IAtlas.h"
#include "ui/framework/drawing/UIDrawing.h"
#include "ui/framework/element/UIContent.h"
#include "ui/framework/element/UIElement.h"

class UIAtlas;
class UIAtlasSprite;
struct UIPicture;

/// While its picture is missing, it has no size and draws nothing.
class UIImage final : public UIElement, public IAtlas
{
    REFLECTED_OBJECT(UIImage)

public:
    enum class ImageType : std::uint8_t {
        Atlas,    ///< atlas and atlasSprite
        Material, ///< the texture of imageMaterial
        Sprite,   ///< the asset
        Style     ///< of the root's skin, named by atlasSprite
    };

    CALLABLE ImageType GetType() const { return type; }
    CALLABLE void SetType(ImageType value) { Change(type, value, UIProperty::Type); }
    CALLABLE UIAtlas* GetAtlas() const { return atlas; }
    CALLABLE void SetAtlas(UIAtlas* value);
    CALLABLE std::string GetAtlasSprite() const { return atlasSprite; }
    CALLABLE void SetAtlasSprite(const std::string& value) { Change(atlasSprite, value, UIProperty::AtlasSprite); }
    CALLABLE UIAtlasSprite* GetSprite() const { return sprite; }
    CALLABLE void SetSprite(UIAtlasSprite* value);
    /// Draws sprites, too, in place of the atlas's material.
    CALLABLE Material* GetImageMaterial() const { return imageMaterial; }
    CALLABLE void SetImageMaterial(Material* value);

    /// Of styles.
    CALLABLE UIBlendModeType GetBlendMode() const { return blendMode; }
    CALLABLE void SetBlendMode(UIBlendModeType value) { Change(blendMode, value, UIProperty::BlendMode); }

    CALLABLE UIContent::Stretch GetStretch() const { return stretch; }
    CALLABLE void SetStretch(UIContent::Stretch value) { Change(stretch, value, UIProperty::Stretch); }
    CALLABLE UIContent::StretchDirection GetStretchDirection() const { return stretchDirection; }
    CALLABLE void SetStretchDirection(UIContent::StretchDirection value) { Change(stretchDirection, value, UIProperty::StretchDirection); }
    /// Which part of the picture is shown, from its upper left corner; 1 is its whole width or height.
    CALLABLE Vector2 GetUVOffset() const { return uvOffset; }
    CALLABLE void SetUVOffset(Vector2 value) { Change(uvOffset, value, UIProperty::UVOffset); }
    CALLABLE Vector2 GetUVScale() const { return uvScale; }
    CALLABLE void SetUVScale(Vector2 value) { Change(uvScale, value, UIProperty::UVScale); }

    /// Images of another tint have another material. What changes often is better done by the colour of the vertices.
    CALLABLE Color GetTintColour() const { return tintColour; }
    CALLABLE void SetTintColour(Color value) { Change(tintColour, value, UIProperty::TintColour); }
    CALLABLE Color GetVertexColour() const { return vertexColour; }
    CALLABLE void SetVertexColour(Color value) { Change(vertexColour, value, UIProperty::VertexColour); }

    /// For bars and clocks: where the shown part begins.
    CALLABLE FillDirectionType GetFillType() const { return fillType; }
    CALLABLE void SetFillType(FillDirectionType value) { Change(fillType, value, UIProperty::FillType); }
    /// How much is shown, from 0 to 1, in thousandths. Solid images are always whole.
    CALLABLE float GetFillAmount() const { return fillAmount; }
    CALLABLE void SetFillAmount(float value);
    /// Where a radial fill begins, in degrees.
    CALLABLE float GetFillAngle() const { return fillAngle; }
    CALLABLE void SetFillAngle(float value);

    CALLABLE bool GetCastShadows() const { return castShadows; }
    CALLABLE void SetCastShadows(bool value) { Change(castShadows, value, UIProperty::CastShadows); }
    CALLABLE bool GetReceiveShadows() const { return receiveShadows; }
    CALLABLE void SetReceiveShadows(bool value) { Change(receiveShadows, value, UIProperty::ReceiveShadows); }
    /// Below 0 it shares its material with nobody.
    CALLABLE int GetBatchingGroup() const { return batchingGroup; }
    CALLABLE void SetBatchingGroup(int value) { Change(batchingGroup, value, UIProperty::BatchingGroup); }

    // Values of the shader for this image alone, whatever its material is.

    void SetMaterialColour(Color value, PropertyId property);
    void SetMaterialTexture(Texture* value, PropertyId property);

    void ForceCleanup() override;
    void ReleaseAtlasReferences() override;

    void WhenEnabled() override;
    void WhenDisabled() override;

protected:
    Size MeasureOverride(Size available) override { return Fit(available); }
    Size ArrangeOverride(Size size) override { return Fit(size); }
    bool HasMesh() const override { return true; }
    void BuildMesh(UIClipper::ClipStatus status) override;

    ImageType type = ImageType::Sprite;
    Ref<UIAtlas> atlas;
    std::string atlasSprite;
    Ref<UIAtlasSprite> sprite;
    Ref<Material> imageMaterial;
    UIBlendModeType blendMode = UIBlendModeType::Transparent;
    UIContent::Stretch stretch = UIContent::Stretch::Uniform;
    UIContent::StretchDirection stretchDirection = UIContent::StretchDirection::Both;
    Vector2 uvOffset;
    Vector2 uvScale = Vector2::one;
    Color tintColour = Color::white;
    Color vertexColour = Color::white;
    FillDirectionType fillType = FillDirectionType::Solid;
    float fillAmount = 1;
    float fillAngle = 0;
    bool castShadows = false;
    bool receiveShadows = false;
    std::int32_t batchingGroup = 0;

private:
    std::optional<UIPicture> FindPicture() const;
    Size Fit(Size available) const;
    void ShowMaterial(const UIPicture& picture);
    void ShowOwnValues();

    static const UIPropertyHandlers<UIImage> propertyHandlers;

    UIDrawing drawing{*this};
};
