// GalleryPanels.h: the pages of the gallery with panels, selectors, rows that follow a list, and pictures.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"
#include "ui/widgets/panels/ListedRows.h"

class AnimateToTargetAdv;
class UIStackPanel;
class UITextBlock;
class XUIButtonHelper;
class XUIHeaderStrip;
class XUIImageSourceHelper;
class XUIPanelTypeA;
class XUIPanelTypeC;
class XUIPanelTypeD;
class XUISelectFirstScrollHelper;

class GalleryPagePanels final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPagePanels)

public:
    Task<> PopulateAsync() override;
    void OnGainFocus() override;

    Ref<XUIHeaderStrip> headerStrip;
    // Told apart by their user data ids, which PopulateAsync sets from the index.
    std::vector<Ref<XUIPanelTypeA>> panelsA;
    std::vector<Ref<XUIPanelTypeC>> panelsC;
    std::vector<Ref<XUIPanelTypeD>> panelsD;
    // Gets the same items as selectorFirst but no handler, so its choice isn't shown in
    // uiTextBlockSelected.
    Ref<XUISelectFirstScrollHelper> selectorCentred;
    Ref<XUISelectFirstScrollHelper> selectorFirst;
    Ref<UITextBlock> uiTextBlockSelected;
    Ref<XUIButtonHelper> buttonChange;
    // The parent for the rows; it is dereferenced each time the list changes.
    Ref<UIStackPanel> uiStackPanelList;

private:
    void Select(const std::string& id);
    void SelectItem(const std::string& item);
    void ChangeList();

    // Kept as a member so that the same object handles every change of the list, rather than a new
    // one each time.
    ListedRows rows;
    int round = 0; ///< how often the list has changed
};

// A click on buttonCollect goes straight to burst, without a method of the page in between, so
// burst must be set before PopulateAsync binds it.
class GalleryPagePictures final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPagePictures)

public:
    Task<> PopulateAsync() override;

    std::vector<Ref<XUIImageSourceHelper>> sources;
    Ref<AnimateToTargetAdv> burst;
    Ref<XUIButtonHelper> buttonCollect;
};
