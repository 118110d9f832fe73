#include "core/Promise.h"

#include "engine/Log.h"
#include "engine/World.h"

using Zub::Promise;
using Zub::PromiseState;

namespace
{

class PromiseTest : public testing::Test
{
protected:
    PromiseTest() { World::Reset(); }

    auto Log(const char* name)
    {
        return Bind([this, name](const auto&... value) { log += (std::string(name) + ... + std::to_string(value)) + " "; });
    }
    auto Throw()
    {
        return Bind([](const auto&...) { throw std::runtime_error("no"); });
    }

    std::string log;
};

} // namespace

TEST_F(PromiseTest, CallbacksRunWithinResolveInTheirOrderOrAtOnce)
{
    const Promise<int> promise;
    promise.Then(Log("a"), Log("no")).Then(Log("b"));
    promise.Then(Log("c"));
    EXPECT_EQ(log, "");
    promise.Resolve(1);
    EXPECT_EQ(log, "a1 b1 c1 ");
    promise.Then(Log("d"));
    EXPECT_EQ(log, "a1 b1 c1 d1 ");
}

TEST_F(PromiseTest, ARejectionPassesEveryCallbackAndNeverEnds)
{
    const Promise<int> promise;
    const auto end = promise.Then(Log("no"), Log("a")).Then(Bind([](int) { return Promise<>(); })).Catch(Log("b")).Then(Log("no"));
    promise.Reject(7);
    EXPECT_EQ(log, "a7 b7 ");
    EXPECT_EQ(end.GetState(), PromiseState::Rejected);
    EXPECT_EQ(end.GetRejectError(), 7);
}

TEST_F(PromiseTest, WhatACallbackReturnsDecidesAboutTheNextPromise)
{
    const Promise<> inner;
    Promise<int>::Resolved(3)
        .Then(Bind([](int value) { return value + 0.5; }))
        .Then(Bind([](double value) { return Promise<double>::Resolved(value * 2); }))
        .Then(Bind([&](double value) {
            EXPECT_EQ(value, 7);
            return inner;
        }))
        .Then(Log("a"), Log("b"));
    EXPECT_EQ(log, "");
    inner.Reject(2);
    EXPECT_EQ(log, "b2 ");
}

TEST_F(PromiseTest, WhatACallbackThrowsRejectsTheNextPromise)
{
    const LogCapture errors;
    const auto rejected = Promise<int>::Rejected(1);
    const auto rejectedWithoutValue = Promise<>::Rejected(1);
    const Promise<int> fromResolver([](const Promise<int>&) { throw std::runtime_error("no"); });
    EXPECT_EQ(fromResolver.GetRejectError(), -1);
    EXPECT_EQ(Promise<int>::Resolved(1).Then(Throw()).GetRejectError(), -2);
    EXPECT_EQ(rejected.Catch(Throw()).GetRejectError(), -2);
    EXPECT_EQ(Promise<>::Resolved().Then(Throw()).GetRejectError(), -3);
    EXPECT_EQ(rejectedWithoutValue.Catch(Throw()).GetRejectError(), -4);
    EXPECT_EQ(rejected.GetRejectError(), 1);
    EXPECT_EQ(errors.Count(LogLevel::Error), 5u) << "The numbers don't tell what happened, so the log does.";
    EXPECT_TRUE(errors.Has(": no"));
}

TEST_F(PromiseTest, SettlingTwiceRejectsWithoutCallingAnybodyAgain)
{
    for (const bool resolvesFirst : {true, false}) {
        log.clear();
        const Promise<> promise;
        promise.Then(Log("a"), Log("b"));
        resolvesFirst ? promise.Resolve() : promise.Reject(3);
        const std::string once = log;
        promise.Resolve();
        EXPECT_EQ(promise.GetRejectError(), -5);
        promise.Reject(3);
        EXPECT_EQ(promise.GetRejectError(), -6);
        EXPECT_EQ(log, once);
        promise.Then(Log("no"), Log("c"));
        EXPECT_EQ(log, once + "c-6 ");
    }
}

TEST_F(PromiseTest, ACallbackMaySettleOrDropThePromiseThatRunsIt)
{
    auto promise = std::make_unique<Promise<int>>();
    promise->Then(Bind([&](int) { promise->Reject(4); })).Then(Log("a"));
    promise->Then(Log("no"), Log("b"));
    promise->Resolve(1);
    EXPECT_EQ(log, "b4 a1 ");

    promise = std::make_unique<Promise<int>>();
    promise->Then(Bind([&](int) { promise = nullptr; })).Then(Log("c"));
    promise->Then(Log("d"));
    promise->Resolve(2);
    EXPECT_EQ(log, "b4 a1 c2 d2 ");
}

TEST_F(PromiseTest, OnlyARejectionThatReachesDoneIsReported)
{
    Zub::PromiseBase::unhandledError->Add(Log("!"));
    const Promise<int> promise;
    promise.Catch(Log("a"));
    promise.Done(Log("no"), Log("b"));
    promise.Reject(5);
    EXPECT_EQ(log, "a5 b5 !5 ");
}

TEST_F(PromiseTest, FinallyGoesOnEitherWay)
{
    Promise<int>::Resolved(1).Finally(Log("a")).Then(Log("b"));
    Promise<>::Rejected(4).Finally(Bind([] { return Promise<int>::Resolved(2); })).Then(Log("c"));
    EXPECT_EQ(log, "a b c2 ");
}

TEST_F(PromiseTest, AllHasTheValuesInOrderOrTheFirstRejection)
{
    const std::vector<Promise<int>> promises(3);
    const auto all = Promise<int>::All(promises);
    for (const int i : {2, 0, 1}) {
        EXPECT_EQ(all.GetState(), PromiseState::Pending);
        promises[i].Resolve(i * 10);
    }
    all.Done(Bind([](const std::vector<int>& values) { EXPECT_EQ(values, (std::vector{0, 10, 20})); }));
    EXPECT_EQ(all.GetState(), PromiseState::Resolved);

    const std::vector<Promise<>> others(3);
    const Promise<> rejected = Promise<>::All(others);
    others[1].Reject(5);
    others[2].Reject(9);
    others[0].Resolve();
    EXPECT_EQ(rejected.GetRejectError(), 5);

    EXPECT_EQ(Promise<>::All({}).GetState(), PromiseState::Resolved);
    EXPECT_EQ(Promise<int>::All({}).GetState(), PromiseState::Resolved);
}

TEST_F(PromiseTest, ASequenceCallsTheNextFunctionOnceTheLastPromiseIsResolved)
{
    const Promise<> second;
    const auto step = [this](const char* name, Promise<> promise) {
        return Bind([this, name, promise] {
            log += name;
            return promise;
        });
    };
    const std::vector<Callback<Promise<>()>> functions{step("a", Promise<>::Resolved()), step("b", second), step("c", Promise<>())};
    const Promise<> sequence = Promise<>::Sequence(functions);
    EXPECT_EQ(log, "ab");
    second.Reject(2);
    EXPECT_EQ(log, "ab");
    EXPECT_EQ(sequence.GetRejectError(), 2);
    EXPECT_EQ(Promise<>::Sequence({}).GetState(), PromiseState::Resolved);
}

TEST_F(PromiseTest, ThenAllAndThenSequenceStartOnlyAfterSuccess)
{
    const auto numbers = Bind([](int count) { return std::vector(count, Promise<int>::Resolved(count)); });
    const auto functions = Bind([](int count) { return std::vector<Callback<Promise<>()>>(count, Bind(&Promise<>::Resolved)); });
    Promise<int>::Resolved(2).ThenAll(numbers).Done(Bind([](const std::vector<int>& values) { EXPECT_EQ(values, (std::vector{2, 2})); }),
                                                    Log("no"));
    Promise<int>::Resolved(2).ThenSequence(functions).Done(Log("a"), Log("no"));
    EXPECT_EQ(Promise<int>::Rejected(3).ThenAll(numbers).GetRejectError(), 3);
    EXPECT_EQ(Promise<int>::Rejected(3).ThenSequence(functions).GetRejectError(), 3);
    EXPECT_EQ(log, "a ");
}

TEST_F(PromiseTest, TasksAwaitPromises)
{
    const Promise<int> number;
    const Promise<> nothing;
    World::StartTask([](std::string& result, Promise<int> first, Promise<> second) -> Task<> {
        result += std::to_string(co_await first);
        try {
            co_await second;
        } catch (const Zub::PromiseRejection& rejection) {
            result += std::to_string(rejection.error);
        }
    }(log, number, nothing));
    number.Resolve(1);
    EXPECT_EQ(log, "1");
    nothing.Reject(2);
    EXPECT_EQ(log, "12");
}

TEST_F(PromiseTest, ATaskFailsOncePromisesCanNoLongerBeSettled)
{
    std::optional<Promise<int>> held(std::in_place);
    const auto load = [&] { return held->Then(Bind([](int value) { return value + 1; })); };
    const TaskHandle task = World::StartTask([](auto load) -> Task<> { co_await load(); }(load));
    EXPECT_TRUE(task.IsRunning());
    const LogCapture errors;
    held.reset();
    EXPECT_FALSE(task.IsRunning());
    EXPECT_TRUE(errors.Has("nobody can settle"));
}
