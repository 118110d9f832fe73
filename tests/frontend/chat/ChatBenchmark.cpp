/*
 * Measures what a chat full of messages costs, once for a new message and once for frames in which
 * nothing changes. OpenChat fills a room, shows it in a chat window and plays the server by
 * handing the room complete answers. Each benchmark runs with 15 and with 150 messages, and a
 * SpeedGoal limits the ratio of the two times, so the goals don't depend on how fast the machine
 * is.
 */
#include <benchmark/benchmark.h>

#include "engine/Assets.h"
#include "engine/Files.h"
#include "frontend/chat/XUIChatWindow.h"
#include "server/ServerClock.h"
#include "tests/SpeedGoals.h"
#include "tests/support/ProgramTest.h"
#include "tests/ui/framework/Interface.h"
#include "tuning/MetaConsts.h"

namespace
{

/// Shows a room with that many messages.
class OpenChat
{
public:
    OpenChat(std::int64_t count, Transform& parent)
    {
        MetaConstsManager::metaConsts->chatMaximumMessageTextHeight = 200;
        for (std::int64_t i = 0; i < count; ++i)
            messages.push_back(MakeMessage(i));
        Widget::Make<XUIChatWindow>(*Assets::Load<SceneObject>("templates/chat/Window.json"), parent).Show(room, {.maxLength = 100});
        Take(Answer());
        // These frames let the window build and lay out its messages before a benchmark starts to
        // measure.
        for (int i = 0; i < 10; ++i)
            World::Frame(0.01f);
    }

    // Number 1000 lies above the numbers used for 15 or 150 messages, so the ID is new and the
    // message is the latest. Its time is 1000 seconds after start, which is an hour ago, so it
    // still lies in the past.
    void AddMessage() { messages.push_back(MakeMessage(1000)); }
    // Takes back the last message, so it has to follow an AddMessage() to keep the count as it
    // was.
    void RemoveMessage() { messages.pop_back(); }
    /// The server's next answer, which has them all.
    MetaChatMessageAll Answer() { return {.hash = std::to_string(++answers), .messages = messages}; }
    void Take(MetaChatMessageAll answer) { room->Take(std::move(answer)); }

private:
    MetaChatMessage MakeMessage(std::int64_t number) const
    {
        return {.internalID = MetaID(fmt::format("message{}", number)),
                .timeStamp = ServerTime(start + std::chrono::seconds(number)),
                .msgType = MetaChatType::NewGlobal,
                .strs = {{"TX_CHATMESSAGE_Player"}, {fmt::format("This is number {}, and some more words.", number)}},
                .name = {"Ines"},
                .profileID = MetaID("ines")};
    }

    const DateTime start = ServerClock::GetServerTime() - std::chrono::hours(1);
    const std::shared_ptr<ChatRoom> room = std::make_shared<ChatRoom>(ChatRoom::Kind::Global, MetaID("global.en"));
    std::vector<MetaChatMessage> messages;
    int answers = 0;
};

// ---- A new message takes at most three times as long in a chat with 150 messages as in one with 15.

void NewMessage(benchmark::State& state)
{
    Files::packageFolder = "sample";
    const Interface ui;
    World::Instantiate(*Assets::Load<SceneObject>("menus/MenuControllerAssets.json"));
    OpenChat chat(state.range(0), ui.root->GetTransform());
    for (auto _ : state) {
        state.PauseTiming();
        chat.AddMessage();
        MetaChatMessageAll answer = chat.Answer();
        state.ResumeTiming();
        chat.Take(std::move(answer));
        World::Frame(0.01f);
        World::Frame(0.01f); // Its text is laid out, and the list moves to it.
        // Untimed, the room goes back to its old size. Otherwise it would grow with each round,
        // and the time would depend on the number of rounds.
        state.PauseTiming();
        chat.RemoveMessage();
        chat.Take(chat.Answer());
        World::Frame(0.01f);
        World::Frame(0.01f);
        state.ResumeTiming();
    }
    World::Reset();
    Files::packageFolder.clear();
}
BENCHMARK(NewMessage)->ArgName("messages")->Arg(15)->Arg(150)->Unit(benchmark::kMicrosecond);
// The names have to match what the benchmark library makes of the function, ArgName and Arg, as in
// "NewMessage/messages:150". The last number is the largest ratio allowed.
const SpeedGoal newMessage("A new message after 150 others", "NewMessage/messages:150", "after 15", "NewMessage/messages:15", 3);

// ---- A frame of the game in which nothing changes takes at most twice as long with 150 messages as with 15.

class Menus final : public ProgramTest
{
public:
    Menus()
    {
        Start();
        AwaitMode(MenuModes::map);
        Run(2);
    }
    // The class is used as a plain object and not run as a test, but GoogleTest declares this
    // method pure virtual, so it needs a body.
    void TestBody() override {}
};

void ChatAtRest(benchmark::State& state)
{
    const Menus menus;
    // Declared after menus, so the chat is destroyed first, while the game it was put into still
    // exists.
    const OpenChat chat(state.range(0),
                        World::FindSceneObject("Element: Region Bar")->RequireComponent<UIElement>().GetRoot()->GetTransform());
    for (auto _ : state)
        World::Frame(0.01f);
}
BENCHMARK(ChatAtRest)->ArgName("messages")->Arg(15)->Arg(150)->Unit(benchmark::kMicrosecond);
const SpeedGoal quietChat("A quiet frame of the game with 150 messages", "ChatAtRest/messages:150", "with 15", "ChatAtRest/messages:15", 2);

} // namespace
