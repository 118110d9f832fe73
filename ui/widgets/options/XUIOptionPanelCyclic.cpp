/*
 * Moves an index through a list of values by two arrows and shows the text that belongs to it.
 * Step changes the index, refreshes the row and then tells the owner; Populate and Revert only
 * refresh.
 */
#include "ui/widgets/options/XUIOptionPanelCyclic.h"

#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"

void XUIOptionPanelCyclic::WhenBound()
{
    buttonPrev->SetEventHandler(Bind<&XUIOptionPanelCyclic::OnPrev>(this));
    buttonNext->SetEventHandler(Bind<&XUIOptionPanelCyclic::OnNext>(this));
}

void XUIOptionPanelCyclic::Populate(int index, Setup newSetup)
{
    setup = std::move(newSetup);
    value.Begin(index);
    Refresh();
}

void XUIOptionPanelCyclic::Bake()
{
    value.Bake();
}

void XUIOptionPanelCyclic::Revert()
{
    value.Revert();
    Refresh();
}

std::string XUIOptionPanelCyclic::Get(const std::vector<std::string>& list) const
{
    return value.active >= 0 && value.active < int(list.size()) ? list[std::size_t(value.active)] : "";
}

void XUIOptionPanelCyclic::Refresh()
{
    // The display texts go by the same index, but the number of steps comes from setup.list alone,
    // so both lists need the same order and length.
    uiTextBlockOption->SetText(Get(setup.displayList.empty() ? setup.list : setup.displayList));
    buttonPrev->EnableButton(CanStep(-1));
    buttonNext->EnableButton(CanStep(1));
}

bool XUIOptionPanelCyclic::CanStep(int step) const
{
    const int count = int(setup.list.size());
    return count > 1 && (setup.isCyclic || (step < 0 ? value.active > 0 : value.active < count - 1));
}

void XUIOptionPanelCyclic::Step(int step)
{
    if (!CanStep(step))
        return;
    const int count = int(setup.list.size());
    // The remainder keeps the sign in C++, hence the second one: of 3 values, a step back from 0
    // gives (-1 + 3) % 3 = 2.
    value.active = ((value.active + step) % count + count) % count;
    Refresh();
    if (const auto action = setup.onChange)
        action(value.active);
}

void XUIOptionPanelCyclic::OnPrev(UIControl& /*button*/)
{
    Step(-1);
}

void XUIOptionPanelCyclic::OnNext(UIControl& /*button*/)
{
    Step(1);
}

#include "ui/widgets/options/XUIOptionPanelCyclic.described.h"
