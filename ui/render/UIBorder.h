// UIBorder.h: the frame or background of the element inside it.
#pragma once

#include "ui/framework/drawing/IAtlas.h"
#include "ui/framework/drawing/UIDrawing.h"
#include "ui/framework/element/UIDecorator.h"

class UIAtlas;
class UIAtlasSprite;
struct UIPicture;

/// Its child stands within the border and the padding.
class UIBorder final : public UIDecorator, public IAtlas
{
    REFLECTED_OBJECT(UIBorder)

public:
    enum class BorderType : std::uint8_t {
        None,
        Solid,    ///< a colour
        Material, ///< the picture of imageMaterial
        NineSlice ///< a sprite or a style, whose corners keep their size
    };
    enum class BorderSpriteType : std::uint8_t {
        Atlas,  ///< atlas and atlasSprite
        Sprite, ///< the asset
        Style   ///< of the root's skin, named by atlasSprite
    };

    CALLABLE BorderType GetType() const { return type; } ///< hides the class, which Object::GetType() tells
    CALLABLE void SetType(BorderType value) { Change(type, value, UIProperty::Type); }
    CALLABLE BorderSpriteType GetSpriteType() const { return spriteType; }
    CALLABLE void SetSpriteType(BorderSpriteType value) { Change(spriteType, value, UIProperty::SpriteType); }
    /// Whether it has a middle, or is a hollow frame.
    CALLABLE bool GetFill() const { return fill; }
    CALLABLE void SetFill(bool value) { Change(fill, value, UIProperty::Fill); }
    /// Borders of another colour have another material. What changes often is better done by the colour of the vertices.
    CALLABLE Color GetColour() const { return colour; }
    CALLABLE void SetColour(Color value) { Change(colour, value, UIProperty::Colour); }
    CALLABLE Color GetVertexColour() const { return vertexColour; }
    CALLABLE void SetVertexColour(Color value) { Change(vertexColour, value, UIProperty::VertexColour); }
    CALLABLE UIAtlas* GetAtlas() const { return atlas; }
    CALLABLE void SetAtlas(UIAtlas* value);
    CALLABLE std::string GetAtlasSprite() const { return atlasSprite; }
    CALLABLE void SetAtlasSprite(const std::string& value) { Change(atlasSprite, value, UIProperty::AtlasSprite); }
    /// Draws the sprite in place of the atlas's material.
    CALLABLE Material* GetAtlasOverrideMaterial() const { return atlasOverrideMaterial; }
    CALLABLE void SetAtlasOverrideMaterial(Material* value);
    CALLABLE Material* GetImageMaterial() const { return imageMaterial; }
    CALLABLE void SetImageMaterial(Material* value);
    CALLABLE UIAtlasSprite* GetSprite() const { return sprite; }
    CALLABLE void SetSprite(UIAtlasSprite* value);
    /// Of styles.
    CALLABLE UIBlendModeType GetBlendMode() const { return blendMode; }
    CALLABLE void SetBlendMode(UIBlendModeType value) { Change(blendMode, value, UIProperty::BlendMode); }
    /// Whoever sets one of these, also to false, gets the present sprite's border or margin. A later sprite changes neither.
    CALLABLE bool GetSetBorderFromSprite() const { return setBorderFromSprite; }
    CALLABLE void SetSetBorderFromSprite(bool value);
    CALLABLE bool GetSetInnerMarginFromSprite() const { return setInnerMarginFromSprite; }
    CALLABLE void SetSetInnerMarginFromSprite(bool value);
    /// For materials that lay something over the whole border: see UIBorderDrawer.
    CALLABLE bool GetGenerateUV2() const { return generateUV2; }
    CALLABLE void SetGenerateUV2(bool value) { Change(generateUV2, value, UIProperty::GenerateUV2); }
    CALLABLE bool GetCastShadows() const { return castShadows; }
    CALLABLE void SetCastShadows(bool value) { Change(castShadows, value, UIProperty::CastShadows); }
    CALLABLE bool GetReceiveShadows() const { return receiveShadows; }
    CALLABLE void SetReceiveShadows(bool value) { Change(receiveShadows, value, UIProperty::ReceiveShadows); }
    /// Below 0 it shares its material with nobody.
    CALLABLE int GetBatchingGroup() const { return batchingGroup; }
    CALLABLE void SetBatchingGroup(int value) { Change(batchingGroup, value, UIProperty::BatchingGroup); }

    // Values of the shader for this border alone, whatever its material is. They return whether it has one already.

    bool SetMaterialPressed(bool pressed) { return SetMaterialValue("_Pressed", pressed ? 1 : 0); }
    bool SetMaterialValue(PropertyId property, float value);
    bool SetMaterialColour(PropertyId property, Color value);
    /// How often it shows its picture across and down.
    bool SetMaterialScale(Vector2 scale);

    /// Takes the sprite's border as its own.
    void SetBorderFromAtlasSprite();
    /// Gives the child the margin that the sprite has for it, if setInnerMarginFromSprite is set.
    void SetInnerMarginFromAtlasSprite();

    void AddChild(UIElement* newChild) override;
    void ForceCleanup() override;
    void ReleaseAtlasReferences() override;

    void WhenCreated() override;
    void WhenEnabled() override;
    void WhenDisabled() override;

protected:
    Size MeasureOverride(Size available) override { return MeasureWithFrame(available); }
    Size ArrangeOverride(Size size) override { return ArrangeWithinFrame(size); }
    bool HasMesh() const override { return type != BorderType::None; }
    void BuildMesh(UIClipper::ClipStatus status) override;

    BorderType type = BorderType::Solid;
    BorderSpriteType spriteType = BorderSpriteType::Sprite;
    bool fill = false;
    UIBlendModeType blendMode = UIBlendModeType::Transparent;
    Color colour = Color::white;
    Color vertexColour = Color::white;
    Ref<Material> imageMaterial;
    Ref<UIAtlas> atlas;
    std::string atlasSprite;
    Ref<Material> atlasOverrideMaterial;
    bool setBorderFromSprite = false;
    bool setInnerMarginFromSprite = false;
    bool generateUV2 = false;
    bool castShadows = false;
    bool receiveShadows = false;
    std::int32_t batchingGroup = 0;
    Ref<UIAtlasSprite> sprite;

private:
    /// None if it shows a colour.
    std::optional<UIPicture> FindPicture() const;

    void ShowMaterial(const std::optional<UIPicture>& picture);
    void DrawFrame(const std::optional<UIPicture>& picture, UIClipper::ClipStatus status, Mesh& mesh);
    bool ShowOwnValues();

    static const UIPropertyHandlers<UIBorder> propertyHandlers;

    UIDrawing drawing{*this};
    std::optional<Vector2> textureScale;
};
