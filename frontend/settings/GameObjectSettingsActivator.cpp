/*
 * Shows or hides scene objects by comparing a settings property with a value from the scene data.
 * WhenStarted looks the property up once, turns the text into a number to suit the property's kind
 * and registers the component. From then on the manager has it compare the current setting in each
 * frame and switch its object.
 */
#include "frontend/settings/GameObjectSettingsActivator.h"

#include "core/StringHelper.h"
#include "engine/NumberText.h"
#include "platform/SettingsManager.h"

namespace
{

// Parses as the option's own type before widening, so that equality can hold: 0.1 read as a float
// equals a float option of 0.1, while 0.1 read as a double wouldn't.
template<class T>
std::optional<double> ToNumber(std::string_view text)
{
    const std::optional<T> number = FromText<T>(text);
    return number ? std::optional<double>(*number) : std::nullopt;
}

} // namespace

void GameObjectSettingsActivator::WhenStarted()
{
    option = reflect::TypeOf<SettingsManager>()->FindProperty(settingsID);
    const std::string_view text = StringHelper::Trim(settingsValue);
    if (!option)
        value = {};
    else if (option->type->kind == reflect::Kind::Integer)
        value = ToNumber<std::int32_t>(text);
    else if (option->type->kind == reflect::Kind::Float)
        value = ToNumber<float>(text);
    else if (option->type->kind == reflect::Kind::Bool && settingsOperator == EvalOperator::Equals)
        value = StringHelper::EqualsIgnoreCase(text, "True")    ? std::optional<double>(1)
                : StringHelper::EqualsIgnoreCase(text, "False") ? std::optional<double>(0)
                                                                : std::nullopt;
    // One without a usable value is added too, and UpdateActiveState then keeps its object on.
    GameObjectActivatorManager::Instance()->AddObject(*this);
}

void GameObjectSettingsActivator::UpdateActiveState() const
{
    bool isShown = true;
    if (value) {
        const double chosen = reflect::Convert(option->get(SettingsManager::Instance(), nullptr), *reflect::TypeOf<double>()).As<double>();
        isShown = settingsOperator == EvalOperator::GreaterThan ? chosen > *value
                  : settingsOperator == EvalOperator::LessThan  ? chosen < *value
                                                                : chosen == *value;
    }
    // Touches the object on a change alone, not in each frame.
    if (GetSceneObject().IsActiveSelf() != isShown)
        GetSceneObject().SetActive(isShown);
}

void GameObjectActivatorManager::EachFrame()
{
    std::erase_if(objects, [](const auto& each) { return !each; });
    for (std::size_t i = 0; i < objects.size(); ++i) // Objects that become active may add some.
        if (objects[i])
            objects[i]->UpdateActiveState();
}

#include "frontend/settings/GameObjectSettingsActivator.described.h"
