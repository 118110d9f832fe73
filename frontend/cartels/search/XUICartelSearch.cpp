/*
 * Asks the server for cartels and lists what it finds. Populate and the search button both lead to
 * OnClickSearch, which replaces the running task; Search then clears the list, waits for the reply
 * and calls ShowRows. The rows come from GetCartelOverviews, not from the reply itself, which is
 * why an earlier result can be shown without a request. Setup belongs before Populate, as rows
 * take showsJoinButton when they are filled. While the page is enabled, a change of the player's
 * cartel updates the rows in place.
 */
#include "frontend/cartels/search/XUICartelSearch.h"

#include "flow/menus/MenuController.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/cartels/CartelOverviews.h"
#include "frontend/cartels/search/XUICartelPanel_Cartel.h"
#include "frontend/tutorial/TutorialManager.h"
#include "server/RequestHandle.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/SocialServices.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUITextEntry.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr std::int32_t cartelsToShow = 20;

// Both requests carry the number of cartels; only the search by name carries a text, which has to
// be encoded first.
std::shared_ptr<RequestHandle> RequestCartels(const std::string& name)
{
    if (name.empty())
        return SendRequest("RandomCartels", {.i = CardMessage::Numbers{cartelsToShow}});
    return SendRequest("CartelSearch2", {.s = CardMessage::Texts{MetaUTF8String::Encode(name)}, .i = CardMessage::Numbers{cartelsToShow}});
}

} // namespace

void XUICartelSearch::WhenBound()
{
    buttonEditText->onReturn = Bind<&XUICartelSearch::OnClickSearch>(this);
    buttonDoSearch->WhenClicked(Bind<&XUICartelSearch::OnClickSearch>(this));
    // The callback is looked up at the click, so Setup may set or replace it after binding.
    buttonCreate->WhenClicked(Bind(this, [](XUICartelSearch& self) {
        if (self.onClickCreate)
            self.onClickCreate();
    }));
}

void XUICartelSearch::WhenEnabled()
{
    SocialServices::playerCartelChanged->Add(Bind<&XUICartelSearch::OnCartelChanged>(this));
}

void XUICartelSearch::WhenDisabled()
{
    // The Bind is made anew here, so it must name the same method and object as the one in
    // WhenEnabled.
    SocialServices::playerCartelChanged->Remove(Bind<&XUICartelSearch::OnCartelChanged>(this));
    // Otherwise a late reply would fill a page that is disabled.
    search.Stop();
}

void XUICartelSearch::Setup(bool showJoinButton, Callback<void()> newOnClickCreate)
{
    showsJoinButton = showJoinButton;
    onClickCreate = std::move(newOnClickCreate);
}

void XUICartelSearch::Populate(InitialPopulate initial)
{
    // Comes before Clear, or the old search could still put its rows into the emptied list.
    search.Stop();
    buttonEditText->Show({.placeholder = TextManager::Msg("TX_CARTEL_Search_EnterTextPrompt"),
                          .maxLength = MetaConstsManager::metaConsts->cartelMaxSearchLength,
                          .maxWordLength = MetaConstsManager::metaConsts->languageTextEntryMaxWordLength});
    Clear();
    // Changes are heard only while the page is enabled, so the button and the hint are set afresh
    // here.
    OnCartelChanged();
    // Existing without any overviews falls through to a search, just as Random does. None leaves
    // the list empty with its instructions.
    if (initial == InitialPopulate::Existing && !GetCartelOverviews().empty())
        ShowRows();
    else if (initial != InitialPopulate::None)
        OnClickSearch();
}

void XUICartelSearch::Show()
{
    GetSceneObject().SetActive(true);
}

void XUICartelSearch::Hide()
{
    search.Stop();
    buttonEditText->StopTyping();
    Clear();
    GetSceneObject().SetActive(false);
}

void XUICartelSearch::EachFrame()
{
    using enum UIScrollViewer::ScrollBarVisibilityType;
    const bool isLessonOn = TutorialManager::Instance()->GetActiveTutorialID() == "joinClan"; // It points at the first cartel.
    // Set in each frame, so the bar comes back by itself once the lesson is over.
    uiScrollViewer->SetVerticalScrollBarVisibility(isLessonOn ? Disabled : Auto);
}

UIElement* XUICartelSearch::GetCartelListButton() const
{
    return rows.GetCount() > 0 ? rows.GetRow<XUICartelPanel_Cartel>(0).buttonPanel->GetUI() : nullptr;
}

void XUICartelSearch::OnClickSearch()
{
    buttonEditText->StopTyping();
    // With the old task stopped first, two replies can't compete for the same rows.
    search.Stop();
    search = World::StartTask(Search(buttonEditText->GetText())); // Its object may still be hidden.
}

Task<> XUICartelSearch::Search(std::string text)
{
    // Lives in the coroutine, so it lasts through the wait for the reply and ends with the task.
    const UIHelper::ServerWaitScope wait;
    Clear();
    const Reply reply = co_await Replied(RequestCartels(text));
    // After a failure the list stays cleared and keeps the instructions, rather than claiming that
    // nothing was found.
    if (reply.outcome == Outcome::Done)
        ShowRows();
}

void XUICartelSearch::OnCartelChanged()
{
    const bool hasCartel = CartelHelpers::GetIsPlayerCartelValid();
    buttonCreate->SetVisibility(hasCartel ? Collapsed : Visible);
    uiTextBlockLeaveFirst->SetVisibility(hasCartel ? Visible : Collapsed);
    for (std::size_t i = 0; i < rows.GetCount(); ++i)
        rows.GetRow<XUICartelPanel_Cartel>(i).ShowPlayersPlace();
}

void XUICartelSearch::Clear()
{
    // An empty list takes all rows away, so neither function has anything to work on. Without
    // prefabs the rows are left alone, but the text and the scroll position are still reset.
    if (const UIPrefabContainer* prefabs = MenuController::uiPrefabs())
        rows.Show<XUICartelPanel_Cartel>(
            std::vector<MetaCartel>(), *uiStackPanel, *prefabs->prefabCartelInfoPanel, [](const MetaCartel&) { return std::string(); },
            [](XUICartelPanel_Cartel&, const MetaCartel&) {});
    uiTextBlockEmpty->SetText(TextManager::Msg("TX_CARTEL_Search_InstructionsPrompt"));
    uiTextBlockEmpty->SetVisibility(Visible);
    uiScrollViewer->SetScrollPosition({});
    uiScrollViewer->SetFocusPosition({});
}

void XUICartelSearch::ShowRows()
{
    std::vector<MetaCartel> cartels;
    // The ID is the key of a row below, so each may come only once. The first one stays: overviews
    // with the IDs 7, 9, 7 give rows for 7 and 9.
    for (const MetaCartel& cartel : GetCartelOverviews())
        if (std::ranges::find(cartels, cartel.internalID, &MetaCartel::internalID) == cartels.end())
            cartels.push_back(cartel);
    bool isAlternative = false;
    rows.Show<XUICartelPanel_Cartel>(
        cartels, *uiStackPanel, *MenuController::uiPrefabs()->prefabCartelInfoPanel,
        [](const MetaCartel& cartel) { return cartel.internalID.Text(); },
        [&](XUICartelPanel_Cartel& row, const MetaCartel& cartel) {
            // Flipped before use: the first row gets true, the second false, the third true.
            isAlternative = !isAlternative;
            row.Populate(cartel, showsJoinButton, isAlternative);
        });
    uiTextBlockEmpty->SetText(TextManager::Msg("TX_CARTEL_Search_Empty"));
    uiTextBlockEmpty->SetVisibility(cartels.empty() ? Visible : Collapsed);
}

#include "frontend/cartels/search/XUICartelSearch.described.h"
