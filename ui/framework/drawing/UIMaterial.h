// UIMaterial.h: what elements are drawn with. All that draw alike share a material, so that they are drawn in one call.
#pragma once

#include <array>
#include <memory>

#include "engine/Math.h"

class Material;
class Object;
class Texture;

/// How a picture is laid over what is already there.
KNOWN_AS("UIImage+BlendModeType")
enum class UIBlendModeType : std::uint8_t { Transparent, Additive, Subtractive, SoftAdditive, Multiply, Multiplyx2, PreMultiplied };

/// An element's share in a material, which ends with its last user.
class UIMaterial
{
public:
    /// Who wants the same in all of this gets the same material.
    struct Look {
        Object* source = nullptr;   ///< a Material, which is copied, or a Shader
        Texture* texture = nullptr; ///< without one, the source's own is shown
        int batchingGroup = 0;      ///< those below 0 share with nobody
        Color tint = Color::white;
        std::optional<UIBlendModeType> blendMode = {}; ///< without one it's the source's
        std::optional<Vector2> textureScale = {};      ///< how often the texture is repeated; without one it's the source's
        /// Stand for what the element then sets on the material by itself: the pool only compares them.
        std::array<Color, 2> otherColors = {};
        int variant = 0;
    };

    /// The material with that source, texture and tint, or null without a source. It stays the same object while only this element uses
    /// it, and source and group don't change.
    Material* Take(const Look& look);
    /// Whether it has that material already.
    bool Has(const Look& look) const;
    void Release() { entry = nullptr; }
    /// Null if there is none.
    Material* Get() const;

private:
    struct Entry;

    std::shared_ptr<Entry> entry;
};

/// For messages: "0xFF8000FF" is an orange.
std::string ColourToString(Color colour);
