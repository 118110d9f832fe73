// Ref.h: how objects of the world are held by others.
#pragma once

#include <cstdint>
#include <type_traits>

class Object;

namespace detail
{

/// The instance id of the living object in each slot. It moves when it grows.
inline const std::int32_t* livingIds = nullptr;

struct ObjectKey {
    std::uint32_t slot = 0;
    std::int32_t id = 0;
};
/// What every Ref<T> consists of, whatever T is.
struct RawRef {
    void* target = nullptr; ///< in truth a T*
    ObjectKey key;
};

ObjectKey KeyOf(const Object* object);
/// For interfaces: the object that implements one is found through the most derived class.
template<class T>
ObjectKey KeyOfImplementer(const T* target);
[[noreturn]] void ThrowDeadReference(const char* prettyFunction);

} // namespace detail

/// Points to an object of the world without keeping it: once that is destroyed, the reference reads as null.
/// T may be an interface that the object implements, and need not be complete where a Ref<T> is only declared or copied.
template<class T>
class Ref
{
public:
    constexpr Ref() = default;
    constexpr Ref(std::nullptr_t) {}
    Ref(T* target);
    template<class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) : Ref(other.Get())
    {
    }

    /// Null when nothing is referred to, or when it has been destroyed.
    T* Get() const { return raw.key.id != 0 && detail::livingIds[raw.key.slot] == raw.key.id ? static_cast<T*>(raw.target) : nullptr; }
    /// Quicker, for who knows that the target is living.
    T* GetLiving() const { return static_cast<T*>(raw.target); }
    operator T*() const { return Get(); }
    explicit operator bool() const { return Get() != nullptr; }

    /// Throws std::logic_error for a null or destroyed target; the frame loop logs it for the call that made it.
    T* operator->() const
    {
        if (T* living = Get())
            return living;
        detail::ThrowDeadReference(__PRETTY_FUNCTION__);
    }
    T& operator*() const { return *operator->(); }

    template<class U>
    bool operator==(const Ref<U>& other) const
    {
        return Get() == other.Get();
    }
    template<class U>
    bool operator==(U* other) const
    {
        return Get() == other;
    }
    bool operator==(std::nullptr_t) const { return Get() == nullptr; }

private:
    detail::RawRef raw;
};
