/*
 * Packs rectangles onto two open shelves, a low one that grows up from 0 and a tall one that grows
 * down from the height. Pack fills the open shelf of its side; a full shelf is closed, and the
 * room behind its last rectangle is kept for later ones. Places are never given back.
 */
#include "ui/render/text/ShelfPacker.h"

namespace
{

/// Less than that is not worth remembering.
constexpr int narrowest = 8;

} // namespace

ShelfPacker::ShelfPacker(int width, int height, int splitHeight) : width(width), height(height), splitHeight(splitHeight)
{
    shelves[1].base = height;
}

std::optional<ShelfPacker::Place> ShelfPacker::Pack(int rectWidth, int rectHeight)
{
    if (IsTooLarge(rectWidth, rectHeight))
        return std::nullopt;
    const int side = rectHeight > splitHeight;
    Shelf& shelf = shelves[side];
    // One column stays free at the right: with width 100, a shelf at 60 has no room for 40.
    if (shelf.x + rectWidth >= width) {
        if (const auto place = PackAtShelfEnd(rectWidth, rectHeight, true))
            return place;
        CloseShelf(side);
    }
    const int lowTop = shelves[0].base + (side == 0 ? rectHeight : shelves[0].tallest);
    const int tallBottom = shelves[1].base - (side == 1 ? rectHeight : shelves[1].tallest);
    // The two stacks would meet, so only the ends of closed shelves are left.
    if (lowTop >= tallBottom)
        return PackAtShelfEnd(rectWidth, rectHeight, false);
    const Place place{shelf.x, side == 0 ? shelf.base : shelf.base - rectHeight};
    shelf.x += rectWidth;
    shelf.tallest = std::max(shelf.tallest, rectHeight);
    return place;
}

std::optional<ShelfPacker::Place> ShelfPacker::PackAtShelfEnd(int rectWidth, int rectHeight, bool dropsNarrow)
{
    const auto fits = [&](const ShelfEnd& end) { return end.height >= rectHeight && end.x + rectWidth < width; };
    const auto end = std::ranges::find_if(ends, fits);
    if (end == ends.end())
        return std::nullopt;
    // Copied first, because the entry may be overwritten below.
    const Place place{end->x, end->y};
    end->x += rectWidth;
    if (dropsNarrow && end->x + narrowest > width) {
        *end = ends.back();
        ends.pop_back();
    }
    return place;
}

void ShelfPacker::CloseShelf(int side)
{
    Shelf& shelf = shelves[side];
    if (shelf.x > narrowest)
        ends.push_back({shelf.x, side == 0 ? shelf.base : shelf.base - shelf.tallest, shelf.tallest});
    shelf.base += side == 0 ? shelf.tallest : -shelf.tallest;
    shelf.x = 0;
    shelf.tallest = 0;
}
