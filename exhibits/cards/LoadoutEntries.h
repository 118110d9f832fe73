// LoadoutEntries.h: what the player takes along to a type of mission, and what that makes of its numbers, for the exhibit of cards.
#pragma once

#include "exhibits/cards/CardEntries.h"

std::vector<CardEntry> ListLoadout();
