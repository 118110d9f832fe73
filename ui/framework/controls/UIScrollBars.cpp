// What a scroll viewer draws itself: its bars or, for a stack of pages, a dot for each.

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Texture.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/render/UIBorderDrawer.h"
#include "ui/render/UIPicture.h"

namespace
{

/// Elements have colours at half strength.
constexpr float strength = 0.5f;

// A missing sprite takes no room.
Size MeasureSprite(UIAtlas* atlas, std::string_view name)
{
    const auto picture = UIPicture::FromSprite(atlas, name);
    return picture ? picture->size : Size{};
}

} // namespace

void UIScrollViewer::RecalculateScrollBarSizes()
{
    // The thicker of the two sprites counts. MeasureOverride takes the result from the space of
    // the content, so this has to run before it measures.
    verticalScrollBarWidth = std::max(MeasureSprite(atlas, verticalBackground).width, MeasureSprite(atlas, verticalSlider).width);
    horizontalScrollBarHeight = std::max(MeasureSprite(atlas, horizontalBackground).height, MeasureSprite(atlas, horizontalSlider).height);
}

bool UIScrollViewer::HasPages() const
{
    const auto* panel = CastTo<UIStackPanel>(child[0]);
    return panel && panel->GetPaginate();
}

bool UIScrollViewer::HasMesh() const
{
    return atlas && child[0] && (showsHorizontalBar || showsVerticalBar || HasPages());
}

// Draws either dots or bars; for pages the bars are left out even if they're switched on. With
// nothing to show, the drawing is ended, so that no earlier one remains.
void UIScrollViewer::BuildMesh(UIClipper::ClipStatus status)
{
    if (!HasMesh() || !drawing.CanBeSeen(status)) {
        drawing.End();
        return;
    }
    Mesh& mesh = drawing.Begin();
    drawing.ShowMaterial({.source = atlas->GetActiveMaterial(true), .texture = atlas->GetActiveTexture()});
    if (HasPages()) {
        DrawPageIndicator(status, mesh);
        return;
    }
    // Kept between calls and shared by all viewers, hence the Clear.
    static UIQuads quads;
    quads.Clear();
    if (showsHorizontalBar)
        AppendBar(false, status, quads);
    if (showsVerticalBar)
        AppendBar(true, status, quads);
    quads.Write(mesh, Color::white * strength);
}

// Computes distances along the bar from the upper left corner; append makes a rectangle at the
// right, top or bottom edge of them and shifts it, as the mesh counts from the pivot. The
// background is appended before the slider.
void UIScrollViewer::AppendBar(bool isVertical, UIClipper::ClipStatus status, UIQuads& quads)
{
    const Size size = GetRenderSize();
    const Vector2 origin{GetPivot().x * size.width, GetPivot().y * size.height};
    const bool isAtTop = horizontalScrollBarLocation == ScrollBarLocationType::Top;
    const auto append = [&](const UIPicture& picture, const RectOffset& border, float start, float length) {
        const Rect outer = isVertical ? Rect{size.width - picture.size.width, start, picture.size.width, length}
                                      : Rect{start, isAtTop ? 0 : size.height - picture.size.height, length, picture.size.height};
        const UIBorderDrawer drawer{.outer = {outer.x - origin.x, outer.y - origin.y, outer.width, outer.height},
                                    .border = border,
                                    .fill = true,
                                    .color = {},
                                    .sprite = *picture.info,
                                    .uvs = *picture.uvs};
        quads.Append(drawer.Build(*this, status));
    };

    const float room = isVertical ? viewportSize.height : viewportSize.width;
    const float backgroundAdjust = isVertical ? verticalBackgroundAdjust : horizontalBackgroundAdjust;
    RectOffset ends; // Of the background, where the slider doesn't go.
    if (const auto background = UIPicture::FromSprite(atlas, isVertical ? verticalBackground : horizontalBackground)) {
        ends = atlas->GetBorderSizeInPixels(*background->info, *background->uvs);
        append(*background, ends, backgroundAdjust, room - 2 * backgroundAdjust);
    }
    // Content smaller than the window counts as just as large, so the slider fills its way and
    // gets no longer.
    const float content = std::max(room, isVertical ? extentSize.height : extentSize.width);
    const auto slider = UIPicture::FromSprite(atlas, isVertical ? verticalSlider : horizontalSlider);
    if (!slider || content <= 0)
        return;
    const float sliderAdjust = isVertical ? verticalSliderAdjust : horizontalSliderAdjust;
    // The background's adjustment shortens the track at both ends, the slider's lengthens it. With
    // a room of 200, ends of 10 and no adjustments, the way is 180 and starts at 10; content of
    // 400 gives a length of 90, and half scrolled the slider starts at 55.
    const float way = room - float(isVertical ? ends.GetVertical() : ends.GetHorizontal()) + 2 * (sliderAdjust - backgroundAdjust);
    const float start = backgroundAdjust + float(isVertical ? ends.top : ends.left) - sliderAdjust;
    const RectOffset border = atlas->GetBorderSizeInPixels(*slider->info, *slider->uvs);
    const auto shortest = float(isVertical ? border.GetVertical() : border.GetHorizontal());
    // It gets no shorter than its two borders together.
    const float length = std::max(room / content * way, shortest);
    const float hidden = content - room;
    // Scrolling down makes y negative. The clamp keeps the slider on its track while the content
    // is pulled beyond its ends.
    const float part = hidden > 0 ? std::clamp((isVertical ? -scrollPosition.y : scrollPosition.x) / hidden, 0.f, 1.f) : 0;
    append(*slider, border, start + part * (way - length), length);
}

void UIScrollViewer::DrawPageIndicator(UIClipper::ClipStatus status, Mesh& mesh)
{
    static UIQuads quads;
    static std::vector<Color> colors;
    quads.Clear();
    colors.clear();
    const auto picture = UIPicture::FromSprite(atlas, pageIndicator);
    const int count = int(child[0]->GetChildren().size());
    const bool isVertical = CastTo<UIStackPanel>(child[0])->GetOrientation() == UIStackPanel::OrientationType::Vertical;
    const float length = isVertical ? extentSize.height : extentSize.width;
    // A fraction of pages, taken from where the content is going and not from where it is: 300 in
    // an extent of 900 with three pages is page 1.
    const float page = length > 0 ? (isVertical ? -targetPos.y : targetPos.x) / length * float(count) : 0;
    const Size size = GetRenderSize();
    const float bottom = (1 - GetPivot().y) * size.height - UIUtility::AdjustForDefinition(pageIndicatorAdjust);
    for (int i = 0; picture && i < count; ++i) {
        const auto [width, height] = picture->size;
        // Dots stand two widths apart and are centred: of three, the left edges are -2.5, -0.5 and
        // 1.5 widths from the middle.
        const float left = (0.5f - GetPivot().x) * size.width + width * (2 * float(i) - float(count) + 0.5f);
        quads.Append(picture->Build(*this, status, {left, bottom - height, width, height}));
        // At page 0.25 the first dot has an alpha of 0.875 and the second 0.625, before the
        // strength; from a whole page away it's 0.5.
        const float distance = std::min(std::abs(float(i) - page), 1.f);
        // Only vertices just added get this colour, so the counts match even if clipping left
        // none.
        colors.resize(quads.vertices.size(), Color{1, 1, 1, 1 - distance / 2} * strength);
    }
    for (Vector3& vertex : quads.vertices)
        vertex.z = -20; // Before the pages.
    quads.Write(mesh, {});
    mesh.SetColors(colors);
}
