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
    std::vector<Ref<MonoSingletonBase>> singletons;
    for (Component* component : World::FindAllLoaded<Component>()) {
        if (component->GetSceneObject().IsTemplate())
            continue;
        if (auto* singleton = CastTo<MonoSingletonBase>(component))
            singletons.emplace_back(singleton);
        else
            component->SetEnabled(false);
    }
    SingletonGlobals::appQuitting = true;
    std::ranges::reverse(singletons);
    for (MonoSingletonBase* singleton : singletons)
        if (singleton)
            singleton->SetEnabled(false);
}

#include "flow/ZubApplication.described.h"
