// GlobalState.h: class-wide state that a test can put back to how the program began.
#pragma once

#include <utility>

/// The common part of all Global<T>: a list of them that ResetAll walks.
class GlobalState
{
public:
    /// Gives every Global its initial value again, the last made first.
    static void ResetAll();

protected:
    GlobalState();
    virtual ~GlobalState() = default;

private:
    virtual void Reset() = 0;
    GlobalState* next;
};

/// A static variable: static inline Global<int> created = 0;
/// Like every static it is made before main() begins, so its initial value must not ask for other statics.
template<class T>
class Global final : GlobalState
{
public:
    Global() : initial(), value() {}
    Global(T initial) : initial(initial), value(std::move(initial)) {}
    Global(const Global&) = delete;

    Global& operator=(T newValue)
    {
        value = std::move(newValue);
        return *this;
    }
    operator T&() { return value; }
    T& operator*() { return value; }
    T* operator->() { return &value; }

private:
    void Reset() override { value = initial; }

    const T initial;
    T value;
};
