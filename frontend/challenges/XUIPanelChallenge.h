// XUIPanelChallenge.h: invites the player to the season's challenges, wherever there is room for more than a line. A tap leads there.
//
//     panel->Populate(); // When the screen begins, and when the player has got something.
#pragma once

#include "engine/Math.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class UIImage;
class XUIButtonHelper;
class XUINotifyIcon;

/// In gold for who has a pass, or else in silver.
class XUIPanelChallenge final : public Widget
{
    REFLECTED_OBJECT(XUIPanelChallenge)

public:
    struct Skin {
        REFLECTED(Skin)

        Color header;
        Color outline;
        Color glow;
        std::string logo; ///< a sprite
    };

    /// Counts the rewards that wait, on both lines. Without any it marks a season in which he hasn't been yet.
    void Populate() const;
    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }

    Ref<XUIButtonHelper> buttonPanel;
    Ref<UIBorder> uiBorderOutline;
    Ref<UIBorder> uiBorderGlow;
    Ref<UIBorder> uiBorderHeader;
    Ref<UITextBlock> uiTextBlockHeader;
    Ref<UITextBlock> uiTextBlockDetails;
    Ref<UIImage> uiImageLogo;
    MARKED(SafeUIAttribute) Ref<XUINotifyIcon> notifyIcon;

    Skin gold;
    Skin silver;

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void SkinForGoldPass();

    std::optional<bool> isGold;
};

/// Makes an element a little smaller while another one, such as the space that it stands in, is too low for it.
class ScaleChallengePanel final : public Component
{
    REFLECTED_OBJECT(ScaleChallengePanel)

public:
    Ref<UIElement> uIElementToMeasure;
    float minHeight = 640; ///< in layout units
    float scaleFactor = 0.95f;
    Ref<UIElement> uIElementToScale;

    void EachFrame() override;
};
