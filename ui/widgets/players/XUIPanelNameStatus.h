// XUIPanelNameStatus.h: a player's name, with the marks of a VIP and of a black spot.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class XUIPanelNameStatus final : public Widget
{
    REFLECTED_OBJECT(XUIPanelNameStatus)

public:
    const std::string& GetPlayerName() const { return name; }
    /// As the player wrote it: nothing in it counts as markup.
    void SetPlayerName(const std::string& newName);
    void SetNameColour(Color colour);
    /// VIPs have a badge only if the server wants that.
    void ShowVIP(bool isVIP);
    void ShowBS(bool hasBS);

    Ref<UITextBlock> uiTextBlockName;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageVIP;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderVIPBackground;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageBlackSpot;

protected:
    void WhenBound() override;

private:
    std::string name;
};
