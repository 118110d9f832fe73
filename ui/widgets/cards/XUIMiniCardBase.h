// XUIMiniCardBase.h: the base of the small cards of which lists and grids consist.
//
// Its template has a UIButton on its top object.
#pragma once

#include "engine/Callback.h"
#include "player/CardStore.h"
#include "ui/framework/lookup/Widget.h"

class UIControl;
class UIElement;

class XUIMiniCardBase : public Widget
{
    REFLECTED_OBJECT(XUIMiniCardBase)

public:
    using Action = Callback<void(UIControl& button)>;
    struct Actions {
        Action onClick = {};
        Action onLongClick = {};
        float longClickTime = -1; ///< in seconds; -1 for the usual one
        Action onPressureTouch = {};
    };

    // The width is in layout units. None of these loads a picture: that waits for LoadImage.

    virtual void Setup(const std::string& /*friendlyID*/, float /*width*/, const Actions& /*actions*/) {}
    virtual void Setup(const SharedCard& /*card*/, float /*width*/, const Actions& /*actions*/) {}
    /// Shows a sprite in place of a card.
    virtual void SetupAsIcon(const std::string& /*sprite*/, float /*width*/, const Action& /*onClick*/) {}
    /// The same actions go on with another card.
    virtual void Populate(const SharedCard& /*card*/, bool /*showMax*/) {}
    /// Null if it shows none that the player has.
    virtual SharedCard GetMetaCard() const { return nullptr; }

    UIElement& GetUIElement() const;
    /// What a list makes larger or smaller, or null.
    virtual UIElement* GetUIElementScaler() const { return nullptr; }

    virtual void LoadImage() {}
    /// False as soon as it has its picture, or there is none for it.
    virtual bool GetIsImageLoading() const { return false; }
    virtual void DestroyImage() {}
    /// Gives back all that it has loaded.
    virtual void CleanUp() { DestroyImage(); }

    static constexpr float defaultCardFadeInOutDuration = 0.2f; ///< in seconds
    virtual void BeginFadeIn(float /*duration*/, const Callback<void()>& /*onEnd*/) {}
};
