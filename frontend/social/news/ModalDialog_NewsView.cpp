/*
 * Puts the news panel into a dialog and gives it a tab among the social pages. Show stores both
 * flags in the payload, and Populate_Async passes them to newsUI, which does the work. A followed
 * link closes the dialog, and OnHideComplete then lets go of pictures and links.
 */
#include "frontend/social/news/ModalDialog_NewsView.h"

#include "frontend/social/Inbox.h"
#include "frontend/social/foldout/SocialTab.h"
#include "frontend/social/news/LockedModes.h"
#include "frontend/social/news/XUIPanelNews.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIPrefabContainer.h"

namespace
{

// The count is of unread articles, not unseen ones, so opening the list alone doesn't settle it.
const SocialTab tab(SocialPage::News,
                    {.title = "TX_DIALOG_NewsView_Title",
                     .sprite = "News",
                     .isShown = [] { return MetaConstsManager::metaConsts->uiNewsEnabled; },
                     .count = [] { return UINotifyCounts{.alert = InboxManager::GetUnreadCount(MetaMessage::InBoxGroup::News)}; },
                     .open = [] { ModalDialog_NewsView::Show(false, true); }});

} // namespace

void ModalDialog_NewsView::Show(bool autoView, bool forceRefresh, const Callback<void()>& onComplete)
{
    auto* dialog = ModalDialogPrefabBase::Show<ModalDialog_NewsView>(&UIPrefabContainer::prefabDialogNewsView,
                                                                     {.autoView = autoView, .forceRefresh = forceRefresh},
                                                                     {.fader = DialogBasePayload::FaderType::Dark});
    // Without a dialog nothing will close, so onComplete isn't called either.
    if (dialog)
        dialog->SetOnClosedDelegate(onComplete);
}

void ModalDialog_NewsView::WhenBound()
{
    ModalDialogPrefabBase::WhenBound();
    newsUI->onFollowLink = Bind(this, [](ModalDialog_NewsView& self, LinkResponse response) {
        // The result isn't needed: the news close whether the target is locked or not.
        TellIfLocked(response);
        self.HideI();
    });
}

Task<> ModalDialog_NewsView::Populate_Async()
{
    return newsUI->Populate(payload.autoView, payload.forceRefresh);
}

void ModalDialog_NewsView::OnHideComplete()
{
    // Pictures go before the base class finishes, the links after it, so newsUI must still exist
    // when the base returns.
    newsUI->CleanUp();
    ModalDialogPrefabBase::OnHideComplete();
    newsUI->LeaveUI();
}

#include "frontend/social/news/ModalDialog_NewsView.described.h"
