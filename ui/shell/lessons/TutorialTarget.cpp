/*
 * Keeps a list of the elements that lessons can point at, and finds one by its id. Targets enter
 * the list when constructed and leave it when destroyed; Find splits the id and asks those with a
 * matching first word in turn.
 */
#include "ui/shell/lessons/TutorialTarget.h"

#include <algorithm>
#include <array>

#include "ui/framework/lookup/UIHelper.h"

FocusOrientation DetermineBestSide(const UIElement& element)
{
    const std::optional<Rect> rect = UIHelper::GetScreenRect(element);
    // A middle at (0.2, 0.3) is in the upper left quarter and gives BottomRight. An element
    // without a rectangle counts as being at (0.5, 0.5), which gives TopLeft.
    const Vector2 middle = rect ? rect->GetCenter() : Vector2{0.5f, 0.5f};
    const bool isLeft = middle.x < 0.5f;
    if (middle.y < 0.5f)
        return isLeft ? FocusOrientation::BottomRight : FocusOrientation::BottomLeft;
    return isLeft ? FocusOrientation::TopRight : FocusOrientation::TopLeft;
}

TutorialTarget::TutorialTarget(std::string_view id, Locate locate) : id(id), locate(locate)
{
    GetList().push_back(this);
}

TutorialTarget::~TutorialTarget()
{
    std::erase(GetList(), this);
}

std::vector<const TutorialTarget*>& TutorialTarget::GetList()
{
    // Made on first use, so static targets can register whatever order their files are initialised
    // in. It also outlives them, which their destructors need.
    static std::vector<const TutorialTarget*> list;
    return list;
}

bool TutorialTarget::IsKnown(std::string_view id)
{
    return std::ranges::find(GetList(), id, &TutorialTarget::id) != GetList().end();
}

TutorialPlace TutorialTarget::Find(std::string_view id, FocusOrientation side, bool isNew)
{
    std::array<std::string_view, 4> words; // The last one keeps whatever comes behind it.
    std::size_t count = 0;
    for (std::string_view rest = id; count < words.size();) {
        const std::size_t end = count + 1 < words.size() ? rest.find(':') : std::string_view::npos;
        words[count++] = rest.substr(0, end);
        if (end == std::string_view::npos)
            break;
        rest.remove_prefix(end + 1);
    }
    // There is at least one word, even for an empty id, so the subspan is valid. "a:b:c:d:e" has
    // the arguments "b", "c" and "d:e".
    const Request request{.arguments = std::span(words).subspan(1, count - 1), .side = side, .isNew = isNew};
    TutorialPlace nothing;
    for (const TutorialTarget* target : GetList()) {
        if (target->id != words[0])
            continue;
        const TutorialPlace place = target->locate(request);
        if (place.element)
            return place;
        nothing.hidesMessage |= place.hidesMessage;
    }
    return nothing;
}
