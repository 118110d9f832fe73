// Widget.h: a part of the interface with a template and behaviour of its own, such as a button, a row or a dialog.
//
//     class XUIOptionPanelToggle final : public Widget
//     {
//         REFLECTED_OBJECT(XUIOptionPanelToggle)
//     public:
//         Ref<UITextBlock> uiTextBlockName; // On the object "TextBlock: Name".
//         Ref<XUIButtonHelper> buttonToggle;
//         MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonInfo; // Some templates have none.
//     protected:
//         void WhenBound() override { buttonToggle->SetEventHandler(Bind<&XUIOptionPanelToggle::Toggle>(this)); }
//     };
//     ...
//     auto& row = Widget::Make<XUIOptionPanelToggle>(*MenuController::uiPrefabs()->prefabOptionPanelToggle, list->GetTransform());
//
// The build fills its public references with what its template has by these names, and stops if anything is missing: see
// authoring/WidgetFields.h. What a widget finds or makes only while it runs is private or TRANSIENT.
#pragma once

#include "engine/SceneObject.h"

class Widget : public Component
{
    REFLECTED_OBJECT(Widget)

public:
    /// A copy of a template that has a T on its top object. It's bound at once, also below an inactive parent, and on
    /// the parent's layer, unless the template names one.
    template<class T>
    static T& Make(const SceneObject& original, Transform& parent)
    {
        return MakeObject(original, parent).template RequireComponent<T>();
    }

    /// Makes the copies of all links in the object and lets all its widgets bind, those in hidden parts, too. Whoever shows a tree that was
    /// made without Make calls it; each widget does so for what is below it.
    static void BindAll(const SceneObject& top);

    void WhenCreated() override { BindAll(GetSceneObject()); }

protected:
    /// Once, after all widgets below it, and before anybody uses it. Its object may be inactive.
    virtual void WhenBound() {}

private:
    static SceneObject& MakeObject(const SceneObject& original, Transform& parent);

    bool isBound = false;
};

/// Links belong to a higher layer. A static variable there, of this type, tells how their copies are made.
class LinkExpansion
{
public:
    using Expand = void (*)(const SceneObject& top);
    explicit LinkExpansion(Expand expand);
};
