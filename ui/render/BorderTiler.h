// BorderTiler.h: keeps the pattern of a border as dense as it is, however large the border gets.
#pragma once

#include "engine/Component.h"

class UIBorder;

/// Beside a UIBorder that has second coordinates and a material with a pattern, such as one of "Zub/GUI/Pattern".
class BorderTiler final : public Component
{
    REFLECTED_OBJECT(BorderTiler)

public:
    void SetMaterial();

    void WhenEnabled() override;
    void EachFrameLate() override { UpdateMaterial(); }

private:
    void UpdateMaterial();

    Ref<UIBorder> border;
    float prevWidth = 0;
    float prevHeight = 0;
};
