// CardDialogs.h: shows the player what he gets, whoever gives it.
//
//     co_await ShowRewards({.packs = *rewards});
#pragma once

#include "cards/CardLayoutPackSetup.h"
#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Task.h"
#include "ui/shell/RewardLists.h"

class UIElement;

struct CardRewards {
    RewardTable packs; ///< opened one after the other. Obtain brings them
    CardLayoutPackSetup pack = {};
    std::string additionalText = {}; ///< a line below the cards, in the player's language
    std::string bragText = {};       ///< the key of the text with which the player can tell his cartel of a card
    std::string advertZone = {};     ///< adverts of this kind bring more; empty for none
    Callback<void()> onVisible = {}; ///< when the first dialog covers what was there before, or at once if there is nothing to show
};

/// Ends when the player has seen everything, or when it's taken away, as by a restart. He has it all already.
Task<> ShowRewards(CardRewards rewards);
/// Whenever that begins, also if no pack opens: they may count for events and for his cartel, of which older replies are no longer true.
inline Global<Event<void()>> showingRewards;

/// Tells him more of a reward that he sees at that element, such as "weaponRifle" or "commodityCash:100": a pack's lines beside it, or the
/// card in full size.
void ExplainReward(const std::string& reward, UIElement& element);
