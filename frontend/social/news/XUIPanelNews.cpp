/*
 * Shows the list of news and the article that is open. Populate refreshes if asked, builds an item
 * for each message and opens the first, and a click on another item comes to ShowArticle as well.
 * That keeps the message and its link in articleMessage and articleLink, which the action button
 * uses later. Whoever sets onFollowLink hears where the link led.
 */
#include "frontend/social/news/XUIPanelNews.h"

#include "analytics/AnalyticsDataManager.h"
#include "data/ZubClipboard.h"
#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "frontend/social/Inbox.h"
#include "frontend/social/news/NewsArticle.h"
#include "frontend/social/news/XUIPanelNewsItem.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextTokens.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

// Takes the ID by value and needs no panel, so it can go on when the news have closed before the
// server replies.
Task<> MarkAsRead(MetaID id)
{
    constexpr float usualDelay = -1;
    const UIHelper::ServerWaitScope wait(usualDelay);
    co_await Replied(RequestReadPost({id}));
}

} // namespace

void XUIPanelNews::WhenBound()
{
    imageArticleLoader.Bind(uiImageArticle, "NewsItem:Article", true);
    buttonArticleAction->SetEventHandler(Bind<&XUIPanelNews::OnClickArticleAction>(this));
    buttonArticleAction->InstallEventHandlers();
    buttonCopy->WhenClicked(Bind<&XUIPanelNews::OnClickItemClipboard>(this));
    // Nothing to see until ShowArticle has filled it.
    uiElementArticle->SetVisibility(Hidden);
}

Task<> XUIPanelNews::Populate(bool autoView, bool forceRefresh)
{
    if (auto* hub = AnalyticsDataManager::NullableInstance())
        hub->LogNewsFeed_Opened(autoView);
    if (forceRefresh) {
        constexpr float usualDelay = -1;
        const UIHelper::ServerWaitScope wait(usualDelay);
        // Taken before the wait, since the rest uses members and the panel may be gone by then.
        const Ref<XUIPanelNews> self(this);
        co_await InboxManager::Instance()->RefreshSoon();
        if (!self)
            co_return; // The menus have closed meanwhile.
    }
    const std::vector<MetaMessage> news = ListNews();
    // Seen isn't read: this covers the whole group, while ShowArticle has articles marked as read
    // one at a time.
    InboxManager::Instance()->MarkAsSeen(MetaMessage::InBoxGroup::News);
    // Populate may run again, and the old items would stay above the new ones.
    uiStackPanelItems->DestroyChildElements();
    XUIPanelNewsItem* first = nullptr;
    for (const MetaMessage& message : news) {
        auto& item = Make<XUIPanelNewsItem>(*MenuController::uiPrefabs()->prefabPanelNewsItem, uiStackPanelItems->GetTransform());
        uiStackPanelItems->AddChild(item.GetSceneObject().GetComponent<UIElement>());
        item.Populate(message, Bind<&XUIPanelNews::ShowArticle>(this));
        if (!first)
            first = &item;
    }
    uiScrollViewerItems->SetTargetPosition({}, true);
    // ListNews returns at least one message, so first is set here.
    ShowArticle(*first);
}

void XUIPanelNews::CleanUp()
{
    // Called when the dialog hides and again when the panel is destroyed, so it has to bear a
    // second call.
    imageArticleLoader.CleanUp();
}

void XUIPanelNews::ShowArticle(XUIPanelNewsItem& item)
{
    // Goes over all items, so the highlight of the one before goes out in the same pass.
    for (const XUIPanelNewsItem* each : uiStackPanelItems->GetSceneObject().GetComponentsInChildren<XUIPanelNewsItem>(true))
        each->ShowHighlight(each == &item);
    // The icon goes at once, without waiting for the server's reply.
    item.ShowNotifyIcon(false);
    articleMessage = item.GetMessage();
    // The message that ListNews makes up when there are no news gets no ID there, so there is
    // nothing to report to the server.
    if (articleMessage.internalID.Valid())
        World::StartTask(MarkAsRead(articleMessage.internalID));
    if (auto* hub = AnalyticsDataManager::NullableInstance())
        hub->LogNewsFeed_Clicked(articleMessage.Text(0));

    const NewsArticle article(articleMessage);
    articleLink = article.link;
    uiGridArticleTextLayout->SetColumnDefinitions(article.GetColumns());
    uiTextBlockArticleTitle->SetText(article.title);
    uiTextBlockArticleBody->SetText(article.body);
    // Back to the top, or a long article would leave the next one scrolled down.
    uiScrollViewerArticleText->SetTargetPosition({}, true);
    buttonArticleAction->SetText(article.buttonText);
    buttonArticleAction->SetVisibility(article.buttonText.empty() ? Collapsed : Visible);
    imageArticleLoader.LoadRemoteImage(article.picture);
    uiElementArticle->SetVisibility(Visible);
}

void XUIPanelNews::OnClickArticleAction(UIControl& control)
{
    if (auto* hub = AnalyticsDataManager::NullableInstance())
        hub->LogNewsFeed_Followed(articleMessage.Text(0));
    // The handler gets the button and the callback, through which the dialog learns that it should
    // close.
    links.Init(articleLink, &control, onFollowLink);
}

void XUIPanelNews::OnClickItemClipboard()
{
    // Copies the texts as they are shown, title first, then an empty line. What tokens they still
    // have are taken out, so that plain text reaches the clipboard.
    std::string text = fmt::format("{}\r\n\r\n{}", uiTextBlockArticleTitle->GetText(), uiTextBlockArticleBody->GetText());
    RemoveAllTokens(text);
    ZubClipboard::SetClipboard(text);
}

#include "frontend/social/news/XUIPanelNews.described.h"
