/*
 * Shows either the chat of the player's cartel or the search for one, depending on whether
 * ChatRooms has a cartel room. PopulateAsync and Update both go through Refresh, which compares
 * the room and the cached cartel with what is on the page and renews what differs. The cartel's
 * details may come later than its room. Gaining and losing the focus tells ChatRooms which kind of
 * room is in view. The lessons' targets find a button here while this page is the one opened.
 */
#include "frontend/chat/XUIPanelSocialFoldout_Cartel.h"

#include "engine/World.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/cartels/MenuMode_Cartel.h"
#include "frontend/cartels/XUICartelIcon.h"
#include "frontend/cartels/search/XUICartelSearch.h"
#include "frontend/chat/ChatRooms.h"
#include "frontend/chat/ChatRules.h"
#include "frontend/chat/ModalDialog_MessageCartel.h"
#include "frontend/chat/XUIChatWindow.h"
#include "frontend/events/chest/XUIPanelCartelChest.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "tuning/MetaConsts.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/lessons/TutorialTarget.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

// The room is looked up anew whenever the count is asked for; without one there is nothing unseen.
const SocialTab tab(SocialPage::Cartel, {.title = "TX_CHAT_Cartel_TabTitle_v2", .sprite = "Cartel", .count = [] {
                                             const auto& room = ChatRooms::Instance()->CartelRoom();
                                             return UINotifyCounts{.alert = room ? room->CountUnseen() : 0};
                                         }});

// Null while the fold-out is closed or on another page, so the lessons have no button to point at
// then.
const XUIPanelSocialFoldout_Cartel* FindPage()
{
    const auto* foldout = MenuOverlay_SocialFoldout::GetInstance();
    return foldout && MenuOverlay_SocialFoldout::GetPage() == SocialPage::Cartel
               ? foldout->uiElementPages->GetSceneObject().GetComponentInChildren<XUIPanelSocialFoldout_Cartel>()
               : nullptr;
}

TutorialPlace FindFirstCartel(const TutorialTarget::Request& /*request*/)
{
    const auto* page = FindPage();
    return {page ? page->GetJoinButton() : nullptr, FocusOrientation::BottomLeft};
}
const TutorialTarget joinClan("joinClan", &FindFirstCartel);
const TutorialTarget clanList("clanList", &FindFirstCartel);
const TutorialTarget sideTab("sideTab", &FindFirstCartel);

void ViewCartel()
{
    MenuOverlay_SocialFoldout::HideChatWindow();
    MenuMode_Cartel::ShowForCartel(CartelHelpers::GetPlayerCartelID());
}

} // namespace

void XUIPanelSocialFoldout_Cartel::WhenBound()
{
    searchUI->Setup(true, Bind([] {
                        MenuOverlay_SocialFoldout::HideChatWindow();
                        MenuMode_Cartel::ShowForCreate();
                    }));
    buttonInfo->WhenClicked(Bind(&ViewCartel));
    buttonMessage->WhenClicked(Bind([] { World::StartTask(ModalDialog_MessageCartel::Write()); }));
}

Task<> XUIPanelSocialFoldout_Cartel::PopulateAsync()
{
    // Makes the next Refresh show everything, even for the same room. If an Update comes during
    // the fetch, it does that already, and the call at the end only takes over what has changed
    // since.
    hasShown = false;
    if (CartelHelpers::GetIsPlayerCartelValid())
        co_await CartelDataManager::Instance()->FetchPlayerCartel();
    Refresh();
}

void XUIPanelSocialFoldout_Cartel::OnGainFocus()
{
    ChatRooms::Instance()->SetShown(ChatRoom::Kind::Cartel);
}

void XUIPanelSocialFoldout_Cartel::OnLoseFocus()
{
    ChatRooms::Instance()->SetShown(std::nullopt);
}

void XUIPanelSocialFoldout_Cartel::Update()
{
    Refresh();
}

void XUIPanelSocialFoldout_Cartel::Refresh()
{
    const auto& room = ChatRooms::Instance()->CartelRoom();
    const CartelPtr cartel = CartelDataManager::Instance()->GetCachedPlayerCartel();
    // The exchange stands first so that hasShown is set whichever way the test goes. The room
    // alone decides between chat and search, not the cached cartel.
    if (!std::exchange(hasShown, true) || chatWindowUI->GetRoom() != room) {
        uiElementJoined->GetSceneObject().SetActive(room != nullptr);
        chatWindowUI->Show(room, {.maxLength = GetMaxMessageLength(), .placeholder = TextManager::Msg("TX_CHAT_EnterTextPrompt")});
        if (room) {
            searchUI->Hide();
            // The room can be there before the cartel is. The details are then empty until the
            // fetch is through and a later Refresh finds `cartel` different from `shown`.
            if (!cartel)
                World::StartTask(CartelDataManager::Instance()->FetchPlayerCartel());
        } else {
            searchUI->Show();
            searchUI->Populate(XUICartelSearch::InitialPopulate::Existing);
        }
        shown = cartel;
        ShowDetails();
    } else if (shown != cartel) {
        shown = cartel;
        ShowDetails();
    }
}

// Needs `shown` to be set before. Null empties the texts, cleans up the icon and hides the button
// for messages.
void XUIPanelSocialFoldout_Cartel::ShowDetails()
{
    uiTextBlockCartelName->SetText(shown ? UITextBlock::EscapeTags(shown->cartel.name.text, true) : "");
    uiTextBlockCartelMotto->SetText(shown ? UITextBlock::EscapeTags(shown->cartel.motto.text, true) : "");
    uiTextBlockCartelMembers->SetText(
        shown ? TextManager::Msg("TX_CHAT_Cartel_Members", {{"<VALUE>", FormatNumber(shown->cartel.numMembers)},
                                                            {"<MAX>", FormatNumber(MetaConstsManager::metaConsts->cartelMaxMembers)}})
              : "");
    if (shown) {
        cartelIconUI->Show(shown->cartel.icon);
        chest->Populate();
    } else {
        cartelIconUI->CleanUp();
    }
    // `shown` is tested first, as the permit is looked up for the player it gives.
    const bool canWriteToSome = shown && CartelHelpers::CheckCartelMemberPermit(shown->GetPlayer(), MetaCartelPermitIndex::ChatRecipients);
    buttonMessage->SetVisibility(canWriteToSome ? Visible : Collapsed);
}

UIElement* XUIPanelSocialFoldout_Cartel::GetCreateButton() const
{
    return searchUI->buttonCreate->GetUI();
}

UIElement* XUIPanelSocialFoldout_Cartel::GetJoinButton() const
{
    return searchUI->GetCartelListButton();
}

void XUIPanelSocialFoldout_Cartel::RefreshColours()
{
    chatWindowUI->RefreshColours();
}

void XUIPanelSocialFoldout_Cartel::Shutdown()
{
    chatWindowUI->OnLeaveUI();
}

#include "frontend/chat/XUIPanelSocialFoldout_Cartel.described.h"
