// ProfileCardsHelper.h: the cards of a player as they were when a screen was filled.
#pragma once

#include "cards/ThemeManager.h"
#include "player/CardStore.h"

/// The kinds of mission for which screens show loadouts.
KNOWN_AS("XUIPanelLoadoutBase+DataType")
enum class LoadoutPanelType : std::int32_t { Arena = 0, Campaign = 1, PvP = 2, EventTheme = 3 };

class ProfileCardsHelper
{
public:
    /// The player's own.
    void FetchProfileCards();
    /// Those of anybody else.
    void TakeCards(SharedCards cards) { profileCards = std::move(cards); }

    const SharedCards& Cards() const { return profileCards; }
    /// The first of that friendly id, or null.
    SharedCard GetCard(std::string_view name) const;
    std::int64_t GetCardValue(std::string_view name) const;
    SharedCards GetCardsOfType(std::string_view type) const;

    /// By which such a loadout is found. Only events have a theme.
    static std::string_view GetMissionType(LoadoutPanelType dataType, ThemeManager::Theme theme);
    /// The cards to which what is equipped is attached. Each may be null.
    struct LoadoutCards {
        std::string_view missionType;
        SharedCard crew;
        SharedCard perks;
        SharedCard weapon;
    };
    LoadoutCards GetLoadoutCards(LoadoutPanelType dataType, ThemeManager::Theme theme) const;

    /// The cards that belong to this one, such as a character's gear, as far as they are in the list and have a definition. With
    /// includeEmpty there is a null for each of the others, so that all keep their places. The card may be null.
    static SharedCards ExtractAssignedIIDs(const SharedCard& card, const SharedCards& cards, bool includeEmpty);

private:
    SharedCards profileCards;
};
