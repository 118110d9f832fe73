/*
 * Shows one card in full size, with the texts and numbers that suit its kind. CardPreview::Show
 * reaches Open through the hook, and Populate makes a CardLook from the payload and hands it to
 * the text blocks, the rows of details and the card object, which WhenBound must have found
 * before. Parts that don't apply to the kind are collapsed. The card itself stays hidden until
 * EachFrame finds that the dialog is no longer busy, and is put in its place again in every frame.
 */
#include "frontend/cards/ModalDialog_FullScreenCard.h"

#include "cards/Consumables.h"
#include "cards/FriendlyIDData.h"
#include "cards/WeaponParts.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "core/EnumHelper.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "frontend/cards/XUIPanelGearPerkStatSlider.h"
#include "frontend/cards/XUISalesInfoStat.h"
#include "player/MetaCard.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/viewport/UIViewport3D.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using DisplayFlags = CardPreview::DisplayFlags;
using UpgradeState = CardPreview::UpgradeState;

namespace
{

void Open(const CardPreview& preview)
{
    constexpr auto prefab = &UIPrefabContainer::prefabDialogFullScreenCard;
    // If the dialog can't be opened, the callback is called right here, so that a caller who goes
    // on only after closing isn't left waiting.
    if (!ModalDialogPrefabBase::Show<ModalDialog_FullScreenCard>(prefab, preview, {.fader = DialogBasePayload::FaderType::Dark}) &&
        preview.closedAction)
        preview.closedAction();
}

/// Those that aren't shown take no space.
void ShowPart(UIElement& element, bool show)
{
    element.SetVisibility(show ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
    element.GetSceneObject().SetActive(show);
}

// The text decides about the whole part around it, so callers pass an empty one for whatever
// doesn't apply to the card.
void ShowText(UIElement& part, UITextBlock& textBlock, const std::string& text)
{
    textBlock.SetText(text);
    ShowPart(part, !text.empty());
}

} // namespace

Hook<void(const CardPreview& preview)> CardPreview::show{&Open};

void ModalDialog_FullScreenCard::WhenBound()
{
    cardFullScreen = goCardParent->GetComponentInChildren<XUIFullScreenCard>(true);
}

void ModalDialog_FullScreenCard::Populate()
{
    SetOnClosedDelegate(payload.closedAction);
    CardLook look = CardLook::Of(payload.card);
    // The count comes from the payload. Its string is passed on only beside a negative count, such
    // as -1 with "5-10"; beside a 3 it's dropped.
    look.count = payload.cardCount;
    look.countAsString = payload.cardCount < 0 ? payload.cardCountAsString : "";

    SafeUI::SetText(uiTextBlockHeaderTitle, look.name);
    ShowHint();
    // Skins of both kinds show their rarity in any case, other cards only if HasDuplicates says
    // so. The definition is tested first because it's null for an unknown card.
    const bool hasRarity = look.kind == CardLook::Kind::BulletSkin || look.kind == CardLook::Kind::WeaponSkin ||
                           (look.definition && FriendlyIDData::HasDuplicates(*look.definition));
    ShowText(*uiElementCardRarity, *uiTextBlockCardRarity, hasRarity ? GetRarityText(look.card.get()) : "");
    ShowDetails(look);
    cardFullScreen->SetActive(false); // Until the dialog is there.
    cardFullScreen->Populate(look, XUIFullScreenCard::Usage::Loadout);
    PlaceCard();
}

void ModalDialog_FullScreenCard::ShowHint() const
{
    std::string hint;
    // Each flag that is set overwrites the hint before it, so the order runs from weakest to
    // strongest: PvP and Arena together (16 + 4 = 20) show Arena, and Chosen beats them all. A new
    // hint must be put in by its rank.
    for (const auto& [flag, key] : {std::pair(DisplayFlags::ShowHintPvP, "TX_DIALOG_FullScreenCard_Hint_PvP"),
                                    std::pair(DisplayFlags::ShowHintCampaign, "TX_DIALOG_FullScreenCard_Hint_Campaign"),
                                    std::pair(DisplayFlags::ShowHintArena, "TX_DIALOG_FullScreenCard_Hint_Arena"),
                                    std::pair(DisplayFlags::ShowHintChosen, "TX_DIALOG_FullScreenCard_Hint_Chosen")})
        if (EnumHelper::IsSet(payload.displayFlags, flag))
            hint = TextManager::Msg(key);
    ShowText(*uiElementCardHint, *uiTextBlockCardHint, hint);
}

// Runs for every kind of card, so CleanUp is also called when ShowDetails never populated the
// stats.
void ModalDialog_FullScreenCard::OnHideComplete()
{
    cardStatsUI->CleanUp();
    ModalDialogPrefabBase::OnHideComplete();
}

// ---- The numbers

void ModalDialog_FullScreenCard::ShowDetails(const CardLook& look) const
{
    using enum CardLook::Kind;

    // The casts aren't checked at run time. Each relies on the kind to match the class of the
    // definition, and on the definition not being null for these kinds.
    if (look.kind == Weapon)
        ShowWeapon(static_cast<const WeaponCardDefinition&>(*look.definition));
    else if (look.kind == BulletSkin)
        AddStatistic("WeaponPoints", FormatNumber(static_cast<const BulletSkinCardDefinition&>(*look.definition).weaponPoints));
    else if (look.kind == WeaponSkin)
        AddStatistic("WeaponPoints", FormatNumber(static_cast<const WeaponSkinCardDefinition&>(*look.definition).weaponPoints));
    ShowPart(*uiElementCardGearDetails, look.kind == Weapon || look.kind == BulletSkin || look.kind == WeaponSkin);

    // Only a commodity is looked up, which also keeps the null definition of an unknown card from
    // being read. A commodity that is no consumable gives null, and so no description.
    const auto* consumable = look.kind == Commodity ? ConsumableManager::GetDefFromCommodity(look.definition->friendlyID) : nullptr;
    ShowText(*uiElementCardDescription, *uiTextBlockCardDescription,
             consumable ? UIPalette::Expand(consumable->GetResolvedDescription()) : "");

    const bool isCurrent = payload.upgradeState == UpgradeState::Current;
    // Maximum asks for the numbers at the highest rank, Current for those at the card's own; the
    // heading further down must say the same.
    if (look.HasProgress())
        cardStatsUI->Populate(look.card, {.statType = UpgradeStatsType::BuffsOnly, .maxRank = !isCurrent});
    ShowPart(*uiElementCardStats, look.HasProgress());

    // Tells whether the numbers are current or the highest. A weapon skin gets its row of points
    // without this heading.
    const bool hasRatings = look.HasProgress() || look.kind == Weapon || look.kind == BulletSkin;
    ShowText(*uiElementRatingsType, *uiTextBlockRatingsType,
             hasRatings ? TextManager::Msg(isCurrent ? "TX_WEAPON_Statistic_CurrentRatings" : "TX_WEAPON_Statistic_MaxRatings") : "");
}

void ModalDialog_FullScreenCard::ShowWeapon(const WeaponCardDefinition& weapon) const
{
    using enum WeaponStatID;

    // Pairs each part with the statistic it stands for. A part that the weapon doesn't have gets
    // no row, so one without sights shows no Zoom, and the order here is that in which the rows
    // are made.
    for (const auto& [part, stat] : {std::pair("ammo", Damage), std::pair("grip", Stability), std::pair("magsize", Mag),
                                     std::pair("barrel", Range), std::pair("sights", Zoom)})
        if (GetPartDefFromType(weapon.friendlyID, part))
            AddRow().PopulateStat(weapon, stat, payload.upgradeState);

    const bool isCurrent = payload.upgradeState == UpgradeState::Current;
    AddStatistic("WeaponPoints", FormatNumber(isCurrent ? weapon.GetCurrentWeaponPoints() : weapon.GetMaxWeaponPoints()));
    // Win streaks and trophies are listed for rifles alone; the rows around them are for all
    // weapons.
    if (weapon.weaponType == "rifle") {
        AddStatistic("PvPWinStreaks", FormatNumber(weapon.maxPVPWinStreak));
        AddStatistic("PvPTrophies", FormatNumber(weapon.GetPVPBonus()));
    }
    AddStatistic("RateOfFire", FormatAsPerSecond(FormatFPNumber1DP(weapon.rof, false)));
    AddStatistic("ReloadTime", FormatAsSeconds(FormatFPNumber1DP(weapon.reloadTime, false)));
}

XUISalesInfoStat& ModalDialog_FullScreenCard::AddRow() const
{
    return Widget::Make<XUISalesInfoStat>(*MenuController::uiPrefabs()->prefabWeaponWallSalesInfoItem,
                                          uiStackPanelCardGearDetails->GetTransform());
}

// The test is on the finished text: whatever arrives as exactly "0" gets no row, while a text that
// carries a unit as well isn't equal to it and does.
void ModalDialog_FullScreenCard::AddStatistic(const std::string& name, const std::string& value) const
{
    if (value != "0")
        AddRow().PopulateStat(name, value);
}

// ---- The card

void ModalDialog_FullScreenCard::PlaceCard() const
{
    const float distance = XUIFullScreenCard::ChooseDistance(cardWorldZ_aspect4_3, cardWorldZ_aspect16_9, cardWorldZ_aspect37_18);
    // Halves of width and height give the middle of the viewport, and the third number is how far
    // from the camera the card stands. The offset is added in world space, so that the part of the
    // card that is seen is centred, not its origin.
    goCardParent->GetTransform().SetPosition(uiViewport3DCard->GetViewCamera()->ViewportToWorld({0.5f, 0.5f, distance}) +
                                             XUIFullScreenCard::offsetToVisibleCentre);
}

void ModalDialog_FullScreenCard::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    // Undoes the hiding in Populate. It's repeated in each later frame, where it changes nothing.
    if (!IsBusy())
        cardFullScreen->SetActive(true);
    PlaceCard(); // The window may have changed its size.
}

#include "frontend/cards/ModalDialog_FullScreenCard.described.h"
