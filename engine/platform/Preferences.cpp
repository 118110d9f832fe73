/*
 * Keeps the values in memory and writes them to a JSON file as a whole. Each change gets a number
 * and, unless one is waiting already, starts a task that saves some seconds later in the
 * background; Save writes at once on the caller's thread. The two may overlap, so Write lets only
 * one at a time through and skips values older than those written. Comparing lastChange with
 * lastSaved tells whether there is anything to save. Load replaces the whole state and so comes
 * before the other calls.
 */
#include "engine/platform/Preferences.h"

#include <mutex>

#include "engine/Files.h"
#include "engine/GlobalState.h"
#include "engine/InBackground.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/World.h"

namespace
{

constexpr double saveDelay = 3;

/// Changes are counted from the start of the program on.
struct State {
    std::filesystem::path file; ///< empty for those that stay in memory
    JsonValue::Members values;
    std::int64_t lastChange = 0;
    std::int64_t lastSaved = 0; ///< the last change that is on the disk
    bool willSave = false;
    bool hasFailed = false; ///< the last save
};
Global<State> state;

/// From two threads: the older values never replace the newer ones.
void Write(const std::filesystem::path& file, const std::string& text, std::int64_t lastChange)
{
    static std::mutex mutex;
    static std::int64_t lastWritten = 0;
    const std::lock_guard lock(mutex);
    // If Save has written change 7 while the background still had change 5 to write, 5 is dropped
    // here.
    if (lastChange <= lastWritten)
        return;
    Files::Replace(file, text);
    // Only set once the file is replaced: if that throws, the same change can be tried again.
    lastWritten = lastChange;
}

/// To be called where the exception is handled.
void NoteFailure()
{
    if (!std::exchange(state->hasFailed, true)) // Or the log would be full of it.
        Log::Exception("Preferences");
}

void NoteSaved(std::int64_t change)
{
    // A background save can finish after a newer Save, and must not turn the number back.
    state->lastSaved = std::max(state->lastSaved, change);
    state->hasFailed = false;
}

Task<> SaveSoon()
{
    co_await RealSeconds{saveDelay};
    // Cleared before the values are copied, so a change that comes during the writing starts a
    // task of its own. Many changes within the delay share one save.
    state->willSave = false;
    const std::int64_t change = state->lastChange;
    if (change <= state->lastSaved)
        co_return;
    try {
        // The text is made before the work is handed over, and the other thread gets copies only,
        // so it never touches the state.
        co_await InBackgroundSoon([file = state->file, text = JsonValue(state->values).ToText(), change] { Write(file, text, change); });
        NoteSaved(change);
    } catch (const std::exception&) {
        NoteFailure();
    }
}

void NoteChange()
{
    // Outlives Load, which sets the state's numbers back to 0. Otherwise new changes would be
    // below lastWritten, and Write would skip them.
    static std::int64_t changes = 0;
    state->lastChange = ++changes;
    if (!state->file.empty() && !std::exchange(state->willSave, true))
        World::StartTask(SaveSoon());
}

template<class T>
const T* Find(std::string_view key)
{
    const JsonValue* value = state->values.TryGet(key);
    // Null both for a missing key and for a value of another kind, so callers give their fallback
    // for either.
    return value ? value->TryGet<T>() : nullptr;
}

void Store(std::string_view key, JsonValue value)
{
    state->values[key] = std::move(value);
    NoteChange();
}

std::filesystem::path SetAside(const std::filesystem::path& file)
{
    std::filesystem::path aside;
    int number = 1;
    // Looks for the first free name, ".damaged1", then ".damaged2", since renaming could replace a
    // file set aside earlier.
    do
        aside = fmt::format("{}.damaged{}", file.string(), number++);
    while (std::filesystem::exists(aside));
    std::filesystem::rename(file, aside);
    return aside;
}

} // namespace

void Preferences::Load(const std::filesystem::path& file)
{
    // Comes first, so that the values are empty and the path is known even if reading fails. Later
    // saves then make a new file under the old name.
    state = State{.file = file};
    try {
        if (const std::optional<std::string> text = Files::Read(file))
            state->values = JsonValue::Parse(*text, file).As<JsonValue::Members>();
    } catch (const std::exception& error) { // The content is damaged, or can't be read at all.
        throw DamagedPreferences(fmt::format("{}. The file is now {}.", error.what(), SetAside(file).string()));
    }
}

void Preferences::Save()
{
    if (state->file.empty() || state->lastChange <= state->lastSaved)
        return;
    try {
        Write(state->file, JsonValue(state->values).ToText(), state->lastChange);
        NoteSaved(state->lastChange);
    } catch (const std::exception&) {
        NoteFailure();
    }
}

bool Preferences::HasSaveFailed()
{
    return state->hasFailed;
}

std::int32_t Preferences::GetInt(std::string_view key, std::int32_t fallback)
{
    const auto* value = Find<std::int64_t>(key);
    // A whole number beyond 32 bits, such as 3000000000, gives the fallback instead of being cut
    // to another number.
    return value && std::in_range<std::int32_t>(*value) ? static_cast<std::int32_t>(*value) : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback)
{
    if (const auto* whole = Find<std::int64_t>(key)) // JSON doesn't tell 1 from 1.0.
        return static_cast<float>(*whole);
    const auto* value = Find<double>(key);
    return value ? static_cast<float>(*value) : fallback;
}

std::string Preferences::GetText(std::string_view key, std::string_view fallback)
{
    const auto* value = Find<std::string>(key);
    return value ? *value : std::string(fallback);
}

void Preferences::SetInt(std::string_view key, std::int32_t value)
{
    Store(key, value);
}

void Preferences::SetFloat(std::string_view key, float value)
{
    Store(key, static_cast<double>(value));
}

void Preferences::SetText(std::string_view key, std::string value)
{
    Store(key, std::move(value));
}

bool Preferences::Has(std::string_view key)
{
    return state->values.contains(key);
}

void Preferences::Delete(std::string_view key)
{
    // Deleting a key that isn't there is no change and causes no save.
    if (state->values.erase(key))
        NoteChange();
}

void Preferences::DeleteAll()
{
    state->values.clear();
    NoteChange();
}
