// OfferSpeech.h: who speaks beside an offer, and what he says.
#pragma once

#include "frontend/store/offers/OfferController.h"

struct OfferSpeech {
    OfferController::Figure figure;
    std::string name;
    std::string rank;
    std::string text;

    /// Tags in the offer's text say who it is, as in stories: "<NAME:TX_STORY_Orlo><SKIN:skOrlo>". Only what stands before the first "<BR>"
    /// is shown.
    static OfferSpeech Read(const OfferItemData& offer);
};
