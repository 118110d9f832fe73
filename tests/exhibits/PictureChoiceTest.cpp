/*
 * Loads the "Effects" scene, presses the keys 1 to 5 in turn and compares the pictures they give.
 * Time passes only while the fire starts; the frames after that have length zero, so that motion
 * adds no differences of its own.
 */
#include "engine/Files.h"
#include "engine/Scene.h"
#include "engine/World.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"
#include "engine/input/Input.h"
#include "tests/support/PictureTest.h"

namespace
{

class PictureChoiceTest : public PictureTest
{
protected:
    PictureChoiceTest() { Files::packageFolder = "sample"; }
    ~PictureChoiceTest() override { Files::packageFolder.clear(); }

    /// The scene's picture after a key was pressed.
    static Image Press(KeyCode key)
    {
        Input::Send(KeyChange{key, true});
        World::Frame(0);
        Input::Send(KeyChange{key, false});
        World::Frame(0);
        return RenderTexture::ReadScreen();
    }

    // Differences of up to 4 are ignored as noise. It walks over a's values, so b must have at
    // least as many.
    static int CountDifferent(const Image& a, const Image& b)
    {
        int count = 0;
        for (std::size_t i = 0; i < a.pixels.size(); ++i)
            count += std::abs(a.pixels[i] - b.pixels[i]) > 4;
        return count;
    }
};

TEST_F(PictureChoiceTest, EachKeyShowsAnotherPicture)
{
    const auto load = Scene::Load("Effects", SceneLoadMode::Replace);
    while (!load->IsDone())
        World::Frame(0);
    for (int i = 0; i < 4; ++i) // Until the fire burns.
        World::Frame(0.25f);
    for (int i = 0; i < 60; ++i) // Until nothing trails behind any more.
        World::Frame(0);
    std::vector<Image> pictures;
    for (const KeyCode key : {KeyCode::Alpha1, KeyCode::Alpha2, KeyCode::Alpha3, KeyCode::Alpha4, KeyCode::Alpha5}) {
        const Image picture = Press(key);
        // Each picture is held against all earlier ones, which makes 0 + 1 + 2 + 3 + 4 = 10
        // comparisons.
        for (const Image& earlier : pictures)
            EXPECT_GT(CountDifferent(earlier, picture), 300) << int(key);
        pictures.push_back(picture);
    }
    EXPECT_EQ(CountDifferent(pictures.front(), Press(KeyCode::Alpha1)), 0);
}

} // namespace
