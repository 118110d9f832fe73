/*
 * Holds what callbacks and events need regardless of their signature: the list of listeners, the
 * owners that keep a receiver's memory, and the messages about listeners that throw or are dead. A
 * running call holds a snapshot of the list, so writers go through Change, which copies the vector
 * if it is shared. An empty list is a null pointer, not an empty vector.
 */
#include "engine/Callback.h"

#include <set>

#include "engine/GlobalState.h"
#include "engine/Log.h"

void detail::LogListenerError(std::string_view event)
{
    Log::Exception(fmt::format("A listener of {}", event));
}

void detail::WarnOfDeadListener(const Object& receiver)
{
    static Global<std::set<std::string_view>> warned;
    const std::string_view name = receiver.GetType().name;
    if (warned->insert(name).second)
        Log::Warning(fmt::format("A {} was destroyed, but an event still calls it: it should leave the event before it ends.", name));
}

std::shared_ptr<void> detail::KeepMemory(Object* object)
{
    return object ? std::make_shared<MemoryKeeper>(*object) : nullptr;
}

std::shared_ptr<void> detail::KeepMemory(CallbackData* data)
{
    return std::shared_ptr<CallbackData>(data);
}

std::shared_ptr<void> detail::RequireMemory(std::shared_ptr<void> memory)
{
    return memory ? std::move(memory)
                  : throw std::logic_error("A callback or task was made of an object that no std::shared_ptr holds, or not yet.");
}

void detail::CallbackList::Add(AnyCallback callback)
{
    Change().push_back(std::move(callback));
}

void detail::CallbackList::RemoveLast(const AnyCallback& callback)
{
    if (!callbacks)
        return;
    const auto found = std::find(callbacks->rbegin(), callbacks->rend(), callback);
    if (found == callbacks->rend())
        return;
    // An index, since Change may replace the vector and leave the iterator pointing into the old
    // one. With three callbacks and a match at the last, it is 3 - 0 - 1 = 2.
    const auto position = callbacks->rend() - found - 1;
    if (callbacks->size() == 1) {
        callbacks = nullptr;
    } else {
        auto& changed = Change();
        const auto removed = std::move(changed[position]); // Whatever dies with it may use this list again.
        changed.erase(changed.begin() + position);
    }
}

std::vector<detail::AnyCallback>& detail::CallbackList::Change()
{
    if (!callbacks)
        callbacks = std::make_shared<std::vector<AnyCallback>>();
    else if (callbacks.use_count() > 1)
        callbacks = std::make_shared<std::vector<AnyCallback>>(*callbacks);
    return *callbacks;
}
