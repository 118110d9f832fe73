/*
 * Fills one picture tile with a news message and hands a touch on it back to whoever filled it.
 * Populate stores the message and the callback before it draws, because ShowNotifyIcon reads the
 * stored message and the click handler reads the stored callback.
 */
#include "frontend/social/news/XUIPanelNewsItem.h"

#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

namespace
{

constexpr Color colourHighlightOn = UIPalette::cY, colourHighlightOff = UIPalette::cPanel;

} // namespace

void XUIPanelNewsItem::WhenBound()
{
    imageItemLoader.Bind(uiImageItem, "NewsItem:Thumbnail", true);
    // The callback is looked up at the touch, so binding once serves later calls of Populate too,
    // and a touch without a callback does nothing.
    buttonPanel->WhenClicked(Bind(this, [](XUIPanelNewsItem& self) {
        if (self.onClick)
            self.onClick(self);
    }));
}

void XUIPanelNewsItem::Populate(const MetaMessage& message, Callback<void(XUIPanelNewsItem& item)> newOnClick)
{
    messageItem = message;
    onClick = std::move(newOnClick);
    const std::string& picture = message.Text(4);
    imageItemLoader.LoadRemoteImage(picture.empty() ? "" : TextManager::Msg(picture));
    uiTextBlockTitle->SetText(UIPalette::Expand(TextManager::Msg(message.Text(0))));
    ShowHighlight(false);
    ShowNotifyIcon(true);
}

void XUIPanelNewsItem::ShowHighlight(bool show) const
{
    uiBorderHighlight->SetVertexColour(show ? colourHighlightOn : colourHighlightOff);
}

void XUIPanelNewsItem::ShowNotifyIcon(bool show) const
{
    if (show && !messageItem.IsRead())
        notifyIcon->Show(true, XUINotifyIcon::Badge::Red);
    else
        notifyIcon->Hide(true);
}

#include "frontend/social/news/XUIPanelNewsItem.described.h"
