// XUIInGameKillMedalAward.h: the medals that a kill brings. For a while it shows how many, then they fly to where they are counted.
#pragma once

#include "ui/framework/lookup/Widget.h"

class TimelineController;
class UIElement;
class UIImage;
class UITextBlock;

/// On a thread of the award's timeline.
class KillMedalAwardSettings final : public Component
{
    REFLECTED_OBJECT(KillMedalAwardSettings)

public:
    bool blendToTarget = false; ///< the timeline sets it when the medals are to fly
};

/// In real time, so that neither a pause nor slow motion holds them up.
class XUIInGameKillMedalAward final : public Widget
{
    REFLECTED_OBJECT(XUIInGameKillMedalAward)

public:
    std::vector<Ref<UIImage>> uiImagesMedals; ///< the first one shows until they fly. If there are more medals, each stands for several
    Ref<UITextBlock> uiTextBlockMedalValue;
    Ref<TimelineController> timeline; ///< plays from its start for each award
    Ref<KillMedalAwardSettings> settings;

    /// What it showed before must be over. An empty sprite stands for that of the template.
    void Show(const std::string& sprite, int count, UIElement& target);
    bool IsOver() const { return medals.empty(); }
    /// How many have arrived since the last question.
    float TakeArrived() { return std::exchange(arrived, 0.f); }

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    struct Medal {
        Ref<UIImage> image;
        float count;     ///< that it stands for
        float time;      ///< since it began to fly, in seconds; below 0 it waits
        float arcHeight; ///< in scaled units; below 0 it flies below the straight line
    };
    void Burst();
    void Place(const Medal& medal) const;

    std::vector<Medal> medals; ///< that haven't arrived yet
    Ref<UIElement> target;
    bool isFlying = false;
    Vector3 start;
    float arrived = 0;
};
