// XUIPanelOfferLink.h: praises a pack that is for sale now, and leads there.
#pragma once

#include "ui/framework/lookup/Widget.h"

class UIImage;
class UITextBlock;
class XUIButtonHelper;

class XUIPanelOfferLink final : public Widget
{
    REFLECTED_OBJECT(XUIPanelOfferLink)

public:
    /// By the pack's id or that of its purchase. If it isn't for sale, the panel is gone. The callback is called when the player wants to
    /// see it, which he can only if that is enabled.
    void Populate(const std::string& gachaID, const std::string& infoText, bool enableOpen,
                  Callback<void(const std::string& gachaID)> onShow);
    void Show();
    void Hide();
    bool GetIsVisible() const;

    Ref<UIImage> uiImageChest;
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockInfo;
    Ref<XUIButtonHelper> buttonOpen;

protected:
    void WhenBound() override;

private:
    void Open();

    std::string gachaID;
    Callback<void(const std::string& gachaID)> onShowAction;
    bool isValid = false;
};
