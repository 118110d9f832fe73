/*
 * Fills empty references of widgets and element collections with the objects whose names have the
 * same letters and digits as the fields. The names below a component's object are collected when
 * the first empty field needs them, and then serve its other fields. Values that are already set
 * stay as they are. A problem with one field is caught and logged there, so the next still gets
 * its turn.
 */
#include "authoring/WidgetFields.h"

#include "engine/Assets.h"
#include "engine/Log.h"
#include "sceneio/links/PrefabLink.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIElementCollection.h"
#include "ui/framework/lookup/Widget.h"

using reflect::Field;
using reflect::Kind;
using reflect::Type;

namespace
{

// Brings field and object names to one form: "uiTextBlockName" and "TextBlock: Name" both give
// "textblockname". At most one prefix is taken off.
std::string GetLetters(std::string_view name)
{
    std::string letters;
    for (const char each : name)
        if (std::isalnum(static_cast<unsigned char>(each)))
            letters += static_cast<char>(std::tolower(each));
    for (const std::string_view prefix : {"xui", "ui"})
        if (letters.starts_with(prefix))
            return letters.substr(prefix.size());
    return letters;
}

// Lists an object under its own name, but with the copy as the target if it has a link. A widget
// below the top is listed too, but the walk ends there; isTop lets it go on below the widget it
// starts from. Parents come before their children, and list fields get their objects in that
// order.
void CollectNames(SceneObject& object, bool isTop, Map<std::string, std::vector<SceneObject*>>& names)
{
    SceneObject& shown = PrefabLink::GetShown(object);
    names[GetLetters(object.GetName())].push_back(&shown);
    if (!isTop && (object.GetComponent<Widget>() || shown.GetComponent<Widget>()))
        return;
    const auto collectBelow = [&](const SceneObject& parent) {
        // The copy already stands under the link's name and would otherwise be listed again under
        // its own.
        for (const Transform* child : parent.GetTransform().GetChildren())
            if (&child->GetSceneObject() != &shown)
                CollectNames(child->GetSceneObject(), false, names);
    };
    collectBelow(object);
    if (&shown != &object)
        collectBelow(shown);
}

// A list is empty if it has no elements or all of them are empty: two nulls get filled, but one
// null beside a set reference is left alone.
bool IsEmpty(const Type& type, void* value)
{
    if (type.kind == Kind::Object)
        return !type.elements->getObject(value);
    bool isEmpty = true;
    type.elements->ForEach(
        value, [&](const void*, const void* element) { isEmpty = isEmpty && IsEmpty(*type.elements->value, const_cast<void*>(element)); });
    return isEmpty;
}

void SetList(const Type& list, void* value, std::span<SceneObject* const> objects)
{
    // A list that can grow first gets a null element for each object. One of fixed size must
    // match: two objects for three places throw before any is set.
    if (list.elements->add) {
        list.elements->clear(value);
        for (std::size_t i = 0; i < objects.size(); ++i)
            list.elements->add(value, nullptr);
    }
    if (list.elements->size(value) != objects.size())
        throw std::runtime_error(fmt::format("{} objects have that name, but it holds {}", objects.size(), list.elements->size(value)));
    std::size_t i = 0;
    list.elements->ForEach(value, [&](const void*, void* element) { Assets::SetReference(*list.elements->value, element, objects[i++]); });
}

} // namespace

void WidgetFields::Fill(SceneObject& top)
{
    for (Component* each : top.GetComponentsInChildren<Component>(true))
        Fill(*each);
}

void WidgetFields::Fill(Component& filled)
{
    component = &filled;
    // The names depend on the component's object, so those of the previous component must go.
    names.reset();
    const Type& type = filled.GetType();
    if (CastTo<Widget>(&filled))
        Fill(type, &filled);
    for (const Field* field : type.AllFields())
        if (field->serialized && field->type->IsA(*reflect::TypeOf<UIElementCollection>()))
            Fill(*field->type, field->In(&filled));
}

void WidgetFields::Fill(const Type& type, void* record)
{
    for (const Field* field : type.AllFields()) {
        const bool isList = field->type->kind == Kind::List && field->type->elements->value->kind == Kind::Object;
        if (field->isPublic && field->serialized && (field->type->kind == Kind::Object || isList) &&
            IsEmpty(*field->type, field->In(record)))
            Fill(*field, field->In(record));
    }
}

void WidgetFields::Fill(const Field& field, void* value)
{
    if (!names)
        CollectNames(component->GetSceneObject(), true, names.emplace());
    const std::vector<SceneObject*>* found = field.name.starts_with("prefab") ? nullptr : names->TryGet(GetLetters(field.name));
    if (!found) {
        // The marker excuses a missing object. Several objects for a single reference are an error
        // even with it.
        if (field.marker != reflect::TypeOf<SafeUIAttribute>())
            LogError(field, field.name.starts_with("prefab") ? "the path of a template is expected" : "there is no object of that name");
        return;
    }
    try {
        if (field.type->kind == Kind::List)
            SetList(*field.type, value, *found);
        else if (found->size() == 1)
            Assets::SetReference(*field.type, value, found->front());
        else
            throw std::runtime_error(fmt::format("{} objects have that name", found->size()));
    } catch (const std::exception& problem) {
        LogError(field, problem.what());
    }
}

void WidgetFields::LogError(const Field& field, std::string_view problem) const
{
    if (own.contains(component))
        Log::Error(fmt::format("{}: {}: {}.{}: {}", file, component->GetName(), component->GetType().name, field.name, problem));
}
