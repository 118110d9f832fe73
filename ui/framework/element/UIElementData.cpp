/*
 * Steps a list of elements through its phases: the first request yields them all, later ones yield
 * them together or one per delay, and a closing one repeats the last batch as complete.
 */
#include "ui/framework/element/UIElementData.h"

#include "core/EnumHelper.h"
#include "engine/NumberText.h"
#include "ui/framework/element/UIElement.h"

using Zub::UIElementData;

UIElementData::PhaseType UIElementData::RequestElements(float timeStep, Elements& requestedElements)
{
    requestedElements = previousRequestedElements = Advance(timeStep);
    return phase;
}

UIElementData::Elements UIElementData::Advance(float timeStep)
{
    if (phase == PhaseType::Invalid) {
        phase = PhaseType::Initialise;
        return elements;
    }
    if (phase == PhaseType::Complete)
        return {};
    phase = PhaseType::Active;
    if (next >= elements.size()) {
        phase = PhaseType::Complete;
        // Still the batch of the step before, as RequestElements overwrites it only once Advance
        // has returned.
        return previousRequestedElements;
    }
    if (delay == 0) {
        next = elements.size();
        return elements;
    }
    iteratorTime += timeStep;
    if (next > 0 && iteratorTime < delay)
        return {};
    // Time beyond the delay counts towards the next element: 0.6 with a delay of 0.5 leaves 0.1.
    // The first element doesn't wait, so the difference can be negative.
    iteratorTime = std::max(iteratorTime - delay, 0.f);
    return {elements[next++]};
}

std::string UIElementData::ToString() const
{
    std::string text = fmt::format("Phase :{}\n", EnumHelper::EnumName(phase));
    if (phase == PhaseType::Complete)
        return text;
    for (const Ref<UIElement>& element : elements)
        text += fmt::format("Element:{}\n", element ? element->GetName() : "");
    return text + fmt::format("Delay:{}", ToText(delay));
}
