// The data files, and which of them a client still needs.
#include "core/Hashes.h"
#include "data/Base85.h"
#include "server/DataFile.h"
#include "standin/DataFolder.h"
#include "standin/MessageRegistration.h"
#include "standin/StandIn.h"

namespace
{

/// Of each file the name, the digest of its packed form, and that of the file itself.
const MessageRegistration listFiles(
    "DFHR",
    [](ServerMessage& message) {
        const DataFolder folder = message.server.GetData();
        CardMessage::Texts texts;
        for (const std::string& name : folder.GetNames()) {
            const std::string content = message.server.ReadDataFile(folder, name).value();
            texts.insert(texts.end(), {name, MD5Digits(PackDataFile(content)), MD5Digits(content)});
        }
        message.Reply(std::move(texts));
    },
    MessageRegistration::Sender::Anybody);

/// The client names files, each with the digest of the packed copy that it has, or "". It gets those that are others here.
const MessageRegistration sendFiles(
    "DataFilesCheck",
    [](ServerMessage& message) {
        const DataFolder folder = message.server.GetData();
        CardMessage::Texts texts;
        for (std::size_t k = 0; k + 1 < message.s.size(); k += 2) {
            const std::optional<std::string> content = message.server.ReadDataFile(folder, message.s[k]);
            const std::string packed = content ? PackDataFile(*content) : "";
            if (content && MD5Digits(packed) != message.s[k + 1])
                texts.insert(texts.end(), {message.s[k], Base85V2::Encode(packed)});
        }
        message.Reply(std::move(texts));
    },
    MessageRegistration::Sender::Anybody);

} // namespace
