/*
 * Keeps the server's list of file hashes, checks the device's copies against it and fetches copies
 * that are missing. RequestRawDataFileHashes fills serverHashes, which TestDataFileHash and
 * FetchMissing read; while it's empty, no copy passes the test and nothing is fetched.
 */
#include "server/ServerFileList.h"

#include "data/Base85.h"
#include "engine/InBackground.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "server/DataFileCache.h"
#include "server/ServerDataManager.h"

namespace
{

/// Pairs of a name and the packed file in Base85. Whoever reads the copy finds out whether it's damaged.
void SaveCopies(const CardMessage::Texts& sent, const DataFileCache& cache)
{
    // An odd text at the end has no partner and is skipped. A file that can't be decoded or saved
    // doesn't stop the others.
    for (std::size_t i = 0; i + 1 < sent.size(); i += 2) {
        try {
            if (const std::optional<std::string> packed = Base85V2::Decode(sent[i + 1]))
                cache.SaveDataFile(sent[i], *packed);
        } catch (const std::exception&) {
            Log::Exception("[SDATA] " + sent[i]);
        }
    }
}

} // namespace

std::shared_ptr<RequestHandle> ServerFileList::RequestRawDataFileHashes()
{
    knownPacks->clear();
    // Three texts for each file: name, packed hash, raw hash. So 6 texts are two files, and 7 are
    // an error. The list is built aside and replaces the old one only when it's complete.
    const auto read = [](const JsonValue& line) {
        const auto texts = line.As<CardMessageResponseGeneric>().s;
        Map<std::string, DataFileHashes> hashes;
        if (texts.size() % 3 != 0)
            throw JsonError("The list of data files is cut off.");
        for (std::size_t i = 0; i < texts.size(); i += 3)
            if (!hashes.try_emplace(texts[i], DataFileHashes{.packed = texts[i + 1], .raw = texts[i + 2]}).second)
                throw JsonError(fmt::format("The list of data files has {} twice.", texts[i]));
        *serverHashes = std::move(hashes);
    };
    return SendRequest("DFHR", {}, {}, {.line = Bind(read)});
}

bool ServerFileList::TestDataFileHash(std::string_view name, const DataFileHashes& copy)
{
    // Only the raw hashes count, so a copy that is merely packed differently still passes.
    const DataFileHashes* hashes = serverHashes->TryGet(name);
    return hashes && hashes->raw == copy.raw;
}

std::shared_ptr<RequestHandleOf<CardMessageResponseGeneric>> ServerFileList::RequestDataFilesCheck(CardMessage::Texts files)
{
    const std::string type = "DataFilesCheck";
    auto handle = std::make_shared<RequestHandleOf<CardMessageResponseGeneric>>(type);
    // Holding the handle keeps it alive until the line has come.
    const auto read = [handle](const JsonValue& line) { handle->returnParam = line.As<CardMessageResponseGeneric>(); };
    ServerDataManager::Instance()->AddMessageQuick(type, {.s = std::move(files)}, handle->ServerResponseDelegate(), Bind(read));
    return handle;
}

Task<> ServerFileList::FetchMissing(std::vector<std::string> files)
{
    const DataFileCache cache;
    CardMessage::Texts asked;
    // Files that aren't on the server's list are left out. The empty hash tells the server that
    // there is no copy.
    for (const std::string& file : files)
        if (serverHashes->TryGet(file) && !cache.DataFileExists(file))
            asked.insert(asked.end(), {file, ""});
    if (asked.empty())
        co_return;
    const auto check = RequestDataFilesCheck(std::move(asked));
    co_await check;
    // Decoding and writing happen in the background, with the texts moved and the cache copied
    // into the task. After a failure nothing is saved.
    if (check->Acknowledge() == Outcome::Done)
        co_await InBackground([sent = std::move(check->returnParam.s), cache] { SaveCopies(sent, cache); });
}
