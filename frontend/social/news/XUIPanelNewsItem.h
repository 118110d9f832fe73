// XUIPanelNewsItem.h: the small picture by which the player opens an article of the news.
#pragma once

#include "engine/Callback.h"
#include "player/PostRequests.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/pictures/XUIRemoteImageLoader.h"

class UIBorder;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUINotifyIcon;

class XUIPanelNewsItem final : public Widget
{
    REFLECTED_OBJECT(XUIPanelNewsItem)

public:
    void Populate(const MetaMessage& message, Callback<void(XUIPanelNewsItem& item)> newOnClick);
    const MetaMessage& GetMessage() const { return messageItem; }
    void ShowHighlight(bool show) const;
    /// A badge, as long as he hasn't read it.
    void ShowNotifyIcon(bool show) const;

    Ref<XUIButtonHelper> buttonPanel;
    Ref<UIImage> uiImageItem;
    Ref<UITextBlock> uiTextBlockTitle; ///< while there is no picture
    Ref<UIBorder> uiBorderHighlight;
    Ref<XUINotifyIcon> notifyIcon;

    void WhenDestroyed() override { imageItemLoader.CleanUp(); }

protected:
    void WhenBound() override;

private:
    MetaMessage messageItem;
    Callback<void(XUIPanelNewsItem& item)> onClick;
    XUIRemoteImageLoader imageItemLoader;
};
