/*
 * Fills the marked, non-public fields of a binding object with elements from a group's subtree. It
 * first maps element names to the fields of the wanted group, then visits the subtree once and
 * assigns what matches by name and converts to the field's type.
 */
#include "ui/framework/lookup/UIFieldAttribute.h"

#include "ui/framework/element/UIElement.h"

void UIFieldAttribute::Bind(std::string_view groupKey, const SceneObject& groupRoot, const reflect::Type& type, void* bindingObject)
{
    std::unordered_map<std::string, const reflect::Field*> fields;
    for (const reflect::Field* field : type.AllFields()) {
        if (field->isPublic || !field->marker || !field->marker->IsA(*reflect::TypeOf<UIFieldAttribute>()))
            continue;
        const auto attribute = std::static_pointer_cast<UIFieldAttribute>(field->marker->Create());
        // If two fields ask for the same name, the later one takes the entry.
        if (attribute->groupKey == groupKey)
            fields[attribute->bindingElement.empty() ? std::string(field->name) : attribute->bindingElement] = field;
    }
    groupRoot.VisitSubtree([&](const SceneObject& object) {
        auto* element = object.GetComponent<UIElement>();
        const auto found = element ? fields.find(object.GetName()) : fields.end();
        if (found == fields.end())
            return;
        const reflect::Type& wanted = *found->second->type;
        const reflect::Value reference = reflect::Convert(Ref<UIElement>(element), wanted);
        // An element that doesn't convert leaves the field as it was. Of several with the same
        // name, the last that converts stays.
        if (reference.GetType())
            wanted.lifetime.assign(found->second->In(bindingObject), reference.Data());
    });
}

#include "ui/framework/lookup/UIFieldAttribute.described.h"
