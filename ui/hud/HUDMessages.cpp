/*
 * Shows the short texts of the HUD: queued radio chatter, a stack of score lines, the killing
 * spree, the warning not to shoot and the ID of whoever is tagged. Calls from outside only queue a
 * text or start its time; Update then runs the times and sets what is visible. Begin clears what
 * an earlier mission left.
 */
#include "ui/hud/HUDMessages.h"

#include "engine/Time.h"
#include "engine/sound/Sound.h"
#include "timeline/GameTimeManager.h"
#include "timeline/TimelineController.h"
#include "ui/hud/UIElementCollection_InGame.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/UIPalette.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr float scoreFadeTime = 0.2f, scoreTime = 1 + scoreFadeTime; ///< in seconds

// Doesn't restart a range that is already active.
void Play(TimelineController& timeline, std::string_view range)
{
    const TimelineRangeEntry* active = timeline.GetActiveRange();
    if (!active || active->identifier != range)
        timeline.PlayRange(range);
}

} // namespace

void HUDMessages::Begin()
{
    chatter.clear();
    isChatterShown = false;
    chatterTime = 0;
    elements.uiTextBlock_MissionChatter->SetText("");
    elements.timelineChatter->PlayRange("Hide");
    ShowChatter(true);
    ShowKillingSpree("");
    scores = {};
    for (UITextBlock* line : elements.uiTextBlockScoringMessages)
        line->SetVisibility(Hidden);
}

void HUDMessages::Update(bool isHUDVisible)
{
    UpdateChatter();
    UpdateScores();
    UpdateWarning(isHUDVisible);
    UpdateTaggingID();
}

// ---- Radio chatter

void HUDMessages::AddChatter(std::string text, float holdTime, float gap)
{
    chatter.push_back({.text = std::move(text), .holdTime = holdTime, .gap = gap});
}

void HUDMessages::ShowChatter(bool show)
{
    elements.uiElementChatter->SetVisibility(show ? Visible : Hidden);
}

// A message on screen isn't cut off here. With its time at 0, the next UpdateChatter plays "Hide",
// and no gap follows.
void HUDMessages::DropChatter()
{
    chatter.clear();
    chatterTime = chatterGap = 0;
}

// Takes one step per frame: wait, hide, or show the next. One timer serves both waits: with a
// holdTime of 3 and a gap of 1, a message stands for 3 seconds, hides, and the next comes 1 second
// later.
void HUDMessages::UpdateChatter()
{
    if (chatterTime > 0) {
        const float slowed = GameTimeManager::Instance()->TimeScale(GameTimeManager::slowMoPowerTimeContextID);
        // Dividing takes the slow motion back out: at a scale of 0.25, a delta of 0.005 counts as
        // 0.02. A scale of 0 can't be divided by, so unscaled time steps in.
        chatterTime -= slowed > 0 ? Time::delta / slowed : Time::unscaledDelta; // Nobody speaks slower.
    } else if (isChatterShown) {
        Play(*elements.timelineChatter, "Hide");
        isChatterShown = false;
        chatterTime = chatterGap;
    } else if (!chatter.empty()) {
        elements.uiTextBlock_MissionChatter->SetText(chatter.front().text);
        chatterTime = chatter.front().holdTime;
        chatterGap = chatter.front().gap;
        chatter.pop_front();
        Play(*elements.timelineChatter, "Show");
        isChatterShown = true;
        Sound::Play("Hud/TextRadioMessage");
    }
}

// ---- Scores

void HUDMessages::AddScore(std::string text)
{
    // Moves the lines down and drops the last. If the newest has run out, so have the older ones
    // below it, and its place can simply be used again.
    if (scores.front().time > 0)
        std::shift_right(scores.begin(), scores.end(), 1);
    scores.front() = {.text = std::move(text), .time = scoreTime};
    // All lines are written, since the shift has moved their texts as well.
    for (std::size_t i = 0; i < std::min(scores.size(), elements.uiTextBlockScoringMessages.size()); ++i)
        elements.uiTextBlockScoringMessages[i]->SetText(scores[i].text);
}

void HUDMessages::UpdateScores()
{
    for (std::size_t i = 0; i < std::min(scores.size(), elements.uiTextBlockScoringMessages.size()); ++i) {
        float& time = scores[i].time;
        UITextBlock& line = *elements.uiTextBlockScoringMessages[i];
        if (time > 0) {
            time -= Time::delta;
            Color colour = UIPalette::cY;
            // Of its 1.2 seconds a line is opaque for 1, then fades: with 0.1 left, alpha is 0.5.
            colour.a = std::clamp(time / scoreFadeTime, 0.f, 1.f);
            line.SetFontColour(colour);
        }
        line.SetVisibility(time > 0 ? Visible : Hidden);
    }
}

void HUDMessages::ShowKillingSpree(const std::string& text)
{
    // An empty text only plays "SpreeStop", and the old words stay in place while it runs.
    if (!text.empty())
        elements.uiTextBlockKillingSpree->SetText(text);
    elements.timelineKillingSpree->PlayRange(text.empty() ? "SpreeStop" : "SpreePlay");
}

// ---- Whom the player aims at

void HUDMessages::UpdateWarning(bool canShow)
{
    const bool isShown = canShow && warning.IsShown();
    elements.uiTextBlockDontShoot->SetVisibility(isShown ? Visible : Collapsed);
    for (UIImage* image : elements.uiImagesDontShoot)
        image->SetVisibility(isShown ? Visible : Hidden);
    // Called before the return, so that the warning is updated even in frames that don't show it.
    const float alpha = warning.Update();
    if (!isShown)
        return;
    SafeUI::SetAlphaGeneric(elements.uiTextBlockDontShoot, alpha);
    for (UIImage* image : elements.uiImagesDontShoot)
        SafeUI::SetAlphaGeneric(image, alpha);
}

void HUDMessages::ShowTaggingID(std::string_view text)
{
    elements.uiTextBlock_ID->SetText(UIPalette::Expand(text));
    taggingID.Show();
}

void HUDMessages::UpdateTaggingID()
{
    // Chatter hides the ID, but taggingID is still updated below in the meantime.
    const bool isShown = taggingID.IsShown() && !IsChatterShowing();
    elements.uiTextBlock_ID->SetVisibility(isShown ? Visible : Hidden);
    elements.uiTextBlock_ID->SetFontColour({1, 1, 1, taggingID.Update()});
}
