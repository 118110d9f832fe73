/*
 * Checks where ShelfPacker puts rectangles and that they never overlap. One test follows a few
 * placements by their exact coordinates, the other marks the pixels of many random ones.
 */
#include "ui/render/text/ShelfPacker.h"

#include <random>

using Place = ShelfPacker::Place;

TEST(ShelfPackerTest, LowOnesStandBelowTallOnesHangAbove)
{
    // The limit of 40 parts low from tall: heights of 20 start at the bottom, while one of 50
    // hangs from the top at 2048 - 50 = 1998.
    ShelfPacker packer(512, 2048, 40);
    EXPECT_EQ(packer.Pack(10, 20), (Place{0, 0}));
    EXPECT_EQ(packer.Pack(10, 50), (Place{0, 1998}));
    EXPECT_EQ(packer.Pack(10, 20), (Place{10, 0}));
    // The first shelf is filled up to 20, and 20 + 495 is more than 512. It stays open, though,
    // and takes the next narrow one.
    EXPECT_EQ(packer.Pack(495, 30), (Place{0, 20})) << "the next shelf";
    EXPECT_EQ(packer.Pack(20, 20), (Place{20, 0})) << "the end of the first one";
    EXPECT_FALSE(packer.Pack(512, 10)) << "too wide";
}

/// Whatever comes, no two rectangles share a pixel.
TEST(ShelfPackerTest, RectanglesNeverOverlap)
{
    constexpr int width = 200, height = 300;
    ShelfPacker packer(width, height, 20);
    std::vector<bool> taken(width * height);
    // A fixed seed gives the same rectangles in each run, so a failing number can be found again.
    std::minstd_rand random(7);
    int placed = 0;
    for (int i = 0; i < 1000; ++i) {
        // Heights from 1 to 45 lie on both sides of the limit of 20, so shelves grow from both
        // ends towards each other.
        const int w = 1 + int(random() % 40), h = 1 + int(random() % 45);
        const auto place = packer.Pack(w, h);
        if (!place)
            continue;
        ++placed;
        ASSERT_TRUE(place->x >= 0 && place->y >= 0 && place->x + w <= width && place->y + h <= height);
        for (int y = place->y; y < place->y + h; ++y) {
            for (int x = place->x; x < place->x + w; ++x) {
                ASSERT_FALSE(taken[y * width + x]) << "rectangle " << i;
                taken[y * width + x] = true;
            }
        }
    }
    // Refused rectangles are skipped above, so a packer that refused nearly everything would
    // otherwise pass.
    EXPECT_GT(placed, 80);
}
