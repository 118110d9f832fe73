/*
 * Gathers what is needed to draw a material's texture, a sprite or a style, and lays it over a
 * rectangle. The three From functions give nothing as soon as a part is missing, so Build can use
 * info and uvs unchecked. Build turns the rectangle into lines for UIQuads, except for a whole
 * tight sprite, which brings its own mesh.
 */
#include "ui/render/UIPicture.h"

#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/UISkin.h"

namespace
{

// Pictures keep a pointer to this, so it has to outlive them.
const SpriteUVs wholeTexture;

/// Lines between which the picture lies or, if it's mirrored, one half of it and the other.
struct Lines {
    // From 10 with a length of 40 and uv from 0 to 1, the lines are 10 and 50 with uv 0 and 1.
    // Mirrored, they are 10, 30 and 50 with uv 0, 1 and 0.
    Lines(float from, float length, bool isMirrored, float uv, float uvLength)
        : lines{{{from, uv}, {from + length, uv + uvLength}, {from + length, uv}}}, count(isMirrored ? 3 : 2)
    {
        if (isMirrored)
            lines[1].place = from + length / 2;
    }
    // The span points into this object, which must therefore live until the quads are built.
    operator std::span<const UIQuads::Line>() const { return {lines.data(), count}; }

    std::array<UIQuads::Line, 3> lines;
    std::size_t count;
};

/// The mesh of a tight sprite, whose points count from the lower left corner.
const UIQuads& BuildTight(const SpriteUVs& sprite, const Rect& rect)
{
    static UIQuads mesh;
    mesh.vertices.clear();
    mesh.places.clear();
    for (const Vector3 vertex : sprite.vertices) {
        // Points are in hundredths of the sprite: (50, 25) becomes the part (0.5, 0.25). Its place
        // counts from the top and is (0.5, 0.75).
        const Vector3 part = vertex / 100;
        mesh.vertices.push_back({rect.x + rect.width * part.x, rect.height * part.y - rect.GetTop(), part.z});
        mesh.places.push_back({part.x, 1 - part.y});
    }
    mesh.uvs = sprite.uvs;
    mesh.triangles = sprite.indices;
    return mesh;
}

} // namespace

std::optional<UIPicture> UIPicture::FromMaterial(Material* material, Texture* texture)
{
    static const SpriteInfo info;
    if (!texture)
        texture = material ? material->GetTexture("_MainTex") : nullptr;
    if (!material || !texture)
        return std::nullopt;
    return UIPicture{material, texture, {float(texture->GetWidth()), float(texture->GetHeight())}, &info, &wholeTexture};
}

std::optional<UIPicture> UIPicture::FromSprite(UIAtlas* atlas, std::string_view name)
{
    // Each step needs the one before, so an unknown name ends the search before the atlas is asked
    // for its material.
    const int index = atlas ? atlas->GetSpriteIndex(name) : -1;
    const SpriteInfo* info = index < 0 ? nullptr : atlas->GetSpriteInfo(index);
    const SpriteUVs* uvs = index < 0 ? nullptr : atlas->GetSpriteUVs(index);
    Material* material = info && uvs ? atlas->GetActiveMaterial(true) : nullptr;
    Texture* texture = material ? atlas->GetActiveTexture() : nullptr;
    if (!texture)
        return std::nullopt;
    return UIPicture{material, texture, atlas->GetSizeInPixels(*info, *uvs), info, uvs, atlas};
}

std::optional<UIPicture> UIPicture::FromStyle(const UIElement& element, std::string_view name)
{
    static Global<Ref<Material>> plain; // Styles have no material of their own.
    UISkin::UIStyle* style = UISkin::FindStyle(element, name);
    Texture* texture = style ? style->loadedTexture.Get() : nullptr;
    if (!texture)
        return std::nullopt;
    // Made when first needed and shared by all styles, whose textures travel beside it in the
    // picture.
    if (!*plain)
        plain = &World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent"));
    const SpriteInfo& info = style->DescribeSprite();
    // A mirrored texture holds one half of the picture, so 64 pixels across count as 128. With a
    // scalar of 1 and 2 pixels per unit, the size is then 64.
    const Size size{float(texture->GetWidth()) * (info.mirrorHorizontally ? 2 : 1),
                    float(texture->GetHeight()) * (info.mirrorVertically ? 2 : 1)};
    return UIPicture{*plain, texture, size * (UIManager::GetDefinitionScalar() / style->pixelsPerUnit), &info, &wholeTexture};
}

const UIQuads& UIPicture::Build(UIElement& element, UIClipper::ClipStatus status, const Rect& rect, Vector2 uvOffset, Vector2 uvScale) const
{
    // The sprite's own mesh is neither cut, skewed nor shifted here, so any of these leads to
    // plain quads instead.
    const bool isWhole = uvOffset == Vector2::zero && uvScale == Vector2::one && element.GetSkew() == Vector2::zero;
    if (info->spriteType == SpriteType::Tight && !uvs->vertices.empty() && status == UIClipper::ClipStatus::None && isWhole)
        return BuildTight(*uvs, rect);
    const float width = uvs->GetWidth();
    const float height = uvs->GetHeight();
    // Offset and scale are parts of the sprite's own area: with left 0.25, width 0.5 and both at
    // 0.5, uv starts at 0.5 and runs for 0.25.
    const Lines columns(rect.x, rect.width, info->mirrorHorizontally, uvs->left + width * uvOffset.x, width * uvScale.x);
    const Lines rows(rect.y, rect.height, info->mirrorVertically, uvs->top + height * uvOffset.y, height * uvScale.y);
    return UIQuads::Build(element, status, columns, rows);
}
