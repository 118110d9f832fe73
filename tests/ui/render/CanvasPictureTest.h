// CanvasPictureTest.h: for tests that look at elements.
#pragma once

#include "engine/graphics/Camera.h"
#include "tests/support/PictureTest.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/panels/UICanvas.h"

/// The canvas fills the screen, a pixel for each layout unit.
class CanvasPictureTest : public PictureTest
{
protected:
    CanvasPictureTest()
    {
        UIManager::Create();
        camera.orthographic = true;
        camera.orthographicSize = height / 2.0f;
        camera.GetTransform().SetLocalPosition({width / 2.0f, -height / 2.0f, -500});
    }

    /// A new element there.
    template<class T>
    T& Add(const Rect& place)
    {
        auto& element = UIElement::Create<T>(&canvas);
        element.SetOffsetXY({place.x, place.y});
        element.SetWidth(place.width);
        element.SetHeight(place.height);
        return element;
    }

    UIRoot& root = UIElement::Create<UIRoot>();
    UICanvas& canvas = UIElement::Create<UICanvas>(&root);
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
};
