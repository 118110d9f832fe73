/*
 * Fills and places the popup that belongs to one reward of a star bar. Show opens the dialog, or
 * hands the new payload to the open one and calls Populate again, which clears isPlaced so that
 * EachFrame looks for a place anew. What a click does hangs on payload.canCollect: the dialog
 * closes with onClick as its closing delegate, or the reward is explained or previewed. An element
 * that OnShowStart has brought to the foreground gets its old z-index and layer back in
 * OnHideComplete.
 */
#include "frontend/cards/ModalDialog_StarBarPopup.h"

#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "core/Helper.h"
#include "frontend/cards/XUIMiniCard.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/RewardLists.h"
#include "ui/shell/dialogs/DialogPlace.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/pictures/XUIImageSourceHelper.h"

using VisibilityType = UIElement::VisibilityType;

void ModalDialog_StarBarPopup::Show(const Payload& payload)
{
    auto* open = FindOpen<ModalDialog_StarBarPopup>();
    // One that is on its way out would take the new payload with it, so another is opened.
    if (!open || open->isLeaving) {
        ModalDialogPrefabBase::Show<ModalDialog_StarBarPopup>(
            &UIPrefabContainer::prefabDialogStarBarPopup, payload,
            {.fader = DialogBasePayload::FaderType::Standard, .syncBkgndFadeOutWithContent = true});
        return;
    }
    open->payload = payload;
    // This also sets the closing delegate anew, so the onDismiss of the payload before is replaced
    // along with its content.
    open->Populate();
}

Rect ModalDialog_StarBarPopup::Close()
{
    auto* open = FindOpen<ModalDialog_StarBarPopup>();
    if (!open)
        return {};
    const bool isCard = open->miniCardUI->GetUIElement().GetVisibility() == VisibilityType::Visible;
    // Measured before anything is hidden or removed. ShowReward leaves one of the two visible, and
    // that is the one that counts.
    const Rect place = UIUtility::CalculateRenderRect2(isCard ? open->miniCardUI->GetUIElement() : *open->uiImageReward, false);
    if (open->isLeaving)
        return place; // The player may have answered, which counts.
    // Has to come before the closing below, or onDismiss would be called by it.
    open->SetOnClosedDelegate({});
    if (open->IsBusy())
        open->ForceRemoveI();
    else
        open->HideI();
    return place;
}

void ModalDialog_StarBarPopup::WhenBound()
{
    buttonAction->WhenClicked(Bind<&ModalDialog_StarBarPopup::OnClickAction>(this));
}

void ModalDialog_StarBarPopup::Populate()
{
    // This holds until OnClickAction puts onClick in its place, so a closing calls one of the two,
    // not both.
    SetOnClosedDelegate(payload.onDismiss);
    backgroundFaderLayer = payload.useHighestLayer ? Layers::ZubUI_ConfirmationOverlay : Layers::Default;
    ShowPrompt();
    ShowReward();
    // Text, picture and focus may all have changed, so the old place no longer counts.
    isPlaced = false;
}

void ModalDialog_StarBarPopup::ShowPrompt()
{
    // Border and image both belong to what is still to be collected, so a reward that waits shows
    // neither.
    const bool hasBorder = !payload.canCollect && payload.showCriteriaBorder;
    uiElementPrompt->SetVisibility(hasBorder ? VisibilityType::Visible : VisibilityType::Collapsed);
    const bool hasImage = !payload.canCollect && !payload.criteriaImage.empty();
    if (hasImage)
        uiImagePrompt->Show(payload.criteriaImage, "XUIStarBarPopup:PromptImage");
    uiImagePrompt->GetImage()->SetVisibility(hasImage ? VisibilityType::Visible : VisibilityType::Collapsed);
    uiTextBlockPrompt->SetText(payload.canCollect
                                   ? TextManager::Msg("TX_DIALOG_StarBarPopup_Collect")
                                   : payload.criteriaPrefix + TextManager::Msg("TX_DIALOG_StarBarPopup_Criteria",
                                                                               {{"<VALUE>", FormatNumber(payload.rewardInfo.stars)}}));
}

void ModalDialog_StarBarPopup::ShowReward()
{
    const StarBarManager::RegionRewardInfo& reward = payload.rewardInfo;
    // The first entry that is a commodity or has a card definition stands for the whole reward.
    // Later ones don't appear on the mini card.
    const auto card = std::ranges::find_if(reward.rewards, [](const std::string& id) {
        return id.starts_with("commodity") || CardDefinitionManager::CardDefinition(CardStore::TrimFriendly(id));
    });
    // The order decides: a pack goes before a custom card, that before a card from the list, and a
    // general sprite is left for the rest.
    if (reward.HasRewardPack()) {
        ShowSprite(reward.GetRewardPackSetup().GetSprite());
        return;
    }
    if (reward.customMiniCardSetup) {
        const auto& [icon, value, count] = *reward.customMiniCardSetup;
        miniCardUI->PopulateCustom({.icon = icon, .value = value, .count = count});
        // The mini card is used again when Show refills an open dialog, so a click handler of the
        // reward before could still be on it.
        miniCardUI->DisableClick();
    } else if (card != reward.rewards.end()) {
        miniCardUI->Populate(FriendlyIDData(*card));
        if (card->starts_with("commodity"))
            miniCardUI->HideCount(); // The amount stands below its picture.
        if (payload.canCollect)
            miniCardUI->EnableClick(Bind(this, [](ModalDialog_StarBarPopup& self, UIControl&) { self.OnClickAction(); }));
        else
            miniCardUI->EnableClick(Bind(this, [](ModalDialog_StarBarPopup& self, UIControl&) { self.OnClickPreview(); }));
    } else {
        ShowSprite("MET_Icon_Cards");
        return;
    }
    // Only the two kinds of mini card get here, as the branches with a sprite have returned.
    miniCardUI->SetSizeFromWidth(130);
    miniCardUI->HideGlow();
    miniCardUI->HideIconRank();
    miniCardUI->HideEquipped();
    miniCardUI->HideNew();
    miniCardUI->HideFooter();
    miniCardUI->GetUIElement().SetVisibility(VisibilityType::Visible);
    uiImageReward->SetVisibility(VisibilityType::Collapsed);
}

// Shows the image and hides the mini card, the reverse of the end of ShowReward. Close and
// OnClickAction tell from the visibility which of them is in use, so both have to be set together.
void ModalDialog_StarBarPopup::ShowSprite(std::string_view sprite)
{
    uiImageReward->SetAtlas(UIAtlas::FindWithSprite(sprite));
    uiImageReward->SetAtlasSprite(std::string(sprite));
    uiImageReward->SetVisibility(VisibilityType::Visible);
    miniCardUI->GetUIElement().SetVisibility(VisibilityType::Collapsed);
}

void ModalDialog_StarBarPopup::OnShowStart()
{
    UIElement* element = payload.uiElementPromoteToForeground;
    if (!element)
        return;
    // Kept before the next two lines overwrite it, since OnHideComplete restores from here.
    promoted = {.element = element, .zIndex = element->GetZIndex(), .layer = element->GetSceneObject().GetLayer()};
    element->SetZIndex(GetRoot()->GetZIndex() + 1);
    Helper::SetLayer(element->GetSceneObject(), GetLayer(), true);
}

void ModalDialog_StarBarPopup::OnPreHide()
{
    // From now on Show opens another dialog, and Close returns the place without touching the
    // delegate.
    isLeaving = true;
    ModalDialogPrefabBase::OnPreHide();
}

void ModalDialog_StarBarPopup::OnHideComplete()
{
    uiImagePrompt->CleanUp();
    if (promoted && promoted->element) {
        promoted->element->SetZIndex(promoted->zIndex);
        Helper::SetLayer(promoted->element->GetSceneObject(), static_cast<Layers>(promoted->layer), true);
    }
    ModalDialogPrefabBase::OnHideComplete();
}

void ModalDialog_StarBarPopup::OnClickAction()
{
    if (IsBusy())
        return;
    // A reward that can be collected but has no onClick matches neither branch, so the popup stays
    // open.
    if (payload.canCollect && payload.onClick) {
        SetOnClosedDelegate(payload.onClick);
        HideI();
    } else if (!payload.canCollect && uiImageReward->GetVisibility() == VisibilityType::Visible) {
        // A picture has no preview as a card has, so the contents are listed in a tooltip, unless
        // there are no lines to list.
        const RewardLines lines = BuildForRewards(payload.rewardInfo.rewards);
        if (!lines.texts.empty())
            ModalDialog_ToolTip::Show({.uiFocus = uiImageReward,
                                       .texts = lines.texts,
                                       .sprites = lines.sprites,
                                       .layout = ModalDialog_ToolTip::Layout::RightItem});
    }
}

void ModalDialog_StarBarPopup::OnClickPreview()
{
    if (IsBusy())
        return;
    miniCardUI->PreviewCardFullScreen(CardPreview::DisplayFlags::None, {});
    HideI();
}

void ModalDialog_StarBarPopup::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    if (isPlaced)
        return;
    // The height of the popup is compared with the y of the focus. At a height of 300, a focus at
    // 320 has it above, one at 250 below. Without a focus it counts as fitting above.
    const bool fitsAbove = !payload.uiFocus || UIHelper::GetRegionRect(*payload.uiFocus).y >= uiCanvasItem->GetRenderSize().height;
    const std::optional<Vector2> miss =
        PlaceBeside(payload.uiFocus, {0.5f, 0.5f}, fitsAbove ? DialogLayout::AboveItem : DialogLayout::BelowItem, *uiCanvasItem);
    // Without a value it isn't placed yet, and the next frame tries again.
    isPlaced = miss.has_value();
    if (!isPlaced || !uiElementTabBelow)
        return;
    uiElementTabBelow->SetOffset({miss->x, 0}); // It points at the reward.
    // The tab is at the lower edge, so it's of use only while the popup stands above its focus.
    uiElementTabBelow->SetVisibility(fitsAbove ? VisibilityType::Visible : VisibilityType::Hidden);
}

#include "frontend/cards/ModalDialog_StarBarPopup.described.h"
