/*
 * Lays lines across and down a rectangle, each with its texture coordinate, and lets UIQuads turn
 * the grid into quads. A Frame works out both directions alike, as two Sides, from the drawer's
 * settings and the scale of a 3D root. Build hands their lines on; Draw writes the quads into a
 * mesh and, if asked, folds the places of the vertices into second coordinates. The quads last
 * only until the next Build, so Draw uses them up at once.
 */
#include "ui/render/UIBorderDrawer.h"

#include "engine/graphics/Mesh.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIQuads.h"

namespace
{

/// The frame in one direction.
struct Side {
    float start, length;
    float firstBorder, lastBorder;
    float firstUV, lastUV;
    float firstPart, lastPart; ///< of the whole sprite, which the borders take
    bool mirrored;

    // Halfway between the inner edges, measured from start: with a length of 100 and borders of 10
    // and 30 they lie at 10 and 70, and this gives 40.
    float GetMiddle() const { return (length + firstBorder - lastBorder) / 2; }

    /// The outer edges, the inner ones and, if it's mirrored, the middle.
    std::span<const UIQuads::Line> MakeLines(std::array<UIQuads::Line, 5>& lines) const
    {
        const float end = start + length;
        const float span = lastUV - firstUV;
        if (!mirrored) {
            lines = {{{start, firstUV},
                      {start + firstBorder, firstUV + firstPart * span},
                      {end - lastBorder, lastUV - lastPart * span},
                      {end, lastUV}}};
            return std::span(lines).first(4);
        }
        // firstPart is a share of the whole sprite, so it counts twice here: 0.125 of the sprite
        // is 0.25 of the span.
        const float innerUV = firstUV + 2 * firstPart * span; // The texture only has one half.
        lines = {
            {{start, firstUV}, {start + firstBorder, innerUV}, {start + GetMiddle(), lastUV}, {end - lastBorder, innerUV}, {end, firstUV}}};
        return lines;
    }

    /// From 0 to 1 and, if it's mirrored, back.
    float Fold(float place) const
    {
        // As a share of the length, which must not be 0. With a middle at 0.4, the places 0.2 and
        // 0.7 both become 0.5.
        const float middle = GetMiddle() / length;
        return !mirrored ? place : place < middle ? place / middle : (1 - place) / (1 - middle);
    }
};

struct Frame {
    Frame(const UIBorderDrawer& drawer, const UIElement& element)
    {
        // These names stand for UIBorderDrawer's members in their order, so a member that is added
        // or moved there has to be followed here.
        const auto& [outer, border, fill, color, sprite, uvs, generateUV2] = drawer;
        const UIRoot* root = element.GetRoot();
        const float scale = root && root->GetIs3DUI() ? root->GetZIndexScale() : 1;
        across = {outer.x,   outer.width,       scale * float(border.left), scale * float(border.right), uvs.left,
                  uvs.right, sprite.borderLeft, sprite.borderRight,         sprite.mirrorHorizontally};
        down = {outer.y,    outer.height,     scale * float(border.top), scale * float(border.bottom), uvs.top,
                uvs.bottom, sprite.borderTop, sprite.borderBottom,       sprite.mirrorVertically};
    }

    Side across, down;
};

} // namespace

const UIQuads& UIBorderDrawer::Build(UIElement& element, UIClipper::ClipStatus status) const
{
    if (outer.width <= 0 || outer.height <= 0)
        return UIQuads::Build(element, status, {}, {});
    const Frame frame(*this, element);
    std::array<UIQuads::Line, 5> columns;
    std::array<UIQuads::Line, 5> rows;
    return UIQuads::Build(element, status, frame.across.MakeLines(columns), frame.down.MakeLines(rows), !fill);
}

void UIBorderDrawer::Draw(UIElement& element, UIClipper::ClipStatus status, Mesh& mesh) const
{
    const UIQuads& quads = Build(element, status);
    quads.Write(mesh, color);
    if (!generateUV2)
        return;
    const Frame frame(*this, element);
    // Kept between calls to reuse its memory, hence cleared first.
    static std::vector<Vector2> uvs2;
    uvs2.clear();
    for (const Vector2 place : quads.places)
        uvs2.push_back({frame.across.Fold(place.x), frame.down.Fold(place.y)});
    mesh.SetUvs2(uvs2);
}
