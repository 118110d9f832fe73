// PushButton.h: controls that do something when they are touched.
#pragma once

#include "ui/framework/controls/UIControl.h"

/// It is smaller while it's held. Letting go of it elsewhere does nothing.
class PushButton : public UIControl
{
    REFLECTED_OBJECT(PushButton)

public:
    void OnClick(Vector2 position) override;
    void OnRelease(Vector2 position) override;
    void OnLeave(Vector2 position) override;

protected:
    virtual void Push() {}
};

/// Shows a dialog, or lets it go.
class ShowButton final : public PushButton
{
    REFLECTED_OBJECT(ShowButton)

public:
    Ref<SceneObject> object; ///< with a FadingDialog
    bool shows = true;

protected:
    void Push() override;
};

/// Gives the border in it the next of its colours.
class ColourButton final : public PushButton
{
    REFLECTED_OBJECT(ColourButton)

public:
    std::vector<Color> colours;

protected:
    void Push() override;

private:
    std::size_t next = 0;
};

/// Lets the player change the text in it.
class TextButton final : public PushButton
{
    REFLECTED_OBJECT(TextButton)

public:
    std::int32_t maxLength = 24;

protected:
    void Push() override;
};
