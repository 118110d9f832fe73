/*
 * Checks how StarBarLayout::Make() turns rewards and an amount into spaces and a filled part, for
 * three layout types. Each case is a row of a table: MakeRewards() builds its input, and
 * Describe() writes the result as one line of text to compare, so a further case needs only a
 * further row.
 */
#include <gtest/gtest.h>

#include "frontend/cards/StarBarRewards.h"

namespace
{

using enum StarBarManager::LayoutType;

StarBarManager::Rewards MakeRewards(const std::vector<std::int32_t>& stars)
{
    StarBarManager::Rewards rewards;
    // The index is the size before the push, so rewards are numbered from 0 in the order given.
    for (const std::int32_t each : stars)
        rewards.push_back({.index = std::int32_t(rewards.size()), .stars = each});
    return rewards;
}

/// "1:5 1:10 | 1.5/0.5": before each reward the space, after the line what is filled, and the rest.
std::string Describe(const StarBarLayout& layout)
{
    std::string text;
    for (const StarBarLayout::Place& place : layout.places)
        text += fmt::format("{}:{} ", place.space, place.reward.stars);
    return text + (layout.spaceAfter > 0 ? fmt::format("{} ", layout.spaceAfter) : "") + fmt::format("| {}/{}", layout.filled, layout.rest);
}

TEST(StarBarLayoutTest, RewardsStandByTheirAmountsOrSideBySide)
{
    const std::vector<std::int32_t> ten{1, 2, 3, 4, 5, 6, 7, 8, 9, 10};
    struct Case {
        StarBarManager::LayoutType type;
        std::vector<std::int32_t> stars;
        float amount;
        std::int64_t total = -1;
        StarBarLayout::Page page = {};
        float atLeast = 0;
        const char* expected;
    };
    // Proportional spaces are differences: 10, 30 - 10 = 20, then 40 - 30 = 10, while 50 lies past
    // the total. Uniform fills by steps: 15 is halfway from 10 to 20, so 2.5 of 3. A later page
    // begins with the reward before it, at space 0. With 9 stars the page moves back to 7 to 10 to
    // stay full, so 9 - 6 = 3 are filled.
    for (const Case& each : {
             Case{.type = Proportional, .stars = {10, 30, 50}, .amount = 12, .total = 40, .expected = "10:10 20:30 10 | 12/28"},
             Case{.type = Proportional, .stars = {10}, .amount = 25, .total = 20, .expected = "10:10 10 | 25/0"},
             Case{.type = Proportional, .stars = {10}, .amount = 5, .expected = "| 5/0"},
             Case{.type = Uniform, .stars = {5, 10, 20}, .amount = 15, .expected = "1:5 1:10 1:20 | 2.5/0.5"},
             Case{.type = Uniform, .stars = {5, 10, 20}, .amount = 25, .expected = "1:5 1:10 1:20 | 3/0"},
             Case{.type = Uniform, .stars = {5, 10}, .amount = 0, .atLeast = 0.25f, .expected = "1:5 1:10 | 0.25/1.75"},
             Case{.type = PagedUniform, .stars = ten, .amount = 4, .page = {.rewards = 4}, .expected = "0:4 1:5 1:6 1:7 1:8 | 0/4"},
             Case{.type = PagedUniform, .stars = ten, .amount = 9, .page = {.rewards = 4}, .expected = "0:6 1:7 1:8 1:9 1:10 | 3/1"},
             Case{.type = PagedUniform, .stars = ten, .amount = 6, .page = {4, 0}, .expected = "1:1 1:2 1:3 1:4 | 4/0"},
             Case{.type = PagedUniform, .stars = ten, .amount = 2, .page = {4, 1}, .expected = "0:4 1:5 1:6 1:7 1:8 | 0/4"},
             Case{.type = PagedUniform, .stars = {1, 3}, .amount = 2, .page = {.rewards = 4}, .expected = "1:1 1:3 | 1.5/0.5"},
         })
        EXPECT_EQ(Describe(StarBarLayout::Make(each.type, MakeRewards(each.stars), each.amount, each.total, each.atLeast, each.page)),
                  each.expected);
}

} // namespace
