// CharacterAtlas.h: the patterns and colours of which figures get theirs by lot.
//
//     {"class": "CharacterAtlas", "characterMaterial": "materials/figures/Villager.json",
//      "sprites": [{"name": "plain", "width": 64, "height": 64}], "colorLists": [{"name": "cloth", "colorList": [[1, 0.8, 0.26]]}]}
#pragma once

#include <string_view>
#include <vector>

#include "engine/Math.h"
#include "engine/Object.h"

class Material;

class CharacterAtlas final : public Object
{
    REFLECTED_OBJECT(CharacterAtlas)

public:
    /// A part of the material's main texture, in pixels from its upper left corner.
    struct SpriteInfo {
        REFLECTED(SpriteInfo)

        std::string name;
        std::int32_t left = 0;
        std::int32_t top = 0;
        std::int32_t width = 128;
        std::int32_t height = 128;
    };
    struct ColorListInfo {
        REFLECTED(ColorListInfo)

        std::string name;
        std::vector<Color> colorList;
    };

    Ref<Material> characterMaterial;
    std::vector<SpriteInfo> sprites;
    std::vector<ColorListInfo> colorLists;

    // The last one of that name, or null
    const SpriteInfo* GetNamedSpriteInfo(std::string_view name) const;
    const std::vector<Color>* GetNamedColorList(std::string_view name) const;
    /// Its corner and size from 0 to 1, counted from above. All 0 if there is no texture.
    Vector4 GetOffsetScale(const SpriteInfo& info) const;
};
