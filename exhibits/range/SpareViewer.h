// SpareViewer.h: shows the interface of a level where there are no menus, whose camera shows it else.
#pragma once

#include "engine/Component.h"

class UIRoot;

/// Stands beside the level's own camera for that.
class SpareViewer : public Component
{
    REFLECTED_OBJECT(SpareViewer)

public:
    Ref<UIRoot> screen;

    void WhenStarted() override;
};
