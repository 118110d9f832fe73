// InBackground.h: long work beside the frames.
//
//     const std::string data = co_await InBackground([packed = std::move(packed)] { return Unpack(packed); });
#pragma once

#include <functional>
#include <future>
#include <memory>

#include "engine/Task.h"

namespace detail
{

/// Work goes on in the order in which it came, on the one thread that all of its kind share. Its handle waits until it is done.
std::shared_ptr<const WaitHandle> QueueWork(std::function<void()> work, bool isShort);

template<class Function>
Task<std::invoke_result_t<Function&>> RunWork(Function function, bool isShort)
{
    const auto work = std::make_shared<std::packaged_task<std::invoke_result_t<Function&>()>>(std::move(function));
    co_await QueueWork([work] { (*work)(); }, isShort);
    co_return work->get_future().get();
}

} // namespace detail

/// Whether any such work hasn't ended yet.
bool IsWorkInBackground();

/// For decoding, unpacking, hashing and writing files: functions that hold all they need and touch no object, callback or class-wide
/// state, since these belong to the main thread. Gives what the function returns, or throws what it throws, in a later frame. If the task
/// is stopped meanwhile, the function still runs to its end, and so it does when the program ends.
template<class Function>
Task<std::invoke_result_t<Function&>> InBackground(Function function)
{
    return detail::RunWork(std::move(function), false);
}

/// As InBackground, for work of a few milliseconds, such as saving a small file, which needn't wait for an unpacking of a second.
template<class Function>
Task<std::invoke_result_t<Function&>> InBackgroundSoon(Function function)
{
    return detail::RunWork(std::move(function), true);
}
