// XUIEmblemPicker.h: a row to slide, from which the player takes one part of a cartel's emblem.
#pragma once

#include "engine/Callback.h"
#include "engine/Math.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class XUIButtonHelper;
class XUICartelIcon;
class XUISelectFirstScrollHelper;

/// A colour, or a picture: each has a template of its own.
class XUIEmblemChoice final : public Widget
{
    REFLECTED_OBJECT(XUIEmblemChoice)

public:
    Ref<XUIButtonHelper> button;
    Ref<UIElement> uiBorderSelection;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderItem;
    MARKED(SafeUIAttribute) Ref<XUICartelIcon> cartelIcon;
};

class XUIEmblemPicker final : public Widget
{
    REFLECTED_OBJECT(XUIEmblemPicker)

public:
    /// That many, of which each is filled once. It doesn't call back for what is selected here.
    void Populate(std::int32_t count, std::int32_t selection, const Callback<void(XUIEmblemChoice& choice, std::int32_t index)>& fill);
    void CleanUp();

    /// The player has taken another one: by a touch, or as the row has come to rest there.
    TRANSIENT Callback<void(std::int32_t index)> onSelect;

    Ref<XUISelectFirstScrollHelper> scroller;
    Ref<SceneObject> prefabChoice;

private:
    void Select(std::int32_t index);
    void Highlight();

    std::vector<Ref<XUIEmblemChoice>> choices;
    std::int32_t selected = -1;
};
