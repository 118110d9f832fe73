// UISkin.h: looks that layouts name, so that they can change without new templates.
#pragma once

#include "ui/render/UIAtlas.h"

class UIElement;

/// A set of styles from a data file. UIManager knows skins by name, and each UIRoot names the one that its elements are drawn with.
class UISkin
{
    REFLECTED(UISkin)

public:
    /// A picture whose corners keep their size when it's stretched.
    struct UIStyle {
        REFLECTED(UIStyle)

        std::string name;
        std::string texture;             ///< a file in the skin's content. Those that end in ".png" or ".jpg" come in twice the size for HD
        RectOffset border;               ///< what keeps its size, in layout units
        bool mirrorHorizontally = false; ///< the texture holds the left half
        bool mirrorVertically = false;   ///< the texture holds the upper half

        /// Null until whoever downloads it sets it, with how many of its pixels a layout unit has. The picture stays when the definition of
        /// the interface changes.
        TRANSIENT Ref<Texture> loadedTexture;
        TRANSIENT float pixelsPerUnit = 1;

        /// How the texture is drawn. Valid as long as the style.
        const SpriteInfo& DescribeSprite();

    private:
        TRANSIENT SpriteInfo sprite;
    };

    UISkin() = default;
    explicit UISkin(std::string name) : name(std::move(name)) {}

    /// The folder of the data files that hold skins.
    static constexpr std::string_view GetServerSkinPath() { return "Common/UI/Skins"; }

    /// By what the style's texture is known to whoever downloads it; empty if style, skin or content have no name.
    std::string ContentID(const UIStyle& style) const;
    /// Also of the skins that this one is derived from; null if none has it.
    UIStyle* GetStyle(std::string_view styleName);
    /// Of the skin with which the element is drawn.
    static UIStyle* FindStyle(const UIElement& element, std::string_view styleName);

    std::string name;
    std::string content = "Server/data/Common"; ///< where the server has the textures
    std::string derivedFrom;                    ///< the name of another skin, or empty
    std::vector<UIStyle> styles;
    TRANSIENT int refCount = 0; ///< for UIManager: how often it was registered
};
