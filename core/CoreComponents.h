// CoreComponents.h: what a stored scene may hold for the program as a whole.
#pragma once

#include "core/Core.h"
#include "engine/Component.h"

/// Starts the program's services, if nobody has.
KNOWN_AS("_Global")
class CoreStarter final : public Component
{
    REFLECTED_OBJECT(CoreStarter)

public:
    void WhenStarted() override { Core::Init(); }
};

/// Only holds them: nothing reads them.
class ZubSettings final : public Component
{
    REFLECTED_OBJECT(ZubSettings)

public:
    Ref<Object> BuildSettings;
    Ref<Object> PluginSettings;
    Ref<Object> LanguageSettings;
};
