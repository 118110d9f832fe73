/*
 * Keeps the player's identity as sealed JSON in two files, with a copy in memory for as long as
 * they can't be written. LoadUID asks that copy first, then the main file, then the backup.
 * UnsavedIdentity::Keep fills the copy and tries to save it at once, and Save can be called again
 * after a failure. DeleteUIDFile drops the copy and renames both files.
 */
#include "player/PlayerIdentity.h"

#include "data/SealedText.h"
#include "engine/Files.h"
#include "engine/GlobalState.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Task.h"
#include "player/UnsavedIdentity.h"

namespace
{

Global<std::optional<PlayerIdentity>> unsaved;

// Sealing and opening must name the same entry, so both take it from here.
const std::string keyEntry = "PlayerIdentity";

std::filesystem::path RecordPath()
{
    return Files::persistentFolder / "Tav_ExternalProduction1_UID.json";
}

std::filesystem::path BackupPath()
{
    return RecordPath() += ".bak";
}

std::optional<PlayerIdentity> ReadJson(std::string_view text)
{
    try {
        auto identity = FromJson<PlayerIdentity>(text);
        // An identity with only one valid half counts as damaged.
        if (identity.profileID.Valid() && identity.profileSecret.Valid())
            return identity;
    } catch (const JsonError&) { // Whose message may hold a part of the secret.
    }
    return std::nullopt;
}

std::optional<PlayerIdentity> Decrypt(std::string_view record)
{
    const std::optional<std::string> text = OpenSealedText(record, keyEntry);
    return text ? ReadJson(*text) : std::nullopt;
}

} // namespace

std::optional<PlayerIdentity> PlayerIdentity::LoadUID()
{
    if (*unsaved)
        return *unsaved;
    // Stays true only if both files are absent. A file that is there but can't be read or
    // understood clears it, and the end then throws instead of reporting a new player.
    bool isNew = true;
    for (const std::filesystem::path& path : {RecordPath(), BackupPath()}) {
        try {
            const std::optional<std::string> record = Files::Read(path);
            if (!record)
                continue;
            isNew = false;
            const std::optional<PlayerIdentity> plain = ReadJson(*record); // As earlier versions wrote it.
            const std::optional<PlayerIdentity> identity = plain ? plain : Decrypt(*record);
            if (!identity) {
                Log::Error(fmt::format("The player's identity in {} is damaged.", path.string()));
                continue;
            }
            // Saving writes both files anew, which seals a plain record and restores a main file
            // that was missing or damaged.
            if (plain || path == BackupPath()) {
                try {
                    identity->SaveUID();
                } catch (const std::exception&) {
                    Log::Exception("PlayerIdentity"); // What was read is still there.
                }
            }
            return identity;
        } catch (const std::exception&) {
            Log::Exception("PlayerIdentity");
            isNew = false;
        }
    }
    if (!isNew)
        throw std::runtime_error("The player's identity can't be read.");
    return std::nullopt;
}

void PlayerIdentity::SaveUID() const
{
    // Sealed before either file is touched, so a failure here leaves both as they were.
    const std::string record = SealText(ToJson(*this), keyEntry);
    Files::Replace(RecordPath(), record);
    Files::Replace(BackupPath(), record);
}

void UnsavedIdentity::Keep(const PlayerIdentity& identity)
{
    unsaved = identity;
    Save();
}

Outcome UnsavedIdentity::Save()
{
    try {
        if (*unsaved)
            (*unsaved)->SaveUID();
        // Reached only if SaveUID didn't throw. After a failure the copy stays, for LoadUID and
        // the next try.
        unsaved->reset();
        return Outcome::Done;
    } catch (const std::exception&) {
        Log::Exception("PlayerIdentity");
        return Outcome::Failed;
    }
}

bool PlayerIdentity::DeleteUIDFile()
{
    std::string ending = ".old";
    // Both files get the same ending, and neither may replace one put aside before: if either name
    // with .old is taken, both get .old.old.
    while (std::filesystem::exists(RecordPath() += ending) || std::filesystem::exists(BackupPath() += ending))
        ending += ".old";
    bool wasThere = unsaved->has_value();
    unsaved->reset();
    for (const std::filesystem::path& path : {RecordPath(), BackupPath()}) {
        std::error_code error;
        std::filesystem::rename(path, std::filesystem::path(path) += ending, error);
        // A file that isn't there is no failure. If only the backup exists, it is renamed and the
        // result is true.
        if (error && error != std::errc::no_such_file_or_directory) {
            Log::Error(fmt::format("{} can't be put aside: {}", path.string(), error.message()));
            return false;
        }
        wasThere |= !error;
    }
    return wasThere;
}

#include "player/PlayerIdentity.described.h"
