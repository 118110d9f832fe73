// ScreenElements.h: what screens do with single elements that they know by name, or have made themselves.
#pragma once

#include <string>
#include <string_view>

class SceneObject;

// ---- The element of that name, in the object or below it, also if it's inactive. Without one they do nothing. See also UIHelper.

void SetTextBlockLocalisedText(const SceneObject* root, std::string_view controlID, std::string_view textKey);
void SetImageAtlasSprite(const SceneObject* root, std::string_view controlID, const std::string& atlasSprite);
void ShowUIElement(const SceneObject* root, std::string_view controlID, bool state);

// ---- An object's own element

void ForceUpdate(const SceneObject* go);
/// Gives it back to its pool if it has one. Otherwise it stays until the end of the frame; removeFromParentUI makes the elements around it
/// close up at once. Null is ignored.
void DestroyUIObject(SceneObject* go, bool removeFromParentUI);
