/*
 * Draws one stage of an event as a large or a small button, from a StageView that holds all it
 * shows. The base keeps the last view, skips the work if the new one is equal, and does what both
 * sizes share before ShowTexts fills in the rest. Clicks go back through Tap, which reads the same
 * stored view and hands its stage to onTap.
 */
#include "frontend/events/screen/XUIButtonEventItem.h"

#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUIProgressBar.h"

using enum UIElement::VisibilityType;

void XUIButtonEventItemBase::WhenBound()
{
    imageLoader.Bind(uiImageMain, true);
    ShowHighlighted(false);
}

void XUIButtonEventItemBase::Show(const StageView& newView)
{
    // Comes before the comparison, so that the visibility is applied even if the view equals the
    // stored one.
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(newView.isShown ? Visible : Collapsed);
    if (newView == view)
        return;
    const std::string before = std::exchange(view, newView).picture;
    if (!view.isShown)
        return;
    // A stage outside the list takes the first colour: with three colours, stage 2 gets the third,
    // while 3 and -1 get the first. An empty list leaves the border as it is, as there is no first
    // colour to fall back on.
    if (!stageColours.empty())
        uiBorderStage->SetVertexColour(
            stageColours[view.stage >= 0 && view.stage < std::ssize(stageColours) ? static_cast<std::size_t>(view.stage) : 0]);
    // The picture is loaded only when its path differs from the previous view's, so a change of
    // texts or progress doesn't load it again.
    if (view.picture != before)
        imageLoader.LoadFromPath(view.picture);
    uiImageMain->SetVertexColour(view.isLocked ? colourImageGreyed : colourImageDefault);
    uiElementLocked->SetVisibility(view.isLocked ? Visible : Hidden);
    ShowTexts(view);
}

void XUIButtonEventItemBase::ShowTexts(const StageView& /*view*/) {}

void XUIButtonEventItemBase::ShowHighlighted(bool highlighted)
{
    SafeUI::SetVisibility(uiElementHighlight, highlighted ? Visible : Hidden);
}

void XUIButtonEventItemBase::CleanUp()
{
    // Replaces the stored view by a default one, against which the next Show then compares.
    Show({});
    imageLoader.CleanUp();
}

void XUIButtonEventItemBase::Tap(StageTap tap) const
{
    // A view turns a click off by giving None for it.
    if (tap != StageTap::None && onTap)
        onTap(view.stage, tap);
}

// ---- The large one

void XUIButtonEventItem::WhenBound()
{
    XUIButtonEventItemBase::WhenBound();
    // Both handlers read the view at the time of the click, so a later Show needs no new binding.
    buttonPanel->WhenClicked(Bind(this, [](XUIButtonEventItem& self) { self.Tap(self.view.panelTap); }));
    buttonAction->onClick = Bind(this, [](XUIButtonEventItem& self) { self.Tap(self.view.buttonTap); });
}

XUIButtonHelper* XUIButtonEventItem::GetButton() const
{
    return &buttonAction->GetSceneObject().RequireComponent<XUIButtonHelper>();
}

void XUIButtonEventItem::ShowTexts(const StageView& view)
{
    uiTextBlockHeaderLeft->SetText(view.title);
    uiTextBlockHeaderRight->SetText(view.value);
    SafeUI::ShowText(uiTextBlockPrompt, view.prompt);
    progressBar->SetVisibility(view.progressMax > 0 ? Visible : Hidden);
    progressBar->SetValueBarColour(view.isHealth ? UIPalette::cLoss : UIPalette::cY);
    progressBar->SetRange(0, static_cast<double>(view.progressMax));
    // Progress beyond the maximum is capped: 120 of 100 fills the bar as 100 does.
    progressBar->SetValue(static_cast<double>(std::min(view.progress, view.progressMax)));
    SafeUI::ShowText(uiTextBlockProgress, view.progressText);
    SafeUI::ShowText(uiTextBlockCartelInfo, view.cartelInfo);
    SafeUI::ShowText(uiTextBlockWeaponInfo, view.weaponInfo);
    // Centred when it stands without the cartel's text.
    uiTextBlockWeaponInfo->SetTextHorizontalAlignment(view.cartelInfo.empty() ? UITextBlock::TextHorizontalAlignmentType::Center
                                                                              : UITextBlock::TextHorizontalAlignmentType::LeftDirectional);
    SafeUI::ShowText(uiTextBlockActionPrompt, view.actionPrompt);
    buttonAction->SetVisibility(view.actionCost.empty() && view.actionText.empty() ? Hidden : Visible);
    // A cost goes first; the plain text steps in if there is none or Show returns false for it.
    if (view.actionCost.empty() || !buttonAction->Show({.cost = view.actionCost}))
        buttonAction->ShowText(view.actionText);
    if (view.isNext)
        buttonAction->SetStyle("Button_Orange", "", view.actionText);
    buttonAction->Enable(view.isActionEnabled);
}

// ---- The small one

void XUIButtonEventItemMini::WhenBound()
{
    XUIButtonEventItemBase::WhenBound();
    buttonAction->WhenClicked(Bind(this, [](XUIButtonEventItemMini& self) { self.Tap(self.view.panelTap); }));
}

void XUIButtonEventItemMini::ShowTexts(const StageView& view)
{
    constexpr Color colourBackgroundGreyed{0.5f, 0.5f, 0.5f, 1};

    uiTextBlockValue->SetText(view.smallText);
    uiImageValue->SetVisibility(view.smallSprite.empty() ? Collapsed : Visible);
    SafeUI::SetSprite(uiImageValue, view.smallSprite);
    uiImageValue->SetVertexColour(view.isLocked ? colourImageGreyed : colourImageDefault);
    // Works because Show sets the stage's colour before it calls ShowTexts, so the grey wins.
    if (view.isLocked)
        uiBorderStage->SetVertexColour(colourBackgroundGreyed);
}

#include "frontend/events/screen/XUIButtonEventItem.described.h"
