// SoundBankLoader.h: brings the game's sounds, on a template that is loaded once.
#pragma once

#include "engine/Component.h"

class SoundBank;

class SoundBankLoader final : public Component
{
    REFLECTED_OBJECT(SoundBankLoader)

public:
    Ref<SoundBank> bank;

    void WhenCreated() override;
};
