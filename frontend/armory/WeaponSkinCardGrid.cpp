/*
 * Sorts weapon skins and bullets into named groups of a card list, and remembers the order that
 * the player chose. WhenBound creates the groups, and Refresh fills them by the same names, so
 * binding has to come first. All groups share one list of criteria and one starting point, and
 * OnClickSort moves them on together. That is why the first group can speak for all when the
 * criterion is read or stored.
 */
#include "frontend/armory/WeaponSkinCardGrid.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "core/EnumHelper.h"
#include "data/PlayerPrefsHelper.h"
#include "frontend/cards/XUIMiniCard.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/cards/XUICardGroupPanel.h"

using SortCriteria = XUIGroupedCardListBase::SortCriteria;

namespace
{

/// The level of a skin is its place in the catalogue. In everything else they are equal.
class SkinGroup final : public UICardGroup
{
public:
    using UICardGroup::UICardGroup;

protected:
    // Returns one value per item, in the order of the items. Fields other than level keep their
    // defaults, so they can't separate two skins.
    std::vector<ItemSortData> GetSortValues(const Items& items) const override
    {
        Map<std::string, std::int32_t> places;
        // In an assignment the right side is evaluated first, so size() doesn't count the new
        // entry yet: the first skin gets 0, the second 1.
        for (const auto& skin : CardDefinitionManager::CardDefinitions<WeaponSkinCardDefinition>())
            places[skin.friendlyID] = std::int32_t(places.size());
        std::vector<ItemSortData> values;
        for (const SharedItem& item : items) {
            // The id of the meta card goes before the item's own. An id that isn't in the
            // catalogue of skins gets -1, below the first place.
            const std::int32_t* place = places.TryGet(item->metaCard ? item->metaCard->fID : item->friendlyID);
            values.push_back({.level = place ? *place : -1});
        }
        return values;
    }
};

// Never empty, as WhenBound takes front() of it: Level stands in while the constants aren't
// loaded, or if they yield no criterion.
std::vector<SortCriteria> GetOfferedCriteria()
{
    std::vector<SortCriteria> offered;
    if (MetaConstsManager::isLoaded)
        offered = UICardGroup::ExtractSortCriteria(MetaConstsManager::metaConsts->perkCardGroupSortFields);
    return offered.empty() ? std::vector{SortCriteria::Level} : offered;
}

} // namespace

void WeaponSkinCardGrid::WhenBound()
{
    constexpr int cardWidth = 124;

    cards.Bind(*uiScrollViewerAvailableWeaponSkins, *uiStackPanelCards);
    const std::vector<SortCriteria> offered = GetOfferedCriteria();
    // A stored name that gives no criterion, or None, leads to the first one offered. The optional
    // is dereferenced below only when it holds something other than None.
    const auto chosen = EnumHelper::EnumValue<SortCriteria>(PlayerPrefsHelper::ReadString(preferenceKey, ""));
    for (const char* name : {groupNameSpecial, groupNameAvailable, groupNameOwned, groupNameSoldOut, groupNameBullets})
        cards
            .AddGroup<SkinGroup>({.groupName = name,
                                  .headerText = TextManager::Msg(fmt::format("TX_LOADOUT_WeaponSkin_GroupName_{}", name)),
                                  .createCard = ::Bind(&CreateCard<XUIMiniCard>),
                                  .cardWidth = cardWidth,
                                  .cardHeight = int(XUIMiniCard::GetCardHeight(cardWidth)),
                                  .sortCriteriaList = offered,
                                  .sortCriteria = chosen.value_or(SortCriteria::None) != SortCriteria::None ? *chosen : offered.front()})
            .GetPanel()
            .ShowHeader(false);
}

void WeaponSkinCardGrid::Refresh(const std::vector<std::string>& skins, const std::vector<std::string>& bullets, bool resetScroll)
{
    // Built anew on each call, so a skin bought since the last one moves from Available to Owned.
    // The card for "no skin" is there even if there are no skins.
    XUIGroupedCardList::Content content{.specials = {{groupNameSpecial, {XUIGroupedCardListBase::SpecialType::Remove}}}};
    for (const std::string& id : skins) {
        const auto* skin = CardDefinitionManager::CardDefinition<WeaponSkinCardDefinition>(id);
        // Owning is tested first, so a skin that the player has is shown even without a
        // definition. One that he lacks is left out if it has no definition, and counts as sold
        // out if it has no purchaseID.
        if (const SharedCard card = ProfileManager::Instance()->FindCard(id))
            content.cards[groupNameOwned].push_back(card);
        else if (skin)
            content.friendlyIDs[skin->purchaseID.empty() ? groupNameSoldOut : groupNameAvailable].push_back(id);
    }
    // The card that leads back to the usual bullets makes sense only beside special ones, so an
    // empty list leaves the group without it.
    if (!bullets.empty())
        content.specials[groupNameBullets].push_back(XUIGroupedCardListBase::SpecialType::Remove);
    for (const std::string& id : bullets)
        if (const SharedCard card = ProfileManager::Instance()->FindCard(id))
            content.cards[groupNameBullets].push_back(card);
        else
            content.friendlyIDs[groupNameBullets].push_back(id);
    cards.Populate(content, resetScroll);
}

SortCriteria WeaponSkinCardGrid::GetActiveSortCriteria() const
{
    // None until WhenBound has added the groups; front() of an empty list would be undefined.
    return cards.GetGroups().empty() ? SortCriteria::None : cards.GetGroups().front()->GetActiveSortCriteria();
}

void WeaponSkinCardGrid::OnClickSort()
{
    for (const std::shared_ptr<UICardGroup>& group : cards.GetGroups())
        group->SelectNextSortCriteria();
    // Written after the step, so the new criterion is stored. It's saved by its enum name, which
    // WhenBound turns back into a value.
    PlayerPrefsHelper::WriteString(preferenceKey, std::string(EnumHelper::EnumName(GetActiveSortCriteria())));
}

#include "frontend/armory/WeaponSkinCardGrid.described.h"
