/*
 * Keeps each object's active flag in step with its own switch, its ancestors and its scene, and
 * ends objects together with all below them. Switching, opening a scene and ending all go through
 * UpdateActive, which first sets the flags of whole subtrees and only then calls components. Those
 * calls may add, remove or switch anything, so the loops around them read the state anew.
 */
#include "engine/SceneObject.h"

#include "engine/Log.h"
#include "engine/ObjectTable.h"
#include "engine/Scene.h"

SceneObject::SceneObject(std::string name)
{
    SetName(std::move(name));
    transform = static_cast<Transform*>(&Attach(*reflect::TypeOf<Transform>()));
}

SceneObject& SceneObject::Create(std::string name, Transform* parent)
{
    // It starts out as a template, outside every scene and inactive. Joining a parent or a scene
    // is what can make it active.
    SceneObject& object = CreateTemplate(std::move(name));
    if (parent)
        object.GetTransform().SetParent(parent, false);
    else
        Scene::GetActive().Adopt(object);
    return object;
}

SceneObject& SceneObject::CreateTemplate(std::string name)
{
    return *new SceneObject(std::move(name));
}

void SceneObject::SetActive(bool newActive)
{
    activeSelf = newActive;
    UpdateActive({{this}});
}

void SceneObject::SetLayer(int newLayer)
{
    if (newLayer < 0 || newLayer > 31)
        throw std::out_of_range(fmt::format("There is no layer {}.", newLayer));
    layer = newLayer;
}

Scene* SceneObject::GetScene() const
{
    const Transform* root = &GetTransform();
    while (root->GetParent())
        root = root->GetParent();
    return root->GetSceneObject().scene;
}

bool SceneObject::IsCondemned() const
{
    const Transform* parent = GetTransform().GetParent();
    return condemned || (parent && parent->GetSceneObject().IsCondemned());
}

Component& SceneObject::AddComponent(const reflect::Type& type)
{
    if (!type.IsA(*reflect::TypeOf<Component>()) || &type == reflect::TypeOf<Transform>())
        throw std::invalid_argument(fmt::format("A {} can't be added to \"{}\".", type.name, GetName()));
    if (!ObjectTable::IsLiving(*this))
        throw std::logic_error(fmt::format("A {} can't be added to \"{}\", which was destroyed.", type.name, GetName()));
    Component& component = Attach(type);
    // On an inactive object these calls wait until it becomes active. During an object's last
    // calls the flag is already false, so a component added then isn't created.
    if (active) {
        component.Create();
        component.UpdateRunning();
    }
    return component;
}

Component& SceneObject::Attach(const reflect::Type& type)
{
    auto& component = static_cast<Component&>(ObjectTable::Make(type));
    component.sceneObject = this;
    component.traits = type.traits;
    // Must include the new component's bits before the next switch, as MarkActive leaves objects
    // without any call or routine out of the list.
    calls |= static_cast<std::uint32_t>(type.traits);
    components.Add(component);
    return component;
}

Component* SceneObject::GetComponent(const reflect::Type& type) const
{
    const auto found = std::ranges::find_if(GetComponents(), [&](const Component* component) { return component->GetType().IsA(type); });
    return found == GetComponents().end() ? nullptr : *found;
}

void SceneObject::ThrowNoComponent(const char* prettyFunction) const
{
    throw std::logic_error(fmt::format("\"{}\" has no {}.", GetName(), detail::TypeNameIn(prettyFunction)));
}

template<class Visitor>
void SceneObject::VisitComponents(Visitor visitor)
{
    // Starts again from 0 whenever the component just visited is no longer at its place, so that
    // none is missed. If A in [T, A, B] removes itself, place 1 holds B, and T is visited a second
    // time before B. Visitors must therefore bear repeats.
    for (std::size_t i = 0; i < GetComponents().size();) {
        Component* component = GetComponents()[i];
        visitor(*component);
        i = i < GetComponents().size() && GetComponents()[i] == component ? i + 1 : 0;
    }
}

void SceneObject::UpdateActive(std::span<SceneObject* const> objects)
{
    // Kept, as objects are switched all the time. Calls nest: each one's objects follow those of the outer.
    static std::vector<SceneObject*> changed;
    // If the outer call has listed 3 objects, a nested one starts at 3 and cuts the list back to
    // 3. Nested calls may reallocate the list, so it is read by index, never through iterators
    // kept across a call.
    const std::size_t first = changed.size();
    for (SceneObject* object : objects) {
        const Transform* parent = object->GetTransform().GetParent();
        // The parent's flag already covers everything above it, so one step up is enough.
        const bool isOutside = parent ? !parent->GetSceneObject().active : !object->scene;
        const bool shouldBeActive = object->activeSelf && !object->ending && !isOutside;
        if (shouldBeActive != object->active)
            object->MarkActive(shouldBeActive, changed);
    }
    // Two passes, so that the components of all these objects are created before the first of them
    // is set running.
    const std::size_t end = changed.size();
    // Each call may change anything, even what this change is about.
    for (std::size_t i = first; i < end; ++i)
        changed[i]->VisitComponents([object = changed[i]](Component& component) {
            if (object->active)
                component.Create();
        });
    for (std::size_t i = first; i < end; ++i)
        changed[i]->VisitComponents([object = changed[i]](Component& component) {
            if (!object->active)
                component.StopRoutines();
            component.UpdateRunning();
        });
    changed.resize(first);
}

void SceneObject::MarkActive(bool newActive, std::vector<SceneObject*>& changed)
{
    active = newActive;
    if (calls != 0 || hasRoutines)
        changed.push_back(this);
    // A child that is switched off itself is inactive either way, and so is all below it, so the
    // walk stops there.
    for (const Transform* child : GetTransform().GetChildren())
        if (SceneObject& below = child->GetSceneObject(); below.activeSelf && !(newActive && below.ending))
            below.MarkActive(newActive, changed);
}

void SceneObject::End()
{
    if (ending || !ObjectTable::IsLiving(*this))
        return;

    // What the components do in their last calls may bring more objects here.
    std::vector<SceneObject*> subtree;
    // Repeats until a walk meets no unmarked object. If C below P makes D under P in its last
    // call, the first round marks P and C, the second D, and the third finds nothing new but
    // leaves all three in the list for removal.
    for (;;) {
        bool foundMore = false;
        subtree.clear();
        VisitSubtree([&](SceneObject& object) {
            foundMore |= !std::exchange(object.ending, true);
            subtree.push_back(&object);
        });
        if (!foundMore)
            break;
        UpdateActive({{this}});
        for (SceneObject* object : subtree)
            object->VisitComponents([&](Component& component) { component.End(); });
        if (!ObjectTable::IsLiving(*this)) // One of them ended an object above this one, and this with it.
            return;
    }

    // Only the top is detached, as the rest goes with it. Components leave the table before their
    // object.
    GetTransform().Detach();
    for (SceneObject* object : subtree) {
        for (Component* component : object->GetComponents())
            ObjectTable::End(*component);
        ObjectTable::End(*object);
    }
}

void SceneObject::End(Component& component)
{
    if (&component == transform) {
        Log::Error(fmt::format("The transform of \"{}\" can't be destroyed without it.", GetName()));
        return;
    }
    component.End();
    // The last call may already have removed the component; then it isn't ended in the table a
    // second time.
    if (components.Remove(component))
        ObjectTable::End(component);
}

#include "engine/SceneObject.described.h"
