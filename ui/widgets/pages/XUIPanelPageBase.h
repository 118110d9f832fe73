// XUIPanelPageBase.h: the base of the pages that take turns in one place of a screen, such as those of shop and chat.
//
// A PageHost drives them. Each function here does nothing, or as little as possible, until a page overrides it.
#pragma once

#include "engine/Callback.h"
#include "ui/framework/lookup/Widget.h"

class XUIPanelPageBase : public Widget
{
    REFLECTED_OBJECT(XUIPanelPageBase)

public:
    /// What the button beside the screen's title does. Empty for no button.
    virtual Callback<void()> GetTitleInfoAction() { return {}; }
    /// Gets ready to be shown, while the player waits. Its object is inactive, so it can't start routines yet. It stops if the player
    /// changes to another page meanwhile.
    virtual Task<> PopulateAsync();
    /// It's shown from now on.
    virtual void OnGainFocus() {}
    /// It's hidden from now on. Its routines stop by themselves.
    virtual void OnLoseFocus() {}
    /// In each frame in which it's shown. Only its host calls it.
    virtual void Update() {}
    /// The player has got other colours while it's shown.
    virtual void RefreshColours() {}
    /// Its screen closes.
    virtual void Shutdown() {}

    void SetActive(bool active) { GetSceneObject().SetActive(active); }
};
