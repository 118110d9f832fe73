/*
 * Tests how an emblem is packed into one number and unpacked again, and how it's kept within the
 * tables of colours and signs in the consts, which the test replaces as it goes.
 */
#include "frontend/cartels/CartelEmblem.h"
#include "engine/World.h"
#include "tuning/MetaConsts.h"

#include <gtest/gtest.h>

TEST(CartelEmblemTest, FitsTheTablesOfToday)
{
    World::Reset();
    MetaConsts& consts = *MetaConstsManager::metaConsts;
    EXPECT_TRUE(CartelEmblem::GetColours().empty());
    EXPECT_EQ(CartelEmblem(206703681).GetCodex(), 0);

    consts.cartelIconColours = std::vector<std::string>(32, "FF0000");
    consts.cartelIconBackgroundCount = consts.cartelIconForegroundCount = 12;
    // Each part takes five bits, the base colour the lowest: 1 + (2 << 5) + (3 << 10) + (4 << 15)
    // + (5 << 20) + (6 << 25) = 206703681.
    const CartelEmblem emblem(206703681);
    EXPECT_EQ((std::array{emblem.baseColour, emblem.patternColour, emblem.signColour, emblem.frameColour, emblem.pattern, emblem.sign}),
              (std::array{1, 2, 3, 4, 5, 6}));
    EXPECT_EQ(emblem.GetCodex(), 206703681);
    CartelEmblem wrong;
    wrong.baseColour = -3;
    wrong.sign = 99;
    // With 12 signs, 99 becomes 11, the last one, and -3 becomes 0.
    EXPECT_EQ(wrong.GetCodex(), 11 << 25);

    consts.cartelIconColours = {"f00", "#FF0000", ""};
    // Too few digits are read as a number, so f00 is 000f00. What can't be read becomes magenta.
    const std::vector<Color> colours{{0, 15.f / 255, 0, 1}, {1, 0, 1, 1}, {1, 0, 1, 1}};
    EXPECT_EQ(CartelEmblem::GetColours(), colours) << "They have come anew.";
    EXPECT_EQ(CartelEmblem(CartelEmblem::emptyIconCodex).frameColour, 2) << "It's beyond the table.";
    EXPECT_EQ(CartelEmblem(-1).GetCodex() >> 30, 0);
}
