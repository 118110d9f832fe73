// ModalDialog_NewsView.h: the news, in front of any screen.
//
//     ModalDialog_NewsView::Show(false, true);
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class XUIPanelNews;

class ModalDialog_NewsView final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_NewsView)

public:
    struct Payload {
        bool autoView = false;     ///< the game opens it by itself
        bool forceRefresh = false; ///< it first asks for the newest
    };
    /// The action is called when it's gone.
    static void Show(bool autoView, bool forceRefresh, const Callback<void()>& onComplete = {});
    static bool IsOpen() { return FindOpen<ModalDialog_NewsView>(); }
    static constexpr bool isSingle = true;

    Ref<XUIPanelNews> newsUI;

    TRANSIENT Payload payload;

protected:
    void WhenBound() override;
    Task<> Populate_Async() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { HideI(); }
};
