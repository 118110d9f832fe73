/*
 * Shows a private chat as a row with the other player, the last message, its age and the number of
 * unseen ones. Populate has to come first, as the other methods read the room that it keeps. A
 * touch passes the room to onOpen, while a long one or the menu button opens the menu. The menu's
 * actions hold the room and not the row, so they still concern the right chat if the row is
 * refilled meanwhile.
 */
#include "frontend/chat/XUIChatPrivateRoom.h"

#include "engine/World.h"
#include "frontend/chat/ChatMutes.h"
#include "frontend/chat/ChatRooms.h"
#include "frontend/chat/ChatRules.h"
#include "frontend/chat/StaffActions.h"
#include "player/ProfileManager.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIColourContainers.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"

void XUIChatPrivateRoom::WhenBound()
{
    buttonPanel->WhenClicked(Bind(this, [](XUIChatPrivateRoom& self) {
        if (self.onOpen)
            self.onOpen(self.room);
    }));
    buttonPanel->SetLongEventHandler(Bind(this, [](XUIChatPrivateRoom& self, UIControl&) { self.OpenMenu(); }));
    buttonMenu->WhenClicked(Bind<&XUIChatPrivateRoom::OpenMenu>(this));
}

void XUIChatPrivateRoom::Populate(std::shared_ptr<ChatRoom> newRoom)
{
    room = std::move(newRoom);
    const MetaPrivateChatRoom& info = room->GetInfo();
    // Stays empty without a valid cartel ID, whatever name and icon the info has.
    std::optional<PlayerCartel> cartel;
    if (info.cartelID.Valid())
        cartel = PlayerCartel{.state = PlayerCartel::State::Known, .name = info.cartelName.text, .iconCodex = info.cartelIcon};
    infoUI->Populate({.name = info.name.text,
                      .cartel = cartel,
                      .crowns = GetCrowns(static_cast<std::uint64_t>(info.cb)),
                      .league = info.league,
                      .xp = info.xp});
    const std::string last = CutForeignText(info.lastMessage.text); // The game itself may have written it, by a key.
    // The order matters: a muted sender's message is blank in any case, a key of the game becomes
    // its text, and the rest is escaped so that tags typed by a player don't take effect.
    const std::string shown = IsMuted(info.lastSender)           ? ""
                              : TextManager::GetHasMessage(last) ? TextManager::Msg(last)
                                                                 : UITextBlock::EscapeTags(last, false);
    const bool isOwn = info.lastSender == ProfileManager::Instance()->GetAnalID(); // The row has the other one's name.
    // If the player himself wrote "Hi", it's put into the template in place of <MSG>; from the
    // other one it stays "Hi". A blank text stays blank, without the template around it.
    uiTextBlockMessage->SetText(isOwn && !shown.empty() ? TextManager::Msg("TX_CHAT_Private_OwnMessage", {{"<MSG>", shown}}) : shown);
    notifyIcon->Show(std::int64_t(room->CountUnseen()), XUINotifyIcon::Badge::Red, XUINotifyIcon::ShowOptions());
    ShowTime();
    RefreshColours();
}

// Apart from Populate, so that the age can be brought up to date alone.
void XUIChatPrivateRoom::ShowTime() const
{
    uiTextBlockTime->SetText(FormatMessageAge(room->GetInfo().timeStamp));
}

void XUIChatPrivateRoom::RefreshColours() const
{
    // Without a scheme the row keeps the colours it has.
    if (const UIColourContainerChat* scheme = GetChatColourScheme()) {
        uiBorderBackground->SetVertexColour(scheme->typeOwn.colourForeground);
        uiTextBlockMessage->SetFontColour(scheme->typeOwn.colourText);
        uiTextBlockTime->SetFontColour(scheme->typeOwn.colourName);
        buttonMenu->SetImageColour(scheme->typeOwn.colourMenu);
    }
}

void XUIChatPrivateRoom::OpenMenu()
{
    UIElement& element = GetSceneObject().RequireComponent<UIElement>();
    std::vector<ModalDialog_PopupMenu::Option> options{
        {.text = TextManager::Msg("TX_CHAT_PopupMenu_LeaveRoom"), .action = Bind([left = room] {
                                                                      // The room is passed as a parameter, which the
                                                                      // coroutine copies into its own frame. A capture
                                                                      // would belong to the lambda, which is gone at the
                                                                      // end of this statement while the coroutine may
                                                                      // still be waiting.
                                                                      World::StartTask([](std::shared_ptr<ChatRoom> each) -> Task<> {
                                                                          co_await ChatRooms::Instance()->Leave(each);
                                                                      }(left));
                                                                  })}};
    // The permit is looked up each time the menu opens, so a change shows the next time.
    if (ProfileManager::CheckPermit(MetaUserPermitIndex::SnapshotChat))
        options.push_back({.text = TextManager::Msg("TX_CHAT_PopupMenu_SnapshotChatRoom"),
                           .action = Bind([kept = room] { World::StartTask(TakeSnapshot(kept)); })});
    // The menu is placed by its button even if a long touch on the row has opened it.
    ModalDialog_PopupMenu::Show({.uiFocus = buttonMenu->GetUI(),
                                 .optionList = std::move(options),
                                 .layout = ModalDialog_PopupMenu::Layout::RightItem,
                                 .uiFadeAround = &element,
                                 .fadeAroundTopStrip = true});
}

#include "frontend/chat/XUIChatPrivateRoom.described.h"
