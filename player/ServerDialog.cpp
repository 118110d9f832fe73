/*
 * Lets a task await a message box: the callback puts the number of the button into a TaskSource,
 * whose value AskPlayer returns.
 */
#include "player/ServerDialog.h"

#include "engine/platform/MessageBox.h"

Task<int> AskPlayer(std::string title, std::string text, std::vector<std::string> buttons, int mainButton)
{
    const TaskSource<int> answer;
    // Held by the coroutine's frame, which lets go of it when the task ends or is stopped. The
    // bool itself isn't read here.
    const auto asker = std::make_shared<bool>();
    MessageBox::Show({.title = std::move(title),
                      .text = std::move(text),
                      .buttons = std::move(buttons),
                      .mainButton = mainButton,
                      .answered = Bind([answer](int button, const std::string&) { answer.Set(button); }),
                      .asker = asker});
    co_return co_await answer;
}
