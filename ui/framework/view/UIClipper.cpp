#include "ui/framework/view/UIClipper.h"

UIClipper::Scope::Scope(UIElement& /*container*/, ClipMethod /*method*/) {}

UIClipper::Scope::~Scope() {}

UIClipper::Suspension::Suspension() {}

UIClipper::Suspension::~Suspension() {}

bool UIClipper::NeedsClipping()
{
    return false;
}

UIClipper::Area UIClipper::GetClipPolygon()
{
    return {};
}

UIClipper::ClipStatus UIClipper::CalculateClipStatus(UIElement& /*element*/, Area /*area*/)
{
    return ClipStatus::None;
}
