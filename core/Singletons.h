// Singletons.h: services of which there is one, as components that survive scene loads.
//
//     class FriendManager : public MonoSingletonAuto<FriendManager> { REFLECTED_OBJECT(FriendManager) ... };
//     FriendManager::Instance()->Invite(player);
//
// It is made when somebody first asks for it. One that must hear of everything from the start on has a ServiceRegistration.
#pragma once

#include <string_view>
#include <vector>

#include <fmt/core.h>

#include "engine/GlobalState.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/World.h"

class MonoSingletonBase : public Component
{
    REFLECTED_OBJECT(MonoSingletonBase)

public:
    /// Broadcasts that are ordered by this key reach the highest weight first.
    virtual int SortWeight(std::string_view /*key*/) const { return 0; }
    /// The common root of the singletons was destroyed: forget the instance.
    virtual void OnDestroySingletonRoot() {}
};

/// On the object above all singletons.
class SingletonRoot final : public Component
{
    REFLECTED_OBJECT(SingletonRoot)

public:
    void WhenDestroyed() override;
};

/// On an object that groups several singletons.
class SingletonCollection final : public Component
{
    REFLECTED_OBJECT(SingletonCollection)
};

/// All singletons, in the order in which they registered.
class SingletonGlobals
{
public:
    /// Set while the program ends: from then on no singleton is made.
    static inline Global<bool> appQuitting = false;

    static void Init();

    /// The object above all singletons, made when it is first asked for.
    static SceneObject& GetRoot();
    /// Takes a copy of a singleton's template in below the root. It registers when it is first asked for.
    static void ManualAddSingleton(SceneObject& object);

    static void OnSingletonCreate(MonoSingletonBase& singleton);

    /// Makes all that have a ServiceRegistration, by the names of their classes, so that each build has the same order. Then every Hook is
    /// filled.
    static void CreateRegistered();

    /// The registered singletons that are a T or implement it. With a key, by their weight for it, equals in order of registration.
    template<class T>
    static std::vector<T*> FilterSingletons(std::string_view weightKey = {});
    /// Calls the function with each of these that still lives when its turn comes. What one throws is logged, and the others are called.
    template<class T, class Function>
    static void Broadcast(Function function, std::string_view weightKey = {});
    /// The first singleton of exactly this class, or null.
    static MonoSingletonBase* FindSingleton(const reflect::Type& type);
    /// The same by the class's full name, as in "Zub.SceneManager".
    static MonoSingletonBase* FindSingleton(std::string_view fullName);

private:
    template<class T>
    friend class MonoSingletonAuto;
    template<class T>
    friend class ServiceRegistration;
    friend class SingletonRoot;

    struct Service {
        const reflect::Type* type;
        void (*create)();
    };
    /// Static variables add to it before main() begins, in any order.
    static std::vector<Service>& GetServices();

    /// Null while the program quits or the world is reset. The instance is known before its WhenCreated is called, which may ask for it.
    static MonoSingletonBase* Make(const reflect::Type& type, bool isExplicit, void (*setInstance)(MonoSingletonBase&));
    static void ForgetAll();
    static std::vector<MonoSingletonBase*> GetAll(std::string_view weightKey);
};

/// Makes itself when it is first asked for.
template<class T>
class MonoSingletonAuto : public MonoSingletonBase
{
public:
    /// Null only while the program quits or the world is reset, as destructors may find.
    static T* Instance()
    {
        if (T* living = NullableInstance())
            return living;
        Make(false);
        return NullableInstance();
    }
    /// Makes none.
    static T* NullableInstance() { return instance->Get(); }
    static bool ValidInstance() { return NullableInstance(); }
    /// Makes it if there is none, as the program's start does in its order.
    static void Create()
    {
        if (!ValidInstance())
            Make(true);
    }
    /// Whether Create made it, and not somebody who needed it.
    bool ExplicitCreate() const { return createExplicit; }
    static int InstanceDestroyCount() { return created - ValidInstance(); }

    /// Once, after it was made and registered.
    virtual void OnCreate() {}

    void OnDestroySingletonRoot() override { *instance = nullptr; }

private:
    static void Make(bool isExplicit)
    {
        MonoSingletonBase* made = SingletonGlobals::Make(*reflect::TypeOf<T>(), isExplicit, [](MonoSingletonBase& singleton) {
            *instance = static_cast<T*>(&singleton);
            ++*created;
        });
        if (!made)
            return;
        static_cast<MonoSingletonAuto*>(made)->createExplicit = isExplicit;
        try {
            static_cast<MonoSingletonAuto*>(made)->OnCreate();
        } catch (...) {
            World::DestroyImmediate(&made->GetSceneObject()); // Who asks next makes it anew, instead of getting a half-made one.
            throw;
        }
    }

    static inline Global<Ref<T>> instance;
    static inline Global<int> created = 0;

    bool createExplicit = false;
};

/// Lets the program's start make a service, by a static variable beside the service's code:
///
///     const ServiceRegistration<FriendManager> friends;
///
/// Who must hear of something before or after others says so by SortWeight.
template<class T>
class ServiceRegistration
{
public:
    ServiceRegistration() { SingletonGlobals::GetServices().push_back({reflect::TypeOf<T>(), &T::Create}); }
};

/// Stands in a loaded scene, where it is looked up when it is first asked for.
template<class T>
class MonoSingleton : public MonoSingletonBase
{
public:
    MonoSingleton()
    {
        std::erase(*made, nullptr); // Those that were destroyed.
        made->emplace_back(this);
    }

    /// Null if no scene has one: an active one, or else an inactive one below another object.
    static T* Instance()
    {
        if (!NullableInstance() && (*instance = Find()))
            SingletonGlobals::OnSingletonCreate(**instance);
        return NullableInstance();
    }
    static T* NullableInstance() { return instance->Get(); }
    static bool ValidInstance(bool canCreate) { return canCreate ? Instance() : NullableInstance(); }
    /// Takes the object's component for the instance, without registering it.
    static void BindInstance(const SceneObject& object) { *instance = object.GetComponent<T>(); }

    void OnDestroySingletonRoot() override { *instance = nullptr; }

private:
    static T* Find()
    {
        T* inactive = nullptr;
        for (MonoSingleton* each : *made) {
            if (each && each->GetSceneObject().IsTemplate())
                continue;
            if (each && each->GetSceneObject().IsActive())
                return static_cast<T*>(each);
            if (each && !inactive && each->GetTransform().GetParent())
                inactive = static_cast<T*>(each);
        }
        return inactive;
    }

    static inline Global<Ref<T>> instance;
    /// All there are, the oldest first: many ask in each frame, even while there is none.
    static inline Global<std::vector<Ref<MonoSingleton>>> made;
};

/// Stands in an object made from a template, whose maker binds it.
template<class T>
class MonoSingletonPrefab : public MonoSingletonBase
{
public:
    static T* Instance() { return instance->Get(); }
    static bool ValidInstance() { return Instance(); }
    static void Bind(const SceneObject& object)
    {
        T* found = object.GetComponentInChildren<T>(true);
        if (!found) {
            Log::Error(fmt::format("[ST] Failed to find instance of {}", reflect::TypeOf<T>()->name));
            return;
        }
        *instance = found;
        SingletonGlobals::OnSingletonCreate(*found);
    }

    void OnDestroySingletonRoot() override { *instance = nullptr; }

private:
    static inline Global<Ref<T>> instance;
};

template<class T>
std::vector<T*> SingletonGlobals::FilterSingletons(std::string_view weightKey)
{
    std::vector<T*> found;
    for (MonoSingletonBase* singleton : GetAll(weightKey))
        if (T* match = CastTo<T>(singleton))
            found.push_back(match);
    return found;
}

template<class T, class Function>
void SingletonGlobals::Broadcast(Function function, std::string_view weightKey)
{
    const auto all = GetAll(weightKey);
    for (const Ref<MonoSingletonBase>& singleton : std::vector<Ref<MonoSingletonBase>>(all.begin(), all.end())) {
        T* listener = CastTo<T>(singleton);
        if (!listener)
            continue;
        const reflect::Type& type = singleton->GetType();
        try {
            function(*listener);
        } catch (...) {
            Log::Exception(type.name);
        }
    }
}
