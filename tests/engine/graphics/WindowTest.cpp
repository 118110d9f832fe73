#include "engine/graphics/Window.h"

#include <SDL.h>

#include "engine/graphics/Screen.h"

TEST(WindowTest, CollectsEventsForOneFrame)
{
    Window::Open("Test", 320, 180, Window::Place::Offscreen);
    EXPECT_EQ(Screen::width, 320);
    EXPECT_EQ(Screen::height, 180);
    Window::PollEvents();

    SDL_Event event{.type = SDL_USEREVENT};
    for (event.user.code = 1; event.user.code <= 2; ++event.user.code)
        SDL_PushEvent(&event);
    Window::PollEvents();
    ASSERT_EQ(Window::GetEvents().size(), 2);
    EXPECT_EQ(Window::GetEvents()[0].user.code, 1);
    EXPECT_EQ(Window::GetEvents()[1].user.code, 2);

    Window::PollEvents();
    EXPECT_TRUE(Window::GetEvents().empty());
    Window::Close();
}

TEST(WindowTest, TellsWhyItCannotOpen)
{
    setenv("SDL_VIDEODRIVER", "missing", 1);
    EXPECT_THROW(Window::Open("Test", 320, 180, Window::Place::OnScreen), std::runtime_error);
    unsetenv("SDL_VIDEODRIVER");
    EXPECT_FALSE(Window::IsOpen());
    Window::Open("Test", 320, 180, Window::Place::Offscreen);
    EXPECT_TRUE(Window::IsOpen());
    Window::Close();
}
