// IModalDialog.h: what the menus must know of a dialog.
#pragma once

class Camera;

class IModalDialog
{
public:
    virtual ~IModalDialog() = default;

    /// As if the player had pressed the device's back key.
    virtual void DoAndroidBackButton() = 0;
    /// By which it is shown from now on.
    virtual void SetRootCamera(Camera& camera) = 0;
};
