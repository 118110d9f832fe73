// UITextMeshEffects.h: components that change the finished mesh of the text element beside them. The text isn't laid out again for them.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"
#include "ui/framework/element/UIElement.h"

/// Lets a text fade out towards the left and right edge of another element, through which it scrolls.
class UITextRectFade final : public Component
{
    REFLECTED_OBJECT(UITextRectFade)

public:
    Ref<UIElement> BoundsElement;
    float FadeWidthLeft = 0.1f; ///< parts of the element's width
    float FadeWidthRight = 0.1f;

    /// After the roots, which make the mesh.
    void EachFrameLate() override;
};

/// Lets the letters come one after the other, each growing to its width or height, and go again in the same way, without end.
class UITextBlockMorpher final : public Component
{
    REFLECTED_OBJECT(UITextBlockMorpher)

public:
    enum class MorphType : std::int32_t {
        growRight,  ///< each letter is uncovered from its left edge
        slideRight, ///< its right part comes first
        slideDown
    };
    MorphType type = MorphType::slideRight;
    float speed = 2;             ///< letters that one could show within a second
    float morphFrequency = 0.1f; ///< from one letter to the next, in the time that a letter takes
    bool dir = true;             ///< whether they are coming

    void EachFrameLate() override;

private:
    /// What the text made. The mesh shows something else.
    std::vector<Vector3> originalVertices;
    std::vector<Vector2> originalUV;
    std::vector<Vector3> shownVertices;
    float timer = 0;
};
