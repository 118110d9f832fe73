// ProfileWays.h: lets the rest of the game open profiles: see SocialServices.
#pragma once

#include "core/Singletons.h"

class ProfileWays final : public MonoSingletonAuto<ProfileWays>
{
    REFLECTED_OBJECT(ProfileWays)

public:
    void OnCreate() override;
};
