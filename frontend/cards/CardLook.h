// CardLook.h: what a card looks like, whatever shows it: a thumbnail, the large card, a list of rewards.
//
//     const CardLook look = CardLook::Of(card);
//     uiTextBlockName->SetText(look.name);
//     imageLoader.LoadFromPath(look.picture);
#pragma once

#include "cards/CardDefinition.h"
#include "cards/CardProgress.h"
#include "player/CardStore.h"

struct FriendlyIDData;

/// As it was when it was made: make another after each change of the cards.
struct CardLook {
    enum class Kind : std::int32_t {
        Unknown,     ///< no card, or one of which the game knows nothing
        AnyOfRarity, ///< a promise, of which only the rarity is known
        Commodity,
        Perk,
        Squad,
        Weapon,
        BulletSkin,
        WeaponSkin,
        Misc,
        Other ///< of a kind that has no face, such as gear, boosts and parts of weapons
    };

    /// Of the player's, or of one that he doesn't have. Null is unknown.
    static CardLook Of(SharedCard card);
    /// "perkCalm_1_0" or "commodityCash:100"
    static CardLook Of(const std::string& friendlyID);
    /// Of what rewards and offers promise, with its count. If the player has such a card, it's as he has it.
    static CardLook Of(const FriendlyIDData& promise);

    Kind kind = Kind::Unknown;
    SharedCard card;                            ///< null if it's unknown, or any of a rarity
    const CardDefinition* definition = nullptr; ///< null with the card. Valid until the boot after the next
    CardRarity rarity = CardRarity::Common;
    CardProgress progress; ///< of perks and squad members

    // ---- Texts in the player's language. Unknown and other kinds have none.

    std::string name;
    std::string kindText;   ///< "Perk"; of a commodity the amount
    std::string kindSprite; ///< that of a commodity, to stand beside the amount

    // ---- Paths of materials, without their ending. Empty for no picture.

    std::string picture;
    std::string largePicture; ///< for the large card, which shows steps of a chain as their base

    // ---- Only of a promise

    std::int64_t count = 0;    ///< -1 if countAsString tells it
    std::string countAsString; ///< as it was written, such as "5-10"

    /// Whether it rises in ranks, and so has stars and progress.
    bool HasProgress() const { return kind == Kind::Perk || kind == Kind::Squad; }
    /// "×3" for the badge: the count of a promise. Empty for none.
    std::string GetCountText() const;
};

/// A card of the player as it is now, since one never changes: an upgrade makes another. Null if he hasn't got it any more.
SharedCard FindCardAgain(const SharedCard& card);
