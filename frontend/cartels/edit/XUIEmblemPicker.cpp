/*
 * Builds a row of numbered choices in a scroller and reports the one the player takes. Clicks and
 * the scroller's own selection both end in Select(), and the scroller's names are the indices as
 * text.
 */
#include "frontend/cartels/edit/XUIEmblemPicker.h"

#include "engine/NumberText.h"
#include "frontend/cartels/XUICartelIcon.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/UIBorder.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/panels/XUISelectFirstScrollHelper.h"

using enum UIElement::VisibilityType;

void XUIEmblemPicker::Populate(std::int32_t count, std::int32_t selection,
                               const Callback<void(XUIEmblemChoice& choice, std::int32_t index)>& fill)
{
    CleanUp();
    std::vector<std::string> names;
    for (std::int32_t i = 0; i < count; ++i) {
        auto& choice = Widget::Make<XUIEmblemChoice>(*prefabChoice, scroller->uiStackPanel->GetTransform());
        scroller->uiStackPanel->AddChild(choice.GetSceneObject().GetComponent<UIElement>()); // Also if nobody sees the row yet.
        choice.button->WhenClicked(Bind(this, [i](XUIEmblemPicker& self) { self.Select(i); }));
        fill(choice, i);
        choices.emplace_back(&choice);
        names.push_back(std::to_string(i));
    }
    // Set before the scroller starts: if that reports the first selection, Select() finds nothing
    // new and doesn't call onSelect.
    selected = selection;
    Highlight();
    scroller->Initialise(
        std::move(names),
        Bind(this, [](XUIEmblemPicker& self, const std::string& name) { self.Select(FromText<std::int32_t>(name).value()); }),
        std::to_string(selection));
}

void XUIEmblemPicker::CleanUp()
{
    // The scroller is given an empty list and no callback before the rows are destroyed.
    scroller->Initialise({}, {}, "");
    for (const Ref<XUIEmblemChoice>& choice : std::exchange(choices, {}))
        if (choice)
            scroller->uiStackPanel->DestroyChild(choice->GetSceneObject().GetComponent<UIElement>());
    selected = -1;
}

void XUIEmblemPicker::Select(std::int32_t index)
{
    scroller->SelectItem(std::to_string(index));
    // The scroller is told in any case, but the highlight and onSelect are only for another index:
    // 2 after 2 ends here.
    if (std::exchange(selected, index) == index)
        return;
    Highlight();
    if (onSelect)
        onSelect(index);
}

void XUIEmblemPicker::Highlight()
{
    for (std::size_t i = 0; i < choices.size(); ++i)
        choices[i]->uiBorderSelection->SetVisibility(static_cast<std::int32_t>(i) == selected ? Visible : Hidden);
}

#include "frontend/cartels/edit/XUIEmblemPicker.described.h"
