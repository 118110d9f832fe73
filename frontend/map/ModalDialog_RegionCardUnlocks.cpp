/*
 * Lists the perks whose minimum region is the given one, the player's own cards beside grey ones
 * for those he lacks. Show gathers both lists before it opens anything, and Populate turns them
 * into one group of a card grid, sorted by rarity. The grid calls OnCardCreated for its cards,
 * which decides how each one looks. While the dialog is open the grid is updated each frame, and
 * it is released when the hiding is complete.
 */
#include "frontend/map/ModalDialog_RegionCardUnlocks.h"

#include <cmath>

#include "cards/CardDefinitionManager.h"
#include "cards/FirstSteps.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "frontend/cards/RarestFirstGroup.h"
#include "frontend/cards/XUIMiniCard.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/cards/XUICardGroupPanel.h"

ModalDialog_RegionCardUnlocks::RegionCards ModalDialog_RegionCardUnlocks::GetRegionLockedCards(std::int32_t regionIndex)
{
    const std::vector<std::string>& hidden = MetaConstsManager::metaConsts->perkHiddenCards;
    const SharedCards& owned = ProfileManager::Instance()->PerkCards();
    RegionCards cards;
    for (const PerkCardDefinition* perk : GetFirstSteps<PerkCardDefinition>()) {
        const EquippableBaseCardDefinition& base = *perk->GetBaseDef();
        // The region must be equal, not just reached: index 1 lists perks with minRegion 1 but
        // none with 0. Hidden perks are left out even if the player owns them.
        if (base.minRegion != regionIndex || std::ranges::find(hidden, base.friendlyID) != hidden.end())
            continue;
        // The player's card may be at another step than the first, so its friendly id could
        // differ. The base definitions are compared by address instead, which needs the steps of a
        // perk to share one object. Cards without a perk definition don't match.
        const auto card = std::ranges::find_if(owned, [&](const SharedCard& each) {
            const auto* step = CardDefinitionManager::CardDefinition<PerkCardDefinition>(each->fID);
            return step && step->GetBaseDef() == &base;
        });
        // Each perk that gets here lands in exactly one of the two lists, which is why Populate
        // can join them without doubles.
        if (card != owned.end())
            cards.ownedCards.push_back(*card);
        else
            cards.lockedFIDs.push_back(perk->friendlyID);
    }
    return cards;
}

void ModalDialog_RegionCardUnlocks::Show(std::int32_t regionIndex)
{
    Payload payload{.regionIndex = regionIndex, .cards = GetRegionLockedCards(regionIndex)};
    if (!payload.cards.IsEmpty())
        ModalDialogPrefabBase::Show<ModalDialog_RegionCardUnlocks>(&UIPrefabContainer::prefabDialogRegionCardUnlocks, std::move(payload),
                                                                   {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_RegionCardUnlocks::Populate()
{
    constexpr int width = 140; ///< of a card, in layout units
    const std::string groupName = "Default";

    // The index counts from 0 but the title from 1, so index 1 is shown as region 2.
    SafeUI::SetText(uiTextBlockHeaderTitle,
                    TextManager::Msg("TX_DIALOG_RegionCardUnlocks_TitleV2", {{"<VALUE>", FormatNumber(payload.regionIndex + 1)}}));
    SharedCards cards = payload.cards.ownedCards;
    // The grid takes only cards, so a perk that he lacks gets a dummy one made from its friendly
    // id. If none can be made, the perk is left out.
    for (const std::string& friendlyID : payload.cards.lockedFIDs)
        if (const std::optional<MetaCard> card = CardDefinitionManager::DummyCardFromFriendlyID(friendlyID))
            cards.push_back(std::make_shared<const MetaCard>(*card));
    cardGrid.Bind(*uiScrollViewerCards, *uiStackPanelCards);
    // The card height follows from the width and is rounded up to a whole unit, so 186.2 would
    // become 187 and nothing is cut off.
    cardGrid
        .AddGroup<RarestFirstGroup>({.groupName = groupName,
                                     .staticAxisCount = 4,
                                     .createCard = Bind(&CreateCard<XUIMiniCard>),
                                     .cardWidth = width,
                                     .cardHeight = int(std::ceil(XUIMiniCard::GetCardHeight(width))),
                                     .sortCriteriaList = {XUIGroupedCardListBase::SortCriteria::Rarity},
                                     .sortCriteria = XUIGroupedCardListBase::SortCriteria::Rarity})
        .GetPanel()
        .ShowHeader(false);
    // Set before Populate, so that it is in place when the grid creates its cards.
    cardGrid.SetPostCreateCardDelegate(Bind(&OnCardCreated));
    // The key must be the name of the group added above, as that is how the cards are assigned to
    // it.
    cardGrid.Populate({.cards = {{groupName, cards}}});
    cardGrid.FindGroup(groupName)->Sort();
}

void ModalDialog_RegionCardUnlocks::OnCardCreated(const XUIGroupedCardListBase::UIActionPayload& created)
{
    auto* thumbnail = CastTo<XUIMiniCard>(created.card->miniCard.Get());
    const SharedCard& card = created.card->metaCard;
    if (!thumbnail || !card)
        return;
    // This tells his own cards from the dummies: the instance id must be valid and also be found
    // in the profile. Whatever fails either test is shown as locked.
    if (card->iID.Valid() && ProfileManager::Instance()->FindCard(card->iID)) {
        thumbnail->EnablePreviewOnClick(CardPreview::DisplayFlags::ShowRank);
        return;
    }
    // A locked card has no rank, XP or "new" mark of its own to show. It can still be clicked for
    // a preview, but without the rank.
    thumbnail->SetGreyedOut(true);
    thumbnail->HideIconRank();
    thumbnail->HideNew();
    thumbnail->HideXP();
    thumbnail->HideFooter();
    thumbnail->EnablePreviewOnClick(CardPreview::DisplayFlags::None);
}

void ModalDialog_RegionCardUnlocks::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    cardGrid.Update();
}

void ModalDialog_RegionCardUnlocks::OnHideComplete()
{
    // The grid lets go of its cards while the dialog's scroll viewer and stack panel, to which it
    // was bound, are still there; only then does the base class finish.
    cardGrid.Release();
    cardGrid.Shutdown();
    ModalDialogPrefabBase::OnHideComplete();
}

#include "frontend/map/ModalDialog_RegionCardUnlocks.described.h"
