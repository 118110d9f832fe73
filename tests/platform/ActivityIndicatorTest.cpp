/*
 * Compares pictures of the whole screen to make sure that the activity indicator stays hidden
 * while a message box asks something. Each picture is taken after one more frame, and the empty
 * screen and the question alone serve as the references.
 */
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"
#include "engine/platform/MessageBox.h"
#include "platform/ActivityIndicatorView.h"
#include "tests/support/PictureTest.h"

using ActivityIndicatorTest = PictureTest;

TEST_F(ActivityIndicatorTest, LeavesQuestionsReadable)
{
    SceneObject::Create("Camera").AddComponent<Camera>();
    const auto draw = [] {
        World::Frame(0.1f);
        return RenderTexture::ReadScreen().pixels;
    };
    const auto empty = draw();
    MessageBox::Show({.title = "No connection", .text = "Is this device online?", .buttons = {"Try again"}});
    const auto question = draw();
    ActivityIndicatorView::StartActivityIndicator(0.5f, 0.5f);
    // Comparing inside EXPECT_TRUE keeps a failure from printing all the pixels.
    EXPECT_TRUE(draw() == question);
    MessageBox::Answer(0);
    EXPECT_FALSE(draw() == empty); // It goes on behind it.
    ActivityIndicatorView::StopActivityIndicator();
    EXPECT_TRUE(draw() == empty);
}
