// MiniScriptManager.h: runs the scripts among the game's data files.
#pragma once

#include "core/Singletons.h"
#include "engine/Map.h"
#include "scripting/miniscript/Intrinsic.h"

using ScriptGlobals = Map<std::string, ScriptScalar>;

class MiniScriptManager : public MonoSingletonAuto<MiniScriptManager>
{
    REFLECTED_OBJECT(MiniScriptManager)

public:
    // For people who write scripts.
    static inline Global<bool> useLocalMiniScripts = false;         ///< compiles the sources of the package
    static inline Global<bool> useLocalCompiledMiniScripts = false; ///< reads the files of the package, whoever provides the others

    /// Which of the game's data files has the script.
    static std::string GetDataFile(std::string_view scriptPath);

    /// Null if there is no such script, or if its file is malformed, which is logged. With useCache it gives the interpreter that was
    /// loaded last for this path, if there is one.
    Task<std::shared_ptr<Interpreter>> LoadMiniScriptAsync(std::string scriptPath, bool useCache = false);
    /// Loads the script anew and runs it to its end. A script that isn't there counts as one that does nothing.
    Task<> RunMiniScriptAsync(std::string path, ScriptGlobals globals = {}, Callback<void()> onComplete = {});

    /// Sets the global variables and runs the script to its end, a hundredth of a second in each frame at most. One that had ended
    /// begins again; one that another task still runs goes on, for both. It ends when all its tasks are stopped. Null does nothing. The
    /// task fails with what a function of the game throws.
    static Task<> ExecuteAsync(std::shared_ptr<Interpreter> interpreter, ScriptGlobals globals = {});
    /// Runs the script in a single call, up to the first wait.
    static void Execute(Interpreter& interpreter, const ScriptGlobals& globals = {});

private:
    Map<std::string, std::shared_ptr<Interpreter>> loadedScriptMap;
};
