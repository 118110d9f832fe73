#include "ui/framework/motion/UIEasedValue.h"

#include "engine/Time.h"
#include "ui/framework/root/UIManager.h"

UIEasedValue::UIEasedValue(EasingFunctions::EaseType type, float start, float end, float duration, float delay)
    : easeValue{type}, start(start), end(end), duration(duration), delay(delay), firstFrame(Time::frameCount)
{
}

/// The frame in which it began may have loaded what is shown now. That took long, but nobody has seen anything of it yet.
float UIEasedValue::GetStep() const
{
    constexpr float longestFirstStep = 0.1f;
    const float seconds = UIManager::GetDeltaTime();
    return Time::frameCount <= firstFrame + 1 && seconds > longestFirstStep ? 0 : seconds;
}

bool UIEasedValue::Advance()
{
    if (delay > 0) {
        delay = std::max(delay - UIManager::GetDeltaTime(), 0.f);
        return false;
    }
    timer = std::min(timer + GetStep(), duration);
    return timer >= duration && !std::exchange(isOver, true);
}

void UIEasedValue::End()
{
    delay = 0;
    timer = duration;
    isOver = true;
}
