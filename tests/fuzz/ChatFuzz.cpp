#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "frontend/chat/XUIChatMessage.h"
#include "tests/fuzz/Fuzz.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"

namespace
{

/// The same one shows message after message, as in a chat.
XUIChatMessage& MakeRow()
{
    Files::packageFolder = "sample";
    TextManager::Load({{"TX_CHATMESSAGE_Player", "<RawText:0>"},
                       {"TX_CARTELMESSAGE_JoinRequest_Message", "asks: <RawText:0>"},
                       {"TX_Tags", "<Tag:0><Tag:0><Tag:1><Tag:1> <RawText:0><RawText:2>"},
                       {"TX_Gifts", "<T:Pos><Mission:0><TCol:FFB300><TroopDonations:1>gives "},
                       {"TX_CTITLE_gun", "Gun"}},
                      "en");
    UIManager::Create();
    auto& list = UIElement::Create<UIStackPanel>(&UIElement::Create<UIRoot>());
    list.SetWidth(600);
    return Widget::Make<XUIChatMessage>(*Assets::Load<SceneObject>("templates/chat/Message.json"), list.GetTransform());
}

} // namespace

/// Changed clients send anything. Two digits are the kind and the sender's role; the lines are his name, and the strings.
FUZZ(ChatMessage)
{
    const LogCapture log;
    static XUIChatMessage& row = MakeRow();
    static const auto room = std::make_shared<ChatRoom>(ChatRoom::Kind::Global, MetaID("room"));
    if (input.size() < 3)
        return;
    const auto digit = [&](std::size_t place) { return static_cast<unsigned char>(input[place]) % 16; };
    MetaChatMessage message{.msgType = MetaChatType(digit(0) % 9),
                            .memberFlags = MetaChatMessage::PackFlags(MetaCartelRank::Member, 0, MetaChatUserRole(digit(1)), false)};
    for (const auto line : std::views::split(input.substr(2), '\n'))
        message.strs.push_back({std::string(line.begin(), line.end())});
    message.name = message.cartelName = message.strs.front();
    message.strs.erase(message.strs.begin());

    const ChatMessageLook look = ChatMessageLook::Of(message);
    if (look.text.size() > 50'000)
        std::abort();
    if (look.tokens.cardFID) // Only the menus have the template of a card.
        return;
    row.Populate(room, message);
    World::Frame(0);
    // None of the texts above has markup, and only the name of who is answered is given some.
    if (message.IsZubMember() || message.msgType == MetaChatType::AdminChat || message.IsRecruiting() ||
        look.text.find(replySeparator) != std::string::npos)
        return;
    const UITextBlock& text = *row.uiTextBlockMessage;
    for (const auto& letter : text.GetTextCodepointsDisplay())
        if (text.GetFormat(letter).changeFlags != 0)
            std::abort();
}
