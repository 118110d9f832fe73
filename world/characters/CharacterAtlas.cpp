/*
 * Finds patterns and colour lists by name, and turns a pattern's pixels into fractions of the
 * material's main texture. Both lookups share FindLast and may give null, so test a pattern before
 * passing it to GetOffsetScale.
 */
#include "world/characters/CharacterAtlas.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"

namespace
{

template<class T>
const T* FindLast(const std::vector<T>& list, std::string_view name)
{
    // Searched from the back, so the later of two equal names wins. An empty name finds nothing,
    // even if an entry has none.
    const auto found = std::find_if(list.rbegin(), list.rend(), [=](const T& each) { return !name.empty() && each.name == name; });
    return found == list.rend() ? nullptr : &*found;
}

} // namespace

const CharacterAtlas::SpriteInfo* CharacterAtlas::GetNamedSpriteInfo(std::string_view name) const
{
    return FindLast(sprites, name);
}

const std::vector<Color>* CharacterAtlas::GetNamedColorList(std::string_view name) const
{
    const ColorListInfo* found = FindLast(colorLists, name);
    return found ? &found->colorList : nullptr;
}

Vector4 CharacterAtlas::GetOffsetScale(const SpriteInfo& info) const
{
    const Texture* texture = characterMaterial ? characterMaterial->GetTexture("_MainTex") : nullptr;
    if (!texture)
        return {};
    // Divided as floats, for whole numbers would give 0: a left edge of 64 in a width of 256 is
    // 0.25.
    const auto width = static_cast<float>(texture->GetWidth()), height = static_cast<float>(texture->GetHeight());
    return {static_cast<float>(info.left) / width, static_cast<float>(info.top) / height, static_cast<float>(info.width) / width,
            static_cast<float>(info.height) / height};
}

#include "world/characters/CharacterAtlas.described.h"
