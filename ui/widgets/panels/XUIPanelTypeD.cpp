/*
 * Sets the whole look of a tile in one call, Populate, where isPlayable decides between stars in a
 * colour and a greyed padlock, and passes the stored ids to the handler on a click.
 */
#include "ui/widgets/panels/XUIPanelTypeD.h"

#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/UIPalette.h"

using VisibilityType = UIElement::VisibilityType;

void XUIPanelTypeD::WhenBound()
{
    XUIPanelBase::WhenBound();
    imageLoader.Bind(uiImageMain, true);
}

void XUIPanelTypeD::OnClick()
{
    if (const auto action = onClickDel)
        action(UserData(userDataIDs)); // Which it may change.
}

void XUIPanelTypeD::Populate(const std::string& title, const std::string& icon, int stars, Color colour, bool isPlayable)
{
    constexpr int padlock = 2; ///< the index of its image
    const auto show = [](UIImage& image, bool isShown) {
        image.SetVisibility(isShown ? VisibilityType::Visible : VisibilityType::Collapsed);
    };
    for (int i = 0; i < int(uiImagesStars.size()); ++i) {
        UIImage& star = *uiImagesStars[std::size_t(i)];
        star.SetAtlasSprite(isPlayable ? spriteStar : spritePadlock);
        // With 2 stars, images 0 and 1 show and the rest collapse. Locked, just image 2 shows, so
        // a list of fewer than three has no padlock.
        show(star, isPlayable ? i < stars : i == padlock);
    }
    for (int i = 0; i < int(uiImagesEmptyStars.size()); ++i)
        show(*uiImagesEmptyStars[std::size_t(i)], isPlayable && i < stars);

    const Color frame = isPlayable ? colour : UIPalette::cGyM;
    // The outline takes over the colour but not its alpha, which the footer below does keep.
    uiBorderOutline->SetVertexColour({frame.r, frame.g, frame.b, 254 / 255.f});
    uiImageMain->SetVertexColour(isPlayable ? Color::white : colourOff);
    uiBorderFooterFG->SetVertexColour(frame);
    uiTextBlockFooterTitle->SetText(title);
    uiTextBlockFooterTitle->SetFontColour(isPlayable ? UIPalette::cW : UIPalette::cGyL);
    // Both branches are needed, as a panel that is filled again may have changed from playable to
    // locked or back.
    if (isPlayable)
        InstallEventHandlers();
    else
        RemoveEventHandlers();
    imageLoader.LoadFromPath(icon);
}

#include "ui/widgets/panels/XUIPanelTypeD.described.h"
