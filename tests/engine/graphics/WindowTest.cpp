/*
 * Drives a window through SDL's event queue to check event collection, full screen, failed opening
 * and smooth edges, then draws with no window open. The tests work on shared static state such as
 * Window, Screen and the world, so those that open a window close it again. Input arrives by
 * pushing SDL events and then polling; pictures are read back as bytes and judged by their values.
 */
#include "engine/graphics/Window.h"

#include <SDL.h>

#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Drawing.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Overlay.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"

TEST(WindowTest, CollectsEventsForOneFrame)
{
    Window::Open("Test", 320, 180, Window::Place::Offscreen);
    EXPECT_EQ(Screen::width, 320);
    EXPECT_EQ(Screen::height, 180);
    // Takes away whatever opening the window queued, so the count below covers just the two events
    // pushed here.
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

TEST(WindowTest, AKeyFillsTheScreenAndBack)
{
    Window::Open("Test", 320, 180, Window::Place::Offscreen);
    // The first press fills the screen and the second restores it. A repeat that toggled as well
    // would undo the press within the same poll.
    for (const bool isFull : {true, false}) {
        SDL_Event press{.type = SDL_KEYDOWN};
        press.key.keysym.sym = SDLK_F11;
        SDL_PushEvent(&press);
        press.key.repeat = 1; // He still holds it.
        SDL_PushEvent(&press);
        Window::PollEvents();
        EXPECT_EQ((SDL_GetWindowFlags(SDL_GL_GetCurrentWindow()) & SDL_WINDOW_FULLSCREEN) != 0, isFull);
    }
    Window::Close();
}

TEST(WindowTest, TellsWhyItCannotOpen)
{
    // SDL has no driver of this name, so opening fails. The failure must leave nothing half open,
    // as the next Open has to work.
    setenv("SDL_VIDEODRIVER", "missing", 1);
    EXPECT_THROW(Window::Open("Test", 320, 180, Window::Place::OnScreen), std::runtime_error);
    unsetenv("SDL_VIDEODRIVER");
    EXPECT_FALSE(Window::IsOpen());
    Window::Open("Test", 320, 180, Window::Place::Offscreen);
    EXPECT_TRUE(Window::IsOpen());
    Window::Close();
}

/// On the screen, and in textures, by which scopes and menus show the world.
TEST(WindowTest, SeveralSamplesMakeEdgesSmooth)
{
    World::Reset();
    Window::Open("Test", 16, 16, Window::Place::Offscreen);
    for (const int samples : {4, 1}) {
        const Material& white = World::CreateAsset<Material>(*Shader::Find("Zub/Unlit/VertexColourAlpha"));
        Screen::samples = samples;
        // The null target stands for the window. The texture is created while samples still holds
        // the count under test.
        for (RenderTexture* target : {&World::CreateAsset<RenderTexture>(16, 16), static_cast<RenderTexture*>(nullptr)}) {
            // Reading back the previous target left this at 1.
            Screen::samples = samples;
            Drawing::SetTarget(target, {0, 0, 16, 16});
            Drawing::SetFlatView();
            Drawing::Clear(Color::black);
            // The upper edge climbs from 0.4 to 0.9 of the height, which is 6.4 to 14.4 of 16
            // pixels, so it cuts through pixels.
            const std::array corners{Vertex{.position = {0, 0, 0}}, Vertex{.position = {0, 0.4f, 0}}, Vertex{.position = {1, 0.9f, 0}},
                                     Vertex{.position = {1, 0, 0}}};
            Drawing::Quads(corners, white);
            if (!target)
                Window::Present();
            Screen::samples = 1; // So that it reads what the window itself shows.
            const Image image = target ? target->ReadPixels() : RenderTexture::ReadScreen();
            const auto count = [&](int least, int most) {
                return std::ranges::count_if(image.pixels, [=](int value) { return least <= value && value <= most; });
            };
            EXPECT_TRUE(count(0, 0) > 0 && count(255, 255) > 0);
            // Values between black and white come from partly covered pixels, which take more than
            // one sample to show.
            EXPECT_EQ(count(1, 254) > 0, samples > 1);
        }
    }
    Window::Close();
}

/// Bots and servers run the game without one.
TEST(WindowTest, NobodyNeedsOne)
{
    Window::Close();
    World::Reset();
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    RenderTexture& target = World::CreateAsset<RenderTexture>(2, 1);
    camera.target = &target;
    int overlays = 0;
    Overlay::drawing->Add(Bind([&] {
        ++overlays;
        Overlay::Text("Text", {0, 0}, {.size = 10});
    }));
    World::Frame(0);
    camera.Render();
    Drawing::SetFlatView();
    Drawing::Quads(std::array<Vertex, 4>{}, World::CreateAsset<Material>(*Shader::Find("Overlay")));
    EXPECT_EQ(overlays, 1);
    // Two pixels of four bytes each, which read as zeros without a window.
    EXPECT_EQ(target.ReadPixels().pixels, std::vector<std::uint8_t>(8));
    // Starting at column 1, a width of 2 ends at 3 in a texture 2 wide. The two bytes do fit the
    // rectangle, so the position alone is at fault.
    EXPECT_THROW(World::CreateAsset<Texture2D>(2, 2, Texture::Format::Alpha).SetPixels(1, 0, 2, 1, std::array<std::uint8_t, 2>{}),
                 std::invalid_argument);
}
