// XUIPanelNews.h: the news: small pictures of all articles, and beside them the one that is open.
#pragma once

#include "engine/Callback.h"
#include "player/PostRequests.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/shell/links/CustomLinkHandler.h"
#include "ui/widgets/pictures/XUIRemoteImageLoader.h"

class UIElement;
class UIGrid;
class UIImage;
class UIPanel;
class UIScrollViewer;
class UITextBlock;
class XUIButtonHelper;
class XUIPanelNewsItem;

class XUIPanelNews final : public Widget
{
    REFLECTED_OBJECT(XUIPanelNews)

public:
    /// Opens the first article, which he has read then. With a refresh it first asks for the newest, for a while.
    Task<> Populate(bool autoView, bool forceRefresh);
    void CleanUp();

    /// An article's link leads somewhere: whoever shows the news closes, and calls LeaveUI then.
    Callback<void(LinkResponse response)> onFollowLink;
    void LeaveUI() { links.OnLeaveUI(); }

    Ref<UIScrollViewer> uiScrollViewerItems;
    Ref<UIPanel> uiStackPanelItems;
    Ref<UIElement> uiElementArticle;
    Ref<UIImage> uiImageArticle;
    Ref<UIGrid> uiGridArticleTextLayout;
    Ref<UIScrollViewer> uiScrollViewerArticleText;
    Ref<UITextBlock> uiTextBlockArticleTitle;
    Ref<UITextBlock> uiTextBlockArticleBody;
    Ref<XUIButtonHelper> buttonArticleAction;
    Ref<XUIButtonHelper> buttonCopy;

    void WhenDestroyed() override { CleanUp(); }

protected:
    void WhenBound() override;

private:
    void ShowArticle(XUIPanelNewsItem& item);
    void OnClickArticleAction(UIControl& control);
    void OnClickItemClipboard();

    MetaMessage articleMessage;
    std::string articleLink;
    XUIRemoteImageLoader imageArticleLoader;
    CustomLinkHandler links;
};
