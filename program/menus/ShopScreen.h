// ShopScreen.h: a screen with a list, whose rows are widgets made in code, a filter, pictures and purchases.
#pragma once

#include "flow/menus/MenuMode.h"
#include "program/cards/CardEntries.h"
#include "ui/framework/lookup/Widget.h"

class UIImage;
class UIStackPanel;
class UITextBlock;
class XUIButtonHelper;
class XUIPurchaseButton;

/// One thing that is for sale.
class XUIWareRow final : public Widget
{
    REFLECTED_OBJECT(XUIWareRow)

public:
    void Show(CardEntry entry);
    bool CanBuy() const;

    Ref<UIImage> uiImagePicture;
    Ref<UITextBlock> uiTextBlockName;
    Ref<UITextBlock> uiTextBlockDetails;
    Ref<XUIPurchaseButton> purchaseButtonWare;

protected:
    void WhenBound() override;

private:
    void OnClick();
    Task<> Buy();

    CardEntry ware;
};

class UIElementCollection_Shop final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_Shop)

public:
    Ref<XUIButtonHelper> buttonBack;
    Ref<XUIButtonHelper> buttonAll;
    Ref<XUIButtonHelper> buttonAffordable;
    Ref<UITextBlock> uiTextBlockCash;
    Ref<UIStackPanel> uiStackPanelWares;
    Ref<SceneObject> prefabWareRow;
};

/// In the screen's template.
class MenuMode_ElementCollection_Shop final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_Shop)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_Shop elements;
};
