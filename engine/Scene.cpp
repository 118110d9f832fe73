#include "engine/Scene.h"

#include "engine/GlobalState.h"
#include "engine/SceneObject.h"

namespace
{

Global<std::vector<Scene*>> scenes;
Global<Ref<Scene>> activeScene;

} // namespace

Scene::Scene(std::string name)
{
    SetName(std::move(name));
    scenes->push_back(this);
}

Scene& Scene::Create(std::string name)
{
    return *new Scene(std::move(name));
}

Scene& Scene::GetActive()
{
    if (!*activeScene)
        activeScene = scenes->empty() ? &Create("") : scenes->front();
    return **activeScene;
}

Scene* Scene::Find(std::string_view name)
{
    const auto found = std::ranges::find(*scenes, name, [](const Scene* scene) -> std::string_view { return scene->GetName(); });
    return found == scenes->end() ? nullptr : *found;
}

std::span<Scene* const> Scene::GetAll()
{
    return *scenes;
}

void Scene::MakeActive()
{
    activeScene = this;
}

void Scene::Adopt(SceneObject& object)
{
    object.GetTransform().MoveTo(nullptr, this, true);
}

void Scene::LetGo()
{
    roots.clear();
    std::erase(*scenes, this);
}

#include "engine/Scene.described.h"
