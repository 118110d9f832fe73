// XUICartelSearch.h: finds cartels for the player, by a part of their names or at random. It's a page of their screen, and of the social
// fold-out for who is in none.
//
//     searchUI->Setup(true, Bind<&CartelPage::Create>(this));
//     searchUI->Populate(XUICartelSearch::InitialPopulate::Existing);
//     searchUI->Show();
#pragma once

#include "engine/Callback.h"
#include "engine/Task.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/panels/ListedRows.h"

class UIElement;
class UIScrollViewer;
class UIStackPanel;
class UITextBlock;
class XUIButtonHelper;
class XUITextEntry;

/// Its template is sample/templates/cartels/Search.json.
class XUICartelSearch final : public Widget
{
    REFLECTED_OBJECT(XUICartelSearch)

public:
    /// What it begins with: nothing, what was found last (if there is none it searches), or new ones.
    enum class InitialPopulate { None, Existing, Random };

    /// Whether he can join one at once, and what leads him to a cartel of his own.
    void Setup(bool showJoinButton, Callback<void()> onClickCreate);
    void Populate(InitialPopulate initial);
    void Show();
    void Hide();
    bool IsSearching() const { return search.IsRunning(); }
    /// The first one, for the lesson that points at it, during which the list stands still. Null for none.
    UIElement* GetCartelListButton() const;

    Ref<XUITextEntry> buttonEditText;
    Ref<XUIButtonHelper> buttonDoSearch;
    Ref<XUIButtonHelper> buttonCreate;
    Ref<UITextBlock> uiTextBlockLeaveFirst; ///< in its place for who has a cartel: why he can't join another one
    Ref<UIScrollViewer> uiScrollViewer;
    Ref<UIStackPanel> uiStackPanel;
    Ref<UITextBlock> uiTextBlockEmpty; ///< what he can do, or that nothing was found

    void EachFrame() override;
    void WhenEnabled() override;
    void WhenDisabled() override;

protected:
    void WhenBound() override;

private:
    void OnClickSearch();
    Task<> Search(std::string text);
    void OnCartelChanged();
    void Clear();
    void ShowRows();

    TRANSIENT Callback<void()> onClickCreate;
    bool showsJoinButton = false;
    ListedRows rows;
    TaskHandle search;
};
