/*
 * Adds the second text to a generic offer, then limits the height of TEXTINFO before the speech is
 * shown; a layout without TEXTINFO gets no speech.
 */
#include "frontend/store/offers/OfferControllerStarter.h"

#include "ui/render/text/UITextBlock.h"

void OfferControllerStarter::PopulateOffer()
{
    OfferControllerGeneric::PopulateOffer();
    ShowTextInGrid(GetText(1), GetData().FullscreenText(1));
    auto* info = Find<UITextBlock>("TEXTINFO");
    if (!info)
        return;
    constexpr float highest = 120; ///< in layout units
    info->SetMaxHeight(highest);
    ShowSpeech();
}

#include "frontend/store/offers/OfferControllerStarter.described.h"
