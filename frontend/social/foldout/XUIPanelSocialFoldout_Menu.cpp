#include "frontend/social/foldout/XUIPanelSocialFoldout_Menu.h"

#include "frontend/loadout/XUIPanelMapDetails_HQItem.h"
#include "missions/LessonServices.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr float duration = 0.15f; // of all its motions, in seconds

} // namespace

void XUIPanelSocialFoldout_Menu::WhenBound()
{
    for (std::size_t i = 0; i < tabs.size(); ++i)
        tabs[i]->WhenClicked(Bind(this, [page = static_cast<SocialPage>(i)](XUIPanelSocialFoldout_Menu& self) {
            if (self.onClickPage)
                self.onClickPage(page);
        }));
}

void XUIPanelSocialFoldout_Menu::Populate()
{
    const bool hidesNews = !(*LessonServices::lessonValue)("hideNotifications").empty();
    for (std::size_t i = 0; i < tabs.size(); ++i) {
        XUIPanelMapDetails_HQItem& item = *tabs[i];
        const SocialTab* tab = SocialTab::Find(static_cast<SocialPage>(i));
        item.GetSceneObject().RequireComponent<UIElement>().SetVisibility(tab ? Visible : Collapsed);
        if (!tab)
            continue;
        const SocialTab::Setup& setup = tab->GetSetup();
        item.uiImage->SetAtlasSprite(setup.sprite);
        item.uiTextBlock->SetText(TextManager::Msg(!isFull && setup.shortTitle ? setup.shortTitle : setup.title));
        item.SetEnabled(tab->IsEnabled());
        if (XUINotifyIcon* badge = item.GetNotifyIcon())
            badge->Show(hidesNews ? UINotifyCounts() : tab->Count());
    }
}

void XUIPanelSocialFoldout_Menu::SetSelected(SocialPage page)
{
    for (std::size_t i = 0; i < tabs.size(); ++i)
        tabs[i]->SetSelected(i == static_cast<std::size_t>(page));
}

UIElement* XUIPanelSocialFoldout_Menu::GetTab(SocialPage page) const
{
    const auto index = static_cast<std::size_t>(page);
    return index < tabs.size() && SocialTab::Find(page) ? tabs[index]->button->GetUI() : nullptr;
}

// ---- Its motions

void XUIPanelSocialFoldout_Menu::Resize(bool fullWidth, bool immediate)
{
    growth.Cancel();
    isFull = fullWidth;
    Arrange();
    UIElement& ui = GetUI();
    const float width = isFull ? widthFull : widthMini;
    if (immediate)
        ui.SetWidth(width);
    else
        growth = Tween::Start<float>(GetSceneObject(), {.from = ui.GetWidth(),
                                                        .to = width,
                                                        .duration = duration,
                                                        .ease = Ease::InOutCubic,
                                                        .step = Bind(&ui, [](UIElement& self, float value) { self.SetWidth(value); })});
}

void XUIPanelSocialFoldout_Menu::StartTransitionIn(bool immediate)
{
    constexpr float beyondTheEdge = 500;
    slide.Cancel();
    UIElement& ui = GetUI();
    ui.SetOffset({immediate ? 0 : beyondTheEdge, 0});
    if (!immediate)
        slide =
            Tween::Start<float>(GetSceneObject(), {.from = beyondTheEdge,
                                                   .duration = duration,
                                                   .ease = Ease::InOutCubic,
                                                   .step = Bind(&ui, [](UIElement& self, float value) { self.SetOffset({value, 0}); })});
}

void XUIPanelSocialFoldout_Menu::Arrange() const
{
    using Horizontal = UIElement::HorizontalAlignmentType;
    using Vertical = UIElement::VerticalAlignmentType;
    for (const Ref<XUIPanelMapDetails_HQItem>& item : tabs) {
        UIImage& image = *item->uiImage;
        image.SetHorizontalAlignment(isFull ? Horizontal::Left : Horizontal::Center);
        image.SetVerticalAlignment(isFull ? Vertical::Center : Vertical::Top);
        image.SetMargin(isFull ? RectOffset{.left = 18} : RectOffset{.top = 8});
        UITextBlock& text = *item->uiTextBlock;
        text.SetFontScale(isFull ? 0.8f : 0.6f);
        text.SetTextHorizontalAlignment(isFull ? UITextBlock::TextHorizontalAlignmentType::LeftDirectional
                                               : UITextBlock::TextHorizontalAlignmentType::Center);
        text.SetVerticalAlignment(isFull ? Vertical::Center : Vertical::Bottom);
        text.SetMargin(isFull ? RectOffset{.left = 72, .right = 48} : RectOffset{.left = 4, .right = 4, .bottom = 6});
        if (XUINotifyIcon* badge = item->GetNotifyIcon()) {
            badge->GetUIElement()->SetVerticalAlignment(isFull ? Vertical::Center : Vertical::Top);
            badge->GetUIElement()->SetMargin({.right = isFull ? 14 : 2});
        }
    }
}

#include "frontend/social/foldout/XUIPanelSocialFoldout_Menu.described.h"
