// UIMesh.h: ordinary things within the interface, such as a weapon that a screen shows.
#pragma once

#include "ui/framework/element/UIDecorator.h"

/// Its object and those below it have renderers of their own.
class UIMesh final : public UIDecorator
{
    REFLECTED_OBJECT(UIMesh)

public:
    /// Shows the renderers if the element itself is visible, whatever is above it.
    void UpdateVisibility() const;
    void WhenStarted() override;

protected:
    /// Brings the object to the size of the interface.
    void RenderOverride() override;

private:
    static const UIPropertyHandlers<UIMesh> propertyHandlers;
};
