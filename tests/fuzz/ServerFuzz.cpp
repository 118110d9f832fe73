#include <zstd.h>

#include "data/LittleEndian.h"
#include "data/Settings.h"
#include "data/ZubJson.h"
#include "engine/Json.h"
#include "engine/World.h"
#include "player/MaintenanceSchedule.h"
#include "player/MetaProfiles.h"
#include "player/PlayerIdentity.h"
#include "player/ProfileManager.h"
#include "server/CardMessage.h"
#include "server/DataPack.h"
#include "server/MetaResponse.h"
#include "standin/LoopbackServer.h"
#include "standin/SealedRequest.h"
#include "standin/ServerReply.h"
#include "tests/fuzz/Fuzz.h"
#include "tests/support/TemporaryFolder.h"
#include "tuning/LiveTweakItem.h"
#include "tuning/MetaConsts.h"
#include "tuning/MetaHotConsts.h"

FUZZ(LiveTweak)
{
    try {
        const LiveTweakItem tweak(FromJson<SSLiveTweakInfo>(input));
        if (tweak.GetIsActive() && !tweak.GetIsScheduled())
            std::abort();
    } catch (const JsonError&) {
    } catch (const std::invalid_argument&) {
    }
}

/// The input is first a pack, then an archive in one.
FUZZ(DataPack)
{
    std::string pack(4 + ZSTD_compressBound(input.size()), '\0');
    WriteUint32(pack.data(), static_cast<std::uint32_t>(input.size()));
    pack.resize(4 + ZSTD_compress(pack.data() + 4, pack.size() - 4, input.data(), input.size(), 1));
    for (const std::string_view bytes : {input, std::string_view(pack)}) {
        try {
            ReadDataPack(bytes);
        } catch (const std::runtime_error&) {
        }
    }
}

/// The input is the file in which the identity is kept.
FUZZ(PlayerIdentity)
{
    static const TemporaryPersistentFolder folder;
    static const bool hasKey = (PlayerIdentity{MetaID("me"), MetaID("secret")}.SaveUID(), PlayerIdentity::DeleteUIDFile());
    if (!hasKey)
        std::abort();
    Files::ReplaceInCache(folder.path / "Tav_ExternalProduction1_UID.json", input);
    try {
        if (!PlayerIdentity::LoadUID())
            std::abort(); // Only a missing file is a new player.
        std::filesystem::remove(folder.path / "Tav_ExternalProduction1_UID.json.bak");
    } catch (const std::runtime_error&) {
    }
}

/// The input is the address or the body of a request to the stand-in server.
FUZZ(SealedRequest)
{
    static const bool hasKeys = (Settings::Load("sample/settings.json"), true);
    const std::string text(hasKeys ? input : "");
    GetMessageType({.line = text});
    OpenRequest({.line = text});
    OpenRequest({.line = "POST /A/", .headers = {{"content-type", "multipart/form-data; boundary=x"}}, .body = text});
    AnswerWithFile({.headers = {{"range", text}}}, "content");
}

/// The input is the text of a reply.
FUZZ(ServerReply)
{
    static const bool hasKeys = (Settings::Load("sample/settings.json"), true);
    ProfileManager& player = *ProfileManager::Instance();
    player.BootReset();
    const auto read = [](auto reader) {
        try {
            reader();
        } catch (const std::exception&) { // The queue catches them, too.
        }
    };
    read([&] {
        for (const JsonValue& line : MetaResponse(SealReply(hasKeys ? input : "")).data) {
            read([&] { line["Str"].As<MetaUTF8String>(); });
            read([&] { line.As<CardMessageResponseGeneric>(); });
            read([&] { ReadRecord<MetaProfilePeek>(line).UnpackCards(); });
            read([&] { player.HandleMessages(line); });
        }
    });
    World::Frame(0); // In which upgrades end.
    for (const SharedCard& card : player.GetCards()) {
        card->ProductionValue(10, 100);
        if (player.FindCard(card->iID) != card || !player.HasCard(card->fID))
            std::abort();
    }
    player.EvaluateExpression("RegionALL_Total + commodityCash");
    player.DeltaCards();
}

/// The input is the file of the server's constants, and that of those which can change at any time.
FUZZ(Constants)
{
    try {
        MetaHotConstsManager::UpdateData(input);
        MetaConstsManager::metaConsts = ZubJson::ToObject<MetaConsts>(input, ZubJson::JsonLib::MapperJson);
    } catch (const JsonError&) {
        return;
    }
    MetaConstsManager::ConcreteABTests();
    MaintenanceSchedule::InServerMaintenanceNotifyPeriod();
    for (const std::int64_t value : {-1, 0, 100, 1'000'000'000}) {
        MetaConstsManager::TimeToHard(std::chrono::seconds(value));
        MetaConstsManager::CashToHard(value);
    }
    MetaHotConstsManager::metaConsts->testVar1.ToString();
}
