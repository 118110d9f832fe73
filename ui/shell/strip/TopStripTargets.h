// TopStripTargets.h: what lessons point at on the strip.
#pragma once

#include "ui/shell/lessons/TutorialTarget.h"

/// For targets that the shop covers: the button that closes it. No element while it's closed.
TutorialPlace FindWayOutOfShop();
