// UIElementContainer.h: the elements that all menus share.
#pragma once

#include "ui/framework/element/UIElement.h"

class UIBorder;
class UIFader;

struct UIElementContainer {
    REFLECTED(UIElementContainer)

    /// What dims everything behind a dialog.
    struct FaderImage {
        REFLECTED(FaderImage)

        FaderImage() = default;
        FaderImage(UIBorder& uiBorder, bool isDark, bool isBlack);

        Ref<UIBorder> uiBorder;
        bool isDark = false;
        bool isBlack = false;
        Ref<UIFader> fader; ///< of the border, if it has one
        Vector2 offset;
    };

    Ref<UIElement> uiElement_waitDialog;
    Ref<UIElement> uiElement_topStrip;
    Ref<UIElement> uiElement_shopFoldout;
    Ref<UIElement> uiElement_socialFoldout;
    Ref<UIElement> uiElement_tutorialDialog;
    Ref<UIElement> uiElement_toolTipDialog;
    Ref<UIElement> uiElement_backdropCharacter;
    Ref<UIElement> uiElement_backdropFrontend;
    Ref<UIElement> uiElement_backdropGradient;
    Ref<UIElement> uiElement_backdropCampaign;
    Ref<SceneObject> uiReflectionProbe;
    std::vector<FaderImage> uiElement_faderImages;

    /// Looks for them by name in what the program boots with. What is missing there is null.
    static UIElementContainer FindIn(const SceneObject& bootScreen);
};
