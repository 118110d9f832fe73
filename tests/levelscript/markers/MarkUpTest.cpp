#include "levelscript/markers/MarkUp.h"

#include <gtest/gtest.h>

#include "engine/World.h"
#include "levelscript/markers/SMk_Cover.h"

namespace
{

TEST(MarkUpTest, CopyHasNoRecord)
{
    World::Reset();
    auto& marker = SceneObject::CreateTemplate("Cover 1").AddComponent<MarkUp>();
    marker.markupTypeMask = MarkUp::CoverPoint;
    marker.smkOwner = std::make_shared<SMk_Cover>();

    const MarkUp& copy = World::Instantiate(marker);
    EXPECT_EQ(copy.markupTypeMask, MarkUp::CoverPoint);
    EXPECT_EQ(copy.smkOwner, nullptr);
    EXPECT_NE(marker.smkOwner, nullptr);
}

} // namespace
