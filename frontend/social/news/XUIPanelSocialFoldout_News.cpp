#include "frontend/social/news/XUIPanelSocialFoldout_News.h"

#include "frontend/social/news/XUIPanelNews.h"

/// The page stays, unless the link leads to another screen.
void XUIPanelSocialFoldout_News::WhenBound()
{
    newsUI->onFollowLink = Bind(newsUI.Get(), [](XUIPanelNews& news, LinkResponse) { news.LeaveUI(); });
}

Task<> XUIPanelSocialFoldout_News::PopulateAsync()
{
    if (isPopulated)
        co_return;
    co_await newsUI->Populate(false, true); // It ends here if the player chooses another page.
    isPopulated = true;
}

void XUIPanelSocialFoldout_News::Shutdown()
{
    newsUI->CleanUp();
    isPopulated = false;
}

#include "frontend/social/news/XUIPanelSocialFoldout_News.described.h"
