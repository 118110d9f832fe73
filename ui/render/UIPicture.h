// UIPicture.h: what an image, or a picture within a text, shows.
#pragma once

#include <string_view>

#include "ui/framework/element/Size.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIQuads.h"

/// A sprite, a style of a skin, or the whole texture of a material. Valid until sprites are added to the atlas or deleted, or the skin is
/// released.
struct UIPicture {
    /// Without a material and a texture there is none. The material's own texture counts if no other one is shown with it.
    static std::optional<UIPicture> FromMaterial(Material* material, Texture* texture = nullptr);
    /// Loads the atlas's material if necessary.
    static std::optional<UIPicture> FromSprite(UIAtlas* atlas, std::string_view name);
    /// Of the skin of the element's root.
    static std::optional<UIPicture> FromStyle(const UIElement& element, std::string_view name);

    /// Lays the picture over a rectangle, which counts from the element's pivot, y downwards. Offset and scale say which part of the
    /// picture it shows. The result is valid until the next call.
    const UIQuads& Build(UIElement& element, UIClipper::ClipStatus status, const Rect& rect, Vector2 uvOffset = {},
                         Vector2 uvScale = Vector2::one) const;

    Material* material;
    Texture* texture;
    Size size; ///< in pixels
    const SpriteInfo* info;
    const SpriteUVs* uvs;
    UIAtlas* atlas = nullptr; ///< only of sprites
};
