/*
 * Draws a border as a plain colour, a material's picture, or a sprite or style in nine parts.
 * Setters report a change under its UIProperty, and propertyHandlers says what has to be renewed
 * for it. BuildMesh then finds the picture, begins the drawing, shows the material and the
 * border's own values, and fills the mesh. When an atlas changes its material,
 * ReleaseAtlasReferences ends the drawing and asks for a new one, and catches up on border and
 * margin that had no size before.
 */
#include "ui/render/UIBorder.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Texture.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/render/UIBorderDrawer.h"
#include "ui/render/UIPicture.h"
#include "ui/render/UISkin.h"

namespace
{

void Redraw(UIBorder& border)
{
    border.Invalidate(UIElement::InvalidateFlags::Render | UIElement::InvalidateFlags::Mesh);
}

/// From pixels of an atlas to layout units.
RectOffset ToLayout(const RectOffset& pixels)
{
    // Cuts off fractions: 15 pixels at a scalar of 2 become 7 units.
    const auto convert = [](int side) { return int(float(side) / UIManager::GetDefinitionScalar()); };
    return {convert(pixels.left), convert(pixels.right), convert(pixels.top), convert(pixels.bottom)};
}

} // namespace

// Most properties affect the mesh or the choice of picture and need a full redraw. Colour is only
// in the material, and the shadow settings are only passed on, so these leave the mesh as it is.
const UIPropertyHandlers<UIBorder> UIBorder::propertyHandlers{
    {UIProperty::Type,
     [](UIBorder& border) {
         if (border.type == BorderType::None)
             border.drawing.End(); // Nobody draws it any more.
         Redraw(border);
     }},
    {UIProperty::SpriteType, Redraw},
    {UIProperty::Fill, Redraw},
    {UIProperty::VertexColour, Redraw},
    {UIProperty::Atlas, Redraw},
    {UIProperty::AtlasSprite, Redraw},
    {UIProperty::AtlasOverrideMaterial, Redraw},
    {UIProperty::ImageMaterial, Redraw},
    {UIProperty::GenerateUV2, Redraw},
    {UIProperty::BatchingGroup, Redraw},
    {UIProperty::BlendMode, Redraw},
    {UIProperty::Sprite, Redraw},
    {UIProperty::Colour,
     [](UIBorder& border) {
         if (border.drawing.HasBegun()) // Otherwise it takes the material when it's drawn.
             border.ShowMaterial(border.FindPicture());
     }},
    {UIProperty::CastShadows, [](UIBorder& border) { border.OnCastShadowsChanged(border.castShadows); }},
    {UIProperty::ReceiveShadows, [](UIBorder& border) { border.OnReceiveShadowsChanged(border.receiveShadows); }},
};

// ---- Settings

void UIBorder::SetAtlas(UIAtlas* value)
{
    Change(atlas, value, UIProperty::Atlas);
}

void UIBorder::SetAtlasOverrideMaterial(Material* value)
{
    Change(atlasOverrideMaterial, value, UIProperty::AtlasOverrideMaterial);
}

void UIBorder::SetImageMaterial(Material* value)
{
    Change(imageMaterial, value, UIProperty::ImageMaterial);
}

void UIBorder::SetSprite(UIAtlasSprite* value)
{
    Change(sprite, value, UIProperty::Sprite);
}

void UIBorder::SetSetBorderFromSprite(bool value)
{
    if (value == setBorderFromSprite)
        return;
    // Done for a change to true and to false alike, as SetBorderFromAtlasSprite doesn't look at
    // the flag.
    SetBorderFromAtlasSprite();
    Change(setBorderFromSprite, value, UIProperty::SetBorderFromSprite);
}

void UIBorder::SetSetInnerMarginFromSprite(bool value)
{
    Change(setInnerMarginFromSprite, value, UIProperty::SetInnerMarginFromSprite);
    // Comes after the flag is stored, since it does nothing while the flag is false.
    SetInnerMarginFromAtlasSprite();
}

// The type decides first and the sprite type only within NineSlice, so an atlas that is set has no
// effect on a border of another type. Solid and None have no picture, nor has a NineSlice of type
// Sprite without an asset.
std::optional<UIPicture> UIBorder::FindPicture() const
{
    if (type == BorderType::Material)
        return UIPicture::FromMaterial(imageMaterial);
    if (type != BorderType::NineSlice)
        return std::nullopt;
    if (spriteType == BorderSpriteType::Atlas)
        return UIPicture::FromSprite(atlas, atlasSprite);
    if (spriteType == BorderSpriteType::Style)
        return UIPicture::FromStyle(*this, atlasSprite);
    return sprite ? UIPicture::FromSprite(sprite->atlas, sprite->spriteName) : std::nullopt;
}

void UIBorder::SetBorderFromAtlasSprite()
{
    // A style's border is taken as it stands, while that of an atlas is in pixels and is
    // converted. A material's picture has no atlas and leaves the border alone.
    if (type == BorderType::NineSlice && spriteType == BorderSpriteType::Style) {
        if (const UISkin::UIStyle* style = UISkin::FindStyle(*this, atlasSprite)) // Its texture may not be there yet.
            SetBorder(style->border);
    } else if (const auto picture = FindPicture(); picture && picture->atlas) {
        SetBorder(ToLayout(picture->atlas->GetBorderSizeInPixels(*picture->info, *picture->uvs)));
    }
}

void UIBorder::SetInnerMarginFromAtlasSprite()
{
    if (!setInnerMarginFromSprite || !child[0])
        return;
    if (const auto picture = FindPicture(); picture && picture->atlas)
        child[0]->SetMargin(ToLayout(picture->atlas->GetInnerMarginSizeInPixels(*picture->info, *picture->uvs)));
}

void UIBorder::AddChild(UIElement* newChild)
{
    // The child has to be in place first, as the margin is set on it.
    UIDecorator::AddChild(newChild);
    SetInnerMarginFromAtlasSprite();
}

// ---- Drawing

void UIBorder::BuildMesh(UIClipper::ClipStatus status)
{
    // A border without a type, or one that can't be seen, ends its drawing rather than keeping an
    // empty mesh.
    if (!HasMesh() || !drawing.CanBeSeen(status)) {
        drawing.End();
        return;
    }
    const auto picture = FindPicture();
    Mesh& mesh = drawing.Begin(castShadows, receiveShadows);
    ShowMaterial(picture);
    drawing.ShowOwnValues();
    DrawFrame(picture, status, mesh);
}

void UIBorder::ShowMaterial(const std::optional<UIPicture>& picture)
{
    UIMaterial::Look look{.batchingGroup = batchingGroup, .tint = colour, .textureScale = textureScale};
    if (type == BorderType::Solid) {
        // Both colours must be fully opaque, so a change of either alpha can switch the shader.
        // That is why both Colour and VertexColour lead back to this method.
        const bool isOpaque = colour.a == 1 && vertexColour.a == 1;
        look.source = Shader::Find(isOpaque ? "Zub/GUI/DiffuseSolid" : "Zub/GUI/TransparentSolid");
    } else if (picture) {
        // The override replaces only the material of an atlas picture; the texture is still the
        // picture's.
        look.source = picture->atlas && atlasOverrideMaterial ? atlasOverrideMaterial.Get() : picture->material;
        look.texture = picture->texture;
        if (type == BorderType::NineSlice && spriteType == BorderSpriteType::Style)
            look.blendMode = blendMode;
    }
    drawing.ShowMaterial(look);
}

void UIBorder::DrawFrame(const std::optional<UIPicture>& picture, UIClipper::ClipStatus status, Mesh& mesh)
{
    // Cleared before the test below, so that a border whose picture is gone shows nothing instead
    // of its old frame.
    mesh.Clear();
    if (!picture && type != BorderType::Solid)
        return;
    const RectOffset scaled = UIUtility::AdjustForDefinition(border);
    SpriteInfo framed; // A material has its corners where the border has them.
    if (type == BorderType::Material) {
        // The drawer gets borders as parts of the picture: 10 pixels in a picture 100 wide are
        // 0.1.
        framed.borderLeft = float(scaled.left) / picture->size.width;
        framed.borderRight = float(scaled.right) / picture->size.width;
        framed.borderTop = float(scaled.top) / picture->size.height;
        framed.borderBottom = float(scaled.bottom) / picture->size.height;
    }
    // The default UVs, from 0 to 1, for a solid border, which has no picture.
    static const SpriteUVs whole;
    const Size size = GetRenderSize();
    // The mesh has its origin at the pivot: with a pivot of 0.5, 0.5 and a size of 200 by 100 it
    // starts at -100, -50. For NineSlice the picture can be read without a test, because the
    // return above lets only Solid through without one.
    const UIBorderDrawer drawer{.outer = {-GetPivot().x * size.width, -GetPivot().y * size.height, size.width, size.height},
                                .border = scaled,
                                .fill = fill,
                                .color = vertexColour * 0.5f,
                                .sprite = type == BorderType::NineSlice ? *picture->info : framed,
                                .uvs = picture ? *picture->uvs : whole,
                                .generateUV2 = generateUV2};
    drawer.Draw(*this, status, mesh);
}

bool UIBorder::SetMaterialValue(PropertyId property, float value)
{
    // Kept in the drawing and applied again by each BuildMesh, so a value set before there is a
    // material isn't lost.
    drawing.ownValues.SetFloat(property, value);
    return ShowOwnValues();
}

bool UIBorder::SetMaterialColour(PropertyId property, Color value)
{
    drawing.ownValues.SetColor(property, value);
    return ShowOwnValues();
}

bool UIBorder::SetMaterialScale(Vector2 scale)
{
    textureScale = scale;
    // The scale is part of the material's look and not one of the own values, so the material has
    // to be shown anew.
    ShowMaterial(FindPicture());
    return drawing.GetMaterial();
}

bool UIBorder::ShowOwnValues()
{
    drawing.ShowOwnValues();
    return drawing.GetMaterial();
}

void UIBorder::ReleaseAtlasReferences()
{
    // Only atlas sprites use an atlas's material here; other borders keep their drawing.
    if (type != BorderType::NineSlice || spriteType == BorderSpriteType::Style)
        return;
    drawing.End();
    Redraw(*this);
    UIAtlas* source = spriteType == BorderSpriteType::Atlas ? atlas.Get() : sprite ? sprite->atlas.Get() : nullptr;
    // Asks without loading, so that letting go of a material can't bring it back.
    if (!source || !source->GetActiveMaterial(false))
        return;
    // A border that is already set is kept; only an empty one is filled in from the sprite.
    if (setBorderFromSprite && border == RectOffset()) // Its sprite had no size as long as the atlas had no texture.
        SetBorderFromAtlasSprite();
    SetInnerMarginFromAtlasSprite();
}

void UIBorder::ForceCleanup()
{
    UIDecorator::ForceCleanup();
    drawing.ForceCleanup();
}

// ---- Its life

void UIBorder::WhenCreated()
{
    UIDecorator::WhenCreated();
    // Without a texture the sprite's sizes are 0 here, and ReleaseAtlasReferences repeats this
    // when the material has come.
    if (setBorderFromSprite)
        SetBorderFromAtlasSprite();
    SetInnerMarginFromAtlasSprite();
}

void UIBorder::WhenEnabled()
{
    UIDecorator::WhenEnabled();
    drawing.WhenEnabled();
}

void UIBorder::WhenDisabled()
{
    // The reverse of WhenEnabled: the drawing stops before the element under it does.
    drawing.WhenDisabled();
    UIDecorator::WhenDisabled();
}

#include "ui/render/UIBorder.described.h"
