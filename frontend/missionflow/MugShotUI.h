// MugShotUI.h: a boss in the line-up: his picture, who he is, and what has become of him.
#pragma once

#include <memory>

#include "engine/Tween.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class TimelineController;
class UIElement;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
struct MetaMissionData;

class MugShotUI final : public Widget
{
    REFLECTED_OBJECT(MugShotUI)

public:
    /// Each is a range of the timeline.
    enum class State { Default = 0, Selected = 1, Defeated = 2, Completed = 3 };

    /// The mission in which the player fights him.
    void Populate(const MetaMissionData& mission, State state);
    /// The button shows again.
    void PopulateState(State state);
    void Show(bool show = true);
    void Scale(float factor);
    /// To the size of one who is presented.
    void Grow();
    void CleanUp();

    static constexpr float largeScale = 1.5f;

    Ref<UITextBlock> uiTextBlockCharacterName;
    Ref<UITextBlock> uiTextBlockCharacterInfo;
    Ref<UITextBlock> uiTextBlockStory;
    Ref<XUIButtonHelper> buttonContinue;
    Ref<UIElement> uiGridNextBoss;
    Ref<UIImage> uiImageMugShot;
    Ref<TimelineController> timelineState;

protected:
    void WhenBound() override;

private:
    XUIImageLoader imageLoader;
    Tween growth;
};
