// ModalDialog_Crowns.h: explains several crowns, and tells how long the player still has them.
#pragma once

#include "cards/CrownData.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class UIImage;
class UIStackPanel;

class XUIPanelCrownItem final : public Widget
{
    REFLECTED_OBJECT(XUIPanelCrownItem)

public:
    void Show(const CrownItem& crown) const;

    Ref<UIImage> uiImageCrown;
    Ref<UITextBlock> uiTextBlockCrown;
};

class ModalDialog_Crowns final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_Crowns)

public:
    struct Payload {
        std::vector<CrownItem> crownData;
    };
    /// Nothing happens without any.
    static void Show(std::vector<CrownItem> crownData);

    Ref<UIStackPanel> uiStackPanelCrowns;

    TRANSIENT Payload payload;

protected:
    void Populate() override;
    void OnAndroidBackButton() override { HideI(); }
};
