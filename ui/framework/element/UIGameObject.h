// UIGameObject.h: holds something that is no part of the interface, such as a model.
#pragma once

#include "ui/framework/element/UIDecorator.h"

/// What it holds grows with the definition, as the elements around it do.
class UIGameObject final : public UIDecorator
{
    REFLECTED_OBJECT(UIGameObject)

protected:
    void RenderOverride() override;
};
