/*
 * Keeps the list of singletons and the one object above them, which outlives scene loads. A new
 * singleton gets its object from Make, below the root, and then enters the list that lookups and
 * broadcasts read. The list holds Refs, so destroyed entries turn null and are skipped until the
 * next registration erases them. When the root is destroyed, ForgetAll clears root and list, and
 * the next request starts with a new root.
 */
#include "core/Singletons.h"

#include "engine/Hook.h"
#include "engine/Scene.h"

namespace
{

/// Objects that are added by hand count from here, so that their numbers differ from those of the others.
constexpr int firstManualIndex = 9000;

Global<std::vector<Ref<MonoSingletonBase>>> registered;
Global<Ref<SceneObject>> root;
Global<int> createIndex = 0;
Global<int> manualAddIndex = 0;

} // namespace

void SingletonRoot::WhenDestroyed()
{
    SingletonGlobals::ForgetAll();
}

void SingletonGlobals::Init()
{
    createIndex = 0;
    manualAddIndex = firstManualIndex;
}

SceneObject& SingletonGlobals::GetRoot()
{
    // Also true after a former root was destroyed. The final name comes second, as it holds the
    // instance ID, which exists only once the object does.
    if (!*root) {
        SceneObject& object = SceneObject::Create("!");
        root = &object;
        object.SetName(fmt::format("[Singletons {}]", object.GetInstanceId()));
        object.AddComponent<SingletonRoot>();
        Scene::KeepThroughLoads(object);
    }
    return **root;
}

void SingletonGlobals::ManualAddSingleton(SceneObject& object)
{
    if (!object.GetComponent<MonoSingletonBase>() && !object.GetComponent<SingletonCollection>()) {
        Log::Error(object.GetName() + " is not a singleton!");
        return;
    }
    constexpr std::string_view copySuffix = "(Clone)";
    std::string name = object.GetName();
    // A copy of a copy has the suffix twice: "Foo(Clone)(Clone)" becomes "[9000] Foo" if it is the
    // first one after Init.
    for (std::size_t found; (found = name.find(copySuffix)) != name.npos;)
        name.erase(found, copySuffix.size());
    object.SetName(fmt::format("[{}] {}", *manualAddIndex, name));
    object.GetTransform().SetParent(&GetRoot().GetTransform());
    ++*manualAddIndex;
}

void SingletonGlobals::OnSingletonCreate(MonoSingletonBase& singleton)
{
    std::erase(*registered, nullptr); // Those that were destroyed.
    registered->emplace_back(&singleton);
}

MonoSingletonBase* SingletonGlobals::FindSingleton(const reflect::Type& type)
{
    for (MonoSingletonBase* singleton : *registered)
        if (singleton && &singleton->GetType() == &type)
            return singleton;
    return nullptr;
}

MonoSingletonBase* SingletonGlobals::FindSingleton(std::string_view fullName)
{
    const reflect::Type* type = reflect::Type::Find(fullName);
    return type ? FindSingleton(*type) : nullptr;
}

MonoSingletonBase* SingletonGlobals::Make(const reflect::Type& type, bool isExplicit, void (*setInstance)(MonoSingletonBase&))
{
    if (appQuitting || World::IsResetting())
        return nullptr;
    SceneObject& parent = GetRoot();
    const int index = (*createIndex)++;
    SceneObject& object = SceneObject::Create(fmt::format("[{}] {}{}", index, type.name, isExplicit ? "" : " *"), &parent.GetTransform());
    // Inactive until setInstance has run: activation leads to WhenCreated, which may ask for the
    // instance and would otherwise make a second one.
    object.SetActive(false);
    auto& singleton = static_cast<MonoSingletonBase&>(object.AddComponent(type));
    setInstance(singleton);
    object.SetActive(true);
    // Singletons that WhenCreated asked for are already registered by now. If number 0 needs
    // number 1 there, the list has 1 before 0.
    OnSingletonCreate(singleton);
    return &singleton;
}

std::vector<SingletonGlobals::Service>& SingletonGlobals::GetServices()
{
    // Local to the function, so that it is constructed by whichever registration comes first.
    static std::vector<Service> services;
    return services;
}

void SingletonGlobals::CreateRegistered()
{
    std::vector<Service> services = GetServices();
    std::ranges::stable_sort(services, {}, [](const Service& service) { return std::string_view(service.type->name); });
    // Does nothing for a service that an earlier one has already called into being.
    for (const Service& service : services)
        service.create();
    areHooksFilled = true;
}

void SingletonGlobals::ForgetAll()
{
    root = nullptr;
    // The list is emptied before the calls, so one that registers a singleton meanwhile doesn't
    // disturb this loop.
    for (MonoSingletonBase* singleton : std::exchange(*registered, {}))
        if (singleton)
            singleton->OnDestroySingletonRoot();
}

std::vector<MonoSingletonBase*> SingletonGlobals::GetAll(std::string_view weightKey)
{
    std::vector<MonoSingletonBase*> all;
    for (MonoSingletonBase* singleton : *registered)
        if (singleton)
            all.push_back(singleton);
    // Weights of 0, 5 and 5 in order of registration give the second, the third, then the first.
    if (!weightKey.empty())
        std::ranges::stable_sort(all, std::greater(), [&](const MonoSingletonBase* singleton) { return singleton->SortWeight(weightKey); });
    return all;
}

#include "core/Singletons.described.h"
