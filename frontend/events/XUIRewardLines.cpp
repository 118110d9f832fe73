/*
 * Rewards are turned into texts and sprites, which are then laid over the fixed text blocks and
 * images of the widget. Both loops run over the widgets, so spare ones collapse and entries beyond
 * the last widget aren't shown.
 */
#include "frontend/events/XUIRewardLines.h"

#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/RewardLists.h"
#include "ui/text/TextTokens.h"
#include "ui/text/UIPalette.h"

using enum UIElement::VisibilityType;

void XUIRewardLines::Show(const std::vector<std::string>& rewards) const
{
    const RewardLines lines = BuildForRewards(rewards);
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(lines.texts.empty() && lines.sprites.empty() ? Collapsed : Visible);
    for (std::size_t i = 0; i < uiTextBlockLines.size(); ++i) {
        std::string text = i < lines.texts.size() ? lines.texts[i] : "";
        // Removed before the test for empty text, so that a line of nothing but tokens collapses
        // too.
        RemoveToken("s", text); // Size and colour are those of the line.
        RemoveToken("C:", text);
        uiTextBlockLines[i]->SetVisibility(text.empty() ? Collapsed : Visible);
        uiTextBlockLines[i]->SetText(UIPalette::Expand(text));
    }
    for (std::size_t i = 0; i < uiImageLines.size(); ++i) {
        std::string sprite = i < lines.sprites.size() ? lines.sprites[i] : "";
        std::string colour;
        // The colour is split off first, since SetSprite needs the bare name. Without such a token
        // colour stays empty, and cW is passed along for that case.
        ExtractToken("C:", sprite, colour);
        UIImage& image = *uiImageLines[i];
        image.SetVisibility(sprite.empty() ? Collapsed : Visible);
        image.SetVertexColour(UIPalette::Fetch(colour, UIPalette::cW));
        SafeUI::SetSprite(&image, sprite);
    }
}

#include "frontend/events/XUIRewardLines.described.h"
