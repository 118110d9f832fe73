#include "ui/framework/controls/UIControl.h"

#include "ui/framework/view/UICollisionPlane.h"

void UIControl::OnClick(Vector2 /*position*/) {}

void UIControl::OnDrag(Vector2 /*position*/) {}

void UIControl::OnRelease(Vector2 /*position*/) {}

void UIControl::OnLeave(Vector2 /*position*/) {}

#include "ui/framework/controls/UIControl.described.h"
