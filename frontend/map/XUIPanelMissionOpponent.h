// XUIPanelMissionOpponent.h: a row in a list of those against whom a mission is played: who it is, and his score.
#pragma once

#include <string>

#include "engine/Math.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIElement;
class UITextBlock;

class XUIPanelMissionOpponent final : public Widget
{
    REFLECTED_OBJECT(XUIPanelMissionOpponent)

public:
    /// Null if the menus have no template for it.
    static XUIPanelMissionOpponent* Create(Transform& parent);

    /// An empty text is hidden, and keeps its place.
    void Populate(const std::string& title, const std::string& score, Color colour, bool useTeleTyper) const;
    UIElement& GetUI() const;

    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockTitle;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockScore;
};
