// OfferControllerStarter.h: an offer to new players: a figure speaks, in TEXTINFO, and there is one line more, in TEXT1.
#pragma once

#include "frontend/store/offers/OfferControllerGeneric.h"

class OfferControllerStarter : public OfferControllerGeneric
{
    REFLECTED_OBJECT(OfferControllerStarter)

protected:
    void PopulateOffer() override;
};
