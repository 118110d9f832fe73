// CardsScreen.h: the player's cards as thumbnails in groups, and what comes next for the chosen one.
#pragma once

#include "flow/menus/MenuMode.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/cards/XUIGroupedCardList.h"

class UIGrid;
class UIImage;
class UIStackPanel;
class UITextBlock;
class XUIPanelCardProgress;
class XUIPanelLootDropMini;
class XUIPurchaseButton;
class XUIStarBar;

/// All of his cards, in a UIScrollViewer. They are up to date while it's shown.
class XUIPlayerCards final : public Widget
{
    REFLECTED_OBJECT(XUIPlayerCards)

public:
    using Handler = Callback<void(const SharedCard& card)>;
    /// Once, before anything else.
    void Connect(const Handler& onTouched);
    void Show(bool resetScroll = true);
    /// Gives back all that it has loaded.
    void Release();

    void EachFrame() override;

    Ref<UIStackPanel> uiStackPanelCards;
    Ref<UIGrid> uiGridPerksAndSquad; ///< of as many columns as cards stand side by side

private:
    void LetGo() override;
    void AddGroup(const char* name, const char* header, int countAcross, int width, int height,
                  const Callback<XUIMiniCardBase&(Transform& parent)>& createCard);
    void Refresh();
    /// Beside each other if each of them has only one or two cards.
    void PlacePerksAndSquad();
    void OnTouched(const XUIGroupedCardListBase::UIActionPayload& payload) { onTouched(payload.card->metaCard); }

    XUIGroupedCardList cards;
    Handler onTouched;
    bool isShown = false;
    std::int32_t version = -1; ///< of the cards that are shown
};

class UIElementCollection_Cards final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_Cards)

public:
    MARKED(BindEventHandlers) Ref<XUIPanelLootDropMini> lootDrops;
    Ref<XUIStarBar> starBar; ///< of the region on the map
    Ref<XUIPlayerCards> playerCards;

    Ref<UIElement> uiChosen; ///< about the chosen card, like what follows
    Ref<UIImage> uiImageChosen;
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
