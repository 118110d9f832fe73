// UIControlStateModifier.h: other looks for a pressed control, or for one that has the focus.
#pragma once

#include "ui/framework/controls/UIControl.h"
#include "ui/framework/root/UIRoot.h"

/// Sets properties of the element on its object whenever the control there, or the nearest above, gets another state. What no entry
/// sets for the new state stays as it is.
class UIControlStateModifier final : public Component
{
    REFLECTED_OBJECT(UIControlStateModifier)

public:
    /// A value for a property, in the field of its type.
    struct ModifierValue {
        REFLECTED(ModifierValue)

        enum class ValueType : std::int32_t {
            Type_Invalid,
            Type_Bool,
            Type_Colour,
            Type_Enum,
            Type_Float,
            Type_Int,
            Type_Object,
            Type_Quaternion,
            Type_String,
            Type_Vector2,
            Type_Vector3,
            Type_Vector4
        };
        ValueType type = ValueType::Type_Invalid;
        // In the order of the types.
        bool boolValue = false;
        Color colourValue;
        std::int32_t enumValue = 0;
        float floatValue = 0;
        std::int32_t intValue = 0;
        Ref<Object> objectValue;
        Quaternion quaternionValue;
        std::string stringValue;
        Vector2 vector2Value;
        Vector3 vector3Value;
        Vector4 vector4Value;

        std::string objectType; ///< the class that the property of an objectValue takes

        ModifierValue() = default;
        /// What the element has now. Stays invalid if there is no such property, or none of these types.
        ModifierValue(std::string_view property, UIElement& target);

        /// Ignores properties that the element doesn't have. Throws std::invalid_argument for a value that one of them can't take.
        void Apply(std::string_view propertyName, UIElement& target) const;
    };

    struct ModifierInfo {
        REFLECTED(ModifierInfo)

        UIControl::StateType state = UIControl::StateType::Normal;
        std::string propertyName;
        ModifierValue propertyValue;

        /// Whether both are for the same.
        bool operator==(const ModifierInfo& other) const { return state == other.state && propertyName == other.propertyName; }
        void Apply(UIElement& target) const { propertyValue.Apply(propertyName, target); }
    };

    /// Of several for the same property the last one counts.
    std::vector<ModifierInfo> modifiers;

    UIControl* GetControl() const { return control; }
    UIControl* FindControl() const { return GetSceneObject().GetComponentInParent<UIControl>(true); }
    void Apply(UIControl::StateType state);

    /// The roots draw the new look in the same frame.
    static constexpr int frameOrder = UIRoot::frameOrder - 1;
    void WhenStarted() override;
    void EachFrameLate() override;

private:
    Ref<UIControl> control;
    Ref<UIElement> element;
    std::optional<UIControl::StateType> previousState;
};
