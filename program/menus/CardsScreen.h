// CardsScreen.h: the player's cards as thumbnails in groups, and what comes next for the chosen one.
#pragma once

#include "flow/menus/MenuMode.h"

class UIScrollViewer;
class UIStackPanel;
class UITextBlock;
class XUIButtonHelper;
class XUIPanelCardProgress;
class XUIPurchaseButton;

class UIElementCollection_Cards final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_Cards)

public:
    Ref<XUIButtonHelper> buttonBack;
    Ref<UIScrollViewer> uiScrollViewerCards;
    Ref<UIStackPanel> uiStackPanelCards;

    Ref<UIElement> uiChosen; ///< about the chosen card, like what follows
    Ref<UITextBlock> uiTextBlockName;
    Ref<UITextBlock> uiTextBlockDetails;
    Ref<XUIPanelCardProgress> progress;
    Ref<XUIPurchaseButton> purchaseButtonUpgrade;
};

/// In the screen's template.
class MenuMode_ElementCollection_Cards final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_Cards)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_Cards elements;
};
