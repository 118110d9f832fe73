/*
 * Offers the next level of a weapon's part, or the early end of an upgrade that is under way. Show
 * closes the panel first, fills in values and demand, and then takes one of two ways: ShowDelivery
 * if the player's card is being upgraded, otherwise ShowPurchase. Whether deliveryEnd is set tells
 * the two apart afterwards: EachFrame keeps the price for finishing current only while it is, and
 * the second purchase button does something else then.
 */
#include "frontend/armory/XUIPartOptions.h"

#include "cards/VIPManager.h"
#include "cards/WeaponParts.h"
#include "cards/WeaponStatValues.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "frontend/armory/Shortfall.h"
#include "frontend/armory/XUIWeaponPartProgressBars.h"
#include "frontend/tutorial/TutorialManager.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUICountdown.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr Color colourMet = detail::Rgb(0x092347), colourMet2 = detail::Rgb(0x11466B);

/// Some players are offered every level at once, too, when they have learnt the usual way.
bool IsInstantLevelOffered()
{
    const auto* lessons = TutorialManager::NullableInstance();
    // Without a tutorial manager no lesson counts as active, so the setting alone decides.
    return MetaConstsManager::metaConsts->expm05Data.Value() == "test" && !(lessons && lessons->GetActiveTutorialID() == "upgradeWeapon");
}

} // namespace

void XUIPartOptions::WhenBound()
{
    // The argument tells whether the level is wanted at once: this button passes false, and
    // OnPurchaseB true.
    buttonPurchaseA->onClick = Bind(this, [](XUIPartOptions& self) { self.onUpgrade(false); });
    buttonPurchaseB->onClick = Bind<&XUIPartOptions::OnPurchaseB>(this);
    buttonNextUpgrade->WhenClicked(Bind(this, [](XUIPartOptions& self) { self.onNextUpgrade(); }));
    buttonClose->WhenClicked(Bind(this, [](XUIPartOptions& self) { self.onClose(); }));
}

void XUIPartOptions::Hide()
{
    // Ends the delivery mode: EachFrame does nothing from here on, and the second button buys a
    // level again.
    deliveryEnd.reset();
    GetSceneObject().SetActive(false);
}

void XUIPartOptions::Show(const WeaponPartStats& stats, bool showRequiredMet, bool hasNextPart)
{
    // Forgets the delivery of the part shown before. It also means that the panel stays closed if
    // there is no part or if its level is the highest, for instance 5 of 5.
    Hide();
    if (!stats.part || stats.level >= stats.maxLevel)
        return;
    ShowValues(stats);
    ShowDemand(stats, showRequiredMet);
    const SharedCard card = ProfileManager::Instance()->FindCard(stats.part->friendlyID);
    if (card && card->ValidTimeTillUpgrade())
        ShowDelivery(*card->levelUpTime);
    else
        ShowPurchase(stats);
    buttonNextUpgrade->SetVisibility(hasNextPart ? Visible : Collapsed);
    GetSceneObject().SetActive(true);
}

void XUIPartOptions::ShowValues(const WeaponPartStats& stats) const
{
    const std::string sprite = GetWeaponPartSprite(stats.part->wpart);
    uiImagePart->SetAtlas(UIAtlas::FindWithSprite(sprite));
    uiImagePart->SetAtlasSprite(sprite);
    uiTextBlockName->SetText(stats.title);
    uiTextBlockInfo->SetText(TextManager::Msg(fmt::format("TX_WeaponPart_{}_longdesc", stats.part->wpart)));
    progressBars->Show(
        {.level = stats.level, .highlightNext = true, .indicatorLevel = stats.neededLevel, .state = stats.state, .flashNext = true});
    // Goes behind the current and the next value, but not behind the maximum.
    const std::string bonus = stats.GetCopiesBonus();
    uiTextBlockValueCurrent->SetText(FormatStatValue(stats.stat, stats.value, true, true) + bonus);
    uiTextBlockValueNext->SetText(FormatStatValue(stats.stat, stats.nextValue, false, true) + bonus);
    uiTextBlockValueMax->SetText(
        TextManager::Msg("TX_WEAPON_Statistic_MaxValue", {{"<VALUE>", FormatStatValue(stats.stat, stats.maxValue, true, true)}}));
}

void XUIPartOptions::ShowDemand(const WeaponPartStats& stats, bool showRequiredMet) const
{
    const bool isRequired = stats.state == CriteriaPanelData::State::Required;
    // Every state but Required and Suggested counts as met, which decides the colours, the note
    // and whether the demand shows at all.
    const bool isMet = !isRequired && stats.state != CriteriaPanelData::State::Suggested;
    const Color colour = isRequired ? UIPalette::cR : UIPalette::cY;
    for (const Ref<UIBorder>& each : uiElementsColoured)
        each->SetVertexColour(isMet ? colourMet : colour);
    for (const Ref<UIBorder>& each : uiElementsColoured2)
        each->SetVertexColour(isMet ? colourMet2 : colour);

    // Emptied in the other cases, as the text of an earlier part would remain otherwise.
    uiTextBlockValueCriteria->SetText(isMet && showRequiredMet ? TextManager::Msg("TX_WEAPON_Statistic_Met") : "");
    uiTextBlockValueCriteria->SetFontColour(UIPalette::cG);
    uiElementRequired->SetVisibility(isMet ? Collapsed : Visible);
    // The demand is collapsed now, so its old text and colours can stay as they are.
    if (isMet)
        return;
    uiTextBlockRequired->SetText(TextManager::Msg(isRequired ? "TX_WEAPON_Statistic_Required" : "TX_WEAPON_Statistic_Suggested",
                                                  {{"<VALUE>", FormatStatValue(stats.stat, stats.neededValue, true, true)}}));
    uiBorderRequired->SetVertexColour(isRequired ? UIPalette::cRequired : UIPalette::cRecommended);
    const Color foreground = isRequired ? UIPalette::cW : UIPalette::cBk;
    uiTextBlockRequired->SetFontColour(foreground);
    for (const Ref<UIImage>& image : uiImageRequired)
        image->SetVertexColour(foreground);
}

// ---- The next level

void XUIPartOptions::ShowDelivery(ServerTime end)
{
    deliveryEnd = end;
    // Stands for no price yet, so that the call of EachFrame below writes the price even if it
    // equals that of an earlier delivery.
    finishPrice = -1;
    progressBars->ShowAnimating(true);
    uiElementValueRange->SetVisibility(Hidden); // Whoever taps on at the price shall still hit this panel, and not what lies behind it.
    uiTextBlockPurchaseATag->SetVisibility(Collapsed);
    buttonPurchaseA->GetSceneObject().SetActive(false);
    uiTextBlockPurchaseBTag->SetText(TextManager::Msg("TX_WeaponPart_FinishNow"));
    uiTextBlockPurchaseBTag->SetVisibility(Visible);
    const bool isQuicker = VIPManager::Instance()->GetWeaponUpgradeInc(false) > 0;
    uiTextBlockPurchaseBTime->Show(
        {.key = isQuicker ? VIPManager::GetVersionedUITextKey("TX_WEAPON_UpgradeTimeVIP") : "TX_WEAPON_UpgradeTime", .end = end});
    uiTextBlockPurchaseBTime->GetSceneObject().SetActive(true);
    // Fills in the second button right away, before Show activates the panel.
    EachFrame();
}

void XUIPartOptions::EachFrame()
{
    if (!deliveryEnd || !deliveryEnd->IsInTheFuture())
        return;
    // The price is worked out from the time that is left, so it has to be asked for anew each
    // frame.
    const std::int64_t price = MetaConstsManager::TimeToHard(deliveryEnd->SpanToServer());
    // Most of the work is skipped while the price stays the same: if it goes from 12 to 11, the
    // button is written once, and not again before it leaves 11.
    if (std::exchange(finishPrice, price) == price)
        return;
    uiTextBlockPurchaseBTag->SetVisibility(price == 0 ? Collapsed : Visible); // Then the button itself says so.
    if (price == 0) {
        // This way doesn't go through ShowPrice, so it has to activate the button itself.
        buttonPurchaseB->GetSceneObject().SetActive(true);
        buttonPurchaseB->ShowText(TextManager::Msg("TX_WeaponPart_FinishNow"));
    } else {
        ShowPrice(*buttonPurchaseB, price > 0 ? CardAmount{ProfileManager::commodityHardS, price}.ToText() : "");
    }
}

void XUIPartOptions::ShowPurchase(const WeaponPartStats& stats) const
{
    // ShowDelivery may have hidden it for the part before.
    uiElementValueRange->SetVisibility(Visible);
    const std::int32_t seconds = GetPartLevelUpSeconds(*stats.part, stats.level);
    // Less than a second reads as instant, anything from 1 on as a duration.
    uiTextBlockPurchaseATag->SetText(seconds < 1 ? TextManager::Msg("TX_Weapon_Instant") : FormatTimeLong(std::chrono::seconds(seconds)));
    uiTextBlockPurchaseATag->SetVisibility(Visible);
    const std::string cost = GetPartLevelUpCost(*stats.part, stats.level);
    ShowPrice(*buttonPurchaseA, cost);
    const bool isNeeded = stats.state == CriteriaPanelData::State::Required || stats.state == CriteriaPanelData::State::Suggested;
    // Set on each call, with an empty callback for parts that aren't needed, or the button would
    // still report the part before. The id joins card and level, such as "x_3" for card "x" at
    // level 3. Id and cost are captured as copies, because the callback outlives this call.
    buttonPurchaseA->onCancel =
        isNeeded ? Bind([id = fmt::format("{}_{}", stats.part->friendlyID, stats.level), cost] { ReportShortfall(id, cost); })
                 : Callback<void()>();

    const bool isInstant = IsInstantLevelOffered();
    uiTextBlockPurchaseBTime->GetSceneObject().SetActive(false);
    uiTextBlockPurchaseBTag->SetText(TextManager::Msg("TX_Weapon_Instant"));
    uiTextBlockPurchaseBTag->SetVisibility(isInstant ? Visible : Collapsed);
    // The second button sells the same level without the wait. If that isn't offered, it gets an
    // empty cost.
    ShowPrice(*buttonPurchaseB, isInstant ? GetPartLevelUpCostImmediate(*stats.part, stats.level) : "");
}

void XUIPartOptions::ShowPrice(XUIPurchaseButton& button, const std::string& cost)
{
    // The button's own answer to the cost decides whether it's active, so callers needn't switch
    // it.
    button.GetSceneObject().SetActive(button.Show({.cost = cost}));
}

void XUIPartOptions::OnPurchaseB()
{
    // The same button serves both modes, so its meaning is only settled at the click.
    if (deliveryEnd)
        onFinishNow();
    else
        onUpgrade(true);
}

#include "frontend/armory/XUIPartOptions.described.h"
