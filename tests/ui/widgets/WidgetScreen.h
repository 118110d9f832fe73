// WidgetScreen.h: a widget of the sample that can be touched, for tests.
#pragma once

#include "core/Helper.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "tests/ui/framework/TouchScreen.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/framework/view/UIUtility.h"

// Templates are looked up in the sample's folder while this lives. The folder is a global setting
// and is cleared at the end, so two such screens mustn't overlap. It is set after the base is
// built, so derived screens can load templates in their constructors.
struct WidgetScreen : TouchScreen {
    WidgetScreen() { Files::packageFolder = "sample"; }
    ~WidgetScreen() { Files::packageFolder.clear(); }

    /// In the middle of the screen.
    template<class T>
    T& Make(const std::string& name)
    {
        T& widget = Widget::Make<T>(*Assets::Load<SceneObject>("templates/widgets/" + name + ".json"), desk.GetTransform());
        auto& element = widget.GetSceneObject().template RequireComponent<UIElement>();
        element.SetWidth(600);
        element.SetVerticalAlignment(UIElement::VerticalAlignmentType::Center);
        // Without this frame the widget would have no place yet, and GetPlace couldn't find its
        // centre.
        World::Frame(0.01f);
        return widget;
    }
    static Rect GetPlace(const Component& widget)
    {
        return UIUtility::CalculateRenderRect(widget.GetSceneObject().RequireComponent<UIElement>(), true);
    }
    static void Touch(const Component& widget) { Tap(GetPlace(widget).GetCenter()); }
};
