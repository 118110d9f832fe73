// XUIGroupedCardListBase.h: what lists of cards, their groups and the screens that have them speak of.
#pragma once

#include "engine/Tween.h"
#include "player/CardStore.h"

class XUIMiniCardBase;

class XUIGroupedCardListBase
{
public:
    enum class CardItemType { MetaCard, FriendlyID, Special };
    enum class SortCriteria { None = 0, Level = 1, Name = 2, Rarity = 4 };
    enum class SpecialType { None, Remove };
    /// Where the card comes from that is shown again, and where it goes.
    enum class AnimationHint { None, ActiveToActive, ActiveToCollection, CollectionToActive };

    /// Lower ones come first.
    struct ItemSortData {
        std::int32_t level = 0;
        std::int32_t rarity = 0;
        std::string name;
    };

    /// Screens may keep it for longer than the list does.
    struct Item {
        CardItemType type = CardItemType::Special;
        SharedCard metaCard = {};    ///< null if the player doesn't have it
        std::string friendlyID = {}; ///< only of a card that he doesn't have
        SpecialType specialType = SpecialType::None;

        /// Null while nobody sees it.
        Ref<XUIMiniCardBase> miniCard = {};
        int orderIndex = 0;    ///< the number of its cell
        bool isHidden = false; ///< it's in one of the screen's slots, and so not in the list

        // For the list alone.
        enum class Picture { Waiting, Loading, Ready };
        Picture picture = Picture::Waiting;
        std::uint64_t lastSeen = 0;
        Tween glide = {};
    };
    using SharedItem = std::shared_ptr<Item>;
    using Items = std::vector<SharedItem>;

    /// What the screen is told about.
    struct UIActionPayload {
        SharedItem card;
        std::string groupName;
    };
    using CardHandler = Callback<void(const UIActionPayload& payload)>;
    /// The item is to show what the list is sorted by.
    using SortHandler = Callback<void(SortCriteria criteria, const SharedItem& item)>;
};
