// ShelfPacker.h: finds places for many small rectangles in a large one.
#pragma once

#include <array>
#include <optional>
#include <vector>

/// Low rectangles stand on shelves that are stacked upwards from the bottom, tall ones on shelves that hang down from the top.
class ShelfPacker
{
public:
    struct Place {
        int x = 0;
        int y = 0; ///< of the lower edge

        bool operator==(const Place&) const = default;
    };

    ShelfPacker() = default;
    /// Rectangles higher than that are tall.
    ShelfPacker(int width, int height, int splitHeight);

    /// Whether it has no place even while nothing else is there.
    bool IsTooLarge(int rectWidth, int rectHeight) const { return rectWidth >= width || rectHeight >= height; }
    /// Nothing if it is full, or the rectangle too large.
    std::optional<Place> Pack(int rectWidth, int rectHeight);

private:
    /// The one that is being filled.
    struct Shelf {
        int x = 0;       ///< the first free column
        int base = 0;    ///< the edge on which its rectangles stand, or from which they hang
        int tallest = 0; ///< of its rectangles
    };
    /// What is free behind the last rectangle of an earlier shelf.
    struct ShelfEnd {
        int x;
        int y;
        int height;
    };

    std::optional<Place> PackAtShelfEnd(int rectWidth, int rectHeight, bool dropsNarrow);
    void CloseShelf(int side);

    int width = 0;
    int height = 0;
    int splitHeight = 0;
    std::array<Shelf, 2> shelves; ///< of low and of tall rectangles
    std::vector<ShelfEnd> ends;
};
