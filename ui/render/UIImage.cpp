/*
 * Shows a picture that comes from a material, an atlas, a style or a sprite, as the type says.
 * FindPicture makes that choice for both the measuring in Fit and the drawing in BuildMesh, so the
 * two agree. Changed properties lead to as little work as they need: a new layout, a new mesh,
 * another material or just new shader values. The fill is such a value: ShowOwnValues puts it on
 * the renderer after the values that were set for this image alone.
 */
#include "ui/render/UIImage.h"

#include "core/ScalarMath.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "ui/render/UIPicture.h"

using Flags = UIElement::InvalidateFlags;

namespace
{

// For what changes the mesh or the material but not the size.
void Redraw(UIImage& image)
{
    image.Invalidate(Flags::Render | Flags::Mesh);
}

/// For what may change its size.
void Renew(UIImage& image)
{
    image.Invalidate(Flags::Measure | Flags::Render | Flags::Mesh);
}

/// Tells the shader which part to show. It knows a fill as what lies before one edge, or before one or both of two.
void ApplyFill(UIElement::FillDirectionType type, float amount, float angle, ShaderValues& values)
{
    using enum UIElement::FillDirectionType;
    constexpr float halfTurn = std::numbers::pi_v<float>;
    constexpr float almostAll = 0.995f;
    // Sets nothing for a full picture, and 0.996 already counts as full.
    if (type == Solid || amount > almostAll)
        return;
    const float part = std::clamp(amount, 0.f, 1.f);
    // Runs from 1 for an empty fill to -1 for a full one; a quarter gives 0.5.
    const float edge = 1 - 2 * part;
    Vector2 offset;
    Vector4 first, second;
    if (type == Radial || type == RadialReverse) {
        const float start = angle * halfTurn / 180;
        const float sweep = 2 * halfTurn * part;
        const float side = type == Radial ? 1.f : -1.f; // Clockwise from the top, or the other way.
        // Measured in the direction of the fill, while start is clockwise. A reversed quarter from
        // 30 degrees therefore ends at 90 - 30 = 60.
        const float end = sweep + side * start;
        // Both vectors stand at right angles to their edges. A clockwise quarter from 0 degrees
        // gives (1, 0) for the start and (0, 1) for the end.
        first = {side * std::cos(start), -side * std::sin(start), 0, 0};
        second = {-side * std::cos(end), std::sin(end), 0, 0};
    } else {
        const bool isHorizontal = type == LeftToRight || type == RightToLeft;
        const float sign = type == LeftToRight || type == BottomToTop ? -1.f : 1.f;
        // From left to right at a quarter, the offset is (0.5, 1) and both vectors are (-1, 0);
        // from right to left they are (-0.5, 1) and (1, 0).
        offset = isHorizontal ? Vector2{-sign * edge, 1} : Vector2{1, -sign * edge};
        first = second = isHorizontal ? Vector4{sign, 0, 0, 0} : Vector4{0, sign, 0, 0};
    }
    static const PropertyId x = "_XFill", y = "_YFill", p1 = "_P1", p2 = "_P2", isUpToHalf = "_AGTPI";
    values.SetFloat(x, offset.x);
    values.SetFloat(y, offset.y);
    values.SetVector(p1, first);
    values.SetVector(p2, second);
    // What lies before both edges spans at most half a turn, so a larger fill has to take what
    // lies before either. Straight fills have two equal vectors.
    values.SetFloat(isUpToHalf, part <= 0.5f ? 1 : 0);
}

} // namespace

const UIPropertyHandlers<UIImage> UIImage::propertyHandlers{
    {UIProperty::Type, Renew},
    {UIProperty::Atlas, Renew},
    {UIProperty::AtlasSprite, Renew},
    {UIProperty::Sprite, Renew},
    {UIProperty::ImageMaterial, Renew},
    {UIProperty::Stretch, Renew},
    {UIProperty::StretchDirection, Renew},
    {UIProperty::UVOffset, Redraw},
    {UIProperty::UVScale, Redraw},
    {UIProperty::VertexColour, Redraw},
    {UIProperty::BatchingGroup, Redraw},
    {UIProperty::BlendMode, Redraw},
    {UIProperty::FillType, [](UIImage& image) { image.ShowOwnValues(); }},
    {UIProperty::FillAmount, [](UIImage& image) { image.ShowOwnValues(); }},
    {UIProperty::FillAngle, [](UIImage& image) { image.ShowOwnValues(); }},
    {UIProperty::TintColour,
     [](UIImage& image) {
         const bool isDrawn = image.drawing.HasBegun(); // Otherwise it takes the material when it is.
         if (const auto picture = isDrawn ? image.FindPicture() : std::nullopt)
             image.ShowMaterial(*picture);
     }},
    {UIProperty::CastShadows, [](UIImage& image) { image.OnCastShadowsChanged(image.castShadows); }},
    {UIProperty::ReceiveShadows, [](UIImage& image) { image.OnReceiveShadowsChanged(image.receiveShadows); }},
};

// ---- Settings

void UIImage::SetAtlas(UIAtlas* value)
{
    Change(atlas, value, UIProperty::Atlas);
}

void UIImage::SetSprite(UIAtlasSprite* value)
{
    Change(sprite, value, UIProperty::Sprite);
}

void UIImage::SetImageMaterial(Material* value)
{
    Change(imageMaterial, value, UIProperty::ImageMaterial);
}

void UIImage::SetFillAmount(float value)
{
    // Rounded, so that steps too small to see end at the same value: 0.1231 and 0.1234 are both
    // 0.123.
    Change(fillAmount, Zub::Math::Round(value, 3), UIProperty::FillAmount);
}

void UIImage::SetFillAngle(float value)
{
    Change(fillAngle, Zub::Math::Round(value, 3), UIProperty::FillAngle);
}

// ---- The picture

std::optional<UIPicture> UIImage::FindPicture() const
{
    // The texture is the one that SetMaterialTexture may have stored, which is why that method has
    // to renew the image.
    if (type == ImageType::Material)
        return UIPicture::FromMaterial(imageMaterial, drawing.ownValues.GetTexture("_MainTex"));
    if (type == ImageType::Atlas)
        return UIPicture::FromSprite(atlas, atlasSprite);
    if (type == ImageType::Style)
        return UIPicture::FromStyle(*this, atlasSprite);
    return sprite ? UIPicture::FromSprite(sprite->atlas, sprite->spriteName) : std::nullopt;
}

Size UIImage::Fit(Size available) const
{
    const auto picture = FindPicture();
    if (!picture)
        return {};
    // One factor for each direction: a picture of 200 by 100 with factors of 0.5 takes 100 by 50.
    const Size scale = UIContent::ComputeScaleFactor(available, picture->size, stretch, stretchDirection);
    return {picture->size.width * scale.width, picture->size.height * scale.height};
}

void UIImage::BuildMesh(UIClipper::ClipStatus status)
{
    // The picture isn't even looked up for an image that can't be seen.
    const auto picture = drawing.CanBeSeen(status) ? FindPicture() : std::nullopt;
    if (!picture) {
        drawing.End();
        return;
    }
    Mesh& mesh = drawing.Begin(castShadows, receiveShadows);
    ShowMaterial(*picture);
    ShowOwnValues();

    const Size size = GetRenderSize();
    const Rect rect{-GetPivot().x * size.width, -GetPivot().y * size.height, size.width, size.height};
    const UIQuads& quads = picture->Build(*this, status, rect, uvOffset, uvScale);
    // At half strength: a white vertex colour is written as 0.5.
    quads.Write(mesh, vertexColour * 0.5f);
    // These tell where a vertex lies in the element, whatever part of the texture the first
    // coordinates point to.
    mesh.SetUvs2(quads.places);
}

void UIImage::ShowMaterial(const UIPicture& picture)
{
    UIMaterial::Look look{.source = picture.material, .texture = picture.texture, .batchingGroup = batchingGroup, .tint = tintColour};
    // A style keeps its own material and takes the blend mode. For the other types a material that
    // was set replaces the picture's, whose texture stays.
    if (type == ImageType::Style)
        look.blendMode = blendMode;
    else if (imageMaterial)
        look.source = imageMaterial;
    drawing.ShowMaterial(look);
}

// ---- What the shader gets for this image alone

void UIImage::ShowOwnValues()
{
    // Without a renderer the fill isn't lost, since BuildMesh calls this again.
    if (MeshRenderer* renderer = drawing.ShowOwnValues())
        ApplyFill(fillType, fillAmount, fillAngle, renderer->ownValues);
}

void UIImage::SetMaterialColour(Color value, PropertyId property)
{
    // Stored in the drawing first, so that the value is still there when a later mesh shows its
    // values again.
    drawing.ownValues.SetColor(property, value);
    ShowOwnValues();
}

void UIImage::SetMaterialTexture(Texture* value, PropertyId property)
{
    drawing.ownValues.SetTexture(property, value);
    ShowOwnValues();
    if (type == ImageType::Material)
        Renew(*this);
}

// ---- Its life

void UIImage::ReleaseAtlasReferences()
{
    // FindPicture takes neither the atlas nor the sprite for these two types, so they have nothing
    // to let go.
    if (type == ImageType::Material || type == ImageType::Style)
        return;
    // Ends the drawing at once, while Renew has the picture looked up again for the next layout
    // and mesh.
    drawing.End();
    Renew(*this);
}

void UIImage::ForceCleanup()
{
    UIElement::ForceCleanup();
    drawing.ForceCleanup();
}

void UIImage::WhenEnabled()
{
    UIElement::WhenEnabled();
    drawing.WhenEnabled();
}

void UIImage::WhenDisabled()
{
    // The drawing goes first, in reverse to WhenEnabled.
    drawing.WhenDisabled();
    UIElement::WhenDisabled();
}

#include "ui/render/UIImage.described.h"
