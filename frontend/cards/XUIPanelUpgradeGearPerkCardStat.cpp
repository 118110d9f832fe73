/*
 * Shows a stat, the state of armour or a taunt as a row of icon, name and value. Each way of
 * showing sets the icon and the tooltip and ends in ShowTexts, which makes the row visible. The
 * value alone and the value with its delta sit in two text blocks, between which Toggle switches.
 * A click on the info button opens the tooltip or, for a taunt, pops up its icon, which EachFrame
 * counts down, shrinks and releases.
 */
#include "frontend/cards/XUIPanelUpgradeGearPerkCardStat.h"

#include "engine/Time.h"
#include "pvp/taunts/PVPUIAssets.h"
#include "pvp/taunts/XUITauntIcon.h"
#include "ui/framework/controls/UIControl.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

/// "+3", or "-3". Empty for nothing.
std::string FormatDelta(const UpgradeStatItem& item)
{
    const std::string delta = item.deltaValue == 0 ? "" : FormatValue(item.deltaValue, item.displayType);
    // A negative number brings its own sign, so only the others get one here.
    return delta.empty() || delta.starts_with('-') ? delta : "+" + delta;
}

} // namespace

void XUIPanelUpgradeGearPerkCardStat::WhenBound()
{
    iconLoader.Bind(uiImageIcon, false);
    if (buttonInfo)
        buttonInfo->SetEventHandler(Bind<&XUIPanelUpgradeGearPerkCardStat::OnClickInfo>(this));
    Hide();
}

void XUIPanelUpgradeGearPerkCardStat::Hide() const
{
    GetUI().SetVisibility(VisibilityType::Collapsed);
}

void XUIPanelUpgradeGearPerkCardStat::ShowIcon(const std::string& spriteName, Color colour)
{
    // A name that ends in "mat" is loaded as a material by its path and drawn in white, without
    // the colour passed in. Anything else is looked up as a sprite in an atlas.
    if (spriteName.ends_with("mat")) {
        uiImageIcon->SetVertexColour(Color::white);
        iconLoader.LoadFromPath("Assets/Content/Base/Interface/BuffIcons/Materials/" + spriteName);
        return;
    }
    iconLoader.CleanUp();
    uiImageIcon->SetType(UIImage::ImageType::Atlas);
    // The search for an atlas is spared when the image already has one and shows this very sprite.
    if (uiImageIcon->GetAtlasSprite() != spriteName || !uiImageIcon->GetAtlas())
        uiImageIcon->SetAtlas(UIAtlas::FindWithSprite(spriteName));
    uiImageIcon->SetAtlasSprite(spriteName);
    uiImageIcon->SetVertexColour(colour);
}

void XUIPanelUpgradeGearPerkCardStat::ShowTexts(const std::string& name, const std::string& value, const std::string& altValue,
                                                bool showAltValue)
{
    SafeUI::SetText(uiTextBlockName, name);
    SafeUI::SetVisibility(uiTextBlockName, VisibilityType::Visible);
    // Both texts are written whichever of them is visible, because Toggle later only switches
    // between them.
    SafeUI::SetText(uiTextBlockValue, value);
    SafeUI::SetVisibility(uiTextBlockValue, showAltValue ? VisibilityType::Collapsed : VisibilityType::Visible);
    SafeUI::SetText(uiTextBlockAltValue, altValue);
    SafeUI::SetVisibility(uiTextBlockAltValue, showAltValue ? VisibilityType::Visible : VisibilityType::Collapsed);
    // Hidden and not collapsed, unlike the texts, so it keeps its space in the row.
    SafeUI::SetVisibility(uiElementExtraHighlight, showAltValue ? VisibilityType::Visible : VisibilityType::Hidden);
    if (buttonInfo)
        buttonInfo->InstallEventHandlers();
    GetUI().SetVisibility(VisibilityType::Visible);
}

void XUIPanelUpgradeGearPerkCardStat::Show(const UpgradeStatItem& item, const Look& look)
{
    // A value of exactly 0 reads as locked instead of as a number.
    const std::string value = item.value == 0 ? TextManager::Msg("TX_LOADOUT_Buff_Locked") : FormatValue(item.value, item.displayType);
    const std::string delta = FormatDelta(item);
    // If the value formats as "10" and the delta is 3, this is "10 <C:BN>+3" before Expand. It
    // stays empty without a delta, which is how the last line here and Toggle know that there is
    // nothing to add.
    const std::string altValue = delta.empty() ? "" : UIPalette::Expand(fmt::format("{} <C:BN>{}", value, delta));
    ShowIcon(item.spriteName, item.spriteColour);
    for (UITextBlock* text : {uiTextBlockName.Get(), uiTextBlockValue.Get(), uiTextBlockAltValue.Get()})
        SafeUI::SetColour(text, look.textColour);
    SetInfoText(look.toolTipOverride.empty() ? item.toolTip : look.toolTipOverride);
    ShowTexts(item.name, UIPalette::Expand(value), altValue, look.deltaVisible && !altValue.empty());
}

void XUIPanelUpgradeGearPerkCardStat::ShowOnlyDelta(const UpgradeStatItem& item)
{
    ShowIcon(item.spriteName, item.spriteColour);
    SetInfoText(item.toolTip);
    // The delta takes the place of the value. The other text is empty, so Toggle leaves such a row
    // alone.
    ShowTexts(item.name, UIPalette::Expand(FormatDelta(item)), "", false);
}

void XUIPanelUpgradeGearPerkCardStat::Show(bool isArmoured)
{
    ShowIcon("MET_Buff_Armour", Color::white);
    SetInfoText(TextManager::Msg(isArmoured ? "TX_LOADOUT_Gear_ToolTip_Armour_On" : "TX_LOADOUT_Gear_ToolTip_Armour_Off"));
    ShowTexts(TextManager::Msg("TX_Perk_perkArmour_Name"), TextManager::Msg(isArmoured ? "TX_GENERIC_ON" : "TX_GENERIC_OFF"), "", false);
}

void XUIPanelUpgradeGearPerkCardStat::ShowTaunt(const PVPTauntDefinition& newTaunt)
{
    // Loading starts now, ahead of a click, since OnClickInfo does nothing for a taunt as long as
    // there is no instance.
    if (!PVPUIAssets::Instance())
        PVPUIAssets::LoadAsync(); // He may not have played a match yet.
    // Must come before the taunt is stored, because SetInfoText resets it. The empty tooltip is
    // what lets a click reach the taunt.
    SetInfoText("");
    taunt = newTaunt;
    ShowIcon(taunt->tauntIcon, Color::white);
    ShowTexts(TextManager::Msg("TX_Taunt_EquipToUnlock"), taunt->tauntDescText.empty() ? "" : TextManager::Msg(taunt->tauntDescText), "",
              false);
}

void XUIPanelUpgradeGearPerkCardStat::SetInfoText(const std::string& text)
{
    // Every way of showing something passes through here, so a row that is used again keeps
    // neither the taunt nor the open icon of its earlier content.
    toolTip = text;
    taunt.reset();
    ReleaseTauntIcon();
}

void XUIPanelUpgradeGearPerkCardStat::Toggle() const
{
    // Without a delta the other text is empty, and switching to it would leave the row with no
    // value.
    if (!uiTextBlockValue || !uiTextBlockAltValue || uiTextBlockValue->GetText().empty() || uiTextBlockAltValue->GetText().empty())
        return;
    const bool showValue = uiTextBlockValue->GetVisibility() != VisibilityType::Visible;
    uiTextBlockValue->SetVisibility(showValue ? VisibilityType::Visible : VisibilityType::Collapsed);
    uiTextBlockAltValue->SetVisibility(showValue ? VisibilityType::Collapsed : VisibilityType::Visible);
}

void XUIPanelUpgradeGearPerkCardStat::ShowBackground(bool show) const
{
    uiBorderBackground->SetVisibility(show ? VisibilityType::Visible : VisibilityType::Hidden);
}

void XUIPanelUpgradeGearPerkCardStat::SetGridPosition(int row, int column) const
{
    GetUI().SetRow(static_cast<std::uint16_t>(row));
    GetUI().SetColumn(static_cast<std::uint16_t>(column));
}

void XUIPanelUpgradeGearPerkCardStat::OnClickInfo(UIControl& control)
{
    using enum ModalDialog_ToolTip::Layout;

    // A tooltip goes before a taunt. While the taunt's icon is open, further clicks neither add a
    // second one nor prolong the first.
    if (!toolTip.empty())
        ModalDialog_ToolTip::Show({.uiFocus = &control,
                                   .texts = {toolTip},
                                   .layout = toolTipLayout == ToolTipLayout::left ? LeftItem : RightItem,
                                   .fader = ModalDialog_ToolTip::FaderType::Dark});
    else if (taunt && !tauntIcon && PVPUIAssets::Instance())
        ShowTauntIcon();
}

void XUIPanelUpgradeGearPerkCardStat::ShowTauntIcon()
{
    constexpr int aboveTheRows = 5;
    tauntIcon = &PVPUIAssets::Instance()->InstantiateTauntIcon(taunt->IsTextIcon() ? PVPTauntDefinition::textIcon : taunt->tauntIcon,
                                                               GetTransform());
    tauntIcon->Bind(*taunt);
    tauntIcon->PlayAnim(true);
    UIElement& icon = tauntIcon->GetUI();
    icon.SetZIndex(aboveTheRows);
    icon.SetColumn(uiTextBlockName ? uiTextBlockName->GetColumn() : 0); // Beside the name, and higher than the row.
    icon.SetHorizontalAlignment(UIElement::HorizontalAlignmentType::Right);
    icon.SetMargin({0, 8, -12, -12});
    // ReleaseTauntIcon destroys the icon as a child of this element, so it has to be added to it.
    GetUI().AddChild(&icon);
    tauntDisplayTime = 2;
}

void XUIPanelUpgradeGearPerkCardStat::ReleaseTauntIcon()
{
    if (tauntIcon)
        GetUI().DestroyChild(&tauntIcon->GetUI());
    // Cleared so that EachFrame goes idle and a click can open the icon again.
    tauntIcon = nullptr;
}

void XUIPanelUpgradeGearPerkCardStat::EachFrame()
{
    constexpr float easeOutTime = 0.25f; // In seconds.
    if (!tauntIcon)
        return;
    // Unscaled time, so the icon doesn't stay longer when the game's time is slowed.
    tauntDisplayTime -= Time::unscaledDelta;
    if (tauntDisplayTime <= 0) {
        ReleaseTauntIcon();
        return;
    }
    // Stays at 1 until the last 0.25 seconds and then falls to 0. With 0.125 seconds to go it is
    // 0.5, and the size is 0.5 * 1.5 = 0.75, so the icon shrinks slowly at first and faster
    // towards the end.
    const float left = std::min(tauntDisplayTime / easeOutTime, 1.f);
    const float size = left * (2 - left);
    tauntIcon->GetUI().SetScale({size, size});
}

#include "frontend/cards/XUIPanelUpgradeGearPerkCardStat.described.h"
