// UISimplify.h: draws what doesn't change as a single picture.
#pragma once

#include "ui/framework/element/UIDecorator.h"

class Material;

/// Takes a picture of its child when that is first drawn, and shows it in place of the child until Revert.
class UISimplify final : public UIDecorator
{
    REFLECTED_OBJECT(UISimplify)

public:
    CALLABLE bool GetSimplify() const { return simplify; }
    /// Counts from the next time on that it's rendered. What is a picture already stays one.
    CALLABLE void SetSimplify(bool value) { Change(simplify, value, UIProperty::Simplify); }
    /// Whether it takes a new picture when it's enabled again.
    CALLABLE bool GetRevertOnDisable() const { return revertOnDisable; }
    CALLABLE void SetRevertOnDisable(bool value) { Change(revertOnDisable, value, UIProperty::RevertOnDisable); }

    /// Shows the child itself again, and sets whether there may be another picture.
    CALLABLE void Revert(bool nextSimplifyState);

    void WhenCreated() override;
    void WhenDisabled() override;
    void WhenDestroyed() override;

protected:
    void RenderOverride() override;

    bool simplify = true;
    bool revertOnDisable = true;
    Ref<UIElement> unsimplifiedChild; ///< while a picture stands in for it

private:
    void TakePicture();
    void StopWaiting();
    void DestroyPicture();

    Ref<Material> picture;
    bool isWaiting = false; ///< for the time at which it's taken
};
