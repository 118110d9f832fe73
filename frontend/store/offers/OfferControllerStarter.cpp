#include "frontend/store/offers/OfferControllerStarter.h"

#include "frontend/store/offers/OfferSpeech.h"
#include "ui/render/text/UITextBlock.h"

void OfferControllerStarter::PopulateOffer()
{
    OfferControllerGeneric::PopulateOffer();
    ShowTextInGrid(GetText(1), GetData().FullscreenText(1));
    auto* info = Find<UITextBlock>("TEXTINFO");
    if (!info)
        return;
    constexpr float highest = 120; ///< in layout units
    const OfferSpeech speech = OfferSpeech::Read(GetData());
    info->SetMaxHeight(highest);
    ShowText(info, speech.text);
    ShowText(Find<UITextBlock>("TEXTNAME"), speech.name);
    ShowText(Find<UITextBlock>("TEXTRANK"), speech.rank);
    ShowFigure(speech.figure);
}

#include "frontend/store/offers/OfferControllerStarter.described.h"
