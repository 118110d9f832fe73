#include <gtest/gtest.h>

#include "flow/menus/MenuModeType.h"

namespace
{

/// From here on tests register screens of their own in place of the game's, and nobody takes that for a mistake.
class ScreensOfTests : public testing::Environment
{
    void SetUp() override { MenuModeType::GetAll(); }
};
const testing::Environment* const environment = testing::AddGlobalTestEnvironment(new ScreensOfTests);

} // namespace
