// XUIPanelTypeA.h: a panel with a header that can be selected.
#pragma once

#include "engine/Callback.h"
#include "ui/widgets/panels/XUIPanelBase.h"

class XUIPanelTypeA final : public XUIPanelBase
{
    REFLECTED_OBJECT(XUIPanelTypeA)

public:
    /// Not selected, without user data and handler.
    void Reset();
    void Show() { SetVisibility(UIElement::VisibilityType::Visible); }
    /// It takes no space.
    void Hide() { SetVisibility(UIElement::VisibilityType::Collapsed); }

    const std::string& GetUserDataID() const { return userDataID; }
    void SetUserDataID(const std::string& id) { userDataID = id; }
    /// Called with the user data.
    void SetEventHandler(Callback<void(const std::string& userDataID)> handler) { onClickDel = std::move(handler); }

    void PopulateHeader(const std::string& title, bool rightAlign);
    /// They show when it's next selected or not.
    void SetBackgroundImageColours(Color colourDefault, Color colourSelected);
    /// Nothing happens if it is so already, unless that is forced.
    void ShowSelected(bool isSelected, bool force = false);

    Ref<UIBorder> uiBorderHeader;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockHeader;
    Ref<UIImage> uiImageHeaderSeparator;
    Ref<UIImage> uiImageBackground;
    int zOffsetStateDefault = 0; ///< z-indices, as the next one
    int zOffsetSelected = 5;
    Color colourBackgroundImageDefault = Color::white;
    Color colourBackgroundImageSelected = Color::white;

protected:
    void WhenBound() override;
    void OnClick() override;

private:
    void Recolour();

    bool hasSelection = false;
    std::string userDataID;
    Callback<void(const std::string& userDataID)> onClickDel;
};
