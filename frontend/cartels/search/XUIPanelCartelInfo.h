// XUIPanelCartelInfo.h: a cartel in one line. Its template is sample/templates/cartels/Info.json.
#pragma once

#include "engine/Callback.h"
#include "player/MetaCartel.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class XUIButtonHelper;
class XUICartelIcon;

class XUIPanelCartelInfo final : public Widget
{
    REFLECTED_OBJECT(XUIPanelCartelInfo)

public:
    void Populate(const MetaCartel& cartel);
    /// For boards, which know no more of it. The name is as players wrote it.
    void Populate(std::int32_t icon, const std::string& name, std::int32_t numMembers);
    /// What a touch does. Without it nothing.
    void SetAction(Callback<void()> action);
    void SetVisibility(UIElement::VisibilityType visibility);
    void CleanUp();

    Ref<XUICartelIcon> cartelIcon;
    Ref<UITextBlock> uiTextBlockName;
    Ref<UIElement> uiElementMembers;
    Ref<UITextBlock> uiTextBlockMembers;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementTrophies;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockTrophies;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementType;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageType;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonAction;

protected:
    void WhenBound() override;

private:
    TRANSIENT Callback<void()> action;
};

/// The padlock of a cartel, open or closed.
const char* GetCartelAccessSprite(MetaCartelAccess access);
