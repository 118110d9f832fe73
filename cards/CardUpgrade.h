// CardUpgrade.h: what an upgrade makes of a card when its time is over. The server does it, and the game doesn't wait for its word.
#pragma once

struct CardDefinition;
struct MetaCard;

/// Parts of weapons and boosts gain a level, and with enough of them the next rank; all others become the next card of their chain. What it
/// brings is left in the card, to be collected. Without a definition the card only stays as it is.
void EndUpgrade(MetaCard& card, const CardDefinition* definition);
