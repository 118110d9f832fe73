// FullScreenTransition.h: something that covers the whole screen and is moved by a timeline.
#pragma once

#include <string_view>

#include "engine/Ref.h"

class TimelineController;
class UIGrid;

/// It stands in the template that the menus begin with, and is found there when it's first needed.
class FullScreenTransition
{
public:
    explicit FullScreenTransition(std::string_view elementName) : elementName(elementName) {}

    /// Null without one.
    TimelineController* GetTimeline();
    /// The social fold-out lies below it, or above.
    void Enable(bool coverSocialFoldout, int zIndex);
    void Disable();

private:
    void Bind();

    std::string_view elementName;
    Ref<UIGrid> uiGridTransition;
    Ref<TimelineController> timeline;
};
