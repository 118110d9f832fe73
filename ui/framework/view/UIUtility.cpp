#include "ui/framework/view/UIUtility.h"

#include "ui/framework/root/UIManager.h"

int UIUtility::AdjustForDefinition(int value)
{
    return int(value * UIManager::GetDefinitionScalar());
}

float UIUtility::AdjustForDefinition(float value)
{
    return value * UIManager::GetDefinitionScalar();
}

Size UIUtility::AdjustForDefinition(Size value)
{
    return value * UIManager::GetDefinitionScalar();
}

Vector4 UIUtility::AdjustForDefinition(Vector4 value)
{
    return value * UIManager::GetDefinitionScalar();
}

RectOffset UIUtility::AdjustForDefinition(const RectOffset& value)
{
    const auto scaled = [](int side) { return int(std::nearbyint(side * UIManager::GetDefinitionScalar())); };
    return {scaled(value.left), scaled(value.right), scaled(value.top), scaled(value.bottom)};
}
