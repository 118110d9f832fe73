// NotingAction.h: a keyword for scripts in tests, which writes down what they tell it.
#pragma once

#include "levelscript/messages/MessagerAction.h"

class NotingAction final : public MessagerAction
{
    REFLECTED_OBJECT(NotingAction)

public:
    /// "Gate:5 " for "NOTE:5" at the object Gate.
    static inline Global<std::string> notes;
    static std::string Take() { return std::exchange(*notes, ""); }

    void Command_Default(std::string_view parameters, SceneObject& /*source*/) override { Note(parameters); }
    void Command_Init(std::string_view parameters, SceneObject& /*source*/) override { Note("init " + std::string(parameters)); }

private:
    void Note(std::string_view text) const { *notes += fmt::format("{}:{} ", GetName(), text); }
};
