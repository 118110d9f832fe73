/*
 * Gives each purchase button one kind of offer or state. A running index hands out the buttons in
 * order, so the sequence of statements decides which button shows what. Headings are attached
 * before the offers, and glows come last because they read the costs back from the buttons.
 */
#include "exhibits/widgets/GalleryPrices.h"

#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/XUIPurchaseButtonGlow.h"

Task<> GalleryPagePrices::PopulateAsync()
{
    const std::string advert(XUIPurchaseButton::viewAd);
    // Needs a heading block for every button; at() throws if there are fewer.
    for (std::size_t i = 0; i < buttonsPrice.size(); ++i)
        buttonsPrice[i]->SetHeading(*textBlocksHeading.at(i), false);
    std::size_t index = 0;
    // Takes the next button and returns it, so that a count, a style or a disabled state can be
    // chained on.
    const auto show = [&](const XUIPurchaseButton::Offer& offer) -> XUIPurchaseButton& {
        XUIPurchaseButton& button = *buttonsPrice.at(index++);
        button.Show(offer);
        return button;
    };
    show({.cost = "commodityCash:1250", .heading = "Cash"});
    show({.cost = "commodityHard:40", .heading = "Diamonds"});
    show({.cost = advert});
    show({.cost = "commodityCash:80"}).ShowCount(3);

    // 42 instead of 60 is 30 percent less.
    show({.cost = "commodityHard:42", .heading = "Cheaper", .originalCost = "60"});
    show({.cost = "commodityHard:50", .heading = "More for the same", .originalCost = "100", .rosette = "<E> more"});
    show({.cost = "commodityCash:0", .heading = "Nothing"});
    show({.cost = "commodityCash:500", .heading = "Off"}).Enable(false);

    show({.cost = advert}).SetStyle("Button_Yellow", "MET_FreePlay", "Free");
    // These two buttons have no offer and so bypass show, but they must still advance the index.
    // With them, twelve buttons are used.
    buttonsPrice.at(index++)->ShowTime(std::chrono::minutes(95));
    buttonsPrice.at(index++)->ShowText("Not available");
    show({.cost = "commodityCash:300"}).SetCustomText("Three for");

    for (std::size_t i = 0; i < glows.size(); ++i)
        glows[i]->SetGlowType(buttonsPrice.at(i)->GetCost());
    co_return;
}

#include "exhibits/widgets/GalleryPrices.described.h"
