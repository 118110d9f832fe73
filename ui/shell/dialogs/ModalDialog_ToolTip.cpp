/*
 * Fills a box with lines of pictures and texts and puts it beside an element. Show refuses an
 * empty payload; otherwise Populate fills the lines and leaves the box off screen, since its place
 * isn't known yet. EachFrame then tries Place until it succeeds, and after that keeps asking the
 * update delegate, if there is one, for the present texts. A touch, the back button or an empty
 * answer of that delegate hides the dialog, and OnPreHide passes the close delegate on.
 */
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextTokens.h"
#include "ui/text/UIPalette.h"

namespace
{

using VisibilityType = UIElement::VisibilityType;

constexpr Vector2 offScreen{-10000, -10000};

} // namespace

ModalDialog_ToolTip* ModalDialog_ToolTip::Show(Payload payload)
{
    // The close delegate runs before Show returns, so a caller that waits for the end isn't left
    // waiting, but has no pointer yet when it is called.
    if (payload.texts.empty() && payload.sprites.empty()) {
        if (payload.closeDelegate)
            payload.closeDelegate();
        return nullptr;
    }
    const DialogBasePayload options{.fader = payload.fader};
    return ModalDialogPrefabBase::Show<ModalDialog_ToolTip>(&UIPrefabContainer::prefabDialogToolTip, std::move(payload), options);
}

void ModalDialog_ToolTip::Populate()
{
    ShowSprites();
    ShowTexts(payload.texts);
    // Needs the visibilities that the two calls above have set.
    if (payload.reclaimSpriteColumn)
        ReclaimSpriteColumn();
    // For OnItem GetTab gives null, which matches no existing tab, so they all collapse.
    for (UIElement* tab : {uiElementTabAbove.Get(), uiElementTabBelow.Get(), uiElementTabLeft.Get(), uiElementTabRight.Get()})
        SafeUI::SetVisibility(tab, tab == GetTab() ? VisibilityType::Visible : VisibilityType::Collapsed);
    uiElementBox->SetOffset(offScreen);
    isPlaced = false;
    UIRoot::AddTouchEvent(UIRoot::TouchEvent::Click, GetRoot(), Bind(this, [](ModalDialog_ToolTip& self, Vector2 /*position*/) {
                              self.HideI(); // Wherever it's touched, also on the box.
                          }));
}

void ModalDialog_ToolTip::ShowSprites()
{
    constexpr std::string_view file = "FILE:";

    // A deque, because emplace_back leaves the loaders already in it where they are. Filling the
    // dialog again drops the former ones.
    imageLoaders = std::make_unique<std::deque<XUIImageLoader>>();
    for (std::size_t i = 0; i < uiImageLines.size(); ++i) {
        std::string sprite = i < payload.sprites.size() ? payload.sprites[i] : "";
        UIImage& image = *uiImageLines[i];
        image.SetVisibility(sprite.empty() ? VisibilityType::Collapsed : VisibilityType::Visible);
        if (sprite.empty())
            continue;
        // The colour tag has to come off first: the test for "FILE:" and the search for the atlas
        // both need the bare name.
        std::string colour;
        ExtractToken("C:", sprite, colour);
        image.SetVertexColour(UIPalette::Fetch(colour, UIPalette::cW));
        if (sprite.starts_with(file)) {
            XUIImageLoader& loader = imageLoaders->emplace_back();
            loader.Bind(&image, true);
            loader.LoadFromPath(sprite.substr(file.size()));
            continue;
        }
        image.SetAtlas(UIAtlas::FindWithSprite(sprite));
        image.SetAtlasSprite(sprite);
    }
}

void ModalDialog_ToolTip::ShowTexts(const std::vector<std::string>& texts)
{
    // Lines beyond the texts collapse: with three lines and one text, the last two go. EachFrame
    // calls this too, and the pictures then stay as they are.
    for (std::size_t i = 0; i < uiTextBlockLines.size(); ++i) {
        const std::string text = i < texts.size() ? texts[i] : "";
        uiTextBlockLines[i]->SetVisibility(text.empty() ? VisibilityType::Collapsed : VisibilityType::Visible);
        if (!text.empty())
            uiTextBlockLines[i]->SetText(UIPalette::Expand(text));
    }
}

void ModalDialog_ToolTip::ReclaimSpriteColumn()
{
    const auto isVisible = [](const auto& element) { return element->GetVisibility() == VisibilityType::Visible; };
    const std::size_t count = std::min(uiImageLines.size(), uiTextBlockLines.size());
    if (std::none_of(uiImageLines.begin(), uiImageLines.begin() + std::ptrdiff_t(count), isVisible))
        return;
    for (std::size_t i = 0; i < count; ++i) {
        if (isVisible(uiImageLines[i]) || !isVisible(uiTextBlockLines[i]))
            continue;
        RectOffset margin = uiTextBlockLines[i]->GetMargin();
        // A left margin of 50 beside a collapsed picture 40 wide becomes 10. It starts from the
        // present margin, so a second call would move the text further.
        margin.left -= std::int32_t(uiImageLines[i]->GetWidth());
        uiTextBlockLines[i]->SetMargin(margin);
    }
}

UIElement* ModalDialog_ToolTip::GetTab() const
{
    // The tab is on the side that faces the element: a box above it has its tab below.
    switch (payload.layout) {
    case Layout::AboveItem:
        return uiElementTabBelow;
    case Layout::BelowItem:
        return uiElementTabAbove;
    case Layout::LeftItem:
        return uiElementTabRight;
    case Layout::RightItem:
        return uiElementTabLeft;
    case Layout::OnItem:
        break;
    }
    return nullptr;
}

void ModalDialog_ToolTip::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    if (!isPlaced)
        Place();
    if (!payload.updateDelegate)
        return;
    // While the dialog is busy an empty answer doesn't close it. The delegate is asked again in
    // the next frame.
    const std::vector<std::string> texts = payload.updateDelegate();
    if (!texts.empty())
        ShowTexts(texts);
    else if (!IsBusy())
        OnAndroidBackButton();
}

/// The element may go or move later: the tooltip stays.
void ModalDialog_ToolTip::Place()
{
    // Without a result the box stays off screen and the next frame tries again. The result becomes
    // the tab's shift along its side.
    const std::optional<Vector2> missed = PlaceBeside(payload.uiFocus, payload.atPosition, payload.layout, *uiElementBox);
    if (!missed)
        return;
    isPlaced = true;
    UIElement* tab = GetTab();
    if (!tab)
        return;
    // The tab stands in the middle of its side. It follows the element, but not beyond the box.
    const auto limit = [](float way, float side, float own) {
        // With a side of 200 and a tab of 40 the shift stays within -80 and 80. For a tab longer
        // than the side both limits are 0, as std::clamp needs a lower limit that isn't above the
        // upper one.
        return std::clamp(way, -std::max(side - own, 0.f) / 2, std::max(side - own, 0.f) / 2);
    };
    const float scale = UIManager::GetDefinitionScalar();
    // Render sizes are divided by the scale to match the units of offsets: 400 at a scale of 2
    // counts as 200.
    const Size box = uiElementBox->GetRenderSize();
    const Size size = tab->GetRenderSize();
    if (payload.layout == Layout::AboveItem || payload.layout == Layout::BelowItem)
        tab->SetOffset({limit(missed->x, box.width / scale, size.width / scale), 0});
    else
        tab->SetOffset({0, limit(missed->y, box.height / scale, size.height / scale)});
}

void ModalDialog_ToolTip::OnPreHide()
{
    if (payload.closeDelegate)
        SetOnClosedDelegate(payload.closeDelegate);
    ModalDialogPrefabBase::OnPreHide();
}

#include "ui/shell/dialogs/ModalDialog_ToolTip.described.h"
