// UIElementCollection.h: the elements and widgets that a screen works with. The screen's template fills them in.
//
//     class UIElementCollection_Shop : public UIElementCollection
//     {
//         REFLECTED_OBJECT(UIElementCollection_Shop)
//     public:
//         Ref<UITextBlock> uiTextBlockPrice;
//         MARKED(BindEventHandlers) Ref<XUIPanelSale> sale; ///< listens while the screen is the current one
//     };
#pragma once

#include "engine/Object.h"

/// A widget that can be told when to listen to the player.
class IUIEventHandlers
{
public:
    virtual ~IUIEventHandlers() = default;
    virtual void InstallEventHandlers() = 0;
    virtual void RemoveEventHandlers() = 0;
};

/// Marks a public field with such a widget, which then listens from the screen's beginning to its end. Buttons with WhenClicked need no
/// mark.
struct BindEventHandlers {
};

class UIElementCollection
{
    REFLECTED(UIElementCollection)

public:
    virtual ~UIElementCollection() = default;
    const reflect::Type& GetType() const { return GetActualType(); }

    /// The screen calls them when it begins and ends. They tell the marked widgets that were there at the first call, whatever the fields
    /// hold now.
    void InstallAttributedEventHandlers();
    void RemoveAttributedEventHandlers();

private:
    virtual const reflect::Type& GetActualType() const { return reflectedType; }
    void EnumerateAttributedHandlerFields();

    TRANSIENT std::optional<std::vector<Ref<IUIEventHandlers>>> eventObjects;
};
