// TextScreen.h: a screen with texts, for tests that look at them.
#pragma once

#include "engine/Files.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"
#include "tests/support/PictureTest.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/panels/UICanvas.h"
#include "ui/render/text/UITextBlock.h"

/// It shows the upper left part of the interface, a pixel for each layout unit.
class TextScreen : public PictureTest
{
protected:
    static constexpr int width = 568;
    static constexpr int height = 320;

    TextScreen()
    {
        // Layout y points down and world y up, hence the minus. With half the height as its size,
        // the camera sees x from 0 to 568 and y from 0 to -320.
        camera.GetTransform().SetPosition({width / 2.f, -height / 2.f, -500});
        camera.orthographic = true;
        camera.orthographicSize = height / 2.f;
        camera.backgroundColor = {0.25f, 0.35f, 0.45f, 1};
        // The texture has the measures of the view, which makes a unit exactly one pixel.
        camera.target = &World::CreateAsset<RenderTexture>(width, height);
    }

    static UIFontStyle& CreateStyle(std::string font)
    {
        auto& style = World::CreateAsset<UIFontStyle>();
        style.font.name = std::move(font);
        style.font.outlineSize = 1;
        style.font.dropShadowSize = 1;
        return style;
    }

    /// Fills the rectangle.
    UITextBlock& Add(const std::string& text, Rect place)
    {
        auto& block = UIElement::Create<UITextBlock>(&canvas);
        block.SetOffsetXY({place.x, place.y});
        block.SetWidth(place.width);
        block.SetHeight(place.height);
        // Texts added here share the fixture's one style.
        block.SetFontStyle(&style);
        block.SetText(text);
        return block;
    }

    void ExpectScreen(std::string_view path)
    {
        // A frame without time brings the texts up to date and draws them, but leaves effects
        // where they are.
        World::Frame(0);
        ExpectPicture(camera.target->ReadPixels(), path);
    }

    // The order of these members counts: the canvas needs the root of the interface, and the
    // constructor's body needs the camera.
    const Interface ui{1136, 640};
    UICanvas& canvas = UIElement::Create<UICanvas>(ui.root);
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    UIFontStyle& style = CreateStyle("DejaVuSans");
};
