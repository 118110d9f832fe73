#include "scripting/miniscript/MiniScriptManager.h"

#include "data/DataFileManager.h"
#include "data/PackageFileProvider.h"
#include "engine/Files.h"
#include "scripting/miniscript/Interpreter.h"
#include "scripting/miniscript/MiniScriptSerializer.h"
#include "scripting/miniscript/ScriptCompiler.h"

namespace
{

constexpr double SecondsInFrame = 0.01;

/// Null if there is none.
Task<std::shared_ptr<const ScriptRoutine>> ReadScript(std::string path)
{
    if (MiniScriptManager::useLocalMiniScripts) {
        const auto source = Files::Read(Files::packageFolder / "scripts" / path);
        co_return source ? CompileScript(*source) : nullptr;
    }
    const auto provider = MiniScriptManager::useLocalCompiledMiniScripts ? PackageFileProvider::Create(path)
                                                                         : DataFileManager::Instance()->CreateDataFileProvider(path);
    const auto text = std::make_shared<std::string>(); // It may arrive when this task was stopped.
    provider->RequestDataFile(MiniScriptManager::GetDataFile(path), Bind([text](std::string content) { *text = std::move(content); }));
    const bool hasFailed = co_await provider->FinalizeAsync();
    if (hasFailed || text->empty())
        co_return nullptr;
    co_return std::make_shared<const ScriptRoutine>(MiniScriptSerializer::DeserializeScript(*text));
}

/// Stands for a task that runs a script. If the task is stopped, and no other runs the script, that ends, too.
class RunningScript
{
public:
    explicit RunningScript(std::shared_ptr<Interpreter> running) : interpreter(std::move(running)) { ++interpreter->tasks; }
    ~RunningScript()
    {
        if (--interpreter->tasks == 0)
            interpreter->Stop();
    }
    RunningScript(const RunningScript&) = delete;

private:
    const std::shared_ptr<Interpreter> interpreter;
};

void Prepare(Interpreter& interpreter, const ScriptGlobals& globals)
{
    if (!interpreter.IsRunning())
        interpreter.Restart();
    for (const auto& [name, value] : globals)
        interpreter.SetGlobal(name, value);
}

} // namespace

std::string MiniScriptManager::GetDataFile(std::string_view scriptPath)
{
    return fmt::format("Common/Script/0/{}.json", scriptPath);
}

Task<std::shared_ptr<Interpreter>> MiniScriptManager::LoadMiniScriptAsync(std::string scriptPath, bool useCache)
{
    if (const auto* loaded = useCache ? loadedScriptMap.TryGet(scriptPath) : nullptr)
        co_return *loaded;
    const Ref<MiniScriptManager> self = this;
    std::shared_ptr<Interpreter> interpreter;
    try {
        const auto script = co_await ReadScript(scriptPath);
        if (!script)
            co_return nullptr;
        interpreter = std::make_shared<Interpreter>(*script);
    } catch (const std::exception& error) { // One bad file on the server must not keep all players out.
        const auto* const fault = dynamic_cast<const ScriptError*>(&error);
        Log::Error(fmt::format("[MINI] {}: {}{}", scriptPath, error.what(), fault ? fmt::format(" (line {})", fault->line) : ""));
        co_return nullptr;
    }
    interpreter->errorOutput = Bind([scriptPath](const std::string& text) { Log::Error(fmt::format("[MINI] {}: {}", scriptPath, text)); });
    if (self)
        loadedScriptMap[scriptPath] = interpreter;
    co_return interpreter;
}

Task<> MiniScriptManager::RunMiniScriptAsync(std::string path, ScriptGlobals globals, Callback<void()> onComplete)
{
    co_await ExecuteAsync(co_await LoadMiniScriptAsync(std::move(path)), std::move(globals));
    if (onComplete)
        onComplete();
}

Task<> MiniScriptManager::ExecuteAsync(std::shared_ptr<Interpreter> interpreter, ScriptGlobals globals)
{
    if (!interpreter)
        co_return;
    Prepare(*interpreter, globals);
    const RunningScript running(interpreter);
    while (interpreter->IsRunning()) {
        interpreter->RunUntilDone(SecondsInFrame);
        co_await EndOfFrame{};
    }
}

void MiniScriptManager::Execute(Interpreter& interpreter, const ScriptGlobals& globals)
{
    Prepare(interpreter, globals);
    interpreter.RunUntilDone();
}

#include "scripting/miniscript/MiniScriptManager.described.h"
