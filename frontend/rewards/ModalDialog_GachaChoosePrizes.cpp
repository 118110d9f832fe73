/*
 * Lets the player turn over an opened pack's rewards, then hands over to the reward show. Present
 * puts its own onCollect into the payload, opens the dialog, and ends only after the show that
 * onCollect started. Populate shuffles the rewards, and the first touch on a place takes the front
 * one through Reveal, so rewards shrinks while revealed and isTouched keep one entry for each
 * place. EachFrame fits columns and cards to the height of the grid.
 */
#include "frontend/rewards/ModalDialog_GachaChoosePrizes.h"

#include "cards/CardDefinitionManager.h"
#include "cards/PurchaseItem.h"
#include "core/Collections.h"
#include "core/Helper.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "frontend/rewards/RewardStage.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

// A pack's own text wins if TextManager has one: the id packSupply looks for
// TX_CARTELMESSAGE_Brag_Gacha_packSupply, and otherwise gets the general key. What comes back is a
// key, not the text.
std::string GetBragText(const std::string& id)
{
    const std::string own = "TX_CARTELMESSAGE_Brag_Gacha_" + id;
    return TextManager::GetHasMessage(own) ? own : "TX_CARTELMESSAGE_Brag_Gacha";
}

} // namespace

Task<> ModalDialog_GachaChoosePrizes::Present(Payload payload)
{
    // The handle is shared because the show starts later, inside the callback, while Present is
    // still waiting for the dialog.
    const auto showing = std::make_shared<TaskHandle>();
    const CardRewards rewards{.packs = payload.rewards, .bragText = GetBragText(payload.id)};
    payload.onCollect = Bind([showing, rewards](Callback<void()> onCovered) {
        CardRewards shown = rewards;
        shown.onVisible = std::move(onCovered);
        *showing = World::StartTask(ShowRewards(std::move(shown)));
    });
    co_await Await<ModalDialog_GachaChoosePrizes>(&UIPrefabContainer::prefabDialogGachaChoosePrizes, std::move(payload),
                                                  {.fader = DialogBasePayload::FaderType::None, .ignoreBackgroundClick = true});
    // The dialog can close while the show is still running, since Collect passes HideI on to it.
    // Without this second wait Present would end as soon as the dialog does.
    co_await *showing;
}

void ModalDialog_GachaChoosePrizes::WhenBound()
{
    buttonCollect->WhenClicked(Bind<&ModalDialog_GachaChoosePrizes::Collect>(this));
    // A button's handler captures i by value and so keeps its own place number, the index into
    // revealed and isTouched.
    for (std::size_t i = 0; i < buttonPlaces.size(); ++i)
        buttonPlaces[i]->onReleaseEvent.Add(Bind(this, [i](ModalDialog_GachaChoosePrizes& self, UIControl&) { self.OnClickPlace(i); }));
}

void ModalDialog_GachaChoosePrizes::Populate()
{
    buttonCollect->SetActive(false);
    rewards.clear();
    // Only the list to turn over loses the tokens; Present has already copied the full table for
    // the show. If there is nothing but tokens, rewards stays empty and the first touch brings the
    // collect button.
    for (const std::string& reward : GetVeryRawRewardsList(payload.rewards))
        if (!reward.starts_with("commodityT")) // Tokens aren't shown.
            rewards.push_back(reward);
    Shuffle(rewards);
    // Both need an entry for each place, because OnClickPlace and Reveal index them by place
    // number.
    revealed.assign(buttonPlaces.size(), {});
    isTouched.assign(buttonPlaces.size(), false);

    std::string prompt =
        TextManager::TokenisedMsg(rewards.size() > 1 ? "TX_DIALOG_Gacha_TapToUnlock" : "TX_DIALOG_Gacha_TapToUnlock_Singular");
    ReplaceAll(prompt, "<VALUE>", FormatNumber(std::int64_t(rewards.size())));
    textBlockUnlock->SetText(prompt);
    // Nothing and 0 differ here: nothing hides the line, while 0 is still written out.
    const std::optional<std::int64_t> missing = CountMissingTokens();
    textBlockInfo->SetText(missing ? TextManager::Msg("TX_OFFER_Dialog_GachaOpenX", {{"<VALUE>", FormatNumber(*missing)}}) : "");
    textBlockInfo->SetVisibility(missing ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Hidden);
}

// Only the first readable cost whose id starts with commodityTGacha counts. An id without a
// purchase item goes through an empty list and gives nothing.
std::optional<std::int64_t> ModalDialog_GachaChoosePrizes::CountMissingTokens() const
{
    const PurchaseItem* item = MetaPurchaseManager::GetPurchaseItem(payload.id);
    for (const std::string& cost : item ? item->costs : std::vector<std::string>()) {
        const std::optional<CardAmount> amount = CardAmount::Read(cost);
        if (!amount || !amount->friendlyID.starts_with("commodityTGacha"))
            continue;
        const std::int64_t needed = amount->count + 1;
        const std::int64_t owned = ProfileManager::Instance()->Commodity(amount->friendlyID);
        return owned > 0 ? std::max<std::int64_t>(needed - owned, 0) : 0; // Who has none yet isn't bothered.
    }
    return {};
}

void ModalDialog_GachaChoosePrizes::OnShowStart()
{
    HideWorld(RewardStage::hiddenLayers);
}

void ModalDialog_GachaChoosePrizes::OnShowComplete()
{
    ModalDialogPrefabBase::OnShowComplete();
    if (payload.onVisible)
        payload.onVisible();
}

// ---- Places

void ModalDialog_GachaChoosePrizes::OnClickPlace(std::size_t index)
{
    if (IsBusy())
        return;
    // The first touch turns the place over, a later one opens the preview. The place counts as
    // touched even if Reveal finds nothing to put there.
    if (!isTouched[index]) {
        isTouched[index] = true;
        Reveal(index);
        // Either end will do. With three places and two rewards, the second touch empties the
        // list; with three places and five rewards, the third touch uses up the places, and the
        // other two rewards are first seen in the show.
        if (rewards.empty() || std::ranges::all_of(isTouched, std::identity()))
            buttonCollect->SetActive(true);
        return;
    }
    const std::optional<FriendlyIDData>& shown = revealed[index];
    const std::optional<MetaCard> card = shown ? CardDefinitionManager::DummyCardFromFriendlyID(shown->cardID) : std::nullopt;
    if (card)
        CardPreview::Show({.card = std::make_shared<const MetaCard>(*card),
                           .cardCount = shown->cardCount,
                           .cardCountAsString = shown->cardCountAsString,
                           .displayFlags = CardPreview::DisplayFlags::ShowRank});
}

void ModalDialog_GachaChoosePrizes::Reveal(std::size_t index)
{
    if (rewards.empty())
        return;
    const FriendlyIDData reward(Pop(rewards, 0));
    // The reward is already off the list here, so one without a card definition leaves its place
    // empty but can't hold back the collect button.
    if (!CardDefinitionManager::DummyCardFromFriendlyID(reward.cardID))
        return;
    // Noted before the card is built, as OnClickPlace takes the preview from here and not from the
    // card.
    revealed[index] = reward;
    const SceneObject& place = buttonPlaces[index]->GetSceneObject();
    SafeUI::SetVisibility(Helper::FindInChildren<UIElement>(&place, "Image"), UIElement::VisibilityType::Hidden);
    SceneObject* positioner = Helper::FindInChildren(&place, "Positioner: Card");
    if (!positioner)
        return;
    auto& card = Widget::Make<XUIFullScreenCard>(*cardPrefab, positioner->GetTransform());
    card.Populate(reward, XUIFullScreenCard::Usage::Reward);
    card.HideEquipped();
    card.HideRank();
    for (UIRoot* root : card.GetSceneObject().GetComponentsInChildren<UIRoot>(true))
        root->SetLayer(static_cast<int>(GetLayer()));
    cards.emplace_back(&card);
}

void ModalDialog_GachaChoosePrizes::Collect()
{
    // The answer doubles as a guard: a second click must not start another show.
    if (IsBusy() || answer)
        return;
    answer = true;
    buttonCollect->DisableButton();
    // HideI is only passed on, so the dialog stays up until the show calls it. onCollect has to be
    // set by now, which Present does.
    payload.onCollect(Bind<&ModalDialog_GachaChoosePrizes::HideI>(this));
}

/// They are a metre high, and stand in an interface that counts in its own units.
void ModalDialog_GachaChoosePrizes::PlaceCards(float height) const
{
    constexpr float share = 0.92f; ///< of the place

    // With a height of 500 and a scalar of 1 the scale is 460, and the card stands 46 units in
    // front of its place.
    const float scale = height * UIManager::GetDefinitionScalar() * share;
    for (const Ref<XUIFullScreenCard>& card : cards) {
        // The parent is the positioner that Reveal built the card under. Scaling it leaves the
        // card's own transform alone.
        Transform& place = *card->GetTransform().GetParent();
        place.SetLocalPosition({0, 0, -scale / 10}); // Before its back.
        place.SetLocalScale({scale, scale, scale / 10});
    }
}

/// The places are as wide as cards of their height.
void ModalDialog_GachaChoosePrizes::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    // Worked out anew in each frame, so that places and cards follow a change of layout. Columns
    // 0, 2 and 4 are written below, hence the need for five.
    const float height = gridPositioner->CellOffset(1, 0).y;
    std::vector<UIGridColumn> columns = gridPositioner->GetColumnDefinitions();
    if (height <= 0 || columns.size() < 5)
        return;
    // A height of 400 gives columns 350 wide; the ones between them keep their widths.
    for (const std::size_t column : {0, 2, 4})
        columns[column].width = {UIGridUnitType::Pixel, height * 7 / 8};
    gridPositioner->SetColumnDefinitions(columns);
    PlaceCards(height);
}

#include "frontend/rewards/ModalDialog_GachaChoosePrizes.described.h"
