#include "frontend/chat/TellCartel.h"

#include "engine/World.h"
#include "frontend/chat/ChatRooms.h"
#include "server/RequestHandle.h"
#include "ui/framework/lookup/UIHelper.h"

Task<Outcome> TellCartel(std::vector<std::string> texts, std::chrono::minutes visible)
{
    CardMessage::Texts written;
    std::ranges::transform(texts, std::back_inserter(written), &MetaUTF8String::Encode);
    const UIHelper::ServerWaitScope wait(-1);
    const auto request = SendRequest(
        "CartelChatPut2",
        {.s = std::move(written), .i = CardMessage::Numbers{0, static_cast<std::int32_t>(visible.count())}, .u = CardMessage::Ids()});
    co_await request;
    const Outcome outcome = request->Acknowledge();
    ChatRooms& rooms = *ChatRooms::Instance();
    if (outcome == Outcome::Done)
        World::StartTask(rooms.Refresh(rooms.CartelRoom()));
    co_return outcome;
}
