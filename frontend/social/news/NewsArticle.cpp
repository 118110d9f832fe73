/*
 * Chooses the messages for the news and turns one into an article. ListNews gathers and sorts them
 * and never returns an empty list, on which XUIPanelNews relies. The constructor of NewsArticle
 * reads the texts by their index and takes the layout out of the body, and GetColumns makes shares
 * of it.
 */
#include "frontend/social/news/NewsArticle.h"

#include "frontend/social/Inbox.h"
#include "server/ServerClock.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/text/UIPalette.h"

using Group = MetaMessage::InBoxGroup;

namespace
{

std::string GetText(const MetaMessage& message, std::size_t index)
{
    // An empty key stays an empty text and isn't looked up.
    const std::string& key = message.Text(index);
    std::string text = key.empty() ? "" : TextManager::Msg(key);
    ReplaceAll(text, "<cr>", "\n");
    ReplaceAll(text, "<CR>", "\n");
    return text;
}

void AddTexts(Group group, std::vector<MetaMessage>& texts)
{
    for (const MetaMessage& message : InboxManager::Instance()->GetMessages(group))
        if (message.msgType == MetaMessageType::MsgTypeNewText && IsShown(message))
            texts.push_back(message);
}

} // namespace

NewsArticle::NewsArticle(const MetaMessage& message)
    : title(UIPalette::Expand(GetText(message, 0))), body(GetText(message, 1)), buttonText(GetText(message, 2)), link(GetText(message, 3)),
      picture(GetText(message, 5))
{
    ExtractToken("TextMarginPcnt:", body, margin);
    ExtractToken("TextWidthPcnt:", body, width);
    // Both stay within 0 to 100, or GetColumns would get negative shares: a width of 120 would
    // leave -20 for the last column.
    margin = std::clamp(margin, 0, 100);
    width = std::clamp(width, 0, 100);
    body = UIPalette::Expand(body);
    // A label without a link would be a button that leads nowhere. XUIPanelNews hides the button
    // when this is empty.
    if (link.empty())
        buttonText.clear();
}

std::vector<UIGridColumn> NewsArticle::GetColumns() const
{
    // Margin, text and what is left, together 100: a margin of 20 and a width of 65 give 20, 0.8 *
    // 65 = 52 and 0.8 * 35 = 28.
    const float rest = float(100 - margin) / 100;
    std::vector<UIGridColumn> columns;
    for (const float share : {float(margin), rest * float(width), rest * float(100 - width)})
        columns.push_back({.width = {.unit = UIGridUnitType::Star, .value = share}});
    return columns;
}

std::vector<MetaMessage> ListNews()
{
    std::vector<MetaMessage> news;
    AddTexts(Group::News, news);
    if (news.empty())
        AddTexts(Group::NewsFiller, news);
    // Unread before read, and within each the newest first.
    std::ranges::stable_sort(
        news, [](const MetaMessage& a, const MetaMessage& b) { return a.IsRead() != b.IsRead() ? b.IsRead() : a.timeStamp > b.timeStamp; });
    if (!news.empty())
        return news;

    const DateTime now = ServerClock::GetServerTime();
    MetaMessage none{.timeStamp = ServerTime(now),
                     .openedDate = ServerTime(now + std::chrono::milliseconds(1)), // He has nothing to read.
                     .msgType = MetaMessageType::MsgTypeNewText};
    // The order is that of the indices in the constructor. Empty texts at 2 and 3 leave the
    // article without a button.
    for (const char* part : {"Title", "Body", "", "", "ThumbnailImage", "ArticleImage"})
        none.strs.push_back({*part ? fmt::format("TX_DIALOG_NewsView_NoNews_{}", part) : ""});
    return {none};
}
