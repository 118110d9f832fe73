// MenuOverlay_Foldout.h: what the shop and the social fold-out have in common.
#pragma once

#include "engine/Callback.h"
#include "flow/menus/IMenuOverlay.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"

class EventArguments;
class PageHost;
class UIElement;
class XUIButtonHelper;
class XUIPanelFoldoutMenu;
class XUIPanelPageBase;
enum class MenuModes;

/// It folds out of the right side of the menus, and stands beside its UIRoot. A tab in the corner of the strip at the top opens its menu,
/// and a tab of that a page, which covers the screen. It closes before the screen changes, and as soon as the other one opens. Dialogs
/// cover it and its tab, as long as its root isn't excluded from their depth.
class MenuOverlay_Foldout : public Widget, public IMenuOverlay
{
    REFLECTED_OBJECT(MenuOverlay_Foldout)

public:
    void PromoteDepth(int zIndex) override;
    void RevertDepth() override;

    Ref<XUIButtonHelper> buttonCancel; ///< all beside the menu
    Ref<UIElement> uiElementWindow;
    Ref<UIElement> uiBorderFader;
    Ref<UIElement> uiElementCover; ///< behind a page
    Ref<UIElement> uiElementPages; ///< each page is an object directly below it, which is found by its name

    void EachFrame() override;
    void WhenDisabled() override;

protected:
    struct Setup {
        Ref<XUIButtonHelper> tab;   ///< in the strip's corner
        const char* tabSprite = ""; ///< while it's closed
        Ref<XUIPanelFoldoutMenu> menu;
        const char* titleOwner = ""; ///< for the strip, which has this view beside a page
        MenuOverlay_TopStrip::View view{};
        MenuOverlay_TopStrip::ViewFlags viewFlags{};
        Event<void()>* opened = nullptr; ///< tells the other one
        Event<void()>* otherOpened = nullptr;
    };
    /// Once, when its parts are bound.
    void Connect(Setup newSetup);

    /// Switches its objects on. They are off at first, and whenever somebody has switched them off.
    void Activate();
    bool IsActive() const { return isActive; }
    /// Not while screens change.
    static bool CanOpen();
    bool IsUnfolded() const { return pages != nullptr; }
    /// Opens it, if need be. An empty name stands for the menu alone.
    void ShowPage(std::string_view name);
    /// The one that the player sees, or waits for. Empty for none.
    std::string_view GetPageName() const;
    void Close();

    /// The player has touched the tab while it was closed.
    virtual void OpenByTab() { ShowPage(""); }
    /// In the menu, after the player has come to another page, or to none.
    virtual void MarkPage() = 0;
    virtual std::string GetPageTitle() const = 0;
    /// What badges show may have changed.
    virtual void Recount() = 0;
    /// Its objects are being switched off.
    virtual void HideTab() = 0;
    virtual void WhenClosed() {}

private:
    struct FullScreen;

    void OnClickTab();
    void Open(bool isMenuAlone);
    void BeginPages();
    void ShowMenuAlone();
    void OnPageShown(XUIPanelPageBase& page);
    void LeavePages(PageHost& left);
    void OnChangeRequested(MenuModes /*from*/, MenuModes /*to*/) { Close(); }
    void OnScreenEnded(MenuModes /*mode*/) { Close(); }
    void OnThemeChanged(Component* source, EventArguments* arguments);
    void ApplyDepth();
    void LetGo() override;

    Setup setup;
    bool isActive = false; ///< its objects are
    std::optional<int> transitionDepth;
    std::shared_ptr<PageHost> pages; ///< null while it's closed
    Ref<XUIPanelPageBase> wantedPage;
    std::shared_ptr<FullScreen> fullScreen; ///< null without a page
};
