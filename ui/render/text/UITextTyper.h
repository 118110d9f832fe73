// UITextTyper.h: lets a text appear letter by letter, as if somebody typed it, and disappear the same way.
#pragma once

#include "engine/AnimationCurve.h"
#include "engine/Component.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/TextCodepoint.h"

class Mesh;
class UITextBlock;

/// Stands beside a text element. It changes no more than the colours of the finished mesh, so that typing costs little.
class UITextTyper final : public Component
{
    REFLECTED_OBJECT(UITextTyper)

public:
    float charInitalTimeOffset = 0.5f; ///< seconds until the first letter
    float charStartTimeOffset = 0.05f; ///< from one letter to the next
    float fadeSpeedMultiply = 12;      ///< letters that one could fade in within a second
    bool randomDecodeText = false;     ///< letters that fade in show others, by chance
    bool randomFlashes = false;        ///< letters that have come fade in again, by chance
    float flashMax = 1;                ///< how far they are then
    float flashMin = -1;
    AnimationCurve fadeInCurve = AnimationCurve::Linear(0, 0, 1, 1); ///< how well a letter is seen while it comes
    AnimationCurve fadeOutCurve = AnimationCurve::Linear(0, 1, 1, 0);
    Ref<UIBorder> textBorder; ///< is made as wide as the text
    float textBorderPadding = 8;

    bool showOnEnable = true;
    // What is to be done, in the next frame in which the text can be seen. Then they are false again.
    bool showText = false;
    bool hideText = false;
    bool clearText = false; ///< hide it at once

    /// Types the text again from its beginning.
    void Restart();
    void RestartWithText(const std::string& newText);
    void JumpToEnd();
    bool IsTyping() const { return motion == Motion::Typing; }

    // For the typer beside a text, if there is one.

    static void RestartTyperText(const UITextBlock& text);
    /// Without its typer the whole text is shown.
    static void UseTyper(UITextBlock& text, bool enable, bool restart);

    /// After the roots, which make the mesh.
    void EachFrameLate() override;
    void WhenEnabled() override;
    void WhenDisabled() override;

private:
    enum class Motion : std::uint8_t { None, Typing, UnTyping };

    /// A letter that is drawn.
    struct CharData {
        TextCodepoint textCP;
        std::size_t vertexIndex = 0; ///< the first of its four
        float timeOffset = 0;        ///< when it begins
        float alphaTimeValue = 0;    ///< how far it is, from 0 to 1
        float alphaValue = 0;
    };

    /// Finds the letters. False if the text can't be seen yet.
    bool InitText();
    void TakeRequests();
    void Begin(Motion next);
    /// When each letter begins.
    void SetTimes();
    void UpdateType();
    void Show() const;
    /// Shows one letter in the place of another.
    void Decode(const CharData& letter, std::span<Vector2> uvs) const;
    void StopSound() const;

    Ref<UITextBlock> textComp;
    std::vector<CharData> charDataList; ///< in the order in which they are typed
    Motion motion = Motion::None;
    bool isHidden = true; ///< while nothing moves
    float charTime = 0;   ///< since the motion began
};
