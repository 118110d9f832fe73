#include "server/RequestHandle.h"

#include "engine/Log.h"
#include "server/ServerDataManager.h"
#include "tests/support/StandInTest.h"

namespace
{

class SentRequestTest : public StandInTest
{
protected:
    const LogCapture log;
};

} // namespace

TEST(RequestHandleTest, TellsItsCallerAndWhoeverShowsErrors)
{
    World::Reset();
    const LogCapture log;
    std::string calls;
    RequestHandle::acknowledged->Add(Bind([&](RequestHandle& handle) { calls += "acknowledged " + handle.RequestID(); }));
    const auto handle = std::make_shared<RequestHandle>("LogIn2", Bind([&](RequestHandle& completed) {
                                                            // KeepWaiting must be false by the time the delegate
                                                            // runs, so that a caller can use the result there.
                                                            EXPECT_FALSE(completed.KeepWaiting());
                                                            calls += "completed, ";
                                                        }));
    EXPECT_TRUE(handle->KeepWaiting());
    // The error is set before the response is delivered and cleared before the checks: the handle
    // has to keep its own copy of the type.
    ServerDataManager::Instance()->SetServerError(ServerErrorType::TimeOut, "late");
    handle->ServerResponseDelegate()(true);
    ServerDataManager::Instance()->ClearServerError();
    EXPECT_TRUE(handle->AckResponse());
    EXPECT_EQ(calls, "completed, acknowledged LogIn2");
    EXPECT_EQ(handle->ErrorType(), ServerErrorType::TimeOut);
    EXPECT_EQ(handle->ToString(), "RH : RH : LogIn2 : ACK :True");
    EXPECT_TRUE(log.Has("[RH] LogIn2 error", LogLevel::Error));
}

TEST(RequestHandleTest, CanDoWithoutTheServer)
{
    World::Reset();
    const LogCapture log;
    RequestHandle handle("Files");
    EXPECT_FALSE(handle.AckResponse());
    EXPECT_TRUE(log.Has("incomplete request : Files")) << "It was too early.";
    handle.Complete();
    // This false means that there was no error, while the one above meant that it was too early;
    // the log line tells them apart.
    EXPECT_FALSE(handle.KeepWaiting() || handle.AckResponse());
    EXPECT_EQ(handle.ResponseState(), ResponseStatus::unknown);
}

TEST_F(SentRequestTest, SucceedsOnlyIfTheServerHasDoneIt)
{
    // A refusal with the GracefulFail prefix and a deleted room count as declined, other errors as
    // failed. In the third case the server did its part, but the step threw, so the outcome is
    // Failed although the step was counted.
    const struct {
        const char* error;
        bool stepThrows;
        Outcome outcome;
        int steps;
    } cases[] = {
        {"", false, Outcome::Done, 1},
        {"GracefulFail:Too dear", false, Outcome::Declined, 0},
        {"", true, Outcome::Failed, 1},
        {"Room deleted", false, Outcome::Declined, 0},
        {"Server refused", false, Outcome::Failed, 0},
    };
    for (const auto& [error, stepThrows, outcome, steps] : cases) {
        SetFaults(fmt::format(R"({{"faults": [{{"message": "Connect", "times": 1, "error": "{}"}}]}})", error));
        int count = 0;
        const auto request = SendRequest("Connect", {}, {}, {.succeeded = Bind([&] {
                                                                 ++count;
                                                                 if (stepThrows)
                                                                     throw std::runtime_error("a mistake");
                                                             })});
        Await(*request);
        EXPECT_EQ(request->Acknowledge(), outcome) << error;
        EXPECT_EQ(count, steps) << error;
        // An error left in the manager would flush the next case's request instead of sending it.
        ServerDataManager::Instance()->ClearServerError();
    }
}
