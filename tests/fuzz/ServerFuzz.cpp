#include "data/Settings.h"
#include "engine/Json.h"
#include "server/CardMessage.h"
#include "server/LiveTweakItem.h"
#include "server/MetaProfiles.h"
#include "server/MetaResponse.h"
#include "standin/LoopbackServer.h"
#include "standin/SealedRequest.h"
#include "standin/ServerReply.h"
#include "tests/fuzz/Fuzz.h"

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
            read([&] {
                const MetaCard card = ReadRecord<MetaCard>(line).Unwrap();
                card.ProductionValue(10, 100);
                card.TimeTillUpgrade();
            });
        }
    });
}
