/*
 * Fills a marker whose line runs from a point to one edge of the screen, sizes it, and passes
 * clicks on. WhenBound ties both buttons to one handler and to Shrink. Show writes the content and
 * ends in UpdateUI, which measures the rarity border that Show has just chosen. The group methods
 * work apart from that, on uiElementGroups.
 */
#include "frontend/loadout/GearMarker.h"

#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

using enum UIElement::VisibilityType;

namespace
{

/// In layout units.
float GetWidth(const UIElement& element)
{
    // UpdateUI reckons in layout units: a rendered width of 200 at a scalar of 2 counts as 100.
    return element.GetRenderSize().width / UIManager::GetDefinitionScalar();
}

} // namespace

void GearMarker::WhenBound()
{
    uiRoot = uiRootMarker;
    floatingTransform = &uiRootMarker->GetTransform();
    SetBorder({.left = 240, .right = 210, .top = -100, .bottom = -100});
    for (const Ref<XUIButtonHelper>& button : {buttonRectAction, buttonCircAction}) {
        // The handler is copied before the call, so it stays alive even if it sets another one
        // through WhenClicked while it runs.
        button->WhenClicked(Bind(this, [](GearMarker& self) {
            self.Shrink(false);
            if (const auto action = self.onClick)
                action();
        }));
        button->SetHoldEventHandler(Bind(this, [](GearMarker& self, UIControl&) { self.Shrink(true); }));
        button->SetLeaveEventHandler(Bind(this, [](GearMarker& self, UIControl&) { self.Shrink(false); }));
    }
    // Read once, at binding: isLeftAligned has to be set before, or the badge's pivot won't fit
    // the side that UpdateUI uses.
    if (notifyIcon)
        notifyIcon->GetUIElement()->SetPivot({isLeftAligned ? 1.f : 0.f, 0.5f});
}

void GearMarker::Shrink(bool isHeld) const
{
    uiImageOuterCircle->SetScale(Vector2::one * (isHeld ? 0.7f : 1));
}

void GearMarker::Show(const Content& content)
{
    const bool isWeapon = !content.weaponRaritySprite.empty();
    uiTextBlockHeader->SetText(content.header);
    uiTextBlockFooter->SetText(content.footer);
    uiTextBlockFooter->SetFontColour(content.footerColour);
    uiBorderGradient->SetVisibility(Visible);
    // One of the two borders shows and the other is collapsed. UpdateUI relies on this to pick the
    // one it measures.
    uiBorderRarity->SetVisibility(isWeapon ? Collapsed : Visible);
    uiBorderRarity->SetVertexColour(content.rarityColour);
    uiBorderWeaponRarity->SetVisibility(isWeapon ? Visible : Collapsed);
    if (isWeapon)
        uiBorderWeaponRarity->SetAtlasSprite(content.weaponRaritySprite);
    UITextBlock& rarity = isWeapon ? *uiTextBlockWeaponRarity : *uiTextBlockRarity;
    rarity.SetText(content.rarity);
    rarity.SetFontColour(content.rarityTextColour);
    UpdateUI();
}

void GearMarker::UpdateUI()
{
    constexpr float height = 36, overlap = 25; // In layout units.

    const float length = isLeftAligned ? GetDistanceToBorder().left : GetDistanceToBorder().right;
    const UIBorder& rarity = uiBorderRarity->GetVisibility() == Visible ? *uiBorderRarity : *uiBorderWeaponRarity;
    // The grid is one unit long, so its scale is its length: 400 to the edge, less 120 for the
    // rarity and a gap of 10, gives 270. Below 0 it would be mirrored.
    uiGridStretch->SetScale({std::max(length - GetWidth(rarity) - smallModeGap, 0.f), 1});
    const float offset = length - GetWidth(*uiGridOffsetter);
    uiGridOffsetter->SetOffset({isLeftAligned ? -offset : offset, height});
    // With 400 to the edge it's 425 wide. A point beyond the edge can make the length negative:
    // -30 gives -5, hence 0.
    buttonRectAction->GetUI()->SetWidth(std::max(length + overlap, 0.f));
}

// ---- Groups

void GearMarker::SetGroupAlpha(std::size_t group, float alpha)
{
    if (group >= uiElementGroups.size())
        return;
    for (UIElement* element : uiElementGroups[group]->GetSceneObject().GetComponentsInChildren<UIElement>(true))
        SafeUI::SetAlphaGeneric(element, alpha);
    if (group == 0 && notifyIcon)
        notifyIcon->SetAlphaMultiplier(alpha);
}

void GearMarker::SetGroupVisibility(std::size_t group, UIElement::VisibilityType visibility)
{
    if (group >= uiElementGroups.size())
        return;
    uiElementGroups[group]->SetVisibility(visibility);
    // This also switches on buttons that were off before. For a group that has just been collapsed
    // it does nothing.
    EnableGroupButtons(group, true);
}

void GearMarker::EnableGroupButtons(std::size_t group, bool enable)
{
    if (group >= uiElementGroups.size() || uiElementGroups[group]->GetVisibility() == Collapsed)
        return;
    for (XUIButtonHelper* button : uiElementGroups[group]->GetSceneObject().GetComponentsInChildren<XUIButtonHelper>(true))
        button->SetActive(enable);
    if (!enable)
        Shrink(false);
}

#include "frontend/loadout/GearMarker.described.h"
