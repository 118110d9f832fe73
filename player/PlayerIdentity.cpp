#include "player/PlayerIdentity.h"

#include <openssl/rand.h>

#include "core/Hashes.h"
#include "data/Base85.h"
#include "data/Cipher.h"
#include "data/ZubKeyChain.h"
#include "engine/Files.h"
#include "engine/GlobalState.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Task.h"
#include "player/UnsavedIdentity.h"

namespace
{

Global<std::optional<PlayerIdentity>> unsaved;

constexpr std::size_t keySize = 32;
constexpr std::size_t vectorSize = 16;
constexpr std::size_t hashSize = 32;
const std::string keyEntry = "PlayerIdentity";

std::filesystem::path RecordPath()
{
    return Files::persistentFolder / "Tav_ExternalProduction1_UID.json";
}

std::filesystem::path BackupPath()
{
    return RecordPath() += ".bak";
}

std::string MakeRandomBytes(std::size_t size)
{
    std::string bytes(size, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), static_cast<int>(size)) != 1)
        throw std::runtime_error("There are no random numbers for a key.");
    return bytes;
}

/// Nothing if there is none yet.
std::optional<std::string> FindKey()
{
    std::optional<std::string> key = Base85V2::Decode(ZubKeyChain::ReadString(keyEntry, ""));
    return key && key->size() == keySize ? key : std::nullopt;
}

std::string MakeKey()
{
    std::string key = MakeRandomBytes(keySize);
    ZubKeyChain::WriteString(keyEntry, Base85V2::Encode(key));
    return key;
}

std::optional<PlayerIdentity> ReadJson(std::string_view text)
{
    try {
        auto identity = FromJson<PlayerIdentity>(text);
        if (identity.profileID.Valid() && identity.profileSecret.Valid())
            return identity;
    } catch (const JsonError&) { // Whose message may hold a part of the secret.
    }
    return std::nullopt;
}

/// A record is the cipher's vector, then the encrypted text: the JSON, and before it its MD5 digits, which show any damage.
std::string Encrypt(const PlayerIdentity& identity)
{
    const std::string text = ToJson(identity);
    const std::optional<std::string> key = FindKey();
    const CipherKey cipher{key ? *key : MakeKey(), MakeRandomBytes(vectorSize)};
    return cipher.vector + EncryptAes(MD5Digits(text) + text, cipher);
}

std::optional<PlayerIdentity> Decrypt(std::string_view record)
{
    const std::optional<std::string> key = FindKey();
    if (!key || record.size() <= vectorSize)
        return std::nullopt;
    const std::optional<std::string> text = DecryptAes(record.substr(vectorSize), {*key, std::string(record.substr(0, vectorSize))});
    if (!text || text->size() < hashSize || MD5Digits(text->substr(hashSize)) != text->substr(0, hashSize))
        return std::nullopt;
    return ReadJson(text->substr(hashSize));
}

} // namespace

std::optional<PlayerIdentity> PlayerIdentity::LoadUID()
{
    if (*unsaved)
        return *unsaved;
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
    const std::string record = Encrypt(*this);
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
    while (std::filesystem::exists(RecordPath() += ending) || std::filesystem::exists(BackupPath() += ending))
        ending += ".old";
    bool wasThere = unsaved->has_value();
    unsaved->reset();
    for (const std::filesystem::path& path : {RecordPath(), BackupPath()}) {
        std::error_code error;
        std::filesystem::rename(path, std::filesystem::path(path) += ending, error);
        if (error && error != std::errc::no_such_file_or_directory) {
            Log::Error(fmt::format("{} can't be put aside: {}", path.string(), error.message()));
            return false;
        }
        wasThere |= !error;
    }
    return wasThere;
}

#include "player/PlayerIdentity.described.h"
