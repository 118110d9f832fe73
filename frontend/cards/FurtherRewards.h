// FurtherRewards.h: what comes with a reward, for places that show only the first one as a card.
#pragma once

#include <string>
#include <string_view>
#include <vector>

/// "+ 10", with a diamond. Empty if the first one comes alone.
std::string DescribeFurtherRewards(const std::vector<std::string>& rewards);
/// "10", with a diamond, for places that show that commodity, wherever it stands among them. What the player isn't to see is left out.
std::string DescribeRewardsBeside(std::string_view commodity, const std::vector<std::string>& rewards);
