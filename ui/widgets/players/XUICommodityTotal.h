// XUICommodityTotal.h: how much the player has of something. The number runs to a new amount within a second.
#pragma once

#include "engine/Callback.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class TimelineController;

/// It stands still while MetagameUIManager blocks counters.
class XUICommodityTotal final : public Widget
{
    REFLECTED_OBJECT(XUICommodityTotal)

public:
    /// The friendly id of its card, or "leagueTrophyCount".
    std::string commodityType;

    void Show();
    /// Its place stays free.
    void Hide();
    /// Whether the player can get more of it here.
    void ShowAsEnabled(bool isEnabled);

    /// From now on this tells the amount, in each frame, instead of the player's cards. An empty function ends that.
    void SetSource(Callback<std::int64_t()> newSource);
    /// The number runs from there to the present amount. It begins with the next frame, or shows that value at once.
    void SetPreviousValue(std::int64_t value, bool updateUI);
    /// Where rewards fly to.
    UIElement* GetAttractor() const;

    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockValue;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementAdd;
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineEffectIncrease; ///< with the range "NumberIncrease"
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementAttractor;

    void WhenEnabled() override;
    void EachFrame() override;

private:
    UIElement* GetUIElement() const { return GetSceneObject().GetComponent<UIElement>(); }
    void Read(bool force);
    void ShowNumber(std::int64_t number);

    Callback<std::int64_t()> source;
    std::int32_t cardsVersion = -1;
    std::int64_t currentValue = 0;
    std::int64_t previousValue = 0; ///< from which the number runs
    float blendTime = 0;            ///< how long it has run, in seconds
};
