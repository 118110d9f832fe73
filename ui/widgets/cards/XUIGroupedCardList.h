// XUIGroupedCardList.h: a scrolling list of hundreds of cards, in titled groups.
//
//     XUIGroupedCardList cards; // A field of the screen.
//     ...
//     cards.Bind(*uiScrollViewer, *uiStackPanel);
//     cards.AddGroup<PerkGroup>({.groupName = "perks", .headerText = "Perks", .staticAxisCount = 6, .createCard = Bind(&MakeCard)});
//     cards.SetClickCardHandler(Bind<&PerkScreen::ShowCard>(this));
//     cards.Populate({.cards = {{"perks", ownPerks}}});
//     ...
//     cards.Update(); // In each frame.
#pragma once

#include <optional>

#include "engine/Map.h"
#include "ui/widgets/cards/GridImageQueue.h"
#include "ui/widgets/cards/UICardGroup.h"

/// The groups stand as the stack panel is oriented. Ask nothing of it after Shutdown, or after its screen is destroyed.
class XUIGroupedCardList final : public XUIGroupedCardListBase
{
public:
    void Bind(UIScrollViewer& uiScrollViewer, UIStackPanel& uiStackPanel);
    /// No two may have the same name.
    template<class Group = UICardGroup>
    Group& AddGroup(UICardGroup::Settings settings)
    {
        const auto group = std::make_shared<Group>(std::move(settings), *uiScrollViewer, *uiStackPanel);
        Add(group);
        return *group;
    }
    /// Null if there is none.
    UICardGroup* FindGroup(std::string_view name) const;
    const std::vector<std::shared_ptr<UICardGroup>>& GetGroups() const { return cardGroups; }
    /// Does nothing unless all groups are named.
    void ArrangeGroups(const std::vector<std::string>& orderedGroupList);
    void ExpandAllGroups(bool expand);
    /// Unique folds the others away.
    void ExpandGroup(std::string_view groupName, bool unique);

    // For all groups that there are: see UICardGroup.
    void SetClickCardHandler(const CardHandler& handler);
    void SetLongClickCardHandler(const CardHandler& handler, float time);
    void SetPressureTouchCardHandler(const CardHandler& handler);
    void SetPostCreateCardDelegate(const CardHandler& handler);
    void SetPostSortDelegate(const SortHandler& handler);
    void SetSortAnimationHint(AnimationHint hint);
    void UpdateCardStates(const CardHandler& handler);

    // ---- What it shows

    /// By the names of groups. What is for others is left out.
    struct Content {
        Map<std::string, SharedCards> cards = {};
        Map<std::string, std::vector<std::string>> friendlyIDs = {}; ///< of cards that the player doesn't have
        Map<std::string, std::vector<SpecialType>> specials = {};
        std::vector<MetaID> hiddenCards = {}; ///< those in the screen's slots
    };
    /// In place of what was there.
    void Populate(const Content& content, bool resetScroll = true);
    void RepopulateCard(const SharedCard& card);
    /// The screen has other cards in its slots. The duration is in seconds; 0 or less stands for the usual one.
    void RefreshHiddenCards(const std::vector<MetaID>& slots, float sortTransitionDuration = 0);
    int GetCardCount(bool countMetaCards, bool countFIDs, bool countSpecial) const;
    /// Once in each frame.
    void Update();
    /// The groups stay, empty.
    void Release();
    /// They go, too.
    void Shutdown();

    // ---- Scrolling

    struct FocusOptions {
        bool immediate = false;
        bool forceCentre = false;  ///< also if the whole card is in view
        bool cancelScroll = false; ///< if it's in view, the content goes no further than it was going
        bool forceRight = false;   ///< to the right edge of a horizontal list
    };
    /// Scrolls until the card is in view, as soon as the list has a size. Nothing happens for a card that the list doesn't show.
    void FocusOnCard(const MetaID& id, FocusOptions options);
    void FocusOnCardFID(const std::string& friendlyID, FocusOptions options);
    void ResetScrollView() const;
    // While the player drags a card, the list stands still.
    void EnableVerticalScroll(bool enable) const;
    void EnableHorizontalScroll(bool enable) const;

    // ---- Questions

    bool GetIsVisibleOnScreen(const XUIMiniCardBase* miniCard, bool allowPartial) const;
    /// All cards of the groups that have this one, in their order, with hidden ones.
    std::vector<MetaID> FetchSortedCardList(const MetaID& containingCard) const;
    /// The small card. Null if there is none, as that card isn't in view.
    UIElement* FindCardElement(const MetaID& id) const;
    /// The first whose friendly id begins like that.
    UIElement* FindCardElementByBaseID(std::string_view friendlyID, bool focus);

private:
    struct Focus {
        MetaID id;
        std::string friendlyID;
        FocusOptions options;
    };

    void Add(const std::shared_ptr<UICardGroup>& group);
    void FocusOn(const Focus& focus);
    /// False if the viewer has no size yet.
    bool FocusOnCardRect(const Focus& focus);
    std::optional<Rect> FindLocation(const Focus& focus) const;

    Ref<UIScrollViewer> uiScrollViewer;
    Ref<UIStackPanel> uiStackPanel;
    std::vector<std::shared_ptr<UICardGroup>> cardGroups;
    GridImageQueue cardImageQueue;
    std::optional<Focus> pendingFocus;
};
