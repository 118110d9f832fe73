/*
 * Ends the program once, either immediately or after the current frame, and switches the loaded
 * components off on the way out. All paths share isQuitting: the first request sets it and later
 * ones return without effect. The switching off hangs on Application::quitting, which an instance
 * subscribes to when it is created.
 */
#include "flow/ZubApplication.h"

#include "engine/platform/Application.h"

void ZubApplication::Quit()
{
    if (isQuitting)
        return;
    isQuitting = true;
    World::Quit();
}

void ZubApplication::QuitEndOfFrame()
{
    // The routine needs an instance to run on. Without one the request is dropped, and isQuitting
    // stays false.
    if (isQuitting || !ValidInstance())
        return;
    isQuitting = true;
    Instance()->StartRoutine(Instance()->QuitAfterDrawing());
}

Task<> ZubApplication::QuitAfterDrawing()
{
    co_await EndOfFrame{};
    World::Quit();
}

void ZubApplication::WhenCreated()
{
    Application::quitting->Add(Bind<&ZubApplication::SwitchOff>(this));
}

void ZubApplication::WhenQuitting()
{
    isQuitting = true;
}

void ZubApplication::SwitchOff()
{
    const std::vector<Component*> loaded = World::FindAllLoaded<Component>();
    const std::vector<Ref<Component>> components(loaded.begin(), loaded.end()); // What is switched off may destroy others.
    std::vector<Ref<MonoSingletonBase>> singletons;
    for (Component* component : components) {
        if (!component || component->GetSceneObject().IsTemplate())
            continue;
        if (auto* singleton = CastTo<MonoSingletonBase>(component))
            singletons.emplace_back(singleton);
        else
            component->SetEnabled(false);
    }
    // Set between the two phases: ordinary components are off by now, while every singleton
    // collected above is still to come.
    SingletonGlobals::appQuitting = true;
    std::ranges::reverse(singletons);
    for (MonoSingletonBase* singleton : singletons)
        if (singleton)
            singleton->SetEnabled(false);
}

#include "flow/ZubApplication.described.h"
