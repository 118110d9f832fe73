// OfferLayouts.h: the layouts and skins of offers, which come from the server.
#pragma once

#include <string>

#include "engine/Ref.h"
#include "engine/Task.h"

class SceneObject;

/// The top of a new copy, which is inactive and has no parent: its caller gives it one and sets it active, or drops it. Null, with a line
/// in the log, if it can't be had. The skin may be empty: then it's the layout's own.
Task<Ref<SceneObject>> MakeOfferLayout(std::string layout, std::string skin);
/// For one that was never active. Null is ignored.
void DropOfferLayout(SceneObject* layout);

/// Layouts are kept for copies. A screen that shows offers forgets them when it opens and when it's left, so that new ones can come.
void ClearOfferLayouts();
