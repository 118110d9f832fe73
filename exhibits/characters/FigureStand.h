// FigureStand.h: shows what figures there are, and what can be done with them.
#pragma once

#include "engine/Component.h"

class CharacterSkinEditor;
class CharacterSkinFactory;
class CharacterSkinInstance;
class DeathTestManager;
class Renderer;
class XUIButtonHelper;

/// A figure stands where this object does. O shows its outline, W a wave, F a flash. D lets it die and come back, each time in another
/// way.
class FigureStand final : public Component
{
    REFLECTED_OBJECT(FigureStand)

public:
    std::string skin; ///< or several with "+" between them

    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override;

private:
    Task<> Show();
    void ShowFigure();
    Task<> Die();

    std::shared_ptr<CharacterSkinFactory> factory;
    Ref<CharacterSkinInstance> figure; ///< null until it is loaded
    Ref<DeathTestManager> deaths;
    std::size_t nextDeath = 0;
    bool isDying = false;
    bool hasOutline = false;
    bool hasWave = false;
};

/// A button, or the key H, gives this figure the next head. Beside it hangs the profile icon of whoever plays with that one.
class HeadStand final : public Component
{
    REFLECTED_OBJECT(HeadStand)

public:
    std::string body;               ///< a skin
    std::vector<std::string> heads; ///< in the order of their slots in the squad
    Ref<XUIButtonHelper> button;
    Ref<Renderer> picture;

    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override;

private:
    Task<> Show();
    void ShowNextHead();
    std::int64_t GetCodex() const;

    std::shared_ptr<CharacterSkinEditor> editor;
    std::size_t head = 0;
};
