// FigureStand.h: shows what figures there are.
#pragma once

#include "engine/Component.h"

class CharacterSkinEditor;
class CharacterSkinFactory;

/// A figure stands where this object does.
class FigureStand final : public Component
{
    REFLECTED_OBJECT(FigureStand)

public:
    std::string skin; ///< or several with "+" between them

    void WhenStarted() override;
    void WhenDestroyed() override;

private:
    Task<> Show();

    std::shared_ptr<CharacterSkinFactory> factory;
};

/// The key H gives this figure the next head.
class HeadStand final : public Component
{
    REFLECTED_OBJECT(HeadStand)

public:
    std::string body; ///< a skin
    std::vector<std::string> heads;

    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override;

private:
    Task<> Show();

    std::shared_ptr<CharacterSkinEditor> editor;
    std::size_t head = 0;
};
