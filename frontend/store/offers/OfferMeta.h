// OfferMeta.h: how the server wants an offer to be shown: "pl:OfferPanel,ol:OfferFigure,pt1:Ammo,av:12".
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Reflect.h"

/// A field for each of the short keys. Texts are the ends of text keys, which differ by where they stand.
struct OfferMeta {
    REFLECTED(OfferMeta)

    /// Of several values for a key the first counts, and a number that is none is 0. What else isn't understood is left out.
    static OfferMeta Read(std::string_view meta);
    /// A line for each key that there is, by its full name: "PanelLayout:OfferPanel". For people who write offers.
    static std::string Explain(std::string_view meta);

    // ---- For each place its layout, and the skin in place of the layout's own

    KEY("fl") std::string fullScreenLayout;
    KEY("fs") std::string fullScreenSkin;
    KEY("pl") std::string panelLayout;
    KEY("ps") std::string panelSkin;
    KEY("bl") std::string buttonLayout;
    KEY("bs") std::string buttonSkin;
    KEY("ol") std::string offerLayout;
    KEY("os") std::string offerSkin;

    // ---- Texts

    KEY("t") std::string titleText;
    KEY("bt") std::string buttonText;
    KEY("ot") std::string offerText;
    KEY("ft1") std::string fullScreenText1;
    KEY("ft2") std::string fullScreenText2;
    KEY("ft3") std::string fullScreenText3;
    KEY("ft4") std::string fullScreenText4;
    KEY("ft5") std::string fullScreenText5;
    KEY("ft6") std::string fullScreenText6;
    KEY("pt1") std::string panelText1;
    KEY("pt2") std::string panelText2;
    KEY("pt3") std::string panelText3;
    KEY("pt4") std::string panelText4; ///< "!" for that of the full screen, as in the next two
    KEY("pt5") std::string panelText5;
    KEY("pt6") std::string panelText6;
    KEY("rt") std::string rosetteText;
    KEY("op") std::string originalPrice;

    // ---- What is in it

    KEY("c") std::int32_t cyclingMethod = 0;           ///< 1: the rewards take turns
    KEY("r") std::string rewardDisplay;                ///< which rewards are small cards: "1" all, "2" all but the first, "3" the examples
    KEY("er") std::vector<std::string> exampleRewards; ///< friendly ids
    KEY("pk") std::int32_t usePrizePicker = 0;         ///< 1: the player chooses among prizes
    KEY("gr") std::int32_t gachaGuaranteedRewardCount = 0;
    KEY("ggr") std::vector<std::string> gachaGuaranteedRewards;
    KEY("dlc") std::string contentPacks; ///< that it needs, with "|" between them

    // ---- Its time

    KEY("av") std::optional<std::int32_t> availability; ///< hours for which it's on sale; nothing for the server's constant
    KEY("ex") std::optional<std::int32_t> expiry;       ///< hours until another one may come in its place
    KEY("hot") bool offerHideTimeout = false;

    // ---- The figure beside it

    KEY("sk") std::string offerCharacterSkin;
    KEY("wp") std::string offerCharacterWeapon;
    KEY("ws") std::string offerCharacterWeaponSkin;

    // ---- How a pack looks

    KEY("fa") std::string factionID;
    KEY("cs") std::string colourScheme;
    KEY("ocs") std::string offerColourScheme;
    KEY("ct") std::string chestType;
    KEY("cp") std::string cardPack; ///< "Silver" for "Cardpack_Silver"
    KEY("pr") bool premium = false;
    KEY("ev") std::string eventTheme;
};
