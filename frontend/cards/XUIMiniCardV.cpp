/*
 * Fills a square thumbnail from the look of a card and remembers what it needs to change it later.
 * Populate sets picture, ground, name, progress, state sign and stars in one go, and resets the
 * new badge and the button, so ShowNew, ShowEquip and ShowEquipped have to come after it.
 * SetGreyedOut switches between the colours Populate chose and the grey ones. A click on the
 * button hands the current card to the stored action.
 */
#include "frontend/cards/XUIMiniCardV.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CardUIStateManager.h"
#include "cards/FriendlyIDData.h"
#include "cards/ThemeManager.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "core/StringHelper.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/XUIPanelCardProgressBar.h"
#include "frontend/cards/XUIPanelCardStars.h"
#include "player/MetaCard.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

constexpr Color colourCardImageGrey{0.6f, 0.6f, 0.6f, 1};
constexpr Color colourGroundGrey = detail::Rgb(0x55678A);
constexpr Color colourState = detail::Rgb(0x485E73);

const char* GetStateSprite(const PerkCardDefinition& perk)
{
    const auto works = [&](std::string_view missionType) { return std::ranges::count(perk.missionTypes, missionType) > 0; };
    // The first match wins: a perk that lists both arena and pvp gets the arena sprite. Campaign
    // is what remains when the mission types give no known theme.
    return works("arena")                                                                                   ? "Alpha_Mode_Arena"
           : works("pvp")                                                                                   ? "Alpha_Mode_pvp"
           : ThemeManager::GetFirstThemeFromMissionTypes(perk.missionTypes) != ThemeManager::Theme::Unknown ? "Alpha_Mode_event"
                                                                                                            : "Alpha_Mode_campaign";
}

const char* GetStateSprite(const SquadCardDefinition& squad)
{
    const auto isIn = [&](std::string_view group) { return StringHelper::EqualsIgnoreCase(squad.uiGroup, group); };
    // The fallback is the event sprite here, not the campaign one as for perks, so an empty group
    // counts as an event.
    return isIn("arena")      ? "Alpha_Mode_Arena"
           : isIn("campaign") ? "Alpha_Mode_campaign"
           : isIn("pvp")      ? "Alpha_Mode_pvp"
                              : "Alpha_Mode_event";
}

const char* GetStateSprite(const EquippableBaseCardDefinition& definition)
{
    // A definition with a base is judged by that base, one without by itself.
    const EquippableBaseCardDefinition& base = definition.GetBaseDef() ? *definition.GetBaseDef() : definition;
    // The type has to match exactly. What isn't a perk is cast to a squad member without a check,
    // so callers may pass only these two kinds.
    if (&base.GetType() == reflect::TypeOf<PerkCardDefinition>())
        return GetStateSprite(static_cast<const PerkCardDefinition&>(base));
    return GetStateSprite(static_cast<const SquadCardDefinition&>(base));
}

} // namespace

XUIMiniCardV& XUIMiniCardV::Create(Transform& parent, bool autoLoadImage)
{
    auto& card = Make<XUIMiniCardV>(*MenuController::uiPrefabs()->prefabMiniCardV, parent);
    card.autoLoadImage = autoLoadImage;
    return card;
}

XUIMiniCardV2& XUIMiniCardV2::Create(Transform& parent, bool autoLoadImage)
{
    auto& card = Make<XUIMiniCardV2>(*MenuController::uiPrefabs()->prefabMiniCardV2, parent);
    card.autoLoadImage = autoLoadImage;
    return card;
}

void XUIMiniCardV::WhenBound()
{
    XUICardThumbnail::WhenBound();
    if (uiBorderScaler)
        uiBorderScaler->initialised = true; // Its borders have the same width at all sizes.
    // Whatever the prefab shows of these stays hidden until a call asks for it.
    HideRank();
    HideNew();
    HideEquip();
}

void XUIMiniCardV::SetSizeFromHeight(float height) const
{
    // Both sides change, unlike in SetSizeFromWidth. A height of 150 gives a width of 300 * 150 /
    // 300 = 150.
    GetUIElement().SetWidth(GetCardWidth(height));
    GetUIElement().SetHeight(height);
}

// ---- What it shows

void XUIMiniCardV::Populate(const FriendlyIDData& cardData)
{
    Populate(CardLook::Of(cardData), true);
}

void XUIMiniCardV::Populate(const CardLook& look, bool showMax)
{
    // Leaves before anything is touched, so the card shown before stays complete with its badge
    // and button. The code below also relies on a look with progress having a definition.
    if (!look.HasProgress())
        return;
    Forget(look.card);
    showMaxStats = showMax;
    HideNew();
    HideEquip();
    SetPicture(look.picture);
    SafeUI::SetVisibility(uiTextBlockNoCardImage, VisibilityType::Hidden);
    // Kept in a member so that SetGreyedOut(false) can return to it. For a card that isn't
    // unlocked this is the grey already, so taking the grey away changes nothing on its picture.
    colourCardImage = look.progress.GetIsUnlocked() ? Color::white : colourCardImageGrey;
    SetPictureColour(colourCardImage);
    colourGround = look.progress.GetIsUnlocked() ? GetRarityColour(look.rarity) : colourGroundGrey;
    SafeUI::SetColour(uiBorderCardBackground, colourGround);
    ShowLocked(look.progress.GetIsLocked());
    ShowName(look.name);
    ShowCardProgress(look.progress);
    // Sets only sprite and colour; the next call decides whether this sign or the one for upgrades
    // is visible.
    SetStateImage(GetStateSprite(static_cast<const EquippableBaseCardDefinition&>(*look.definition)), colourState);
    ShowStateImageUpgrade(look.progress.GetIsReady());
    ShowRank(look.progress.GetIsLocked() ? 0 : look.progress.rank);
}

void XUIMiniCardV::ShowNew(bool show)
{
    uiGridNew->SetVisibility(show ? VisibilityType::Visible : VisibilityType::Collapsed);
}

void XUIMiniCardV::ShowLocked(bool isLocked) const
{
    uiImageLocked->SetVisibility(isLocked ? VisibilityType::Visible : VisibilityType::Hidden);
}

void XUIMiniCardV::ShowName(const std::string& name) const
{
    uiTextBlockName->SetText(name);
}

void XUIMiniCardV::ShowCardProgress(const CardProgress& progress) const
{
    // The order decides if several hold: unlocking goes before upgrading, and that before the
    // maximum. If none does, the key is null and the bar gets its default template without a
    // look-up.
    const char* key = progress.GetCanUnlock()    ? "TX_GENERIC_UNLOCK"
                      : progress.GetCanUpgrade() ? "TX_GENERIC_UPGRADE"
                      : progress.GetIsMaxed()    ? "TX_MINICARD_MaxLevel"
                                                 : nullptr;
    cardProgressBarUI->Show(progress, key ? TextManager::Msg(key) : std::string(XUIPanelCardProgressBar::defaultTextTemplate));
}

void XUIMiniCardV::ShowRank(int rankLevel) const
{
    // Rank 3 passes 2 and rank 1 passes 0; the 0 that Populate gives for a locked card becomes -1.
    starsUI->Show(rankLevel - 1, false);
}

void XUIMiniCardV::HideRank() const
{
    starsUI->Hide();
}

void XUIMiniCardV::ShowStateImage(const std::string& sprite, Color colour) const
{
    SetStateImage(sprite, colour);
    // Without this a sign for upgrades left by Populate would stay, and the new sprite would be
    // set on a hidden image.
    ShowStateImageUpgrade(false);
}

void XUIMiniCardV::SetStateImage(const std::string& sprite, Color colour) const
{
    if (!uiImageState)
        return;
    // The atlas is searched for only when the sprite changes, and it is set first so that the new
    // name meets the atlas that contains it.
    if (uiImageState->GetAtlasSprite() != sprite)
        uiImageState->SetAtlas(UIAtlas::FindWithSprite(sprite));
    uiImageState->SetAtlasSprite(sprite);
    uiImageState->SetVertexColour(colour);
}

void XUIMiniCardV::ShowStateImageUpgrade(bool show) const
{
    // The two signs exclude each other, so both are set on each call.
    SafeUI::SetVisibility(uiImageStateUpgrade, show ? VisibilityType::Visible : VisibilityType::Hidden);
    SafeUI::SetVisibility(uiImageState, show ? VisibilityType::Hidden : VisibilityType::Visible);
}

void XUIMiniCardV::SetGreyedOut(bool grey)
{
    // The remembered colours aren't touched, so greying twice and undoing it once still restores
    // them.
    SetPictureColour(grey ? colourCardImageGrey : colourCardImage);
    SafeUI::SetColour(uiBorderCardBackground, grey ? colourGroundGrey : colourGround);
}

// ---- Its button

void XUIMiniCardV::ShowEquip(const EquipAction& onClick, const std::string& buttonText)
{
    // The button is bound to Equip, which reads this member at the time of the click, so a later
    // call replaces the action.
    onClickEquip = onClick;
    ShowButton(buttonText.empty() ? TextManager::Msg("TX_WeaponPurchase_Equip") : buttonText, true);
}

void XUIMiniCardV::ShowEquipped(const std::string& buttonText)
{
    // Cleared here because ShowButton returns early on a card without a button and would leave the
    // old action in place.
    onClickEquip = {};
    ShowButton(buttonText.empty() ? TextManager::Msg("TX_WeaponPurchase_Equipped") : buttonText, false);
}

void XUIMiniCardV::ShowButton(const std::string& text, bool isEnabled)
{
    if (!buttonEquip)
        return;
    buttonEquip->SetText(text);
    if (isEnabled)
        buttonEquip->WhenClicked(Bind<&XUIMiniCardV::Equip>(this));
    else
        buttonEquip->RemoveEventHandlers();
    buttonEquip->EnableButton(isEnabled, true);
    buttonEquip->SetVisibility(VisibilityType::Visible);
}

void XUIMiniCardV::HideEquip()
{
    onClickEquip = {};
    // A collapsed button needs no more work, as ShowButton makes it visible whenever it adds a
    // handler. The action is cleared before this exit in any case.
    if (!buttonEquip || buttonEquip->GetVisibility() == VisibilityType::Collapsed)
        return;
    buttonEquip->RemoveEventHandlers();
    buttonEquip->SetVisibility(VisibilityType::Collapsed);
}

void XUIMiniCardV::Equip()
{
    // The card is fetched at the click, so the action gets the one held then, not the one from the
    // time of ShowEquip. Without an action or a card nothing happens.
    if (onClickEquip && GetMetaCard())
        onClickEquip(GetMetaCard());
}

// ---- Of its card

const EquippableBaseCardDefinition* XUIMiniCardV::GetCardDef() const
{
    const SharedCard card = GetMetaCard();
    return card ? CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(card->fID) : nullptr;
}

#include "frontend/cards/XUIMiniCardV.described.h"
