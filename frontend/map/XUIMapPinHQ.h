// XUIMapPinHQ.h: the pin of the headquarters, which leads to what the player takes along. It stands beside its XUIMapPin.
#pragma once

#include "ui/framework/lookup/Widget.h"

class UIControl;
class XUIMapPin;

class XUIMapPinHQ final : public Widget
{
    REFLECTED_OBJECT(XUIMapPinHQ)

public:
    /// Whether it's on the map now. Some lessons do without it.
    static bool IsAvailable();
    void Populate();

private:
    void OnClick(UIControl& control);
    XUIMapPin& GetPin() const;
};
