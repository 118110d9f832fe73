/*
 * Tells a screen's marked widgets to start or stop listening. Both public methods first have the
 * list built by reflection over the fields, which happens only once, so those told to stop are the
 * ones that were told to start.
 */
#include "ui/framework/lookup/UIElementCollection.h"

void UIElementCollection::InstallAttributedEventHandlers()
{
    EnumerateAttributedHandlerFields();
    for (const Ref<IUIEventHandlers>& widget : *eventObjects)
        if (widget)
            widget->InstallEventHandlers();
}

void UIElementCollection::RemoveAttributedEventHandlers()
{
    EnumerateAttributedHandlerFields();
    for (const Ref<IUIEventHandlers>& widget : *eventObjects)
        if (widget)
            widget->RemoveEventHandlers();
}

void UIElementCollection::EnumerateAttributedHandlerFields()
{
    if (eventObjects)
        return;
    std::vector<const reflect::Type*> classes;
    std::vector<Object*> widgets;
    for (const reflect::Field* field : GetType().AllFields()) {
        if (field->marker == reflect::TypeOf<BindEventHandlers>() && field->isPublic && field->type->kind == reflect::Kind::Object) {
            classes.push_back(field->type->elements->value);
            widgets.push_back(field->type->elements->getObject(field->In(this)));
        }
    }
    // Set even if no widget follows: a list that exists, though empty, keeps the fields from being
    // searched again.
    eventObjects.emplace();
    for (Object* widget : widgets) // Those of a derived class are left to their screen.
        if (widget && std::ranges::find(classes, &widget->GetType()) != classes.end())
            if (auto* handlers = CastTo<IUIEventHandlers>(widget))
                eventObjects->emplace_back(handlers);
}

#include "ui/framework/lookup/UIElementCollection.described.h"
