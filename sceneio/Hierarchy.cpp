/*
 * Calls a method by its name on the components of scene objects, either below one root or in all
 * scenes. Components without such a method are passed over.
 */
#include "sceneio/Hierarchy.h"

#include "engine/Log.h"
#include "engine/Scene.h"

namespace
{

void Invoke(SceneObject& object, const reflect::Type& type, std::string_view func, const reflect::Value& msg)
{
    // Collected first, since a called method may add or destroy components. A Ref to a destroyed
    // one tests false below.
    std::vector<Ref<Component>> components;
    for (Component* component : object.GetComponents())
        if (component->GetType().IsA(type))
            components.emplace_back(component);
    for (const Ref<Component>& component : components) {
        const reflect::Method* method = component ? component->GetType().FindMethod(func) : nullptr;
        if (!method)
            continue;
        // Each call gets its own copy, and an empty message means a call without arguments.
        reflect::Value argument = msg;
        method->Call(component.Get(), msg.GetType() ? std::span(&argument, 1) : std::span<reflect::Value>());
    }
}

} // namespace

void Hierarchy::InvokeMethod(SceneObject& root, const reflect::Type& type, std::string_view func, const reflect::Value& msg)
{
    TraverseApplyFunctorSafe(root, [&](SceneObject& object) {
        Invoke(object, type, func, msg);
        return true;
    });
}

void Hierarchy::SendMessageAll(std::string_view func, Object* msg)
{
    // Objects that a handler creates aren't in this list and don't get the message.
    std::vector<Ref<SceneObject>> objects;
    for (const Scene* scene : Scene::GetAll())
        for (const Transform* root : scene->GetRoots())
            root->GetSceneObject().VisitSubtree([&](SceneObject& object) { objects.emplace_back(&object); });
    // Tested when its turn comes, so an object that an earlier handler destroyed or switched off
    // is left out.
    for (const Ref<SceneObject>& object : objects)
        if (object && object->IsActive()) {
            try {
                Invoke(*object, *reflect::TypeOf<Component>(), func, msg ? reflect::Value(Ref<Object>(msg)) : reflect::Value());
            } catch (...) {
                // An exception ends the calls for this object's remaining components, but the next
                // objects still get theirs.
                Log::Exception(fmt::format("{} of {}", func, object->GetName()));
            }
        }
}

#include "sceneio/Hierarchy.described.h"
