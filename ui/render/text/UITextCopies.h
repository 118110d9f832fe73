// UITextCopies.h: components that fill the text element beside them.
#pragma once

#include "engine/Component.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"

/// Shows what another text shows.
class UITextCopy final : public Component
{
    REFLECTED_OBJECT(UITextCopy)

public:
    Ref<UITextBlock> copyFrom;

    /// Before the roots, so that both change in the same picture.
    static constexpr int frameOrder = UIRoot::frameOrder - 1;
    void EachFrameLate() override;
};

/// Takes colours of another text over.
class UITextColourCopy final : public Component
{
    REFLECTED_OBJECT(UITextColourCopy)

public:
    Ref<UITextBlock> copyFrom;
    /// Which colours become the other's first, second and third: 0 to 2. Of several that take the same place, the last list counts.
    std::vector<std::int32_t> copyColour0;
    std::vector<std::int32_t> copyColour1;
    std::vector<std::int32_t> copyColour2;

    static constexpr int frameOrder = UIRoot::frameOrder - 1;
    void EachFrameLate() override;
};

/// Shows numbers that change all the time, as machines do that have much to do.
class UITextBlockNumberGen final : public Component
{
    REFLECTED_OBJECT(UITextBlockNumberGen)

public:
    std::int32_t min = 0;
    std::int32_t max = 10000;
    float updateFreqency = 1; ///< in seconds
    std::string prefix;
    std::string postfix;
    bool countToMax = false; ///< otherwise any number up to six digits

    void WhenEnabled() override;
    void EachFrame() override;

private:
    void SetText();

    float updateTime = 0;
    std::int32_t count = 0;
};

/// Shows the time where the device is.
class UITextBlockTime final : public Component
{
    REFLECTED_OBJECT(UITextBlockTime)

public:
    /// dd, MM and yy or yyyy stand for day, month and year, HH, mm, ss and ff for hours, minutes, seconds and hundredths.
    std::string dateFormat = "dd/MM/yy HH:mm:ss.ff";
    bool updateDate = true; ///< in each frame, not only when it is enabled

    void WhenEnabled() override;
    void EachFrame() override;

private:
    void ShowTime() const;
};
