// Cabinet.h: a component with a field of every kind that documents hold.
#pragma once

#include "engine/AnimationCurve.h"
#include "engine/Gradient.h"
#include "engine/SceneObject.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Shader.h"

class Cabinet final : public Component
{
    REFLECTED_OBJECT(Cabinet)

public:
    // The numbers have gaps, so a value isn't its position in the list.
    enum class Wood { Oak = 2, Pine = 7, Elm = 40 };
    // One bit each, so they combine: Left and Back make 1 | 4 = 5.
    enum class Doors : std::uint8_t { None = 0, Left = 1, Right = 2, Back = 4 };

    struct Drawer {
        REFLECTED(Drawer)

        std::string label = "empty";
        float width = 40;
        Ref<Cabinet> contents;

        bool operator==(const Drawer&) const = default;
    };

    /// Nobody but the writer calls them.
    CALLABLE void OnWillSaveScene() { hooks += "will "; }
    CALLABLE void OnFinaliseSaveScene() { hooks += "finalise"; }
    // Both hooks append to it, so it shows how often and in which order they ran: one save leaves
    // "will finalise".
    TRANSIENT std::string hooks;

    bool locked = false;
    std::int16_t shelves = 3;
    std::int64_t serial = 0;
    float price = 1;
    // NAN is unequal even to itself, so == can't tell whether the field still has its default.
    float weight = NAN;
    double volume = 0;
    std::string text;
    Wood wood = Wood::Pine;
    Doors doors = Doors::Left;
    Vector2 handle;
    // Not zero, so a test can tell an untouched field from one whose missing parts were read as 0.
    Vector3 size{1, 2, 0.5f};
    Vector4 corners;
    Color paint = Color::white;
    Rect front;
    RectOffset margin;
    AnimationCurve creak;
    Gradient stain;
    std::vector<std::uint8_t> key;
    std::vector<float> heights;
    std::vector<bool> full;
    std::vector<Drawer> drawers;
    std::shared_ptr<Drawer> secret;
    Map<std::string, Drawer> byName;
    std::optional<int> age;
    Ref<SceneObject> room;
    Ref<Transform> wall;
    std::vector<Ref<Component>> neighbours;
    Ref<Mesh> shape;
    Ref<Shader> finish;
};
