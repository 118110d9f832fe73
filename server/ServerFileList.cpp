#include "server/ServerFileList.h"

#include "engine/Json.h"
#include "server/ServerDataManager.h"

std::shared_ptr<RequestHandle> ServerFileList::RequestRawDataFileHashes()
{
    knownPacks->clear();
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
    const DataFileHashes* hashes = serverHashes->TryGet(name);
    return hashes && hashes->raw == copy.raw;
}

std::shared_ptr<RequestHandleOf<CardMessageResponseGeneric>> ServerFileList::RequestDataFilesCheck(CardMessage::Texts files)
{
    const std::string type = "DataFilesCheck";
    auto handle = std::make_shared<RequestHandleOf<CardMessageResponseGeneric>>(type);
    const auto read = [handle](const JsonValue& line) { handle->returnParam = line.As<CardMessageResponseGeneric>(); };
    ServerDataManager::Instance()->AddMessageQuick(type, {.s = std::move(files)}, handle->ServerResponseDelegate(), Bind(read));
    return handle;
}
