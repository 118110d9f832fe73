/*
 * Colours a row of blocks by a part's level, and shows a sign where a mission asks for more. Show
 * keeps a copy of the Progress, from which Draw paints everything; after that EachFrame touches
 * only the colour of the next block, while it pulses or blinks.
 */
#include "frontend/armory/XUIWeaponPartProgressBars.h"

#include "engine/Time.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/shell/Colours.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr Color colourBlockDefault{1, 1, 1, 0.3f};
constexpr Color colourBlockActive{1, 1, 1, 0.99f};
constexpr Color colourBlockNext{0, 0.796f, 1, 0.99f};
constexpr Color colourAnimationB{1, 1, 1, 0.99f};

/// From 0 to 1 and back, once a second.
float Pulse()
{
    // The phase runs from 0 to 2 within a second, and its upper half is folded back: 0.25 s gives
    // 0.5, and 0.75 s gives 1.5, which becomes 0.5 again.
    const double phase = std::fmod(2 * Time::time, 2.0);
    return float(phase < 1 ? phase : 2 - phase);
}

} // namespace

void XUIWeaponPartProgressBars::Show(const Progress& newProgress)
{
    progress = newProgress;
    isAnimating = false;
    Draw();
}

void XUIWeaponPartProgressBars::SetState(CriteriaPanelData::State state)
{
    progress.state = state;
    // Going through Show also ends a running pulse.
    Show(progress);
}

void XUIWeaponPartProgressBars::Hide()
{
    isAnimating = false;
    for (const Ref<UIBorder>& block : uiBorderBlocks)
        block->SetVisibility(Collapsed);
    for (const Ref<UIImage>& indicator : uiImageIndicators)
        indicator->SetVisibility(Collapsed);
}

void XUIWeaponPartProgressBars::SetAlpha(float alpha) const
{
    for (const Ref<UIBorder>& block : uiBorderBlocks)
        block->SetVertexColour(::SetAlpha(block->GetVertexColour(), alpha));
}

void XUIWeaponPartProgressBars::ShowAnimating(bool enable)
{
    // The exchange yields the old value, so this draws only when a pulse ends, to replace the
    // colour it left on the block.
    if (std::exchange(isAnimating, enable) && !enable)
        Draw();
}

void XUIWeaponPartProgressBars::EachFrame()
{
    if (!isAnimating && !progress.flashNext)
        return;
    UIBorder* next = GetNextBlock();
    if (!next)
        return;
    // The pulse goes before the blinking, which changes colour with each whole second.
    if (isAnimating)
        next->SetVertexColour(Lerp(colourBlockNext, colourAnimationB, Pulse()));
    else
        next->SetVertexColour(std::int64_t(Time::time) % 2 != 0 ? colourBlockNext : colourBlockDefault);
}

UIBorder* XUIWeaponPartProgressBars::GetNextBlock() const
{
    // Blocks count from 0, so the level is itself the index of the next one: at level 2, blocks 0
    // and 1 are filled and block 2 is next. At the last level the index lies past the end.
    const auto next = std::size_t(progress.level);
    return next < uiBorderBlocks.size() ? uiBorderBlocks[next].Get() : nullptr;
}

void XUIWeaponPartProgressBars::Draw() const
{
    for (int i = 0; i < int(uiBorderBlocks.size()); ++i) {
        UIBorder& block = *uiBorderBlocks[std::size_t(i)];
        const bool isNext = i == progress.level && progress.highlightNext;
        block.SetVertexColour(i < progress.level ? colourBlockActive : isNext ? colourBlockNext : colourBlockDefault);
        block.SetVisibility(Visible);
    }
    using enum CriteriaPanelData::State;
    const bool isMissing = progress.state == Required || progress.state == Suggested;
    for (const Ref<UIImage>& indicator : uiImageIndicators) {
        indicator->SetVisibility(isMissing && progress.indicatorLevel >= 0 ? Visible : Collapsed);
        // Without a sign the level is -1, which would wrap to 65535 in the unsigned column.
        indicator->SetColumn(std::uint16_t(std::max(progress.indicatorLevel, 0)));
        indicator->SetVertexColour(progress.state == Required ? UIPalette::cR : UIPalette::cY);
    }
}

#include "frontend/armory/XUIWeaponPartProgressBars.described.h"
