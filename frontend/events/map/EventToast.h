// EventToast.h: the colours and the icon of an event, wherever it's shown small.
#pragma once

#include <string>

#include "engine/Math.h"

class XUIImageSourceHelper;
struct EventItem;

struct EventToast {
    Color background = Color::black;
    Color foreground = Color::white; ///< of what stands on it
    std::string icon = {};           ///< a sprite, or the path of a material without its ending; empty for none
};
/// Of its toastSetup. What can't be read there is left out.
EventToast GetToast(const EventItem& event);
void ShowIcon(XUIImageSourceHelper& image, const EventToast& toast);
