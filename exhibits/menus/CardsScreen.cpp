/*
 * Shows the player's cards in three groups, with a panel for the chosen one that can upgrade it.
 * XUIPlayerCards fills the list, and Connect gives it MenuMode_Cards::Choose as the handler for
 * touches. Connect has to come before Show, since it adds the groups that Show fills. The list and
 * the mode each remember the CardsVersion they have shown and catch up on their own when it
 * differs.
 */
#include "exhibits/menus/CardsScreen.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CardUIStateManager.h"
#include "cards/Consumables.h"
#include "cards/MissionWords.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/PerkSlots.h"
#include "engine/World.h"
#include "exhibits/cards/CardEntries.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/LootDropManager.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/cards/XUIMiniCardV.h"
#include "frontend/cards/XUIPanelCardProgress.h"
#include "frontend/cards/XUIPanelLootDropMini.h"
#include "frontend/cards/XUIStarBar.h"
#include "frontend/rewards/ModalDialog_CardLevelUp.h"
#include "frontend/rewards/ModalDialog_Consumables.h"
#include "frontend/rewards/ModalDialog_MiniCardOptions.h"
#include "frontend/rewards/ModalDialog_PurchaseGoldSquare.h"
#include "missions/data/BossStrandHelper.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionSelection.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/cards/XUICardGroupPanel.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

using Payload = XUIGroupedCardListBase::UIActionPayload;

namespace
{

constexpr std::uint16_t cardsAcross = 5; ///< of perks and squad, as many as their grid has columns

const SharedCards& GetCards(std::string_view kind)
{
    return ProfileManager::Instance()->Cards(kind);
}

/// Whether he can spend or use it. Other commodities only count something, such as his region.
bool IsOfUse(std::string_view commodity)
{
    constexpr std::array spent{ProfileManager::commodityCashS, ProfileManager::commodityHardS, std::string_view("commodityEnergy")};
    return std::ranges::count(spent, commodity) > 0 || ConsumableManager::GetDefFromCommodity(commodity);
}

/// Those that are neither perks nor squad members, as far as they have a picture and are of use.
SharedCards GetOthers()
{
    SharedCards others;
    for (const SharedCard& card : ProfileManager::Instance()->GetCards()) {
        const CardLook look = CardLook::Of(card);
        const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(card->fID);
        // Only commodities can count as empty. One with a value of 0 is left out, while cards of
        // other kinds stay whatever their value.
        const bool isEmpty = look.kind == CardLook::Kind::Commodity && (card->value <= 0 || !IsOfUse(card->fID));
        // HasProgress rules out perks and squad members, which have groups of their own. A card
        // without a weapon definition passes the last test.
        if (!look.picture.empty() && !look.HasProgress() && !isEmpty && (!weapon || !weapon->hideInMenu))
            others.push_back(card);
    }
    return others;
}

// Passes over mini cards of another type and those that hold no card.
void ShowNew(const Payload& payload)
{
    const SharedCard& card = payload.card->metaCard;
    if (auto* thumbnail = CastTo<XUICardThumbnail>(payload.card->miniCard.Get()); thumbnail && card)
        thumbnail->ShowNew(CardUIStateManager::Instance()->GetIsNewCard(*card));
}

/// A perk that is held offers the boosts of the slots for perks.
void OfferBoosts(const Payload& payload)
{
    // The long click is set for the whole list, so cards of the other groups come here too.
    if (!payload.card->metaCard || payload.card->metaCard->Type() != ProfileManager::PerkCardType)
        return;
    ModalDialog_MiniCardOptions::Options options;
    bool isOffered = false;
    for (std::int32_t slot = 0; slot < perksPerMission; ++slot) {
        if (!IsPerkBoostOffered(slot))
            continue;
        isOffered = true;
        // Slots count from 0 but are named from 1, so slot 0 reads as 1. The lambda copies the
        // number, as it runs after the loop has ended.
        ModalDialog_MiniCardOptions::Add(options, TextManager::Msg("TX_CARDS_Boost", {{"<SLOT>", std::to_string(slot + 1)}}),
                                         Bind([slot] { World::StartTask(ModalDialog_PurchaseGoldSquare::Ask(slot)); }));
    }
    if (isOffered)
        ModalDialog_MiniCardOptions::Show(&payload.card->miniCard->GetUIElement(), options);
}

/// In the region that the map shows, whose missions are loaded.
XUIStarBar::Progress CountStars()
{
    MissionManager& manager = *MissionManager::Instance();
    const std::string& regionID = *MissionSelection::regionID;
    const RegionMissions* region = manager.GetRegionMissions(regionID);
    // Without a region the number is -1 and the loop below has nothing to go through, which leaves
    // 0 of 0.
    XUIStarBar::Progress progress{.region = region ? manager.RegionIDToNum(regionID) : -1, .total = 0};
    for (const RegionMissions::Mission& mission : region ? region->missions : std::vector<RegionMissions::Mission>()) {
        progress.collected += BossStrandHelper::GetCompletedObjectiveCount(*mission);
        // Adds 1 or 0. Five missions, one of them for cash and one in the arena, make a total of
        // 3.
        progress.total +=
            mission->resolvedMissionType != MissionWords::cashMissionType && mission->resolvedMissionType != MissionWords::arenaMissionType;
    }
    return progress;
}

} // namespace

// ---- All cards

void XUIPlayerCards::Connect(const Handler& handler)
{
    onTouched = handler;
    cards.Bind(GetSceneObject().RequireComponent<UIScrollViewer>(), *uiStackPanelCards);
    // Refresh reaches the groups by index, so perks, squad and others must be added in this order.
    AddGroup("perks", "TX_CARDS_Perks", cardsAcross, 200, 244, Bind(&CreateCard<XUIMiniCardV2>));
    AddGroup("squad", "TX_CARDS_Squad", cardsAcross, 200, 244, Bind(&CreateCard<XUIMiniCardV2>));
    // These two share a grid, in which PlacePerksAndSquad can set them beside or below each other.
    for (const char* name : {"perks", "squad"})
        uiGridPerksAndSquad->AddChild(&cards.FindGroup(name)->GetUI());
    AddGroup("others", "TX_CARDS_Others", 9, 112, 140, Bind(&CreateCard<XUIMiniCard>));
    cards.SetClickCardHandler(Bind<&XUIPlayerCards::OnTouched>(this));
    cards.SetLongClickCardHandler(Bind(&OfferBoosts), 0.5f);
    cards.UpdateCardStates(Bind(&ShowNew));
}

// Afterwards the list holds no pointer to the screen that had connected.
void XUIPlayerCards::LetGo()
{
    onTouched = {};
}

void XUIPlayerCards::AddGroup(const char* name, const char* header, int countAcross, int width, int height,
                              const Callback<XUIMiniCardBase&(Transform& parent)>& createCard)
{
    const XUICardGroupPanel& panel = cards
                                         .AddGroup({.groupName = name,
                                                    .headerText = TextManager::Msg(header),
                                                    .staticAxisCount = countAcross,
                                                    .createCard = createCard,
                                                    .cardWidth = width,
                                                    .cardHeight = height})
                                         .GetPanel();
    // The groups offer no sorting or folding here, and collapsed buttons take up no room.
    panel.buttonSort->SetVisibility(UIElement::VisibilityType::Collapsed);
    panel.buttonToggleVisibility->SetVisibility(UIElement::VisibilityType::Collapsed);
}

void XUIPlayerCards::PlacePerksAndSquad()
{
    // With at most two cards in each, both groups are two columns wide and the squad begins in
    // column 2 of the same row. As soon as one has three, both span all five columns and the squad
    // moves to row 1.
    constexpr std::uint16_t few = 2;
    const bool isBeside = GetCards(ProfileManager::PerkCardType).size() <= few && GetCards(ProfileManager::SquadCardType).size() <= few;
    const std::uint16_t across = isBeside ? few : cardsAcross;
    for (const char* name : {"perks", "squad"}) {
        UICardGroup& group = *cards.FindGroup(name);
        group.SetCountAcross(across);
        group.GetUI().SetColumnSpan(across);
    }
    UIElement& squad = cards.FindGroup("squad")->GetUI();
    squad.SetColumn(isBeside ? few : 0);
    squad.SetRow(isBeside ? 0 : 1);
}

void XUIPlayerCards::Show(bool resetScroll)
{
    isShown = true;
    // Noted here too, or the next EachFrame would refresh what has just been filled.
    version = ProfileManager::CardsVersion();
    PlacePerksAndSquad();
    cards.Populate({.cards = {{"perks", GetCards(ProfileManager::PerkCardType)},
                              {"squad", GetCards(ProfileManager::SquadCardType)},
                              {"others", GetOthers()}}},
                   resetScroll);
}

void XUIPlayerCards::Release()
{
    // Keeps EachFrame away from the released cards until the next Show.
    isShown = false;
    cards.Release();
}

void XUIPlayerCards::EachFrame()
{
    if (!isShown)
        return;
    // Goes before Update, so that it already works with the new cards in this frame.
    if (version != ProfileManager::CardsVersion())
        Refresh();
    cards.Update();
}

// Picks the cheaper of two ways. If a group has other ids, another number of cards or another
// order, the whole list is filled again. If the ids agree, as after an upgrade, only the cards
// whose objects differ are replaced.
void XUIPlayerCards::Refresh()
{
    version = ProfileManager::CardsVersion();
    // The same order as that of the groups, since both are walked by one index.
    const std::vector<SharedCards> now{GetCards(ProfileManager::PerkCardType), GetCards(ProfileManager::SquadCardType), GetOthers()};
    const auto isThere = [](const SharedCard& card, const XUIGroupedCardListBase::SharedItem& item) {
        // Compares ids, as a card that has changed may come as another object with the same id.
        return card->iID == item->metaCard->iID;
    };
    for (std::size_t i = 0; i < now.size(); ++i)
        if (!std::ranges::equal(now[i], cards.GetGroups()[i]->GetCards(), isThere)) {
            // A change of the cards must not throw the player back to the top, so the scrolling
            // isn't reset.
            Show(false);
            return;
        }
    for (std::size_t i = 0; i < now.size(); ++i) // Those that are still there keep their thumbnails.
        for (std::size_t k = 0; k < now[i].size(); ++k)
            if (cards.GetGroups()[i]->GetCards()[k]->metaCard != now[i][k])
                cards.RepopulateCard(now[i][k]);
}

// ---- The screen

namespace
{

// Everything turns on the chosen card: Begin, Choose and Update set it through Show, and Upgrade
// works on it. As the profile may replace its cards, the mode finds the chosen one again before it
// shows it after a change.
class MenuMode_Cards final : public MenuModeWith<UIElementCollection_Cards>
{
public:
    void Awake() override
    {
        MenuMode::Awake();
        elements.purchaseButtonUpgrade->onClick = Bind<&MenuMode_Cards::Upgrade>(this);
        elements.lootDrops->SetEventHandler(Bind<&MenuMode_Cards::CollectDrop>(this));
        chosenPicture.Bind(elements.uiImageChosen, true);
        elements.playerCards->Connect(Bind<&MenuMode_Cards::Choose>(this));
        elements.starBar->Setup({.usage = StarBarManager::Usage::Missions, .toolTipText = TextManager::Msg("TX_CARDS_Stars")});
    }
    void Begin(int prevMode) override
    {
        MenuMode::Begin(prevMode);
        if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance()) {
            strip->ShowBackButton(TextManager::Msg("TX_MENU_Back"));
            strip->SetupView(MenuOverlay_TopStrip::View::Title);
            strip->SetupTitle(stripOwner, {.text = TextManager::Msg("TX_MENU_Cards"), .usesState = true});
        }
        elements.lootDrops->Populate();
        elements.playerCards->Show();
        elements.starBar->Show(CountStars());
        const SharedCards& perks = GetCards(ProfileManager::PerkCardType);
        // The card from the last visit is kept if it can still be found. Otherwise the first perk
        // is chosen, and without perks the null goes on to Show, which hides the panel.
        const SharedCard before = FindCardAgain(chosen);
        Show(before || perks.empty() ? before : perks.front());
    }
    void End(int nextMode) override
    {
        // The chosen card isn't cleared, so that the next Begin can return to it.
        elements.playerCards->Release();
        chosenPicture.CleanUp();
        MenuMode::End(nextMode);
    }
    void Update() override
    {
        elements.lootDrops->DoUpdate();
        // Show notes the version, so this happens once for each change. The list sees to itself in
        // its own EachFrame.
        if (version != ProfileManager::CardsVersion())
            Show(FindCardAgain(chosen));
    }

protected:
    std::vector<std::string> DoEnumerateAssets() const override { return {"menus/Cards.json"}; }

private:
    void Choose(const SharedCard& card)
    {
        Show(card);
        // The panel shows the card in either case. A consumable with an action then opens its own
        // dialog in place of the preview.
        const ConsumableDefinition* token = ConsumableManager::GetDefFromCommodity(card->fID);
        if (token && !token->action.empty()) {
            ModalDialog_Consumables::Open();
            return;
        }
        CardPreview::Show({.card = chosen, .upgradeState = CardPreview::UpgradeState::Current});
    }

    /// Null for none.
    void Show(const SharedCard& card)
    {
        version = ProfileManager::CardsVersion();
        if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance())
            strip->PopulateTitleState(stripOwner, TextManager::Msg("TX_CARDS_State", ProfileManager::Instance()->GetCards().size()));
        // Has to be worked out before chosen is replaced. The same id means that the card itself
        // has changed, so its bar moves to the new progress. For another card the bar is set at
        // once, as moving from the old one's progress would mean nothing.
        const bool isSame = chosen && card && chosen->iID == card->iID;
        chosen = card;
        elements.uiChosen->SetVisibility(card ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Hidden);
        if (!card)
            return;
        const CardLook look = CardLook::Of(card);
        const CardEntry entry = DescribeCard(card);
        chosenPicture.LoadFromPath(look.picture);
        elements.uiTextBlockName->SetText(look.name);
        elements.uiTextBlockDetails->SetText(entry.details);
        if (!look.HasProgress())
            elements.progress->Hide();
        else if (isSame)
            elements.progress->AnimateTo(look.progress);
        else
            elements.progress->Show(look.progress);
        // If the button can't show a cost, it gets the action as its text.
        if (!elements.purchaseButtonUpgrade->Show({.cost = entry.cost, .item = card->fID}))
            elements.purchaseButtonUpgrade->ShowText(entry.action);
        // An entry without a request has nothing to ask of the server, so its button goes,
        // whatever was written on it.
        elements.purchaseButtonUpgrade->GetSceneObject().SetActive(static_cast<bool>(entry.request));
    }

    void CollectDrop()
    {
        const LootDropManager& drops = *LootDropManager::Instance();
        // A push without a chest, or while the refresh is stalled, does nothing.
        if (drops.GetChestCount() > 0 && !drops.GetStallUIRefresh())
            StartCoroutine([]() -> Task<> { co_await LootDropManager::Instance()->Collect(); }());
    }
    void Upgrade()
    {
        // The entry is described anew at the push, so the request belongs to the card as it is
        // now.
        if (const auto request = DescribeCard(chosen).request)
            StartCoroutine(UpgradeCard(chosen, request));
    }
    // Static and with copies of its own, since Update may replace the chosen card while this
    // waits.
    static Task<> UpgradeCard(SharedCard card, std::function<std::shared_ptr<RequestHandle>()> request)
    {
        // The look and the stats are taken before the request, so that the dialog can tell what
        // was there before the upgrade. The card it shows is found again afterwards.
        const CardLook before = CardLook::Of(card);
        const bool isUnlocking = before.progress.GetCanUnlock();
        const std::vector<UpgradeStatItem> stats = GatherUpgradeStats(card, {.showUnlockStats = isUnlocking});
        // Without a result neither dialog opens.
        const auto rewards = co_await Obtain({.request = Bind(std::move(request))});
        if (!rewards)
            co_return;
        if (before.HasProgress())
            co_await ModalDialog_CardLevelUp::Present({.card = FindCardAgain(card), .statList = stats, .isUnlocking = isUnlocking});
        // Waits its turn, so the rewards come after the dialog for the new level has been closed.
        co_await ShowRewards({.packs = *rewards});
    }

    static constexpr const char* stripOwner = "cards";

    SharedCard chosen; ///< null for none
    XUIImageLoader chosenPicture;
    std::int32_t version = -1; ///< of the player's cards, as it is shown
};

// Constructing this object registers the mode as the program starts, so nothing has to call it.
const MenuModeRegistration<MenuMode_Cards> registration(MenuModes::sampleCards);

} // namespace

#include "exhibits/menus/CardsScreen.described.h"
