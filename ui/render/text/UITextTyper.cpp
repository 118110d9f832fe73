/*
 * Fades the letters of a finished text mesh in or out one after another by rewriting the alpha of
 * their vertices. Requests from outside mostly set flags; EachFrameLate then finds the letters,
 * takes the flags, moves the motion on and writes the mesh, in that order. Each step needs the one
 * before: Begin resets the letters just found, and Show needs vertex indices that fit the present
 * mesh. Progress is kept in charDataList from frame to frame, by a letter's place and not by what
 * it is.
 */
#include "ui/render/text/UITextTyper.h"

#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/sound/Sound.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

constexpr std::string_view sound = "Hud/TextLoop";

/// Its letters are where they can be seen, if it has any.
bool IsLaidOut(const UITextBlock& text)
{
    using Flags = UIElement::CoreFlags;
    return text.GetIsVisibleInHierarchy() && !text.ReadFlag(Flags::MeasureDirty) && !text.ReadFlag(Flags::ArrangeDirty) &&
           !text.ReadFlag(Flags::RenderDirty);
}

} // namespace

// ---- What others ask for

void UITextTyper::Restart()
{
    StopSound();
    showText = true;
    // New entries begin with alpha 0, so nothing of the old progress shows. The motion itself
    // changes only when TakeRequests sees the flag.
    charDataList.clear();
}

void UITextTyper::RestartWithText(const std::string& newText)
{
    // textComp is first looked up in WhenEnabled; before that the new text is dropped.
    if (!textComp)
        return;
    textComp->SetText(newText);
    RestartTyperText(*textComp);
}

void UITextTyper::JumpToEnd()
{
    // All start times are passed at once, but each letter still fades at its own speed: with a
    // multiplier of 12 the rest appears within about a twelfth of a second. Begin sets charTime
    // back, so this doesn't carry over to a later motion.
    constexpr float longEnough = 1000;
    if (motion == Motion::Typing)
        charTime += longEnough;
}

void UITextTyper::RestartTyperText(const UITextBlock& text)
{
    if (auto* typer = text.GetSceneObject().GetComponent<UITextTyper>()) {
        typer->SetEnabled(true);
        typer->Restart();
    }
}

void UITextTyper::UseTyper(UITextBlock& text, bool enable, bool restart)
{
    auto* typer = text.GetSceneObject().GetComponent<UITextTyper>();
    if (!typer)
        return;
    typer->SetEnabled(enable);
    // The mesh still has the alphas that Show wrote last. Only a rebuilt one shows the whole text.
    if (!enable)
        text.InvalidateMesh();
    else if (restart)
        typer->Restart();
}

// ---- Its life

void UITextTyper::WhenEnabled()
{
    textComp = GetSceneObject().GetComponent<UITextBlock>();
    showText = showText || showOnEnable;
}

void UITextTyper::WhenDisabled()
{
    StopSound();
}

void UITextTyper::StopSound() const
{
    if (Sound::IsActive(sound, &GetSceneObject()))
        Sound::Stop(sound, &GetSceneObject());
}

void UITextTyper::EachFrameLate()
{
    // A hidden text is never at rest, because a rebuilt mesh would show its letters again. A text
    // typed to its end needs no more work.
    const bool isAtRest = motion == Motion::None && !isHidden && !showText && !hideText && !clearText;
    if (isAtRest)
        return;
    if (motion != Motion::None && !(textComp && textComp->GetIsVisibleInHierarchy()))
        StopSound(); // It types on when it is seen again.
    if (!InitText()) {
        // Only a text that is empty, or laid out without letters, ends the motion. One that is
        // just out of sight or dirty keeps it and goes on later.
        if (motion != Motion::None && textComp && (textComp->GetText().empty() || IsLaidOut(*textComp))) { // It has no letters.
            StopSound();
            showText = showText || motion == Motion::Typing; // Those that come next.
            motion = Motion::None;
        }
        return;
    }
    TakeRequests();
    if (motion != Motion::None)
        UpdateType();
    Show();
}

// ---- The letters

bool UITextTyper::InitText()
{
    const std::span<const TextCodepoint> letters =
        textComp && IsLaidOut(*textComp) ? textComp->GetTextCodepointsDisplay() : std::span<const TextCodepoint>{};
    if (letters.empty())
        return false;
    const bool runsLeft = textComp->GetBaseRTL();
    static std::vector<CharData> found;
    found.clear();
    std::size_t vertexCount = 0;
    for (const TextLineInfo& line : textComp->GetLineInfoDisplay()) {
        const std::size_t first = found.size();
        // endIndex belongs to the line, hence the 1.
        for (const TextCodepoint& letter : letters.subspan(line.startIndex, line.endIndex + 1 - line.startIndex)) {
            if (letter.IsDrawn()) {
                found.push_back({.textCP = letter, .vertexIndex = vertexCount});
                vertexCount += 4;
            }
        }
        // Only the order of typing turns round; each letter keeps its vertices. Three drawn
        // letters with indices 0, 4 and 8 are typed as 8, 4, 0.
        if (runsLeft)
            std::reverse(found.begin() + std::ptrdiff_t(first), found.end());
    }

    // It goes on where it was, also with other letters: a countdown would never be whole otherwise.
    charDataList.resize(found.size());
    // The progress of place i stays, whichever letter is there now. Places that are added start
    // from 0.
    for (std::size_t i = 0; i < found.size(); ++i) {
        charDataList[i].textCP = found[i].textCP;
        charDataList[i].vertexIndex = found[i].vertexIndex;
    }
    SetTimes();
    if (textBorder)
        textBorder->SetWidth(textComp->GetRenderSize().width / UIManager::GetDefinitionScalar() + textBorderPadding);
    return true;
}

void UITextTyper::TakeRequests()
{
    // With several flags set the last one taken wins: clear and show types from nothing, show and
    // hide fades out.
    if (std::exchange(clearText, false)) {
        Begin(Motion::None);
        isHidden = true;
    }
    if (std::exchange(showText, false))
        Begin(Motion::Typing);
    if (std::exchange(hideText, false))
        Begin(Motion::UnTyping);
}

void UITextTyper::Begin(Motion next)
{
    motion = next;
    charTime = 0;
    // Progress 0 is the start of both motions. When fading out, UpdateType evaluates the curve
    // before Show runs, so this zero alpha doesn't reach the mesh.
    for (CharData& letter : charDataList)
        letter.alphaTimeValue = letter.alphaValue = 0;
    SetTimes();
}

void UITextTyper::SetTimes()
{
    // With the default times, four letters start typing at 0.5, 0.55, 0.6 and 0.65 seconds. They
    // vanish from the last to the first, at 0.15, 0.1, 0.05 and 0, without the initial wait.
    const std::size_t count = charDataList.size();
    for (std::size_t i = 0; i < count; ++i)
        charDataList[i].timeOffset =
            motion == Motion::UnTyping ? charStartTimeOffset * float(count - 1 - i) : charInitalTimeOffset + charStartTimeOffset * float(i);
}

void UITextTyper::UpdateType()
{
    const bool types = motion == Motion::Typing;
    const AnimationCurve& curve = types ? fadeInCurve : fadeOutCurve;
    // Looks at the progress before this frame's step. The exact comparison works because std::min
    // below ends at 1 itself; an empty list counts as over.
    const bool isOver = std::ranges::all_of(charDataList, [](const CharData& each) { return each.alphaTimeValue == 1; });
    charTime += Time::unscaledDelta;
    if (!isOver && charTime >= (types ? charInitalTimeOffset : 0) && !Sound::IsActive(sound, &GetSceneObject()))
        Sound::Play(sound, &GetSceneObject());
    for (CharData& letter : charDataList) {
        if (charTime >= letter.timeOffset)
            letter.alphaTimeValue = std::min(letter.alphaTimeValue + Time::unscaledDelta * fadeSpeedMultiply, 1.f);
        // The letter that starts last never flashes, so the motion is sure to end.
        const CharData& last = types ? charDataList.back() : charDataList.front();
        const bool mayFlash = randomFlashes && &letter != &last && letter.alphaTimeValue >= 0.8f;
        // A draw of -0.4 becomes 0, and the upper limit below 1 keeps the letter unfinished, so it
        // has to fade again.
        if (mayFlash && last.alphaTimeValue < (types ? 0.5f : 1.f))
            letter.alphaTimeValue = std::clamp(Rand::RandomFastFloat(flashMin, flashMax), 0.f, 0.99f);
        letter.alphaValue = curve.Evaluate(letter.alphaTimeValue);
    }
    if (isOver) {
        motion = Motion::None;
        isHidden = !types;
        StopSound();
    }
}

void UITextTyper::Show() const
{
    const auto* filter = GetSceneObject().GetComponent<MeshFilter>();
    if (!filter || !filter->mesh)
        return;
    Mesh& mesh = *filter->mesh;
    static std::vector<Color> colors;
    static std::vector<Vector2> uvs;
    colors.assign(mesh.GetColors().begin(), mesh.GetColors().end());
    uvs.assign(mesh.GetUvs().begin(), mesh.GetUvs().end());
    const bool decodes = randomDecodeText && motion != Motion::None;
    bool isChanged = decodes;
    for (const CharData& letter : charDataList) {
        if (letter.vertexIndex + 4 > colors.size())
            continue;
        for (std::size_t i = 0; i < 4; ++i) {
            float& alpha = colors[letter.vertexIndex + i].a;
            // The exchange must stand left of the ||, or alphas would no longer be written once
            // isChanged is true.
            isChanged = std::exchange(alpha, letter.alphaValue) != letter.alphaValue || isChanged;
        }
        if (decodes && letter.alphaTimeValue > 0 && letter.alphaTimeValue < 1)
            Decode(letter, std::span(uvs).subspan(letter.vertexIndex, 4));
    }
    if (isChanged)
        mesh.SetColors(colors);
    if (decodes) {
        mesh.SetUvs(uvs);
        textComp->InvalidateMesh(); // In the next frame it has its own letters again.
    }
}

void UITextTyper::Decode(const CharData& letter, std::span<Vector2> uvs) const
{
    UIFontStyle* style = textComp->GetFormat(letter.textCP).fontStyle;
    if (!style || letter.textCP.Has(CharType::Mark | CharType::Emoji))
        return;
    // The remainder keeps the result within A to Z, even if the draw were 26 itself.
    const std::int32_t other = 'A' + std::int32_t(Rand::RandomFastFloat(26)) % 26;
    const Rect place = style->font.GetFontInfo()->GetUVs(style->font.GetCharacterInformation(other, {.character = other}));
    for (std::size_t i = 0; i < 4; ++i) {
        // The corners go round from (x, y) to (right, y), (right, top) and (x, top), with the
        // vertical coordinate mirrored.
        const bool isRight = i == 1 || i == 2, isLower = i >= 2;
        uvs[i] = {isRight ? place.GetRight() : place.x, 1 - (isLower ? place.GetTop() : place.y)};
    }
}

#include "ui/render/text/UITextTyper.described.h"
