// IMenuOverlay.h: what stands beside every screen: the strip at the top, and what folds out of the sides.
#pragma once

/// It says who it is: MenuController::topStrip = this.
class IMenuOverlay
{
public:
    virtual ~IMenuOverlay() = default;

    /// The shared elements of the menus are there.
    virtual void UserAwake() {}
    virtual void SetOverlayEnabled(bool enabled) = 0;
    virtual bool IsOverlayEnabled() const = 0;
    /// Raises it above the cover of a change of screens, and puts it back.
    virtual void PromoteDepth(int zIndex) = 0;
    virtual void RevertDepth() = 0;
    /// The device's back key, if no screen and no dialog wants it.
    virtual void HandleAndroidBackButton() {}
};
