// MenuMode_Cartel.h: the screen for cartels. The player looks for one, looks at it, founds his own and changes it.
//
//     MenuMode_Cartel::ShowForCartel(cartel.internalID);
#pragma once

#include "flow/menus/MenuMode.h"
#include "server/MetaID.h"
#include "ui/shell/lessons/TutorialTarget.h"

class XUICartelEdit;
class XUICartelSearch;
class XUICartelView;

/// These take turns.
class UIElementCollection_Cartel final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_Cartel)

public:
    Ref<XUICartelEdit> uiCreateOrEdit;
    Ref<XUICartelSearch> uiSearch;
    Ref<XUICartelView> uiView;
};

/// In the screen's template.
class MenuMode_ElementCollection_Cartel final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_Cartel)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_Cartel elements;
};

class MenuMode_Cartel final : public MenuModeWith<UIElementCollection_Cartel>
{
public:
    enum class PageID { Unknown, Create, Edit, Search, View };

    // ---- For everybody. From another screen they lead here

    /// For no cartel, the player looks for one. What is shown already stays as it is, unless it's forced.
    static void ShowForCartel(const MetaID& cartel, bool forceRefresh = false, bool clearStack = false);
    /// Who is in a cartel looks for others instead.
    static void ShowForCreate(bool forceRefresh = false, bool clearStack = false);

    // ---- For its pages

    void ShowPage(PageID page);
    PageID GetPage() const { return activePage; }
    /// The next way back leads out of the screen.
    void ResetPageStack() { pageStack.clear(); }
    /// What a lesson shows of the page.
    TutorialPlace GetCartelList() const;

    void Awake() override;
    void Begin(int prevMode) override;
    void End(int nextMode) override;
    void Shutdown() override;
    bool CanBeginTransitionIn() override;
    std::string_view GetTutorialState() const override;

protected:
    std::vector<std::string> DoEnumerateAssets() const override;

private:
    struct Step {
        PageID page = PageID::Unknown;
        MetaID cartel;
    };

    /// Also for the next visit, while another screen is shown.
    static void Show(const Step& wanted, bool forceRefresh, bool clearStack);
    /// That page, or the search in its place if the player may not see it, or not any more.
    static Step Check(Step step);
    void Open(const Step& step);
    void GoBack();
    void LeavePages();

    PageID activePage = PageID::Unknown;
    MetaID activeCartel;         ///< that the view shows
    std::vector<Step> pageStack; ///< with the present one at the end
    bool awaitsCartels = false;  ///< a lesson will show him one
};
