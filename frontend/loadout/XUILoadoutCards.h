// XUILoadoutCards.h: the list of all perks, or squad members: first those that the player has, then those that he could have.
//
//     cards->Setup(std::move(settings), std::move(handlers)); // Once.
//     cards->Populate(order);                                 // For each visit.
//     cards->Refresh();                                       // When the player's cards have changed.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/cards/XUIGroupedCardList.h"

class UIScrollViewer;
class UIStackPanel;
class XUIButtonHelper;
struct EquippableBaseCardDefinition;

/// The player chooses in which order they stand, and finds them so the next time.
class XUILoadoutCards final : public Widget
{
    REFLECTED_OBJECT(XUILoadoutCards)

public:
    using SortCriteria = XUIGroupedCardListBase::SortCriteria;

    struct Settings {
        std::string_view cardType;                 ///< CardStore::PerkCardType or SquadCardType
        std::vector<UICardGroup::Settings> groups; ///< without criteria
        bool showHeaders = false;                  ///< by which he also folds groups
        std::string_view preferenceKey;            ///< under which the chosen criterion is kept
        std::string sortFields;                    ///< "L|N|R"
        std::vector<std::string> hidden;           ///< the bases of cards that only show if he has them
        /// The group's name for a card with that base. Empty leaves it out. It's asked each time the list is filled.
        Callback<std::string(const EquippableBaseCardDefinition& base, bool isOwned)> findGroup;
        /// In a word or two, where a card is of use that isn't of use here: "Duels". Empty for all others. Unset if there are none.
        Callback<std::string(const EquippableBaseCardDefinition& base)> findOtherUse = {};
    };
    /// Of a small card.
    enum class Button { None, Equip, Equipped };
    struct Handlers {
        /// Null for a card that he doesn't have: then the friendly id tells which.
        Callback<void(const SharedCard& card, const std::string& friendlyID)> onClick;
        Callback<void(const SharedCard& card)> onHold;       ///< he may want to drag it
        Callback<void(const SharedCard& card)> onEquip;      ///< by its button
        Callback<Button(const MetaCard& card)> chooseButton; ///< of each that is unlocked
    };
    void Setup(Settings newSettings, Handlers newHandlers);

    /// In place of what was there, from its beginning on. The names of all groups give their order; without any it stays.
    void Populate(const std::vector<std::string>& groupOrder = {});
    /// What hasn't changed stays as it is.
    void Refresh();
    /// Other cards are equipped now.
    void UpdateButtons();
    /// Nothing is loaded any more.
    void Release();

    /// For lessons, scrolling and the like.
    XUIGroupedCardList& GetCards() { return cards; }
    /// See Settings::findOtherUse.
    std::string FindOtherUse(const EquippableBaseCardDefinition& base) const;
    SortCriteria GetActiveSortCriteria() const;

    Ref<UIScrollViewer> uiScrollViewerAvailable;
    Ref<UIStackPanel> uiStackPanelCards;
    Ref<XUIButtonHelper> buttonSort;
    /// Columns behind the cards, as wide as theirs, which seem to move with them. Only of a list without headers.
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementBackgroundFill;

    void EachFrame() override;

private:
    void LetGo() override;
    XUIGroupedCardList::Content Collect() const;
    void Show(XUIGroupedCardList::Content content, bool resetScroll);
    void MoveBackground() const;
    /// The next criterion.
    void OnClickSort();
    void OnClick(const XUIGroupedCardListBase::UIActionPayload& payload);
    void OnHold(const XUIGroupedCardListBase::UIActionPayload& payload);
    void ShowState(const XUIGroupedCardListBase::UIActionPayload& payload);

    Settings settings;
    Handlers handlers;
    XUIGroupedCardList cards;
    XUIGroupedCardList::Content shown;
};
