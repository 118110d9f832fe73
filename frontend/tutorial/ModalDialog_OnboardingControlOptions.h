// ModalDialog_OnboardingControlOptions.h: asks a new player who uses fingers with which hand he fires. The back key leaves all as it is.
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class ModalDialog_OnboardingControlOptions final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_OnboardingControlOptions)

public:
    struct Payload {
    };
    using Answer = bool; ///< whether he has chosen
    static Task<bool> Ask();

    Ref<XUIButtonHelper> buttonLeft;
    Ref<XUIButtonHelper> buttonRight;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

protected:
    Layers GetLayer() const override { return Layers::ZubUI_Overlay; }
    void WhenBound() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void Choose(bool isLeft);
};
