// UICardGroup.h: a titled group of a list of cards. See XUIGroupedCardList.
#pragma once

#include <optional>

#include "ui/widgets/cards/XUIGroupedCardListBase.h"
#include "ui/widgets/cards/XUIMiniCardBase.h"

class GridImageQueue;
class Transform;
class UIElement;
class UIGrid;
class UIScrollViewer;
class UIStackPanel;
class XUICardGroupPanel;

/// It shows what the player can remove first, then the cards that he has, then those that he doesn't have. In a vertical list they stand in
/// rows from left to right, in a horizontal one in columns from top to bottom. A screen that sorts them derives a class of its own.
///
/// A std::shared_ptr holds it. Small cards are made only of what is in view.
class UICardGroup : public XUIGroupedCardListBase, public std::enable_shared_from_this<UICardGroup>
{
public:
    struct Settings {
        std::string groupName;
        std::string headerText;
        int staticAxisCount = 1; ///< how many cards stand side by side in a vertical list, or below each other in a horizontal one
        /// Makes a small card below that parent.
        Callback<XUIMiniCardBase&(Transform& parent)> createCard;
        Ref<SceneObject> prefab = {}; ///< of its XUICardGroupPanel; by default that of the menus
        // In layout units.
        int cardWidth = 110;
        int cardHeight = 110;
        /// The player goes through them with the group's button.
        std::vector<SortCriteria> sortCriteriaList = {};
        SortCriteria sortCriteria = SortCriteria::None;
    };

    UICardGroup(Settings settings, UIScrollViewer& uiScrollViewer, UIStackPanel& uiStackPanel);
    virtual ~UICardGroup() = default;
    /// Once it's held. Its list does that.
    void ConnectButtons();

    const std::string& GetName() const { return settings.groupName; }
    XUICardGroupPanel& GetPanel() const { return *panel; }
    UIElement& GetUI() const;
    UIGrid& GetItemsGrid() const;

    // ---- What it has

    const Items& GetCards() const { return cardList; }
    const Items& GetCardFIDs() const { return cardFIDList; }
    const Items& GetSpecials() const { return specialsList; }
    /// Hidden ones count.
    int GetCardCount(bool countMetaCards, bool countFIDs, bool countSpecial) const;

    // They show after LayoutCards.
    void AddCards(const SharedCards& cards);
    void AddCardFIDs(const std::vector<std::string>& friendlyIDs);
    void AddSpecials(const std::vector<SpecialType>& types);
    void LayoutCards();
    void DestroyCards();
    /// In place of the staticAxisCount that it began with, from the next layout on.
    void SetCountAcross(int count) { settings.staticAxisCount = std::max(count, 1); }

    /// The cards in the screen's slots, of which the list shows none. An empty slot has no valid identifier.
    void SetHiddenCards(const std::vector<MetaID>& slots);
    /// As SetHiddenCards, and those that come back glide to their places.
    void ChangeHiddenCards(const std::vector<MetaID>& slots, float duration);
    /// The player has got the card, or it has changed.
    void RepopulateCard(const SharedCard& card);

    // ---- What it tells the screen. Small cards that are there already call the newest handlers, too.

    CardHandler onClickCard;
    CardHandler onLongClickCard;
    float longClickCardTime = -1; ///< in seconds, for new small cards
    CardHandler onPressureTouchCard;
    CardHandler postCreateCard; ///< a small card was made or filled anew
    SortHandler postSort;
    /// Calls it now, and whenever a small card is made or filled anew.
    void UpdateCardStates(const CardHandler& handler);
    /// As if the player had touched it.
    void OnClickCard(const SharedItem& item) const { TellOfTouch(onClickCard, item); }

    // ---- Order

    /// Puts all in order. What is in view glides to its new place in that time, in seconds; 0 or less stands for the usual one.
    void Sort(float duration = 0) { SortAndGlide(duration, -1, {}); }
    /// What the group's button does.
    void SelectNextSortCriteria();
    SortCriteria GetActiveSortCriteria() const { return settings.sortCriteria; }
    AnimationHint sortAnimationHint = AnimationHint::None; ///< for the next change of what is hidden
    std::vector<Ref<UIElement>> activeCardUIs;             ///< the screen's slots, from which cards come back

    /// "L|N|R": level, name and rarity. Leaves out whatever else is there.
    static std::vector<SortCriteria> ExtractSortCriteria(std::string_view packedSortFields);
    /// Below zero if the first comes first. The chosen criterion decides, then the others.
    static int SortCards(SortCriteria criteria, const ItemSortData& first, const ItemSortData& second);

    // ---- Places

    /// In the coordinates of UIUtility::CalculateRenderRect2. The card needn't be in view, but not hidden either.
    std::optional<Rect> GetCardLocation(const MetaID& id) const;
    std::optional<Rect> GetCardLocationFID(std::string_view friendlyID) const;

    /// Makes what has come into view, at most two in each frame, and asks for the pictures.
    void Update(GridImageQueue& queue);

protected:
    /// For each item in turn, or for none: then they stay as they are.
    virtual std::vector<ItemSortData> GetSortValues(const Items& /*items*/) const { return {}; }

private:
    void DropHandlers();
    bool IsVertical() const;
    /// How far it is from one line to the next, in layout units.
    float GetLineSize() const;
    std::size_t GetCountAcross() const { return std::size_t(settings.staticAxisCount); }
    void SetLines(std::size_t count) const;
    void AssignCardOrderIndices();
    void PutIntoCell(const Item& item) const;
    /// The corner of the cell in which an element is, in layout units from that of the grid.
    Vector2 GetCellOffset(const UIElement& element) const;
    Rect GetCellRect(const Item& item) const;

    void CreateCard(const SharedItem& item, GridImageQueue& queue);
    XUIMiniCardBase::Actions MakeActions(const SharedItem& item);
    void Refill(const SharedItem& item) const;
    void Tell(const CardHandler& handler, const SharedItem& item) const;
    /// Unless the card was hidden meanwhile.
    void TellOfTouch(const CardHandler& handler, const SharedItem& item) const;

    void SortItems(Items& items) const;
    /// The card comes back from that slot.
    void SortAndGlide(float duration, int slot, const MetaID& returning);
    void Glide(Item& item, Vector2 from, float duration) const;

    Settings settings;
    Ref<UIScrollViewer> uiScrollViewer;
    Ref<UIStackPanel> uiStackPanel;
    Ref<XUICardGroupPanel> panel;
    Items cardList;
    Items cardFIDList;
    Items specialsList;
    Items cells; ///< all that shows, by the number of its cell
    std::vector<MetaID> hiddenCards;
    CardHandler updateCardState;
};
