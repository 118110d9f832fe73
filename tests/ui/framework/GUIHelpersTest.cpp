/*
 * Draws a white label with a black outline over a plain background, from a callback in
 * Overlay::drawing, and compares the frame with a stored picture.
 */
#include "ui/framework/view/GUIHelpers.h"

#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "tests/support/PictureTest.h"

using GUIHelpersTest = PictureTest;

TEST_F(GUIHelpersTest, OutlinesALabel)
{
    SceneObject::Create("Camera").AddComponent<Camera>().backgroundColor = {0.4f, 0.5f, 0.6f, 1};
    Overlay::drawing->Add(Bind([] { GUIHelpers::OutlineGUIText({10, 30}, "Outline", Color::white, Color::black, {.size = 30}); }));
    ExpectFrame("ui/framework/OutlinedLabel.png");
}
