// Hook.h: what a folder wants of a higher one, which it may not include. It declares the hook, with what happens while nobody fills it:
//
//     static inline Hook<bool(StoreType page)> canOpenShop{[](StoreType) { return false; }};
//
// Whoever can do it fills the hook by a static variable beside his code, and all others just call ShopServices::canOpenShop(page):
//
//     const HookFiller shop(ShopServices::canOpenShop, &CanOpen);
//     const HookFiller<TutorialManager> lessons[]{{LessonServices::canAim, &TutorialManager::GetAimingControls}, ...};
//
// A function is called once the program's services have started, what belongs to a service while that service lives. Tests of single
// classes thus meet the hook's own answer, and may set another one.
#pragma once

#include "engine/Callback.h"
#include "engine/GlobalState.h"

/// Until the next Reset. The program's start sets it when all services are there.
inline Global<bool> areHooksFilled = false;

namespace detail
{

/// Known to the compiler in whole, so that hooks can be filled before main() begins, in any order.
struct HookState {
    const void* filling = nullptr; ///< a callback, as is the next one
    bool (*isFilled)() = nullptr;
    const void* substitute = nullptr;

    /// Null for none. World::Reset takes it away.
    void Substitute(std::shared_ptr<const void> callback);
};

} // namespace detail

template<class Signature>
class Hook;

template<class Result, class... Arguments>
class Hook<Result(Arguments...)>
{
    using Function = Callback<Result(Arguments...)>;

public:
    constexpr explicit Hook(Result (*unfilled)(Arguments...)) : unfilled(unfilled) {}
    Hook(const Hook&) = delete;

    /// Takes the place of whoever fills the hook, until it is set to nullptr or the world is reset.
    Hook& operator=(Function function)
    {
        state.Substitute(function ? std::make_shared<const Function>(std::move(function)) : nullptr);
        return *this;
    }

    Result operator()(Arguments... arguments) const
    {
        const void* function = state.substitute ? state.substitute : state.isFilled && state.isFilled() ? state.filling : nullptr;
        return function ? (*static_cast<const Function*>(function))(std::forward<Arguments>(arguments)...)
                        : unfilled(std::forward<Arguments>(arguments)...);
    }

private:
    template<class Service>
    friend class HookFiller;

    Result (*unfilled)(Arguments...);
    detail::HookState state;
};

/// With a service, the function may be one of its operations, or take it as its first parameter.
template<class Service = void>
class HookFiller
{
public:
    template<class Result, class... Arguments, class Function>
    HookFiller(Hook<Result(Arguments...)>& hook, Function function)
    {
        using Filling = Callback<Result(Arguments...)>;
        if constexpr (std::is_void_v<Service>) {
            hook.state.filling = new Filling(Bind(function)); // For as long as the program runs.
            hook.state.isFilled = [] { return *areHooksFilled; };
        } else {
            if constexpr (std::is_invocable_v<Function, Service&, Arguments...>)
                hook.state.filling = new Filling(Bind([function](Arguments... arguments) {
                    return std::invoke(function, *Service::NullableInstance(), std::forward<Arguments>(arguments)...);
                }));
            else
                hook.state.filling = new Filling(Bind(function));
            hook.state.isFilled = [] { return Service::NullableInstance() != nullptr; };
        }
    }
};
