// LockedType.h: what a locked pin of the map says when it's touched.
#pragma once

#include <string>

/// What the player has to do for a region's missions of that type, such as "boss". A count in the text stands as "<CRITERIA:5:expression>":
/// so many are missing as the expression's value is from there, which still counts as one.
std::string DescribeLockedType(const std::string& region, const std::string& missionType);
