// ScriptCompiler.h: makes the stored form of a script from its source text.
#pragma once

#include <memory>
#include <string_view>

#include "scripting/miniscript/ScriptProgram.h"

/// Throws ScriptError with the line of the mistake.
std::shared_ptr<const ScriptRoutine> CompileScript(std::string_view source);
