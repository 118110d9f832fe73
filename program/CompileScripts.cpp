// Compiles script sources to the files that the game loads.
#include <cstdio>

#include "data/Settings.h"
#include "engine/Files.h"
#include "scripting/miniscript/Interpreter.h"
#include "scripting/miniscript/MiniScriptSerializer.h"
#include "scripting/miniscript/ScriptCompiler.h"

namespace
{

constexpr const char* help = R"(Usage: compile_scripts SETTINGS FOLDER SOURCE...
Writes FOLDER/offers.mini.json for a source offers.mini. SETTINGS has the keys for strings that begin with "<E>".
)";

/// False after a message if the source is wrong.
bool Compile(const std::filesystem::path& source, const std::filesystem::path& folder)
{
    try {
        // If there is nothing to read, value() throws, and the second handler reports it without a
        // line number.
        const auto script = CompileScript(Files::Read(source).value());
        const Interpreter check(*script); // It refuses what the game couldn't load.
        // Comes after the check, so a wrong source leaves the file of an earlier run in place.
        // concat keeps the extension .mini, which replace_extension would drop.
        Files::Replace(folder / source.filename().concat(".json"), MiniScriptSerializer::SerializeScript(*script));
        return true;
    } catch (const ScriptError& error) {
        fmt::print(stderr, "{}:{}: {}\n", source.string(), error.line, error.what());
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}: {}\n", source.string(), error.what());
    }
    return false;
}

} // namespace

int main(int argumentCount, char** arguments)
{
    if (argumentCount < 4) {
        std::fputs(help, stderr);
        return 2;
    }
    try {
        // Before the first source, as the keys for its strings come from here.
        Settings::Load(arguments[1]);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
    bool isWell = true;
    // With &= each source is compiled even after one has failed, so a single run tells the
    // mistakes of all.
    for (int i = 3; i < argumentCount; ++i)
        isWell &= Compile(arguments[i], arguments[2]);
    return isWell ? 0 : 1;
}
