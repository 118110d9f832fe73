// GameObjectSettingsActivator.h: an object of a scene that is only there while the player has chosen an option.
//
//     {"name": "Splashes", "components": {"GameObjectSettingsActivator": {"settingsID": "ShowBlood", "settingsValue": "True"}}}
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/Singletons.h"

/// It follows the option from the moment on in which its object is first active. If it can't be compared, the object is there.
class GameObjectSettingsActivator final : public Component
{
    REFLECTED_OBJECT(GameObjectSettingsActivator)

public:
    enum class EvalOperator { GreaterThan, LessThan, Equals };

    std::string settingsID;                               ///< of SettingsManager, such as "ControlSpacing"
    EvalOperator settingsOperator = EvalOperator::Equals; ///< whether the option is that, against the value. What is on or off only equals
    std::string settingsValue;                            ///< "True", "False" or a number

    void WhenStarted() override;
    void UpdateActiveState() const;

private:
    const reflect::Property* option = nullptr;
    std::optional<double> value; ///< true is 1. Nothing if there is nothing to compare
};

/// Calls them in each frame: an object that is switched off gets no calls of its own.
class GameObjectActivatorManager final : public MonoSingletonAuto<GameObjectActivatorManager>
{
    REFLECTED_OBJECT(GameObjectActivatorManager)

public:
    void AddObject(const GameObjectSettingsActivator& object) { objects.emplace_back(&object); }

    void EachFrame() override;

private:
    std::vector<Ref<const GameObjectSettingsActivator>> objects;
};
