/*
 * Keeps alive the callbacks that tests put into hooks: a hook has only a bare pointer, while the
 * map here owns the callback.
 */
#include "engine/Hook.h"

#include <unordered_map>

namespace
{

class Substitutes final : GlobalState
{
public:
    void Set(detail::HookState& hook, std::shared_ptr<const void> callback)
    {
        hook.substitute = callback.get();
        std::swap(all[&hook], callback); // The old one may use hooks when it ends.
    }

private:
    void Reset() override
    {
        for (const auto& [hook, callback] : all)
            hook->substitute = nullptr;
        // The map is empty before the old callbacks end, as these may use hooks too.
        std::exchange(all, {});
    }

    std::unordered_map<detail::HookState*, std::shared_ptr<const void>> all;
};

Substitutes substitutes;

} // namespace

void detail::HookState::Substitute(std::shared_ptr<const void> callback)
{
    substitutes.Set(*this, std::move(callback));
}
