// MiniEventButton.h: a button on the map that tells which boost of the server's is on. Pins and mini panels have one.
//
//     miniEvent.Init(*buttonMiniEvent);
//     miniEvent.Track(XUIMapPin::meTracking_Arena);
//     ...
//     miniEvent.Update(); // In each frame of the map.
#pragma once

#include <memory>
#include <string>

#include "engine/Ref.h"

class XUIButtonHelper;

/// It's collapsed while there is none.
class MiniEventButton
{
public:
    void Init(XUIButtonHelper& newButton);
    /// Those of XUIMapPin::MiniEventTracking.
    void Track(int mask);
    void Update();

private:
    Ref<XUIButtonHelper> button;
    int tracked = 0;
    std::int64_t shownTweaks = -1; ///< the version of them
    std::shared_ptr<std::string> tooltip = std::make_shared<std::string>();
};
