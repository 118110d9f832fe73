// XUIPanelTypeC.h: a picture with a title, and how much of something is done or, in its place, a lock.
#pragma once

#include "engine/Callback.h"
#include "ui/widgets/panels/XUIPanelBase.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class XUIPanelTypeC final : public XUIPanelBase
{
    REFLECTED_OBJECT(XUIPanelTypeC)

public:
    const std::string& GetUserDataID() const { return userDataID; }
    void SetUserDataID(const std::string& id) { userDataID = id; }
    /// Called with the user data.
    void SetEventHandler(Callback<void(const std::string& userDataID)> handler) { onClickDel = std::move(handler); }

    void Populate(const std::string& title, int total, int completed);
    /// The path of a material. Nothing happens for an empty one.
    void ShowImage(const std::string& path);
    void ShowSelected(bool isSelected);
    void ShowLocked(bool isLocked);
    /// Gives the picture back.
    void CleanUp() { imageLoader.CleanUp(); }

    Ref<UITextBlock> uiTextBlockHeaderTitle;
    Ref<UIImage> uiImageBody;
    Ref<UIElement> uiElementFooter;
    Ref<UITextBlock> uiTextBlockFooterProgress;
    Ref<UIElement> uiElementFooterLocked;
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> uiColouredElements; ///< tell whether it's selected
    Color colourImageLocked = colourOff;
    Color colourImageUnlocked = Color::white;

    void WhenDestroyed() override { CleanUp(); }

protected:
    void WhenBound() override;
    void OnClick() override;

private:
    std::string userDataID;
    Callback<void(const std::string& userDataID)> onClickDel;
    XUIImageLoader imageLoader;
};
