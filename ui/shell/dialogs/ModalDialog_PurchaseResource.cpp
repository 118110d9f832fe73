/*
 * Lists what the player lacks and offers one price in hard currency for all of it. Who lacks
 * nothing but that currency gets the prompt for it instead, and the answer is false. Otherwise the
 * answer is true only after a click on the purchase button; cancelling or the back key leaves it
 * false.
 */
#include "ui/shell/dialogs/ModalDialog_PurchaseResource.h"

#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

std::string GetPrice(std::int64_t amount)
{
    return ProfileManager::BuildIDAndValue(ProfileManager::commodityHardS, amount);
}

} // namespace

Task<bool> ModalDialog_PurchaseResource::Ask(std::vector<std::string> missing, std::int64_t price)
{
    // This also holds for an empty list, which therefore leads to the prompt and false, too.
    if (std::ranges::all_of(missing, [](const std::string& each) { return each.starts_with(ProfileManager::commodityHardS); })) {
        co_await XUIPurchaseButton::ShowNotEnoughGemsPrompt(price);
        co_return false;
    }
    co_return co_await Await<ModalDialog_PurchaseResource>(&UIPrefabContainer::prefabDialogPurchaseResource, {std::move(missing), price},
                                                           {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_PurchaseResource::WhenBound()
{
    buttonPurchase->onClick = Bind<&ModalDialog_PurchaseResource::OnClickPurchase>(this);
    buttonPurchase->onCancel = Bind<&ModalDialog_PurchaseResource::HideI>(this);
}

void ModalDialog_PurchaseResource::Populate()
{
    // Goes over the pictures, not the list, so that spare ones are hidden. With three pictures and
    // two commodities the third collapses; with four commodities the fourth is left out.
    for (std::size_t i = 0; i < uiImageCommodityItem.size(); ++i) {
        // An entry that can't be read hides its own picture and number, and the later ones keep
        // their places.
        const auto item = i < payload.commodityList.size() ? CardAmount::Read(payload.commodityList[i]) : std::nullopt;
        const auto visibility = item ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed;
        UIImage& picture = *uiImageCommodityItem[i];
        UITextBlock& number = *uiTextBlockCommodityItem.at(i);
        picture.SetVisibility(visibility);
        number.SetVisibility(visibility);
        if (!item)
            continue;
        picture.SetAtlasSprite(GetCommodityAtlasSprite(item->friendlyID));
        picture.SetVertexColour(GetCommodityImageColour(item->friendlyID, false, false));
        number.SetText(FormatNumber(item->count));
        number.SetFontColour(GetCommodityTextColour(item->friendlyID));
    }
    // The price is the one the caller gave. It isn't worked out from the listed items, so it also
    // covers those without a picture.
    buttonPurchase->Show(
        {.cost = GetPrice(payload.hardCommodity), .heading = TextManager::Msg("TX_PURCHASECONFIRMATION_MissingResource_ButtonText_Skip")});
}

void ModalDialog_PurchaseResource::OnClickPurchase()
{
    if (IsBusy())
        return;
    answer = true;
    HideI();
}

#include "ui/shell/dialogs/ModalDialog_PurchaseResource.described.h"
