#include "ui/render/UIBorder.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Texture.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorderDrawer.h"

namespace
{

void Redraw(UIBorder& border)
{
    border.Invalidate(UIElement::InvalidateFlags::Render | UIElement::InvalidateFlags::Mesh);
}

Rect Deflate(const Rect& rect, const RectOffset& by)
{
    return {rect.x + float(by.left), rect.y + float(by.top), std::max(0.0f, rect.width - float(by.GetHorizontal())),
            std::max(0.0f, rect.height - float(by.GetVertical()))};
}

/// From pixels of an atlas to layout units.
RectOffset ToLayout(const RectOffset& pixels)
{
    const auto convert = [](int side) { return int(float(side) / UIManager::GetDefinitionScalar()); };
    return {convert(pixels.left), convert(pixels.right), convert(pixels.top), convert(pixels.bottom)};
}

} // namespace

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
    {UIProperty::Sprite, Redraw},
    {UIProperty::Colour, [](UIBorder& border) { border.ShowMaterial(); }},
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
    SetBorderFromAtlasSprite();
    Change(setBorderFromSprite, value, UIProperty::SetBorderFromSprite);
}

void UIBorder::SetSetInnerMarginFromSprite(bool value)
{
    Change(setInnerMarginFromSprite, value, UIProperty::SetInnerMarginFromSprite);
    SetInnerMarginFromAtlasSprite();
}

UIBorder::Source UIBorder::FindSource() const
{
    const bool isAsset = spriteType == BorderSpriteType::Sprite;
    UIAtlas* from = isAsset ? sprite ? sprite->atlas.Get() : nullptr : atlas.Get();
    if (type != BorderType::NineSlice || !from)
        return {};
    const int index = from->GetSpriteIndex(isAsset ? sprite->spriteName : atlasSprite);
    const Source source{from, from->GetSpriteInfo(index), from->GetSpriteUVs(index)};
    return source.uvs && from->GetActiveTexture() ? source : Source{};
}

void UIBorder::SetBorderFromAtlasSprite()
{
    if (const Source source = FindSource(); source.atlas)
        SetBorder(ToLayout(source.atlas->GetBorderSizeInPixels(*source.info, *source.uvs)));
}

void UIBorder::SetInnerMarginFromAtlasSprite()
{
    if (!setInnerMarginFromSprite || !child[0])
        return;
    if (const Source source = FindSource(); source.atlas)
        child[0]->SetMargin(ToLayout(source.atlas->GetInnerMarginSizeInPixels(*source.info, *source.uvs)));
}

void UIBorder::AddChild(UIElement* newChild)
{
    UIDecorator::AddChild(newChild);
    SetInnerMarginFromAtlasSprite();
}

// ---- Layout

Size UIBorder::MeasureOverride(Size available)
{
    const UIRoot* top = GetRoot();
    const float scale = UIManager::GetDefinitionScalar() * (top && top->GetIs3DUI() ? top->GetZIndexScale() : 1);
    const Size frame =
        Size{float(border.GetHorizontal() + padding.GetHorizontal()), float(border.GetVertical() + padding.GetVertical())} * scale;
    const Size content =
        UIDecorator::MeasureOverride({std::max(0.0f, available.width - frame.width), std::max(0.0f, available.height - frame.height)});
    return {content.width + frame.width, content.height + frame.height};
}

Size UIBorder::ArrangeOverride(Size size)
{
    if (child[0])
        child[0]->Arrange(Deflate(Deflate({0, 0, size.width, size.height}, UIUtility::AdjustForDefinition(border)),
                                  UIUtility::AdjustForDefinition(padding)));
    return size;
}

// ---- Drawing

void UIBorder::BuildMesh(UIClipper::ClipStatus status)
{
    if (!HasMesh() || !drawing.CanBeSeen(status)) {
        drawing.End();
        return;
    }
    Mesh& mesh = drawing.Begin(castShadows, receiveShadows);
    ShowMaterial();
    drawing.ShowOwnValues();
    DrawFrame(status, mesh);
}

void UIBorder::DrawFrame(UIClipper::ClipStatus status, Mesh& mesh)
{
    mesh.Clear();
    const RectOffset scaled = UIUtility::AdjustForDefinition(border);
    SpriteInfo info;
    SpriteUVs uvs;
    Source source{.info = &info, .uvs = &uvs};
    if (type == BorderType::NineSlice) {
        source = FindSource();
        if (!source.atlas)
            return;
    } else if (type == BorderType::Material) {
        const Texture* texture = imageMaterial ? imageMaterial->GetTexture("_MainTex") : nullptr;
        if (!texture)
            return;
        info.borderLeft = float(scaled.left) / float(texture->GetWidth());
        info.borderRight = float(scaled.right) / float(texture->GetWidth());
        info.borderTop = float(scaled.top) / float(texture->GetHeight());
        info.borderBottom = float(scaled.bottom) / float(texture->GetHeight());
    }
    const Size size = GetRenderSize();
    const UIBorderDrawer drawer{.outer = {-GetPivot().x * size.width, -GetPivot().y * size.height, size.width, size.height},
                                .border = scaled,
                                .fill = fill,
                                .color = vertexColour * 0.5f,
                                .sprite = *source.info,
                                .uvs = *source.uvs,
                                .generateUV2 = generateUV2};
    drawer.Draw(*this, status, mesh);
}

void UIBorder::ShowMaterial()
{
    if (!drawing.HasBegun()) // It's done when it's drawn.
        return;
    UIMaterial::Look look{.batchingGroup = batchingGroup, .tint = colour};
    if (type == BorderType::Solid) {
        const bool isOpaque = colour.a == 1 && vertexColour.a == 1;
        look.source = Shader::Find(isOpaque ? "Zub/GUI/DiffuseSolid" : "Zub/GUI/TransparentSolid");
    } else if (type == BorderType::Material) {
        look.source = imageMaterial;
    } else if (const Source source = FindSource(); source.atlas) {
        look.source = atlasOverrideMaterial ? atlasOverrideMaterial.Get() : source.atlas->GetActiveMaterial(true);
        look.texture = source.atlas->GetActiveTexture();
    }
    drawing.ShowMaterial(look);
}

bool UIBorder::SetMaterialValue(PropertyId property, float value)
{
    drawing.ownValues.SetFloat(property, value);
    return ShowOwnValues();
}

bool UIBorder::SetMaterialColour(PropertyId property, Color value)
{
    drawing.ownValues.SetColor(property, value);
    return ShowOwnValues();
}

bool UIBorder::ShowOwnValues()
{
    drawing.ShowOwnValues();
    return drawing.GetMaterial();
}

void UIBorder::ReleaseAtlasReferences()
{
    if (type != BorderType::NineSlice)
        return;
    drawing.End();
    Redraw(*this);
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
    drawing.WhenDisabled();
    UIDecorator::WhenDisabled();
}

#include "ui/render/UIBorder.described.h"
