// FurtherRewards.h: what comes with a reward, for places that show only the first one as a card.
#pragma once

#include <string>
#include <vector>

/// "+ 10", with a diamond. Empty if the first one comes alone.
std::string DescribeFurtherRewards(const std::vector<std::string>& rewards);
