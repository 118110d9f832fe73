#include <fmt/format.h>
#include <gtest/gtest.h>

#include "cards/StarBarManager.h"
#include "engine/Json.h"
#include "ui/text/TextManager.h"

namespace
{

/// What a player tells his cartel of a reward shows the reward's card, in each language that has these texts.
TEST(CartelNewsTextsTest, RewardsComeWithTheirCard)
{
    constexpr std::string_view card = "<CardFID:0>";

    for (const char* language : {"en", "de"}) {
        const auto texts = FromJsonFile<TextManager::Texts>(fmt::format("sample/data/LocalisedText_{}.JSON", language));
        for (const auto& [key, text] : texts)
            if (key.starts_with("TX_CARTELMESSAGE_Brag_") && !key.starts_with("TX_CARTELMESSAGE_Brag_TopLeaderboard_"))
                EXPECT_TRUE(text.starts_with(card)) << language << ": " << key;
        using enum StarBarManager::Usage;
        for (const auto usage : {Missions, MissionsMap, Friends, KillCount, RaidBoss, HiddenTarget, PointsTarget}) {
            const std::string key(StarBarManager::GetBragText(usage));
            EXPECT_TRUE(texts.TryGet(key)) << language << ": " << key;
        }
    }
}

} // namespace
