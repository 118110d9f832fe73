// UIFieldAttribute.h: fields that find their elements by name.
//
//     struct HeaderTitle : UIFieldAttribute {
//         REFLECTED(HeaderTitle)
//         HeaderTitle() : UIFieldAttribute("Header", "TextBlock: Title") {}
//     };
//     ...
// protected:
//     MARKED(HeaderTitle) Ref<UITextBlock> title;
#pragma once

#include "engine/SceneObject.h"

/// The base of such markers.
struct UIFieldAttribute {
    REFLECTED(UIFieldAttribute)

    UIFieldAttribute() = default;
    explicit UIFieldAttribute(std::string groupKey, std::string bindingElement = {})
        : groupKey(std::move(groupKey)), bindingElement(std::move(bindingElement))
    {
    }

    std::string groupKey;
    std::string bindingElement; ///< the name of the element's object; empty for that of the field

    /// Gives the object's fields of that group the elements of their names, from the root or below it, active or not. A field for which
    /// there is none of its type stays as it is; of several elements it gets the last one. The fields are stored ones that aren't public.
    template<class T>
    static void BindGroupElements(std::string_view groupKey, const SceneObject& groupRoot, T& bindingObject)
    {
        if constexpr (std::is_base_of_v<Object, T>)
            Bind(groupKey, groupRoot, static_cast<Object&>(bindingObject).GetType(), &bindingObject);
        else
            Bind(groupKey, groupRoot, *reflect::TypeOf<T>(), &bindingObject);
    }

private:
    static void Bind(std::string_view groupKey, const SceneObject& groupRoot, const reflect::Type& type, void* bindingObject);
};
