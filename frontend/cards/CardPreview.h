// CardPreview.h: lets the player look at a card in full size.
#pragma once

#include "engine/Callback.h"
#include "engine/Hook.h"
#include "player/CardStore.h"

struct CardPreview {
    /// What is shown with the card, as a sum of bits.
    enum class DisplayFlags : std::int32_t {
        None = 0,
        ShowEquipped = 1,
        ShowRank = 2,
        ShowHintArena = 4, ///< where the card is of use; the first of these three counts
        ShowHintCampaign = 8,
        ShowHintPvP = 16,
        ShowPointBoosterLevels = 32,
        ShowHintChosen = 64 ///< he'll get it next
    };
    enum class UpgradeState : std::int32_t { Maximum = 0, Current = 1 };

    SharedCard card;
    std::int64_t cardCount = 0; ///< -1 if the text tells it; 0 for none
    std::string cardCountAsString = {};
    DisplayFlags displayFlags = DisplayFlags::None;
    UpgradeState upgradeState = UpgradeState::Maximum; ///< whose numbers are shown
    Callback<void()> closedAction = {};

    /// In ModalDialog_FullScreenCard. If that can't be opened, it's closed at once.
    static void Show(const CardPreview& preview) { show(preview); }
    static Hook<void(const CardPreview& preview)> show; ///< opens it
};
