always_optimise(
    scripting/miniscript/Interpreter.cpp
    scripting/miniscript/ScriptObjects.cpp
    scripting/miniscript/ScriptOperations.cpp)
