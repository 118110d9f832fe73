/*
 * Shows one boss as a card: his texts come from the story intro of his mission, his look from a
 * State. Populate fills the whole card and ends with it visible at normal size, while
 * PopulateState changes only what depends on the state. Scale and Grow both set the size of the
 * same element, so each first cancels the tween in growth. CleanUp cancels it too and cleans up
 * the picture's loader.
 */
#include "frontend/missionflow/MugShotUI.h"

#include "core/EnumHelper.h"
#include "frontend/missionflow/StoryText.h"
#include "missions/data/MetaMissionData.h"
#include "timeline/TimelineController.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

void MugShotUI::WhenBound()
{
    imageLoader.Bind(uiImageMugShot, true);
}

void MugShotUI::Populate(const MetaMissionData& mission, State state)
{
    // A tag holds the key of a text, not the text itself. A missing tag gives an empty string, so
    // that nothing of a boss shown earlier stays on the card.
    const auto getText = [](const std::optional<std::string>& key) { return key ? TextManager::Msg(*key) : ""; };
    std::string story = TextManager::Msg(mission.GetStoryIntro());
    uiTextBlockCharacterName->SetText(getText(StoryText::TakeTag(story, "NAME")));
    uiTextBlockCharacterInfo->SetText(getText(StoryText::TakeTag(story, "RANK")));
    uiTextBlockStory->SetText(StoryText::RemoveTags(story));
    imageLoader.LoadFromPath(mission.storyBossImage);
    uiGridNextBoss->SetVisibility(Hidden);
    PopulateState(state);
    // The card may have been enlarged or hidden since it was last filled. This also stops a Grow
    // that is still under way.
    Scale(1);
    Show();
}

void MugShotUI::PopulateState(State state)
{
    const bool isBeaten = state == State::Defeated || state == State::Completed;
    uiTextBlockStory->SetVisibility(isBeaten ? Hidden : Visible); // What he has said was before that.
    buttonContinue->SetManagedText("TX_MISSIONINTRO_Button_OK");
    buttonContinue->SetVisibility(Visible);
    // The range is looked up by the enumerator's name, so renaming a State needs the same change
    // in the timeline.
    timelineState->PlayRange(EnumHelper::EnumName(state), true);
}

void MugShotUI::Show(bool show)
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(show ? Visible : Hidden);
}

void MugShotUI::Scale(float factor)
{
    // A running tween would overwrite the factor with its next step.
    growth.Cancel();
    GetSceneObject().RequireComponent<UIElement>().SetScale({factor, factor});
}

void MugShotUI::Grow()
{
    constexpr float duration = 0.13f; // In seconds.

    growth.Cancel();
    // Starts at 1 whatever the present size, so a card of another size jumps there first, and
    // reaches 1.5 after 0.13 seconds of real time.
    growth = Tween::Start<Vector2>(GetSceneObject(), {.from = {1, 1},
                                                      .to = {largeScale, largeScale},
                                                      .duration = duration,
                                                      .ease = Ease::InOutQuad,
                                                      .time = TweenTime::Real,
                                                      .step = Bind(this, [](MugShotUI& self, Vector2 scale) {
                                                          self.GetSceneObject().RequireComponent<UIElement>().SetScale(scale);
                                                      })});
}

void MugShotUI::CleanUp()
{
    growth.Cancel();
    imageLoader.CleanUp();
}

#include "frontend/missionflow/MugShotUI.described.h"
