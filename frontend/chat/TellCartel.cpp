/*
 * Sends the texts in one request, during which the player waits, and has the cartel's room
 * reloaded if that worked.
 */
#include "frontend/chat/TellCartel.h"

#include "engine/World.h"
#include "frontend/chat/ChatRooms.h"
#include "server/RequestHandle.h"
#include "ui/framework/lookup/UIHelper.h"

Task<Outcome> TellCartel(std::vector<std::string> texts, std::chrono::minutes visible)
{
    // A time of two hours arrives as 120 minutes, so the numbers are {0, 120}.
    CardMessage message{
        .s = CardMessage::Texts(), .i = CardMessage::Numbers{0, static_cast<std::int32_t>(visible.count())}, .u = CardMessage::Ids()};
    std::ranges::transform(texts, std::back_inserter(*message.s), &MetaUTF8String::Encode);
    const UIHelper::ServerWaitScope wait(-1);
    const Outcome outcome = (co_await Replied(SendRequest("CartelChatPut2", std::move(message)))).outcome;
    ChatRooms& rooms = *ChatRooms::Instance();
    // Not awaited, so the caller has the outcome before the room is reloaded.
    if (outcome == Outcome::Done)
        World::StartTask(rooms.Refresh(rooms.CartelRoom()));
    co_return outcome;
}
