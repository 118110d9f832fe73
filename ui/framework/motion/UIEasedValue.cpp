#include "ui/framework/motion/UIEasedValue.h"

#include "ui/framework/root/UIManager.h"

bool UIEasedValue::Advance()
{
    if (delay > 0) {
        delay = std::max(delay - UIManager::GetDeltaTime(), 0.f);
        return false;
    }
    timer = std::min(timer + UIManager::GetDeltaTime(), duration);
    return timer >= duration && !std::exchange(isOver, true);
}

void UIEasedValue::End()
{
    delay = 0;
    timer = duration;
    isOver = true;
}
