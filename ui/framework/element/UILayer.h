// UILayer.h: a part of a screen with a name.
#pragma once

#include "ui/framework/element/UIDecorator.h"

class UILayer final : public UIDecorator
{
    REFLECTED_OBJECT(UILayer)

public:
    CALLABLE std::string GetLayerName() const { return layerName; }
    CALLABLE void SetLayerName(const std::string& value) { Change(layerName, value, UIProperty::LayerName); }

protected:
    std::string layerName;
};
