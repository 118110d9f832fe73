// UIBorderDrawer.h: the mesh of a frame, whose corners keep their size while its sides and middle are stretched.
#pragma once

#include "engine/Math.h"
#include "ui/framework/view/UIClipper.h"

class Mesh;
class UIElement;
struct SpriteInfo;
struct SpriteUVs;
struct UIQuads;

/// What the frame looks like. Lengths are in scaled units.
struct UIBorderDrawer {
    Rect outer; ///< from the element's pivot, y downwards
    RectOffset border;
    bool fill = false; ///< otherwise its middle is left out
    Color color;       ///< of every vertex
    const SpriteInfo& sprite;
    const SpriteUVs& uvs;
    /// Adds second coordinates, from (0, 0) in the upper left corner to (1, 1). Where the sprite is mirrored, they are, too.
    bool generateUV2 = false;

    /// Replaces what the mesh shows.
    void Draw(UIElement& element, UIClipper::ClipStatus status, Mesh& mesh) const;
    /// For meshes that hold more than the frame. The result is valid until the next call.
    const UIQuads& Build(UIElement& element, UIClipper::ClipStatus status) const;
};
