// What in a level shows, and what doesn't, from the moment in which it is made.
#include <algorithm>

#include "engine/Component.h"
#include "engine/SceneObject.h"
#include "platform/DeviceSettings.h"

namespace
{

/// Spares slow devices its object.
class GameObjectDisabler final : public Component
{
    REFLECTED_OBJECT(GameObjectDisabler)

public:
    int devCapsPerfLevel = 0; ///< the lowest level of a device that shows it

    void WhenCreated() override
    {
        if (DeviceSettings::Instance()->DeviceCapsPerfLevel() < devCapsPerfLevel)
            GetSceneObject().SetActive(false);
    }
};
DESCRIBE(GameObjectDisabler, Component){.fields = {FIELD(devCapsPerfLevel)}};

/// Switches the objects of these names, itself and all below it. Who is in both lists is switched on.
class ChildActivation final : public Component
{
    REFLECTED_OBJECT(ChildActivation)

public:
    std::vector<std::string> enableList;
    std::vector<std::string> disableList;

    void WhenCreated() override { Switch(GetTransform()); }

private:
    void Switch(const Transform& place)
    {
        SceneObject& object = place.GetSceneObject();
        if (std::ranges::count(enableList, object.GetName()) > 0)
            object.SetActive(true);
        else if (std::ranges::count(disableList, object.GetName()) > 0)
            object.SetActive(false);
        for (const Transform* child : std::vector(place.GetChildren().begin(), place.GetChildren().end()))
            Switch(*child);
    }
};
DESCRIBE(ChildActivation, Component){.fields = {FIELD(enableList), FIELD(disableList)}};

} // namespace
