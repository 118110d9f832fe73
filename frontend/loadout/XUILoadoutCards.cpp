/*
 * Fills, sorts and refreshes a scrolling list of perk or squad cards, both owned and not. Setup
 * stores the settings and handlers that the other methods read, so it must come first. Collect
 * turns the player's cards and the first steps of the chains into content by group; Show hands
 * that to the list, sorts it and keeps it in shown. Refresh compares a new collection with shown
 * to decide between a rebuild and single cards. The order comes from LoadoutGroup, which maps each
 * card's progress to one number. Clicks, holds and equip buttons go out through the handlers.
 */
#include "frontend/loadout/XUILoadoutCards.h"

#include <unordered_set>

#include "cards/CardDefinitionManager.h"
#include "cards/CardProgress.h"
#include "cards/FirstSteps.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "core/EnumHelper.h"
#include "data/PlayerPrefsHelper.h"
#include "frontend/cards/CardLook.h"
#include "frontend/cards/XUIMiniCardV.h"
#include "player/ProfileManager.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/cards/XUICardGroupPanel.h"
#include "ui/widgets/cards/XUIObjectDragAndDrop.h"

using SortCriteria = XUIGroupedCardListBase::SortCriteria;
using Payload = XUIGroupedCardListBase::UIActionPayload;

namespace
{

/// Null if there is none, or it's no step of a chain.
const EquippableBaseCardDefinition* FindStep(std::string_view friendlyID)
{
    const auto* definition = CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(friendlyID);
    return definition && definition->GetBaseDef() ? definition : nullptr;
}

/// The same.
const EquippableBaseCardDefinition* FindBase(std::string_view friendlyID)
{
    const EquippableBaseCardDefinition* step = FindStep(friendlyID);
    return step ? step->GetBaseDef() : nullptr;
}

std::string GetCardName(const EquippableBaseCardDefinition& base)
{
    // Only perks and squad members may come here: whatever isn't exactly a PerkCardDefinition is
    // cast to SquadCardDefinition without a check.
    if (&base.GetType() == reflect::TypeOf<PerkCardDefinition>())
        return static_cast<const PerkCardDefinition&>(base).GetName();
    return static_cast<const SquadCardDefinition&>(base).GetName();
}

/// What is of no use here comes after all the others that he has.
constexpr std::int32_t otherUseOrder = 1'000'000;

/// Those that he has come farthest with are the first.
std::int32_t GetLevelOrder(const CardProgress& progress)
{
    // The level in percent of the highest, rounded down: level 3 of 8 gives 37. It only orders
    // cards of the same state and rank, as a whole rank weighs 1000.
    const std::int32_t share = progress.maxLevel > 0 ? 100 * progress.level / progress.maxLevel : 0;
    const std::int32_t rank = 1000 * progress.rank;
    // Smaller numbers come first. The states lie 10,000 apart, so they don't mix while ranks stay
    // below 10. An unlocked card of rank 2 at level 5 of 10 gets -70,000 - 2,000 - 50 = -72,050,
    // behind one of the same rank that can be upgraded, at -92,000.
    return progress.GetIsMaxed()      ? -100'000 - rank
           : progress.GetCanUpgrade() ? -90'000 - rank
           : progress.GetCanUnlock()  ? -80'000 - rank
           : progress.GetIsUnlocked() ? -70'000 - rank - share
                                      : -60'000 - rank - share;
}

/// Of a card that he doesn't have: those that he will have to wait for are the last.
std::int32_t GetLevelOrder(const EquippableBaseCardDefinition& firstStep)
{
    // Higher ranks and levels come first here too. Rank 1 and level 1 give -1,001; if the card
    // can't be obtained that becomes 98,999, and with a lock for region 2 it becomes 1,998,999.
    const std::int32_t order = -firstStep.level - 1000 * firstStep.rank;
    if (EquippableBaseCardDefinition::GetIsRegionLocked(&firstStep))
        return order + 1'000'000 * firstStep.GetBaseDef()->minRegion;
    return EquippableBaseCardDefinition::GetCanBeObtained(&firstStep, true, true) ? order : order + 100'000;
}

class LoadoutGroup final : public UICardGroup
{
public:
    using UICardGroup::UICardGroup;
    Ref<const XUILoadoutCards> list;

protected:
    std::vector<ItemSortData> GetSortValues(const Items& items) const override
    {
        // One value per item, in the same order, since a value doesn't say which item it belongs
        // to. That's why an unknown card gets a default entry rather than none.
        std::vector<ItemSortData> values;
        for (const SharedItem& item : items) {
            const std::string& friendlyID = item->metaCard ? item->metaCard->fID : item->friendlyID;
            const EquippableBaseCardDefinition* step = FindStep(friendlyID);
            if (!step) { // The server has newer definitions.
                values.emplace_back();
                continue;
            }
            // Rarity is negated for the same reason as the level: the higher ones come first.
            values.push_back({.level = item->metaCard ? GetLevelOrder(CardProgress::Create(item->metaCard.get())) : GetLevelOrder(*step),
                              .rarity = -std::int32_t(CardDefinitionManager::GetRarity(friendlyID, CardRarity::Common)),
                              .name = GetCardName(*step->GetBaseDef())});
            if (!list->FindOtherUse(*step->GetBaseDef()).empty())
                values.back().level += otherUseOrder;
        }
        return values;
    }
};

/// Of the perks, or else of the squad's members.
std::vector<const EquippableBaseCardDefinition*> CollectFirstSteps(std::string_view cardType)
{
    const auto collect = [](const auto& steps) { return std::vector<const EquippableBaseCardDefinition*>(steps.begin(), steps.end()); };
    return cardType == CardStore::PerkCardType ? collect(GetFirstSteps<PerkCardDefinition>())
                                               : collect(GetFirstSteps<SquadCardDefinition>());
}

/// Though they may have changed.
bool HasSameCards(const XUIGroupedCardList::Content& first, const XUIGroupedCardList::Content& second)
{
    // Compares ids and their order only. A card with the same iID but new data counts as the same,
    // which lets Refresh update it in place.
    return first.friendlyIDs == second.friendlyIDs &&
           std::ranges::equal(first.cards, second.cards, [](const auto& group, const auto& other) {
               return group.first == other.first && std::ranges::equal(
                                                        group.second, other.second, {}, [](const SharedCard& card) { return card->iID; },
                                                        [](const SharedCard& card) { return card->iID; });
           });
}

} // namespace

void XUILoadoutCards::Setup(Settings newSettings, Handlers newHandlers)
{
    settings = std::move(newSettings);
    handlers = std::move(newHandlers);
    cards.Bind(*uiScrollViewerAvailable, *uiStackPanelCards);
    std::vector<SortCriteria> offered = UICardGroup::ExtractSortCriteria(settings.sortFields);
    if (offered.empty())
        offered = {SortCriteria::Level};
    // A stored name that is no criterion, or that says None, falls back to the first one offered.
    const auto chosen = EnumHelper::EnumValue<SortCriteria>(PlayerPrefsHelper::ReadString(settings.preferenceKey, ""));
    // Works on a copy of each group, so the criteria go to the list while settings keep what was
    // handed in.
    for (UICardGroup::Settings group : settings.groups) {
        group.sortCriteriaList = offered;
        group.sortCriteria = chosen.value_or(SortCriteria::None) != SortCriteria::None ? *chosen : offered.front();
        auto& added = cards.AddGroup<LoadoutGroup>(std::move(group));
        added.list = this;
        XUICardGroupPanel& panel = added.GetPanel();
        panel.ShowHeader(settings.showHeaders);
        panel.buttonSort->SetVisibility(UIElement::VisibilityType::Collapsed); // There is one for all.
        panel.AllowToggleVisibility(settings.showHeaders);
    }
    if (uiElementBackgroundFill)
        uiElementBackgroundFill->GetSceneObject().SetActive(!settings.showHeaders);
    buttonSort->WhenClicked(Bind<&XUILoadoutCards::OnClickSort>(this));
    cards.SetClickCardHandler(Bind<&XUILoadoutCards::OnClick>(this));
    // Takes its delay from drag and drop, so that holding a card and starting to drag it take
    // equally long.
    cards.SetLongClickCardHandler(Bind<&XUILoadoutCards::OnHold>(this), XUIObjectDragAndDrop::initiateDragClickDelay);
    cards.SetPressureTouchCardHandler(Bind<&XUILoadoutCards::OnHold>(this));
    cards.UpdateCardStates(Bind<&XUILoadoutCards::ShowState>(this));
}

void XUILoadoutCards::LetGo()
{
    settings = {};
    handlers = {};
}

void XUILoadoutCards::Populate(const std::vector<std::string>& groupOrder)
{
    Show(Collect(), true);
    cards.ArrangeGroups(groupOrder);
    cards.ExpandAllGroups(true);
}

void XUILoadoutCards::Refresh()
{
    // Rebuilds only if cards were added, removed, regrouped or reordered, and then without
    // resetting the scroll position. Otherwise both contents have the same shape, so the indices
    // below fit shown as well.
    XUIGroupedCardList::Content content = Collect();
    if (!HasSameCards(content, shown)) {
        Show(std::move(content), false);
        return;
    }
    // Compares pointers, not data: a card is drawn again if its object was replaced.
    for (const auto& [group, now] : content.cards)
        for (std::size_t i = 0; i < now.size(); ++i)
            if (now[i] != shown.cards[group][i])
                cards.RepopulateCard(now[i]);
    shown = std::move(content);
}

void XUILoadoutCards::Show(XUIGroupedCardList::Content content, bool resetScroll)
{
    cards.Populate(content, resetScroll);
    for (const std::shared_ptr<UICardGroup>& group : cards.GetGroups())
        group->Sort();
    shown = std::move(content);
}

XUIGroupedCardList::Content XUILoadoutCards::Collect() const
{
    XUIGroupedCardList::Content content;
    std::unordered_set<const EquippableBaseCardDefinition*> owned;
    for (const SharedCard& card : ProfileManager::Instance()->Cards(settings.cardType)) {
        const EquippableBaseCardDefinition* base = FindBase(card->fID);
        if (!base)
            continue;
        // Noted before the group is asked for, so that an owned card which findGroup leaves out
        // doesn't come back below as one he lacks.
        owned.insert(base);
        if (const std::string group = settings.findGroup(*base, true); !group.empty())
            content.cards[group].push_back(card);
    }
    for (const EquippableBaseCardDefinition* step : CollectFirstSteps(settings.cardType)) {
        const EquippableBaseCardDefinition& base = *step->GetBaseDef();
        if (owned.contains(&base) || std::ranges::count(settings.hidden, base.friendlyID) > 0)
            continue;
        if (const std::string group = settings.findGroup(base, false); !group.empty())
            content.friendlyIDs[group].push_back(step->friendlyID);
    }
    return content;
}

void XUILoadoutCards::Release()
{
    cards.Release();
    shown = {};
}

void XUILoadoutCards::EachFrame()
{
    cards.Update();
    if (uiElementBackgroundFill && !settings.showHeaders && !cards.GetGroups().empty())
        MoveBackground();
}

void XUILoadoutCards::MoveBackground() const
{
    const std::vector<UIGridColumn>& columns = cards.GetGroups().front()->GetItemsGrid().GetColumnDefinitions();
    if (columns.empty())
        return;
    // The division brings the scroll position into the units of the column widths. As the columns
    // repeat, only the remainder counts: 365 with columns of 100 shifts by 65, and -365 by -65,
    // since fmod keeps the sign.
    const float scrolled = uiScrollViewerAvailable->GetScrollPosition().x / UIManager::GetDefinitionScalar();
    uiElementBackgroundFill->SetOffset({std::fmod(scrolled, columns.front().width.value), 0});
}

void XUILoadoutCards::UpdateButtons()
{
    cards.UpdateCardStates(Bind<&XUILoadoutCards::ShowState>(this));
}

void XUILoadoutCards::ShowState(const Payload& payload)
{
    auto* thumbnail = CastTo<XUIMiniCardV>(payload.card->miniCard.Get());
    if (!thumbnail)
        return;
    const SharedCard& card = payload.card->metaCard;
    thumbnail->SetGreyedOut(!card);
    // A locked card is treated like one he doesn't have: chooseButton isn't asked, and no button
    // shows.
    const bool isUnlocked = card && CardProgress::Create(card.get()).GetIsUnlocked();
    const Button button = isUnlocked ? handlers.chooseButton(*card) : Button::None;
    // The base can't be null here, because Collect leaves out owned cards without one.
    if (button == Button::Equip)
        thumbnail->ShowEquip(handlers.onEquip, FindOtherUse(*FindBase(card->fID)));
    else if (button == Button::Equipped)
        thumbnail->ShowEquipped();
    else
        thumbnail->HideEquip();
}

void XUILoadoutCards::OnClick(const Payload& payload)
{
    handlers.onClick(payload.card->metaCard, payload.card->friendlyID);
}

void XUILoadoutCards::OnHold(const Payload& payload)
{
    // Only owned cards can be picked up; holding any other does nothing.
    if (payload.card->metaCard)
        handlers.onHold(payload.card->metaCard);
}

std::string XUILoadoutCards::FindOtherUse(const EquippableBaseCardDefinition& base) const
{
    return settings.findOtherUse ? settings.findOtherUse(base) : "";
}

SortCriteria XUILoadoutCards::GetActiveSortCriteria() const
{
    // The first group speaks for all: Setup gives each the same criterion, and OnClickSort moves
    // them on together.
    return cards.GetGroups().empty() ? SortCriteria::None : cards.GetGroups().front()->GetActiveSortCriteria();
}

void XUILoadoutCards::OnClickSort()
{
    for (const std::shared_ptr<UICardGroup>& group : cards.GetGroups())
        group->SelectNextSortCriteria();
    // Saved by name after the groups have moved on, in the form that Setup reads back.
    PlayerPrefsHelper::WriteString(settings.preferenceKey, std::string(EnumHelper::EnumName(GetActiveSortCriteria())));
}

#include "frontend/loadout/XUILoadoutCards.described.h"
