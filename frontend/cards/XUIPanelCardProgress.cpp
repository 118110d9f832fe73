/*
 * Shows the level of a card as an icon and a bar, either at once or as a short run up to new
 * values. Show and AnimateTo cancel a running tween first, so that its steps can't draw over newer
 * values, and both store their target in the displayed members. AnimateTo takes its start and its
 * text template from there, so Show has to come before it.
 */
#include "frontend/cards/XUIPanelCardProgress.h"

#include "engine/Tween.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIImage.h"

void ShowStateIcon(UIImage* image, CardProgress::State state)
{
    using enum CardProgress::State;

    if (!image)
        return;
    const char* sprite = state == CollectToLevelUp || state == CollectToPrestige || state == Maxed ? "MET_MiniCard_Arrow"
                         : CardProgress{.state = state}.GetIsReady()                               ? "MET_MiniCard_Arrow_Upgrade"
                                                                                                   : "MET_MiniCard_Locked";
    if (image->GetAtlasSprite() != sprite)
        image->SetAtlas(UIAtlas::FindWithSprite(sprite));
    image->SetAtlasSprite(sprite);
    // Set on each call because the image is reused: without the 0, an arrow turned for Maxed would
    // stay turned.
    image->SetAngle(state == Maxed ? 90 : 0);
}

void XUIPanelCardProgress::Show(const CardProgress& progress, std::string_view textTemplate)
{
    Show(progress.level, progress.maxLevel, progress.state, textTemplate);
}

void XUIPanelCardProgress::Show(double level, std::int64_t maxLevel, CardProgress::State state, std::string_view textTemplate)
{
    Tween::Cancel(GetSceneObject());
    displayedLevelAsFloat = level;
    displayedMaxLevel = maxLevel;
    displayedState = state;
    displayedTextTemplate = textTemplate;
    ShowStep(level, state);
    SafeUI::SetVisibility(GetSceneObject().GetComponent<UIElement>(), UIElement::VisibilityType::Visible);
}

void XUIPanelCardProgress::AnimateTo(const CardProgress& progress)
{
    Tween::Cancel(GetSceneObject());
    barUI->PlayIncreaseVFX();
    // The target is stored at once and the old value becomes the start; the steps read the target
    // from the member.
    const double from = std::exchange(displayedLevelAsFloat, progress.level);
    const CardProgress::State before = std::exchange(displayedState, progress.state);
    displayedMaxLevel = progress.maxLevel;
    Tween::Start<float>(GetSceneObject(),
                        {.to = 1, .duration = 0.3f, .step = Bind(this, [from, before](XUIPanelCardProgress& self, float part) {
                                                        // From 2 to 4, a part of 0.5 gives 3. The old state
                                                        // stays until the end, or until the level reaches
                                                        // the maximum: with a maximum of 3 the new state
                                                        // shows halfway.
                                                        const double level = from + (self.displayedLevelAsFloat - from) * part;
                                                        const bool isThere = part == 1 || level >= double(self.displayedMaxLevel);
                                                        self.ShowStep(level, isThere ? self.displayedState : before);
                                                    })});
}

void XUIPanelCardProgress::ShowStep(double level, CardProgress::State state)
{
    ShowStateIcon(uiImageIcon, state);
    barUI->Show(level, displayedMaxLevel, state, displayedTextTemplate);
}

void XUIPanelCardProgress::CleanUp() const
{
    Tween::Cancel(GetSceneObject());
    barUI->CleanUp();
}

void XUIPanelCardProgress::End(UIElement::VisibilityType visibility) const
{
    SafeUI::SetVisibility(GetSceneObject().GetComponent<UIElement>(), visibility);
    // Stops the tween too, so that no step goes on drawing after the panel has ended.
    CleanUp();
}

#include "frontend/cards/XUIPanelCardProgress.described.h"
