// CardNames.h: the names of cards in the player's language.
#pragma once

#include <string>

struct CardDefinition;

/// The key of the name. Empty for cards that have none of their own, such as parts of weapons and hero levels.
std::string GetNameKey(const CardDefinition& definition);
