/*
 * Shows a pack of cards with its price and a picture or model, and sells it, or hands it out if it
 * is a supply drop. Populate takes the pack over and resets what was shown. For a pack on sale,
 * Show fills in price and texts, and EachFrame calls it again when the cards' version has changed.
 * For supply drops, EachFrame compares their state with the one shown and calls ShowDrops if it
 * differs. EachFrameLate asks for the model once the panel is in view. A click starts Buy or
 * Collect as a task that can outlast the panel, and isBusy bars a second one meanwhile.
 */
#include "frontend/store/packs/XUIPanelPurchaseCardPack.h"

#include "cards/CardLayoutPackSetup.h"
#include "cards/GachaManager.h"
#include "cards/PurchaseItem.h"
#include "core/EnumHelper.h"
#include "core/Helper.h"
#include "core/Layers.h"
#include "core/ScopedFlag.h"
#include "core/StringHelper.h"
#include "engine/graphics/Shader.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/LootDropManager.h"
#include "frontend/cards/Obtain.h"
#include "frontend/rewards/ModalDialog_GachaPrizes.h"
#include "frontend/store/packs/SupplyDropQuestions.h"
#include "frontend/store/shop/ShopContent.h"
#include "frontend/tutorial/TutorialManager.h"
#include "player/CardAmount.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/viewport/UIViewport3D.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

/// In his language, with colours. Empty without an end of the key.
std::string GetText(std::string_view key, std::string_view end)
{
    return end.empty() ? "" : UIPalette::Expand(TextManager::Msg(fmt::format("{}{}", key, end)));
}

void ShowLine(UITextBlock* line, const std::string& text)
{
    SafeUI::SetText(line, text);
    SafeUI::SetVisibility(line, text.empty() ? Collapsed : Visible);
}

bool IsNextDropEpic()
{
    const LootDropManager& drops = *LootDropManager::Instance();
    const std::vector<LootDropManager::ChestType> chests = drops.GetChests();
    // If chests wait, the last of the list is taken as the next one. With none waiting, the coming
    // drop is epic when the count until then is 0.
    return chests.empty() ? drops.GetDropsUntilEpic() == 0 : chests.back() == LootDropManager::ChestType::Epic;
}

/// The server tells which ones wait, and lets them begin for who has had none.
Task<> UpdateDrops()
{
    constexpr std::int32_t noChest = -1;
    co_await Replied(RequestUpdateLootDrop(noChest));
}

std::string GetBragKey(const std::string& purchase)
{
    const std::string own = "TX_CARTELMESSAGE_Brag_Gacha_" + purchase;
    // A purchase can have a brag text of its own; the others share the general one.
    return TextManager::GetHasMessage(own) ? own : "TX_CARTELMESSAGE_Brag_Gacha";
}

} // namespace

XUIPanelPurchaseCardPack& XUIPanelPurchaseCardPack::Create(Transform& parent)
{
    return Make<XUIPanelPurchaseCardPack>(*MenuController::uiPrefabs()->prefabPanelPurchaseCardPack, parent);
}

void XUIPanelPurchaseCardPack::WhenBound()
{
    buttonPurchase->onClick = Bind<&XUIPanelPurchaseCardPack::OnClickPurchase>(this);
    // The info button and the viewport may be lacking in a prefab. The purchase button may not: it
    // is used without a check.
    if (buttonInfo)
        buttonInfo->WhenClicked(Bind<&XUIPanelPurchaseCardPack::ShowPrizes>(this));
    if (uiViewport3DCardPack)
        uiViewport3DCardPack->SetRenderShader(Shader::Find("Zub/GUI/Transparent")); // One sees the rarity behind it.
}

std::string_view XUIPanelPurchaseCardPack::GetMeta(std::string_view key) const
{
    return GetCommaSeparatedProperty(pack.eventItem.metaData, key);
}

// Divides the panel into its two kinds: one with a price that is bought, one with a countdown that
// is collected.
bool XUIPanelPurchaseCardPack::IsSupplyDrop() const
{
    return pack.groupName.starts_with("perk_supply");
}

// ---- What it shows

void XUIPanelPurchaseCardPack::Populate(CardEventManager::EventDetails newPack, Callback<void()> whenBought,
                                        const std::string& additionalText)
{
    pack = std::move(newPack);
    onPurchase = std::move(whenBought);
    // Makes the next EachFrame find a difference and fill the panel even if the drops are the same
    // as before. Until then IsInView keeps a supply drop from loading its model.
    shownDrops.reset();
    ShowLine(uiTextBlockAdditionalInfo, additionalText);
    SafeUI::SetText(uiTextBlockPackType, GetText("TX_OFFER_Title_", GetMeta("t")));
    CleanUp();
    // A model needs a stage, a place on it, a viewport and a name. It is just marked as due here,
    // and FollowView asks for it when the panel is first seen.
    isModelDue = goStage && positionerCardPack && uiViewport3DCardPack && !GetMeta("cp").empty();
    SafeUI::SetSprite(uiImagePack, std::string(CardLayoutPackSetup::GetSpriteForPackType(GetMeta("cp"))));
    // The flat picture is set in either case, as PlaceModel falls back on it if no model comes.
    SafeUI::SetVisibility(uiImagePack, isModelDue ? Hidden : Visible);
    ShowRarity();
    Show();
    // Nothing here waits for the reply: EachFrame looks at the drops anyway and shows what has
    // changed.
    if (IsSupplyDrop())
        World::StartTask(UpdateDrops());
}

void XUIPanelPurchaseCardPack::ShowRarity() const
{
    const auto names = reflect::TypeOf<CardRarity>()->enumerators;
    // The meta data names the rarity, in capitals or small letters. As the line is emptied before
    // the result is looked at, an unknown or missing name leaves no text of the pack shown before.
    const auto found =
        std::ranges::find_if(names, [&](const auto& each) { return StringHelper::EqualsIgnoreCase(each.name, GetMeta("ra")); });
    ShowLine(uiTextBlockRarity, "");
    if (found == names.end())
        return;
    const auto rarity = static_cast<CardRarity>(found->value);
    SafeUI::SetColour(uiBorderRarity, GetRarityColour(rarity));
    SafeUI::SetColour(uiTextBlockRarity, GetRarityColourText(rarity));
    ShowLine(uiTextBlockRarity, GetRarityText(rarity));
}

// Show, ShowPrizes and Buy each choose anew instead of keeping the result, so there is no stored
// purchase to keep in step when the offer changes.
const PurchaseItem* XUIPanelPurchaseCardPack::ChoosePurchase(std::int64_t* untilGuaranteed) const
{
    return ChoosePackPurchase(pack.eventItem.BestPurchaseUID(), pack.eventItem.BestPurchaseGuaranteedUID(), untilGuaranteed);
}

void XUIPanelPurchaseCardPack::Show()
{
    // Notes the version that is shown now, so that EachFrame calls this again only after a further
    // change.
    cardsVersion = ProfileManager::CardsVersion();
    if (IsSupplyDrop())
        return; // The next frame does.
    std::int64_t untilGuaranteed = 0;
    const PurchaseItem* purchase = ChoosePurchase(&untilGuaranteed);
    // ShowPrice has to run in any case, as it fills the button. Its answer decides whether the
    // text about the offer appears: a pack that can't be bought gets none.
    std::string info = ShowPrice(purchase) ? GetText("TX_OFFER_Dialog_", GetMeta("ft1")) : "";
    ReplaceAll(info, "<VALUE>", std::to_string(untilGuaranteed));
    ShowLine(uiTextBlockPackInfo, info);
    // Adds up the least number of cards of each item that is a gacha; other items add nothing. Two
    // gachas of at least 10 and 5 cards give 15, and a sum of 0 hides the line.
    std::int64_t cards = 0;
    for (const std::string& item : purchase ? purchase->items : std::vector<std::string>())
        if (const GachaManager::GachaItem* gacha = GachaManager::Get(item))
            cards += gacha->GetTotalCardsMin();
    ShowLine(uiTextBlockCardCount, cards > 0 ? TextManager::Msg("TX_MINICARD_Count", {{"<VALUE>", FormatNumber(cards)}}) : "");
}

bool XUIPanelPurchaseCardPack::ShowPrice(const PurchaseItem* purchase) const
{
    const bool isForSale = buttonPurchase->Show({.cost = pack.eventItem.BestPurchaseUIDCost(),
                                                 .heading = TextManager::Msg("TX_OFFER_Panel_PurchaseText"),
                                                 .originalCost = std::string(GetMeta("op")),
                                                 .rosette = GetText("TX_OFFER_Rosette_", GetMeta("rt"))});
    const bool isComplete = HasAllCardsOf(purchase);
    // Being complete counts first: who has all the cards reads that, even if the pack isn't for
    // sale either.
    if (!isForSale || isComplete)
        buttonPurchase->ShowText(TextManager::Msg(isComplete ? "TX_OFFER_Panel_Complete" : "TX_OFFER_Panel_Unavailable"));
    // Undoes the spacing of a countdown, in case the panel showed a supply drop before.
    buttonPurchase->SetFontSpacing(UIFont::FontSpacing::Native);
    buttonPurchase->Enable(isForSale && !isComplete);
    return isForSale && !isComplete;
}

// ---- Its model

void XUIPanelPurchaseCardPack::CleanUp()
{
    cardModel.Clear();
    // Without it FollowView keeps stage and viewport switched off until the next model has been
    // placed.
    place.reset();
}

bool XUIPanelPurchaseCardPack::IsInView() const
{
    if (IsSupplyDrop() && !shownDrops)
        return false; // It may be the panel of the other kind.
    const UIClipper::ClipStatus status = GetUI().GetActiveClipStatus();
    return (status == UIClipper::ClipStatus::None || status == UIClipper::ClipStatus::Partial) && GetUI().GetIsVisibleInHierarchy();
}

void XUIPanelPurchaseCardPack::FollowView()
{
    if (!goStage || !uiViewport3DCardPack)
        return;
    const bool isInView = IsInView();
    // The flag is cleared only if the panel is in view, as && stops before the exchange otherwise.
    // So the model stays due while nobody sees it, and is then asked for once.
    if (isInView && std::exchange(isModelDue, false))
        cardModel.Show(CardModel::Kind::Pack, std::string(GetMeta("cp")), Bind<&XUIPanelPurchaseCardPack::PlaceModel>(this));
    goStage->SetActive(isInView && place);
    uiViewport3DCardPack->GetSceneObject().SetActive(isInView && place);
}

void XUIPanelPurchaseCardPack::PlaceModel(SceneObject* model, SceneObject* /*second*/)
{
    constexpr Layers packLayer = Layers::VehicleCollision; // No camera but that of its stage sees it.
    // Without a model the picture that Populate had hidden comes back. The place stays empty, and
    // with it the stage stays off.
    if (!model) {
        SafeUI::SetVisibility(uiImagePack, Visible);
        return;
    }
    // From now on FollowView may switch the stage on, and EachFrameLate holds it in place.
    place.emplace();
    Helper::SetLayer(*model, packLayer, true);
    model->GetTransform().SetParent(positionerCardPack, false);
    model->GetTransform().SetLocalRotation(Quaternion::Euler(0, 180, 0));
}

void XUIPanelPurchaseCardPack::EachFrameLate()
{
    FollowView();
    if (place)
        place->Hold(goStage->GetTransform());
}

// ---- Supply drops

void XUIPanelPurchaseCardPack::EachFrame()
{
    // There is nothing to show until Populate has brought a pack.
    if (pack.eventItem.friendlyID.empty())
        return;
    if (!IsSupplyDrop()) {
        // Buying changes the cards while their rewards are still being shown. The panel waits for
        // that, and Buy calls Show itself afterwards; if Buy ends early, this catches up in a
        // later frame.
        if (cardsVersion != ProfileManager::CardsVersion() && !isBusy)
            Show(); // He has got tokens, or a better offer.
        return;
    }
    const LootDropManager& manager = *LootDropManager::Instance();
    // Keeps the old state on show as long as the manager holds refreshes back, and catches up in
    // the first frame after that.
    if (manager.GetStallUIRefresh())
        return;
    // Rounded up, so that the countdown doesn't read 0 too early: 0.2 seconds give 1. A time
    // already past gives 0.
    const std::int64_t seconds = std::max<std::int64_t>(std::chrono::ceil<std::chrono::seconds>(manager.GetTimeUntilNextDrop()).count(), 0);
    const std::int32_t waiting = manager.GetChestCount();
    // While drops wait no countdown is shown, so the seconds are kept at 0. Otherwise the
    // comparison below would fill the panel anew each second without any visible change.
    const Drops now{.isActive = manager.GetIsActive(),
                    .isEpic = IsNextDropEpic(),
                    .waiting = waiting,
                    .untilEpic = manager.GetDropsUntilEpic(),
                    .seconds = waiting > 0 ? 0 : seconds};
    if (shownDrops != now)
        ShowDrops(now);
}

void XUIPanelPurchaseCardPack::ShowDrops(const Drops& drops)
{
    const auto getText = [](const char* end, const std::string& value) {
        std::string text = UIPalette::Expand(TextManager::TokenisedMsg(fmt::format("TX_MAINMENU_Panel_SupplyDrop_{}", end)));
        ReplaceAll(text, "<VALUE>", value);
        return text;
    };
    // Has to be found out before shownDrops is replaced. It keeps the top strip from being updated
    // with every second of the countdown.
    const bool hasNews = !shownDrops || shownDrops->waiting != drops.waiting;
    shownDrops = drops;
    // There is a panel for each kind, of which the player sees the one that is next.
    GetUI().SetVisibility(drops.isEpic == (GetMeta("ct") == "ChestEpic") ? Visible : Collapsed);
    // There are three states. Active with none waiting counts down and disables the button; active
    // with some waiting says that they are ready; not yet active shows no line, but the button can
    // be touched, which lets Collect ask the server to begin.
    const bool countsDown = drops.isActive && drops.waiting == 0;
    ShowLine(uiTextBlockPackInfo,
             countsDown       ? getText(drops.untilEpic > 1 ? "NextEpic_Plural" : "NextEpic_Single", std::to_string(drops.untilEpic))
             : drops.isActive ? getText("Ready", "")
                              : "");
    buttonPurchase->ShowText(countsDown ? getText("NextTime", FormatTimeCountdown(std::chrono::seconds(drops.seconds)))
                                        : getText("TapToCollect", ""));
    buttonPurchase->SetFontSpacing(countsDown ? UIFont::FontSpacing::ForcedProportionalNumericOnly : UIFont::FontSpacing::Native);
    buttonPurchase->Enable(!countsDown);
    buttonPurchase->ShowCount(drops.waiting);
    MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    if (hasNews && strip)
        strip->ForceCommodityUIUpdate();
}

Task<> XUIPanelPurchaseCardPack::Collect()
{
    const Ref<XUIPanelPurchaseCardPack> self = this;
    const ScopedFlag busy(isBusy);
    // The first touch just has the drops begin. Nothing is collected then, so neither the
    // questions nor the callback follow.
    if (!LootDropManager::Instance()->GetIsActive()) {
        const UIHelper::ServerWaitScope wait;
        co_await UpdateDrops();
        co_return;
    }
    if (!co_await LootDropManager::Instance()->Collect())
        co_return;
    co_await AskAfterSupplyDrop();
    constexpr std::string_view lesson = "supplyDrop";
    // If this very lesson is the active one, it isn't consumed here.
    if (TutorialManager& lessons = *TutorialManager::Instance(); lessons.GetActiveTutorialID() != lesson)
        lessons.Consume(lesson); // He needn't be taught any more.
    // The callback is copied out of the panel before the call, as it may refill or remove the
    // panel that holds it. If the panel is gone already, an empty one takes its place and nothing
    // is called.
    if (const Callback<void()> action = self ? onPurchase : Callback<void()>())
        action();
}

// ---- What the player does

void XUIPanelPurchaseCardPack::ShowPrizes() const
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const std::int64_t region = ProfileManager::Instance()->MaxUnlockedRegion();
    const PurchaseItem* purchase = nullptr;
    auto chance = ModalDialog_GachaPrizes::Chance::Flat;
    if (IsSupplyDrop()) {
        // Each list has one purchase for each region, in order, so the region serves as index. If
        // it lies outside the list, purchase stays null and no dialog opens.
        const std::vector<std::string>& ids = IsNextDropEpic() ? consts.gachaSupplyDropEpicPIDs : consts.gachaSupplyDropNormalPIDs;
        if (region >= 0 && region < std::ssize(ids))
            purchase = MetaPurchaseManager::GetPurchaseItem(ids[static_cast<std::size_t>(region)]);
    } else if ((purchase = ChoosePurchase())) {
        const bool isForHard =
            std::ranges::any_of(purchase->costs, [](const std::string& cost) { return cost.starts_with("commodityHard:"); });
        // The chances of an event are shown if one of the costs is in commodityHard and the pack
        // has an "ev" property; otherwise they stay flat.
        if (isForHard && !GetMeta("ev").empty())
            chance = ModalDialog_GachaPrizes::Chance::Event;
    }
    if (purchase)
        ModalDialog_GachaPrizes::ShowPacks(
            {.packs = purchase->items, .highestRegion = region, .exclusiveItems = pack.eventItem.purchaseGuaranteedUIDs, .chance = chance});
}

void XUIPanelPurchaseCardPack::OnClickPurchase()
{
    // The first check bars a second click on this panel, the second one a click while the game
    // waits for the server on account of something else.
    if (!isBusy && !UIHelper::IsWaitingForServer())
        World::StartTask(IsSupplyDrop() ? Collect() : Buy()); // What he gets is shown even if this goes.
}

Task<> XUIPanelPurchaseCardPack::Buy()
{
    const Ref<XUIPanelPurchaseCardPack> self = this;
    const PurchaseItem* purchase = ChoosePurchase();
    if (!purchase)
        co_return;
    const ScopedFlag busy(isBusy);
    // Copied before the first wait, as neither the purchase nor the button has to outlast it. The
    // request holds its own copy of the id.
    const std::string id = purchase->id, context = DescribeTouch(*buttonPurchase);
    const auto rewards = co_await Obtain({.request = Bind([id] { return RequestPurchaseItem(id); }),
                                          .spent = {.purchase = "offerPurchase", .quantityPurchased = 1, .context = context, .offerId = id},
                                          .received = {.reason = "offerPurchase", .context = context}});
    if (!rewards)
        co_return;
    CardLayoutPackSetup look;
    if (const auto type = EnumHelper::EnumValue<CardLayout::PackType>(fmt::format("Cardpack_{}", GetMeta("cp"))))
        look = {.packType = *type, .packRarity = CardLayout::Rarity::Premium};
    co_await ShowRewards({.packs = *rewards, .pack = look, .bragText = GetBragKey(id)});
    // The player may take his time over the rewards, and the panel can be gone when he is done.
    // Then there is no price to refresh and no callback left to call.
    if (!self)
        co_return;
    // Does now what EachFrame put off while isBusy was set, so the callback finds the panel up to
    // date.
    Show();
    if (const Callback<void()> action = onPurchase)
        action();
}

#include "frontend/store/packs/XUIPanelPurchaseCardPack.described.h"
