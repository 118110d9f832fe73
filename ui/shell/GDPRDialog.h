// GDPRDialog.h: asks players, before they play, to accept the terms and how their data are treated. Its text has a link to each page.
#pragma once

#include "engine/GlobalState.h"
#include "engine/Task.h"
#include "ui/framework/lookup/Widget.h"

class UIGrid;
class UITextBlock;
class XUIButtonHelper;

/// Stands in the scene Boot, as it shows before any content has come, and asks for ConsentCheck.
class GDPRDialog final : public Widget
{
    REFLECTED_OBJECT(GDPRDialog)

public:
    /// Ends with 0 when the player accepts, 1 when he touches the link about privacy, 2 for that with the terms. It only closes when he
    /// accepts: until then it's to be called again. The first answer is the button's caption. In the text, the first image is the link to
    /// the terms, the second that about privacy.
    Task<int> Ask(std::string title, std::string text, std::vector<std::string> answers);
    /// Whether one waits for the player.
    static bool IsActive();

    Ref<SceneObject> window; ///< what shows and hides
    Ref<XUIButtonHelper> buttonPrivacy;
    Ref<XUIButtonHelper> buttonTerms;
    Ref<XUIButtonHelper> buttonAccept;
    Ref<UIGrid> uiGridButtonPositioner; ///< fills the screen, and has the buttons of both links
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockBody;

    /// The links follow the text, wherever its layout puts them.
    void EachFrameLate() override;

protected:
    void WhenBound() override;

private:
    void Answer(int number);
    void PositionButton(XUIButtonHelper& button, int token) const;

    TaskSource<int> answer;
    static inline Global<Ref<GDPRDialog>> active;
};
