/*
 * Turns an event's list of "key: value" texts into two colours and an icon, and puts that icon on
 * an image helper.
 */
#include "frontend/events/map/EventToast.h"

#include "core/StringHelper.h"
#include "frontend/events/EventItem.h"
#include "ui/render/UIImage.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/pictures/XUIImageSourceHelper.h"

EventToast GetToast(const EventItem& event)
{
    EventToast toast;
    for (const std::string& entry : event.toastSetup) {
        // Exactly one colon is needed: " Icon : a/b " gives key "icon" and value "a/b", while an
        // entry with no colon or with two is skipped.
        const std::size_t colon = entry.find(':');
        if (colon == entry.npos || entry.find(':', colon + 1) != entry.npos)
            continue;
        const std::string key = StringHelper::ToLower(StringHelper::Trim(entry.substr(0, colon)));
        const std::string value(StringHelper::Trim(entry.substr(colon + 1)));
        if (value.empty())
            continue;
        // Of several entries with the same key the last one counts. A colour that can't be
        // converted resets the field to its default.
        if (key == "bg")
            toast.background = ConvertHexToColour(value).value_or(Color::black);
        else if (key == "fg")
            toast.foreground = ConvertHexToColour(value).value_or(Color::white);
        else if (key == "icon")
            toast.icon = value;
    }
    return toast;
}

void ShowIcon(XUIImageSourceHelper& image, const EventToast& toast)
{
    if (toast.icon.empty()) {
        image.CleanUp();
        image.GetImage()->SetVisibility(UIElement::VisibilityType::Hidden);
    } else if (toast.icon.find('/') != std::string::npos) {
        // A slash marks the path of a material; a name without one is a sprite.
        image.ShowFromMaterial(toast.icon);
    } else {
        image.ShowSprite(toast.icon);
    }
}
