// UIElementData.h: elements that a transition takes on, at once or one after the other.
#pragma once

#include <string>
#include <vector>

#include "engine/Ref.h"

class UIElement;

namespace Zub
{

/// First it hands out all elements, to be put into the state in which they begin; then each when it's its turn.
class UIElementData
{
public:
    enum class PhaseType {
        Invalid = -1, ///< nothing was handed out yet
        Initialise,   ///< all are to begin
        Active,
        Complete ///< the last ones were handed out before
    };
    using Elements = std::vector<Ref<UIElement>>;

    /// The delay is in seconds, from one element to the next. Without one, they all come at once.
    UIElementData(Elements elements, float delay) : elements(std::move(elements)), delay(delay) {}

    /// Once in a step of that many seconds: gives those whose turn it is. The step after the last ones gives them again, as complete.
    PhaseType RequestElements(float timeStep, Elements& requestedElements);

    /// Whether somebody works on it already.
    bool GetProcessed() const { return processed; }
    void SetProcessed(bool value) { processed = value; }

    std::string ToString() const;

private:
    Elements Advance(float timeStep);

    Elements elements;
    Elements previousRequestedElements;
    PhaseType phase = PhaseType::Invalid;
    std::size_t next = 0;   ///< the one to be handed out next
    float iteratorTime = 0; ///< seconds since the last one
    float delay;
    bool processed = false;
};

} // namespace Zub
