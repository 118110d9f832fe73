/*
 * Looks up styles by name and describes how their textures are stretched. A lookup starts at the
 * element's skin and follows derivedFrom from skin to skin, so a style in a derived skin hides one
 * of the same name in its base.
 */
#include "ui/render/UISkin.h"

#include "core/ScratchList.h"
#include "engine/graphics/Texture.h"
#include "ui/framework/root/UIManager.h"

const SpriteInfo& UISkin::UIStyle::DescribeSprite()
{
    sprite.mirrorHorizontally = mirrorHorizontally;
    sprite.mirrorVertically = mirrorVertically;
    if (loadedTexture) {
        // In layout units, with the mirrored half included: 100 pixels at 2 per unit are 50, or
        // 100 if mirrored, and a left border of 20 is then 0.2 of the width. Without a texture the
        // former fractions stay.
        const float width = float(loadedTexture->GetWidth()) * (mirrorHorizontally ? 2 : 1) / pixelsPerUnit;
        const float height = float(loadedTexture->GetHeight()) * (mirrorVertically ? 2 : 1) / pixelsPerUnit;
        sprite.borderLeft = float(border.left) / width;
        sprite.borderRight = float(border.right) / width;
        sprite.borderTop = float(border.top) / height;
        sprite.borderBottom = float(border.bottom) / height;
    }
    return sprite;
}

std::string UISkin::ContentID(const UIStyle& style) const
{
    return content.empty() || name.empty() || style.name.empty() ? "" : fmt::format("{}:{}:{}", content, name, style.name);
}

UISkin::UIStyle* UISkin::GetStyle(std::string_view styleName)
{
    ScratchList<const UISkin*> visited; // Skins from files may be derived from each other.
    // Holds the skin that the loop is looking at. It's released on return, so the style found
    // doesn't keep its skin alive.
    std::shared_ptr<UISkin> base;
    // Ends at a name that UIManager doesn't know or at a skin seen before: if A and B derive from
    // each other, A and B are searched once each.
    for (UISkin* skin = this; skin && std::ranges::find(visited, skin) == visited.end(); skin = base.get()) {
        const auto found = std::ranges::find(skin->styles, styleName, &UIStyle::name);
        if (found != skin->styles.end())
            return &*found;
        visited.push_back(skin);
        base = UIManager::GetSkin(skin->derivedFrom);
    }
    return nullptr;
}

UISkin::UIStyle* UISkin::FindStyle(const UIElement& element, std::string_view styleName)
{
    const auto skin = UIManager::GetSkin(element);
    return skin ? skin->GetStyle(styleName) : nullptr;
}

#include "ui/render/UISkin.described.h"
