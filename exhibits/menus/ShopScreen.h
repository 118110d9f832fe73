// ShopScreen.h: a screen with a list, whose rows are widgets made in code, pictures, purchases, and a filter in the top strip.
#pragma once

#include "exhibits/cards/CardEntries.h"
#include "flow/menus/MenuMode.h"
#include "ui/framework/lookup/Widget.h"

class UIImage;
class UIStackPanel;
class UITextBlock;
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
    Ref<UIStackPanel> uiStackPanelWares;
    Ref<SceneObject> prefabWareRow;
};

/// Not in a mission.
bool CanVisitShop();
/// Ends when the player has left it: at once where he can't visit it.
Task<> VisitShop();

/// In the screen's template.
class MenuMode_ElementCollection_Shop final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_Shop)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_Shop elements;
};
