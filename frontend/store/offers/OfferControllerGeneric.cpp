/*
 * Fills an offer's layout with its texts, a viewport for one reward, a plate for weapons and a row
 * of small cards, and lets several rewards take turns in the viewport. PopulateCommon looks up the
 * parts that the later steps and EachFrame work on; parts that the layout lacks are skipped. The
 * turns hang on rewardIndex, which EachFrame advances and DisplayReward and the touch handlers
 * read.
 */
#include "frontend/store/offers/OfferControllerGeneric.h"

#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "core/Helper.h"
#include "core/StringHelper.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "frontend/cards/CardLook.h"
#include "frontend/cards/CardPreview.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/rewards/XUIPanelReward3D.h"
#include "frontend/store/offers/OfferSpeech.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/view/UIClipper.h"
#include "ui/render/UIGradient.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

// Null for a reward that isn't a weapon, which callers use as their test. The lookup takes the
// card's ID alone, without the count that a reward can carry.
const WeaponCardDefinition* FindWeapon(const std::string& reward)
{
    return CardDefinitionManager::CardDefinition<WeaponCardDefinition>(FriendlyIDData(reward).cardID);
}

Gradient GetRarityColours(bool isPremium)
{
    Gradient colours;
    colours.alphaKeys = {{1, 0}, {1, 1}};
    // The type is spelled out on both sides because a bare braced list can't be an operand of the
    // conditional operator.
    colours.colorKeys = isPremium ? decltype(colours.colorKeys){{{1, 1, 0.65f, 1}, 0}, {{0.76f, 0.59f, 0.27f, 1}, 1}}
                                  : decltype(colours.colorKeys){{{0.86f, 1, 1, 1}, 0}, {{0.44f, 0.55f, 0.55f, 1}, 1}};
    return colours;
}

} // namespace

void OfferControllerGeneric::ShowText(UITextBlock* block, const std::string& text)
{
    if (!block)
        return;
    block->SetText(text);
    // Showing is set as well as hiding, since DisplayReward may fill a block again that an earlier
    // reward left empty.
    block->SetVisibility(text.empty() ? Collapsed : Visible);
}

void OfferControllerGeneric::ShowTextInGrid(UITextBlock* block, const std::string& text)
{
    ShowText(block, text);
    if (auto* grid = block ? CastTo<UIGrid>(block->GetParent()) : nullptr)
        grid->SetVisibility(text.empty() ? Collapsed : Visible);
}

void OfferControllerGeneric::ShowSpeech()
{
    const OfferSpeech speech = OfferSpeech::Read(GetData());
    ShowText(Find<UITextBlock>("TEXTINFO"), speech.text);
    ShowText(Find<UITextBlock>("TEXTNAME"), speech.name);
    ShowText(Find<UITextBlock>("TEXTRANK"), speech.rank);
    ShowFigure(speech.figure);
}

// ---- Filling it

void OfferControllerGeneric::PopulateCommon()
{
    OfferController::PopulateCommon();
    // A subclass that points rewardUI or stackPanelRewards elsewhere must do so after this, as
    // both are overwritten here.
    rewardUI = Find<XUIPanelReward3D>("VIEWPORT");
    gunPanel = Find<UIElement>("GUNPANEL");
    stackPanelRewards = Find<UIStackPanel>("REWARDSPANEL");
    if (auto* stats = Find<XUIButtonHelper>("STATS"))
        stats->WhenClicked(Bind<&OfferControllerGeneric::ShowStats>(this));
    const std::string& title = GetData().meta.titleText;
    ShowText(Find<UITextBlock>("TITLE"), title.empty() ? "" : TextManager::Msg("TX_OFFER_Title_" + title));
    // DisplayReward returns early if there is no reward or its card is unknown. The plate then
    // stays hidden instead of showing whatever the layout holds.
    if (gunPanel)
        gunPanel->SetVisibility(Hidden);
    // A value set through SetCycleTimeout before this is kept, even 0, so that neighbouring panels
    // can start their turns at different times.
    if (cycleTimeout < 0)
        cycleTimeout = timerCycle;
    PopulateStackPanelRewards();
    DisplayReward();
}

void OfferControllerGeneric::PopulatePanel()
{
    constexpr int count = 6, framed = 3; // The third one stands in a frame, two levels above it.
    for (int i = 1; i <= count; ++i) {
        UITextBlock* block = GetText(i);
        const std::string text = GetData().PanelText(i);
        // Null for the other texts, and also if the block or its parent is missing.
        UIElement* frame = block && i == framed && block->GetParent() ? block->GetParent()->GetParent() : nullptr;
        ShowText(block, text);
        if (frame)
            frame->SetVisibility(text.empty() ? Collapsed : Visible);
    }
}

void OfferControllerGeneric::PopulateButton()
{
    const std::string& text = GetData().meta.buttonText;
    ShowText(GetText(1), text.empty() ? "" : TextManager::Msg("TX_OFFER_Button_" + text));
}

void OfferControllerGeneric::PopulateOffer()
{
    OfferController::PopulateOffer();
    // Repeating this after PopulateCommon doesn't fill the same viewport again, because
    // shownReward already holds the reward.
    DisplayReward();
}

void OfferControllerGeneric::PopulateStackPanelRewards()
{
    if (!stackPanelRewards)
        return;
    // The loop relies on DestroyChild taking the child out of the list at once; otherwise it would
    // not end.
    while (!stackPanelRewards->GetChildren().empty())
        stackPanelRewards->DestroyChild(stackPanelRewards->GetChildren().back());
    // 0 hides the panel, as does a text that is no number. 1 shows all rewards, 2 all but the
    // first, 3 the examples. With rewards A, B and C, 2 leaves B and C, while A is the one that
    // DisplayReward starts with.
    const std::int32_t display = FromText<std::int32_t>(GetData().meta.rewardDisplay).value_or(0);
    stackPanelRewards->SetVisibility(display == 0 ? Collapsed : Visible);
    std::vector<std::string> rewards;
    if (display == 1 || display == 2)
        rewards = GetData().rewards;
    else if (display == 3)
        rewards = GetData().ExampleRewards();
    // Erasing the beginning of an empty vector is undefined, hence the check.
    if (display == 2 && !rewards.empty())
        rewards.erase(rewards.begin());
    for (const std::string& reward : rewards) {
        XUIMiniCard& card = XUIMiniCard::Create(stackPanelRewards->GetTransform());
        card.SetSizeFromHeight(miniCardHeight);
        FillMiniCard(card, reward);
    }
}

void OfferControllerGeneric::FillMiniCard(XUIMiniCard& card, const std::string& reward)
{
    card.Populate(FriendlyIDData(reward));
    card.HideEquipped();
    card.HideIconRank();
    card.HideNew();
    card.HideFooter();
    if (CardLook::Of(reward).kind == CardLook::Kind::Commodity)
        card.HideCount(); // It's below the picture already.
    card.EnablePreviewOnClick(CardPreview::DisplayFlags::None);
}

// ---- The reward that is shown

void OfferControllerGeneric::DisplayReward()
{
    const std::string* reward = GetReward(rewardIndex);
    // Whatever was shown before stays in this case.
    if (!reward || !CardDefinitionManager::DummyCardFromFriendlyID(FriendlyIDData(*reward).cardID))
        return;
    // The viewport is filled only when the reward changes. Without a viewport the exchange isn't
    // reached, so shownReward stays as it was and the first call that has one still fills it.
    if (rewardUI && std::exchange(shownReward, *reward) != *reward)
        rewardUI->PopulateForOffer(*reward);
    const WeaponCardDefinition* weapon = FindWeapon(*reward);
    if (gunPanel)
        gunPanel->SetVisibility(weapon ? Visible : Collapsed);
    if (weapon) {
        ShowWeapon(*weapon);
        // The texts below are for other rewards; a weapon leaves them untouched.
        return;
    }
    // The first text goes with rewards whose ID begins with "e:" in either case, and is hidden for
    // the rest.
    if (GetData().IsGacha() && type == ControllerType::Panel)
        ShowText(GetText(1), StringHelper::ToLower(*reward).starts_with("e:") ? GetData().PanelText(1) : "");
    // The second text shows only while the current reward is among the examples.
    if (type == ControllerType::Panel && GetData().meta.rewardDisplay == "3")
        ShowText(GetText(2), std::ranges::count(GetData().ExampleRewards(), *reward) > 0 ? GetData().PanelText(2) : "");
}

void OfferControllerGeneric::ShowWeapon(const WeaponCardDefinition& weapon) const
{
    if (!gunPanel)
        return;
    const SceneObject* parts = &gunPanel->GetSceneObject();
    const bool isPremium = weapon.GetIsPremiumWeapon();
    const auto show = [&](const char* name, const std::string& text) {
        if (auto* block = Helper::FindInChildren<UITextBlock>(parts, name))
            block->SetText(text);
    };
    // Regions 3 to 3 take the text for a single region, 2 to 5 the one for a range. Both
    // placeholders are passed either way.
    show("TextBlock: WeaponRarity",
         TextManager::Msg(weapon.minRegion == weapon.maxRegion ? "TX_MISSION_Region_ShortSingle" : "TX_MISSION_Region_ShortRange",
                          {{"<MIN>", ToText(weapon.minRegion)}, {"<MAX>", ToText(weapon.maxRegion)}}));
    show("TextBlock: WepHeader", TextManager::Msg("TX_WeaponName_" + weapon.friendlyID));
    show("TextBlock: WepFooter",
         TextManager::Msg((isPremium ? "TX_WeaponTypePremium_" : "TX_WeaponType_") + StringHelper::ToLower(weapon.weaponType)));
    if (auto* gradient = Helper::FindInChildren<UIGradient>(parts, "Gradient: WeaponRarity"))
        gradient->SetGradient1(GetRarityColours(isPremium));
}

bool OfferControllerGeneric::IsInView() const
{
    const auto* list = GetSceneObject().GetComponentInParent<UIScrollViewer>();
    // A list in motion counts as out of view, so no reward is swapped while it scrolls. Clipping
    // matters only if there is a viewport.
    return !(list && list->IsMoving()) && !(rewardUI && GetUIRoot()->GetActiveClipStatus() == UIClipper::ClipStatus::Total);
}

void OfferControllerGeneric::EachFrame()
{
    OfferController::EachFrame();
    const std::size_t count = GetData().rewards.size();
    if (count < 2 || type == ControllerType::Button || GetData().meta.cyclingMethod != 1)
        return;
    cycleTimeout -= Time::unscaledDelta;
    if (cycleTimeout > 0)
        return;
    // The overshoot is dropped: 0.01 seconds left and a frame of 0.03 start again at the full
    // cycle. However long a frame is, it advances by one reward.
    cycleTimeout = timerCycle;
    // Three rewards run 0, 1, 2, 0. The index moves on even out of view, which keeps the rhythm;
    // the display catches up at the next turn that is in view.
    rewardIndex = (rewardIndex + 1) % count;
    if (IsInView())
        DisplayReward();
}

// ---- Touches

void OfferControllerGeneric::ShowCard(const std::string& reward)
{
    const FriendlyIDData data(reward);
    // An ID without a card opens nothing. The preview gets its own shared copy, so it doesn't
    // depend on the local card.
    if (const auto card = CardDefinitionManager::DummyCardFromFriendlyID(data.cardID))
        CardPreview::Show({.card = std::make_shared<const MetaCard>(*card),
                           .cardCount = data.cardCount,
                           .cardCountAsString = data.cardCountAsString,
                           .displayFlags = CardPreview::DisplayFlags::ShowRank});
}

void OfferControllerGeneric::ShowStats()
{
    const std::string* reward = GetReward(rewardIndex);
    // With display 1 this does nothing; each reward then has a small card, which opens its own
    // preview on a click.
    if (reward && GetData().meta.rewardDisplay != "1" && FindWeapon(*reward))
        ShowCard(*reward);
}

#include "frontend/store/offers/OfferControllerGeneric.described.h"
