/*
 * Lists what packs can contain, as cards in groups, and for a single pack the chance of each
 * rarity. ShowPacks and ShowItems gather the prizes into a payload and open the dialog. Populate
 * then builds the card grid at once, while ShowChances asks the server in a task of its own and
 * fills in the bars when the reply comes. ShowCards sorts prizes into groups by FindGroup, and the
 * grid calls OnCardCreated to dress a card. The grid needs Update in each frame and is released
 * when the dialog has hidden.
 */
#include "frontend/rewards/ModalDialog_GachaPrizes.h"

#include <numeric>

#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "cards/GachaManager.h"
#include "cards/kinds/EquippableBaseCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "core/Helper.h"
#include "engine/Tween.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/CardLook.h"
#include "frontend/cards/RarestFirstGroup.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/cards/XUIPanelCardStars.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIGradient.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/cards/XUICardGroupPanel.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

/// The group that a card stands in.
struct Group {
    // The key that ties a group to its cards: ShowCards files cards under it and gives it to the
    // grid as groupName. Prizes with the same name share a group.
    std::string name;
    std::int32_t order = 0; ///< higher ones come first
    std::int32_t stars = 0; ///< 0 for none
    bool isOfWeapons = false;
    CardRarity rarity = CardRarity::Common;
};

/// Nothing for what isn't listed.
std::optional<Group> FindGroup(const std::string& prize)
{
    const std::string_view id = CardStore::TrimFriendly(prize);
    if (const auto* step = CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(id);
        step && (step->cardType == CardStore::PerkCardType || step->cardType == CardStore::SquadCardType)) {
        // An upgrade step stands under the unlock rank of its base card, so the steps of one card
        // stay together. Its own rank serves only if the base isn't found.
        const auto* base = CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(step->baseID);
        const std::int32_t rank = (base ? base : step)->unlockRank;
        return Group{.name = std::to_string(rank), .order = rank, .stars = rank};
    }
    // A weapon with 4 stars gets the name W4 and the order 104. The W keeps it apart from a perk
    // group named 4, and the 100 puts weapons before ranks below 100.
    if (const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(id))
        return Group{.name = fmt::format("W{}", weapon->starRating),
                     .order = weapon->starRating + 100,
                     .stars = weapon->starRating,
                     .isOfWeapons = true,
                     .rarity = CardDefinitionManager::GetRarity(id, CardRarity::Common)};
    // What has a commodity value goes into the default group, with an empty name and order 0, and
    // so behind groups of a higher order.
    return FriendlyIDData(prize).GetCommodityValue() ? std::optional(Group()) : std::nullopt;
}

/// Whole numbers that add up to 100, and none below 1 for what can happen: the likeliest has what rounding leaves.
std::array<std::int64_t, 5> GetPercents(const std::array<float, 5>& chances)
{
    // Chances of 0.7, 0.2, 0.07, 0.026 and 0.004 round to 70, 20, 7, 3 and 0. The last is raised
    // to 1, which makes 101, so the likeliest drops to 69.
    std::array<std::int64_t, 5> percents{};
    for (std::size_t i = 0; i < chances.size(); ++i)
        percents[i] = chances[i] > 0 ? std::max<std::int64_t>(std::lround(chances[i] * 100), 1) : 0;
    const auto likeliest = static_cast<std::size_t>(std::ranges::max_element(chances) - chances.begin());
    percents[likeliest] += 100 - std::accumulate(percents.begin(), percents.end(), std::int64_t(0));
    return percents;
}

void ShowHeader(const SceneObject& panel, const Group& group)
{
    // Weapon groups do without the star panel, as their header text is chosen by star number. A
    // group of rank 3 shows 2 stars.
    if (const auto* stars = panel.GetComponentInChildren<XUIPanelCardStars>(true))
        group.isOfWeapons ? stars->Collapse() : stars->Show(group.stars - 1, true); // The first rank has none.
    const Color colour = GetRarityColour(group.rarity);
    for (const char* name : {"Gradient: TL", "Gradient: BR"})
        if (auto* gradient = Helper::FindInChildren<UIGradient>(&panel, name)) {
            // Works on a copy and sets it back. Only the colour keys are replaced, with the same
            // colour at both ends; the rest of the gradient stays as it was.
            Gradient colours = gradient->GetGradient1();
            colours.colorKeys = {{colour, 0}, {colour, 1}};
            gradient->SetGradient1(colours);
        }
}

} // namespace

// Merges the decks of the named packs into one list of prizes. A name without a pack or deck is
// skipped, and if no prize is left, no dialog opens.
void ModalDialog_GachaPrizes::ShowPacks(const Packs& packs)
{
    Payload payload{.prizes = {}, .exclusiveItemIDs = packs.exclusiveItems, .chance = packs.chance};
    for (const std::string& name : packs.packs) {
        const GachaManager::GachaItem* pack = GachaManager::Get(name);
        const GachaManager::GachaDeck* deck = pack ? GachaManager::GetDeck(pack->deckOverride) : nullptr;
        if (!deck)
            continue;
        const std::vector<std::string> cards = deck->GetCards(packs.highestRegion);
        // Keeps the first of equal cards, so the prizes stay in the order in which the decks name
        // them.
        for (const std::string& card : cards)
            if (std::ranges::find(payload.prizes, card) == payload.prizes.end()) // Packs may share a deck.
                payload.prizes.push_back(card);
    }
    // Looks for a name that differs from the first. Two packs of the same name still count as one
    // and get chances; two different ones leave pack empty, and Populate then asks for none. With
    // an empty list the lambda never runs, so front() isn't reached.
    if (const auto other = std::ranges::find_if(packs.packs, [&](const std::string& each) { return each != packs.packs.front(); });
        packs.chance == Chance::Flat && !packs.packs.empty() && other == packs.packs.end())
        payload.pack = packs.packs.front();
    if (!payload.prizes.empty())
        Show<ModalDialog_GachaPrizes>(&UIPrefabContainer::prefabDialogGachaPrizes, std::move(payload),
                                      {.fader = DialogBasePayload::FaderType::Dark});
}

// Takes the prizes as given, without looking up decks. It sets no pack, so there are no bars of
// chances.
void ModalDialog_GachaPrizes::ShowItems(const std::vector<std::string>& itemIDs)
{
    if (itemIDs.empty())
        return;
    Payload payload;
    if (MetaConstsManager::metaConsts->gachaShowChance)
        payload.prizes = itemIDs;
    Show<ModalDialog_GachaPrizes>(&UIPrefabContainer::prefabDialogGachaPrizes, std::move(payload),
                                  {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_GachaPrizes::Populate()
{
    SafeUI::SetText(uiTextBlockHeaderTitle, TextManager::Msg("TX_DIALOG_Gacha_PossiblePrizes"));
    ShowInfo(payload.chance == Chance::Event ? "TX_DIALOG_GachaPrizes_EventChance" : "");
    // Stays collapsed until ShowChances has a usable reply, so a failed request leaves no empty
    // bars behind.
    uiElementChances->SetVisibility(VisibilityType::Collapsed);
    if (!payload.pack.empty())
        World::StartTask(ShowChances()); // The dialog is still hidden.
    // The grid has to know its scroll viewer and panel before ShowCards adds groups to it.
    cardGrid.Bind(*uiScrollViewerCards, *uiStackPanelCards);
    ShowCards();
}

// An empty key collapses the line instead of looking up a message. The key is read at once, so it
// must not be null.
void ModalDialog_GachaPrizes::ShowInfo(const char* key) const
{
    uiTextBlockInfo->SetText(*key ? TextManager::Msg(key) : "");
    uiTextBlockInfo->SetVisibility(*key ? VisibilityType::Visible : VisibilityType::Collapsed);
}

/// Nothing, if the server doesn't tell them.
Task<> ModalDialog_GachaPrizes::ShowChances()
{
    constexpr float barWidth = 780; ///< in layout units
    constexpr float narrowest = 4;

    // The dialog may be gone by the time the reply comes. The reference tells, and no member may
    // be touched after the wait until it has been checked.
    const Ref<ModalDialog_GachaPrizes> self = this;
    const auto reply = co_await Replied(RequestLootProb(payload.pack));
    if (!self || reply.outcome != Outcome::Done || !reply.result)
        co_return;
    // Indexed by rarity minus 1, which the loop below undoes with i + 1.
    std::array<float, 5> chances{};
    for (const MetaLootProbs& group : reply.result->probs)
        if (group.prob > 0 && !group.rewards.empty()) {
            // The first reward stands for its whole group, so the group's chance goes to that one
            // rarity. Groups of the same rarity add up.
            const CardRarity rarity = CardDefinitionManager::GetRarity(group.rewards.front(), CardRarity::Common);
            chances.at(static_cast<std::size_t>(rarity) - 1) += group.prob;
        }
    const std::array<std::int64_t, 5> percents = GetPercents(chances);
    for (std::size_t i = 0; i < chances.size(); ++i) {
        const auto rarity = static_cast<CardRarity>(i + 1);
        const VisibilityType visibility = chances[i] > 0 ? VisibilityType::Visible : VisibilityType::Collapsed;
        uiBorderShares.at(i)->SetVisibility(visibility);
        // The bar grows to its share of 780 units: a chance of 0.5 gives 390. One of 0.001 would
        // give 0.78 and is held at 4, so that it can still be seen.
        Tween::Start<float>(uiBorderShares.at(i)->GetSceneObject(),
                            {.to = std::max(chances[i] * barWidth, narrowest),
                             .duration = 0.3f,
                             .ease = Ease::OutQuad,
                             .time = TweenTime::Real,
                             .step = Bind(uiBorderShares.at(i).Get(), [](UIBorder& share, float width) { share.SetWidth(width); })});
        uiElementRarities.at(i)->SetVisibility(visibility);
        for (UIBorder* border : {uiBorderShares.at(i).Get(), uiBorderRarities.at(i).Get()})
            border->SetVertexColour(GetRarityColour(rarity));
        uiTextBlockRarities.at(i)->SetText(fmt::format("{} {}", GetRarityText(rarity), FormatNumberAsPercentage(percents[i])));
    }
    // The text and the bars appear only now, when the shares and labels have been set.
    ShowInfo("TX_DIALOG_GachaPrizes_FlatChance");
    uiElementChances->SetVisibility(VisibilityType::Visible);
}

// Works in two passes: first it files the prizes under their group names, then it adds the sorted
// groups to the grid and fills them. A prize without a group or a card definition is left out.
void ModalDialog_GachaPrizes::ShowCards()
{
    constexpr int width = 140; ///< of a card, in layout units

    XUIGroupedCardList::Content content;
    std::vector<Group> groups;
    for (const std::string& prize : payload.prizes) {
        const std::optional<Group> group = FindGroup(prize);
        const std::optional<MetaCard> card = group ? CardDefinitionManager::DummyCardFromFriendlyID(prize) : std::nullopt;
        if (!card)
            continue;
        // The first prize of a name defines the group, so the header's colour comes from that
        // card's rarity.
        if (std::ranges::find(groups, group->name, &Group::name) == groups.end())
            groups.push_back(*group);
        content.cards[group->name].push_back(std::make_shared<const MetaCard>(*card));
    }
    // Highest order first, so weapons of 4 stars at 104 come before perks of rank 12. Groups of
    // equal order stay as they were found.
    std::ranges::stable_sort(groups, std::ranges::greater(), &Group::order);
    for (const Group& group : groups) {
        const std::string header = group.isOfWeapons ? TextManager::Msg(fmt::format("TX_DIALOG_GachaPrizes_WeaponStarName_{}", group.stars))
                                                     : TextManager::Msg("TX_DIALOG_GachaPrizes_Cards");
        const UICardGroup& shown =
            cardGrid.AddGroup<RarestFirstGroup>({.groupName = group.name,
                                                 .headerText = header,
                                                 .staticAxisCount = 5,
                                                 .createCard = Bind(&CreateCard<XUIMiniCard>),
                                                 .prefab = MenuController::uiPrefabs()->prefabMiniCardGroupPanelStars,
                                                 .cardWidth = width,
                                                 .cardHeight = int(std::ceil(XUIMiniCard::GetCardHeight(width))),
                                                 .sortCriteriaList = {XUIGroupedCardListBase::SortCriteria::Level},
                                                 .sortCriteria = XUIGroupedCardListBase::SortCriteria::Level});
        ShowHeader(shown.GetPanel().GetSceneObject(), group);
    }
    // Has to be set before Populate, or cards made there would miss their marks and their preview.
    cardGrid.SetPostCreateCardDelegate(Bind<&ModalDialog_GachaPrizes::OnCardCreated>(this));
    cardGrid.Populate(content);
    // Sorting comes last, since the groups have no cards before Populate.
    for (const std::shared_ptr<UICardGroup>& group : cardGrid.GetGroups())
        group->Sort();
}

// Decides what a thumbnail says about the player's own stock, and what a click on it previews.
void ModalDialog_GachaPrizes::OnCardCreated(const XUIGroupedCardListBase::UIActionPayload& created) const
{
    const SharedCard& card = created.card->metaCard;
    auto* thumbnail = CastTo<XUIMiniCard>(created.card->miniCard.Get());
    if (!thumbnail || !card)
        return;
    thumbnail->ShowOverlay(CardLook::Of(card).name, UIPalette::cInk);
    const ProfileManager& player = *ProfileManager::Instance();
    // A card that is in the player's own profile keeps its rank and footer and is previewed with
    // its rank. The rest of the method is for mere prizes.
    if (card->iID.Valid() && player.FindCard(card->iID)) {
        thumbnail->EnablePreviewOnClick(CardPreview::DisplayFlags::ShowRank);
        return;
    }
    const std::string_view kind = CardDefinitionManager::CardTypeFromFriendlyID(card->fID);
    // Only these kinds can be marked as owned; a perk card he already has gets no such mark. Owned
    // goes before exclusive, so an exclusive weapon that he has shows as owned.
    const bool isOwnedOnce =
        kind == CardStore::WeaponCardType || kind == CardStore::BulletSkinType || kind == CardStore::WeaponSkinCardType;
    if (isOwnedOnce && player.HasCard(card->fID))
        thumbnail->ShowOwned();
    else if (std::ranges::find(payload.exclusiveItemIDs, card->fID) != payload.exclusiveItemIDs.end())
        thumbnail->ShowExclusive();
    else
        thumbnail->HideNew();
    // A prize that isn't his card has no rank of its own to show, so the icon, the footer and the
    // rank in the preview are left off.
    thumbnail->HideIconRank();
    thumbnail->HideFooter();
    thumbnail->EnablePreviewOnClick(CardPreview::DisplayFlags::None);
}

void ModalDialog_GachaPrizes::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    cardGrid.Update();
}

// The grid is bound to this dialog's scroll viewer and panel, so it is released and shut down
// before the base class finishes hiding. Populate binds it again.
void ModalDialog_GachaPrizes::OnHideComplete()
{
    cardGrid.Release();
    cardGrid.Shutdown();
    ModalDialogPrefabBase::OnHideComplete();
}

#include "frontend/rewards/ModalDialog_GachaPrizes.described.h"
