// TestEntries.h: what developers can do to a player, and what the game knows of him, for the exhibit of cards.
#pragma once

#include "exhibits/cards/CardEntries.h"

std::vector<CardEntry> ListTests();
