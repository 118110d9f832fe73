// AnswersTest.h: for tests of single requests: a server that understands everything, and answers what the test wants.
#pragma once

#include <gtest/gtest.h>

#include "data/Settings.h"
#include "engine/World.h"
#include "server/BootTweaks.h"
#include "server/GameServer.h"
#include "server/ServerDataManager.h"
#include "standin/LoopbackServer.h"
#include "standin/SealedRequest.h"
#include "standin/ServerReply.h"
#include "tests/support/AwaitThat.h"
#include "tests/support/TemporaryFolder.h"

class AnswersTest : public testing::Test
{
protected:
    AnswersTest()
    {
        World::Reset();
        Settings::Load("sample/settings.json");
        Settings::Set("serverAddresses", fmt::format("http://{}/", web.GetHost()));
        GameServer::SelectServer();
        BootTweaks::Deserialize("{}");
    }

    static void AwaitReplies()
    {
        AwaitThat([] { return ServerDataManager::Instance()->RequestsInQueue() == 0; });
    }
    /// What was sent since the last call.
    std::vector<std::string> TakeSent() { return std::exchange(sent, {}); }

    const TemporaryPersistentFolder folder;
    std::string reply = "[]";                   ///< as JSON
    std::map<std::string, std::string> replies; ///< in its place, by the type of the message
    std::vector<std::string> sent;              ///< such as `Type {"s":["a"],"i":null,"u":null}`
    LoopbackServer web{[this](const WebServerRequest& request, LoopbackConnection& connection) {
        const std::string type = GetMessageType(request);
        if (type == "TC2")
            return connection.Write(HttpAnswer("200 OK", Settings::Get("serverProbeAnswer") + "|15778368000"));
        const std::string text = OpenRequest(request).value();
        const std::size_t header = text.find("\"n\":");
        sent.push_back(type + " " + text.substr(0, header - 1) + "}");
        const auto own = replies.find(type);
        connection.Write(HttpAnswer("200 OK", SealReply(own == replies.end() ? reply : own->second)));
    }};
};
