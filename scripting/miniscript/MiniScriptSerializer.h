// MiniScriptSerializer.h: stored scripts as the JSON text of their files, in which some strings are enciphered.
#pragma once

#include <string>
#include <string_view>

#include "scripting/miniscript/ScriptProgram.h"
#include "scripting/miniscript/ScriptValue.h"

class MiniScriptSerializer
{
public:
    /// Logs the line that can't be read, and throws std::exception.
    static ScriptRoutine DeserializeScript(std::string_view json);

    /// Numbers keep six decimals. A string that begins with "<E>" is enciphered. With debug each line also has texts for people.
    static std::string SerializeScript(const ScriptRoutine& script, bool debug = false);

    /// A character outside ASCII becomes a question mark.
    static std::string EncipherText(std::string_view text);
    /// The plain text of a value that was enciphered in the file. Throws ScriptError for any other.
    static std::string EValStrict(ScriptValue value);
};
