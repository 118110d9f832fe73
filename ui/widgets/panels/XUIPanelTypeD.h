// XUIPanelTypeD.h: a picture with a title and stars or, if it can't be played yet, a padlock.
#pragma once

#include "engine/Callback.h"
#include "ui/widgets/panels/XUIPanelBase.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class XUIPanelTypeD final : public XUIPanelBase
{
    REFLECTED_OBJECT(XUIPanelTypeD)

public:
    using UserData = std::vector<std::string>;

    const UserData& GetUserDataIDs() const { return userDataIDs; }
    void SetUserDataID(UserData ids) { userDataIDs = std::move(ids); }
    /// Called with the user data.
    void SetEventHandler(Callback<void(const UserData& userDataIDs)> handler) { onClickDel = std::move(handler); }

    void Show() { SetVisibility(UIElement::VisibilityType::Visible); }
    /// It keeps its space.
    void Hide() { SetVisibility(UIElement::VisibilityType::Hidden); }

    /// The icon is the path of a material, or empty. From then on it listens, if it can be played.
    void Populate(const std::string& title, const std::string& icon, int stars, Color colour, bool isPlayable);
    /// Gives the picture back.
    void CleanUp() { imageLoader.CleanUp(); }

    Ref<UIBorder> uiBorderOutline;
    Ref<UIImage> uiImageMain;
    Ref<UIBorder> uiBorderFooterFG;
    Ref<UITextBlock> uiTextBlockFooterTitle;
    std::vector<Ref<UIImage>> uiImagesStars; ///< the third one becomes the padlock
    MARKED(SafeUIAttribute) std::vector<Ref<UIImage>> uiImagesEmptyStars;
    std::string spriteStar = "Star"; ///< of the atlas of the stars, as the next one
    std::string spritePadlock = "Lock";

    void WhenDestroyed() override { CleanUp(); }

protected:
    void WhenBound() override;
    void OnClick() override;

private:
    UserData userDataIDs;
    Callback<void(const UserData& userDataIDs)> onClickDel;
    XUIImageLoader imageLoader;
};
