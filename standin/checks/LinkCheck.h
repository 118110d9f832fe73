// LinkCheck.h: finds what the script of a level awaits, plays or names in vain: messages that never come, and ranges, paths or covers that
// aren't there.
#pragma once

#include <map>
#include <set>
#include <string>

class ContentMistakes;
struct ScenarioData;

using Names = std::set<std::string, std::less<>>;

/// What people have placed in a level, by name, with the ranges of the timelines at or below it.
using LevelNames = std::map<std::string, Names, std::less<>>;

void CheckLinks(ContentMistakes& mistakes, const ScenarioData& data, const LevelNames& level);
