/*
 * Links to one pack by its title, a line of information and a picture of its chest. Populate looks
 * the pack up and keeps whether it was found; Show relies on that, so an unknown pack stays
 * collapsed even when it's called.
 */
#include "frontend/store/offers/XUIPanelOfferLink.h"

#include "frontend/store/offers/OfferItemData.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

void XUIPanelOfferLink::WhenBound()
{
    buttonOpen->WhenClicked(Bind<&XUIPanelOfferLink::Open>(this));
}

void XUIPanelOfferLink::Populate(const std::string& newGachaID, const std::string& infoText, bool enableOpen,
                                 Callback<void(const std::string& gachaID)> onShow)
{
    gachaID = newGachaID;
    onShowAction = std::move(onShow);
    const auto pack = CardEventManager::Instance()->Find(gachaID);
    // Decided here alone: if the sale ends later, the panel doesn't notice until it is populated
    // again.
    isValid = pack.has_value();
    if (pack) {
        const OfferItemData offer(*pack);
        uiTextBlockTitle->SetText(TextManager::Msg("TX_OFFER_Title_" + offer.meta.titleText));
        uiTextBlockInfo->SetText(infoText);
        uiImageChest->SetAtlasSprite("GachaChest_" + offer.id);
    }
    buttonOpen->EnableButton(enableOpen);
    // Without a pack the former texts and picture are still set, so the whole object is switched
    // off.
    GetSceneObject().SetActive(isValid);
}

void XUIPanelOfferLink::Show()
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(isValid ? Visible : Collapsed);
}

void XUIPanelOfferLink::Hide()
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Collapsed);
}

bool XUIPanelOfferLink::GetIsVisible() const
{
    return GetSceneObject().RequireComponent<UIElement>().GetVisibility() == Visible;
}

void XUIPanelOfferLink::Open()
{
    // Passes on the id as Populate got it, which may be that of the purchase.
    if (onShowAction)
        onShowAction(gachaID);
}

#include "frontend/store/offers/XUIPanelOfferLink.described.h"
