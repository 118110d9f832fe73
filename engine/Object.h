// Object.h: the base of everything that the world owns.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <typeinfo>
#include <utility>

#include "engine/Ref.h"
#include "engine/Reflect.h"

/// A scene object, a component or an asset. The world owns it, others hold it as Ref<T>, and Destroy ends it.
/// It must be the first base of a class; interfaces follow.
class Object
{
    REFLECTED(Object)

public:
    virtual ~Object();
    /// Memory of destroyed objects is used again, which is quicker than the general heap.
    static void* operator new(std::size_t size);
    static void operator delete(void* memory, std::size_t size);
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    /// The class that it was made as.
    const reflect::Type& GetType() const { return GetActualType(); }

    /// A component goes by the name of its scene object.
    CALLABLE virtual const std::string& GetName() const { return name; }
    CALLABLE virtual void SetName(std::string newName) { name = std::move(newName); }

    /// Not 0, and never given twice in a run. Not to be stored: the next run gives others.
    std::int32_t GetInstanceId() const { return key.id; }

protected:
    Object();

private:
    friend class ObjectTable;
    friend class MemoryKeeper;

    virtual const reflect::Type& GetActualType() const { return reflectedType; }
    /// Called once the object is destroyed: drops what must not wait until its memory is freed.
    virtual void LetGo() {}

    friend detail::ObjectKey detail::KeyOf(const Object* object);

    TRANSIENT std::string name;
    TRANSIENT detail::ObjectKey key;
    /// How many callbacks still need this memory, which then outlives the object's destruction.
    TRANSIENT std::int32_t keepers = 0;
    TRANSIENT bool awaitsKeepers = false;
};

inline detail::ObjectKey detail::KeyOf(const Object* object)
{
    return object ? object->key : ObjectKey{};
}

namespace detail
{

/// "Door" in "... [T = Door]", which is how the compiler names a function of a template.
std::string_view TypeNameIn(const char* prettyFunction);

} // namespace detail

/// While it lives, the object's memory stays valid, even after the object was destroyed. Every kept callback holds one.
class MemoryKeeper
{
public:
    explicit MemoryKeeper(Object& object);
    MemoryKeeper(const MemoryKeeper& other);
    MemoryKeeper(MemoryKeeper&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
    MemoryKeeper& operator=(MemoryKeeper other) noexcept
    {
        std::swap(object, other.object);
        return *this;
    }
    ~MemoryKeeper();

    Object* GetObject() const { return object; }

private:
    Object* object;
};

namespace detail
{

/// A dynamic_cast that remembers for each class where the interface lies in its objects. Of classes that share a place in the table,
/// the last one has it.
template<class T>
T* CastToInterface(Object& object)
{
    struct Place {
        const std::type_info* type = nullptr;
        std::ptrdiff_t offset = 0;
    };
    constexpr std::ptrdiff_t isMissing = -1;
    constinit static std::array<Place, 128> places{};

    const std::type_info& type = typeid(object);
    Place& place = places[reinterpret_cast<std::uintptr_t>(&type) / alignof(std::type_info) % places.size()];
    auto* const begin = reinterpret_cast<std::byte*>(&object);
    if (place.type != &type) {
        const auto* found = reinterpret_cast<const std::byte*>(dynamic_cast<T*>(&object));
        place = {&type, found ? found - begin : isMissing};
    }
    return place.offset == isMissing ? nullptr : reinterpret_cast<T*>(begin + place.offset);
}

} // namespace detail

/// A quick dynamic_cast. Null stays null.
template<class T>
T* CastTo(Object* object)
{
    if constexpr (reflect::Access::ClassType<T>() != nullptr)
        return object && object->GetType().IsA(*reflect::TypeOf<T>()) ? static_cast<T*>(object) : nullptr;
    else
        return object ? detail::CastToInterface<T>(*object) : nullptr;
}

template<class T>
detail::ObjectKey detail::KeyOfImplementer(const T* target)
{
    if constexpr (std::is_base_of_v<Object, T>)
        return KeyOf(target);
    else
        return KeyOf(dynamic_cast<const Object*>(target));
}

template<class T>
Ref<T>::Ref(T* target) : raw{const_cast<std::remove_const_t<T>*>(target), target ? detail::KeyOfImplementer(target) : detail::ObjectKey{}}
{
}

template<class T>
struct reflect::ValueTraits<Ref<T>> {
    static_assert(requires { sizeof(T); }, "The .cpp file of a class with a Ref<T> field must include the header of T.");
    static constexpr Kind kind = Kind::Object;
    static constexpr Elements elements{
        .value = TypeOf<T>(),
        .getObject = [](const void* reference) -> Object* {
            T* target = static_cast<const Ref<T>*>(reference)->Get();
            if constexpr (std::is_base_of_v<Object, T>)
                return target;
            else
                return dynamic_cast<Object*>(target);
        },
        .setObject =
            [](void* reference, Object* object) {
                T* target = dynamic_cast<T*>(object);
                *static_cast<Ref<T>*>(reference) = target;
                return target || !object;
            },
    };
};

template<class T>
    requires std::is_base_of_v<Object, T>
struct reflect::Held<T*> {
    using Type = Ref<std::remove_const_t<T>>;
    static T* Pass(const Type& held) { return held; }
    static Type Take(T* result) { return const_cast<std::remove_const_t<T>*>(result); }
};
template<class T>
    requires std::is_base_of_v<Object, T>
struct reflect::Held<T&> : Held<T*> {
    using typename Held<T*>::Type;
    static T& Pass(const Type& held) { return *held; }
    static Type Take(T& result) { return Held<T*>::Take(&result); }
};
