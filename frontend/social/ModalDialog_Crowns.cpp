/*
 * Shows a dialog with one item for each crown. The static Show hands the list over as the payload,
 * and Populate makes an item from the prefab for each entry and has it show its sprite and text.
 */
#include "frontend/social/ModalDialog_Crowns.h"

#include "flow/menus/MenuController.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

void XUIPanelCrownItem::Show(const CrownItem& crown) const
{
    const std::string sprite = crown.GetSprite();
    SafeUI::SetSprite(uiImageCrown, sprite);
    uiTextBlockCrown->SetText(crown.GetFullText());
}

void ModalDialog_Crowns::Show(std::vector<CrownItem> crownData)
{
    if (!crownData.empty())
        ModalDialogPrefabBase::Show<ModalDialog_Crowns>(&UIPrefabContainer::prefabDialogCrowns, {.crownData = std::move(crownData)},
                                                        {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_Crowns::Populate()
{
    // With crowns switched off in the constants no items are made.
    if (!MetaConstsManager::metaConsts->uiCrownsEnabled)
        return;
    // The items become children of the stack panel, in the order of the payload.
    for (const CrownItem& crown : payload.crownData)
        Widget::Make<XUIPanelCrownItem>(*MenuController::uiPrefabs()->prefabPanelCrownItem, uiStackPanelCrowns->GetTransform()).Show(crown);
}

#include "frontend/social/ModalDialog_Crowns.described.h"
