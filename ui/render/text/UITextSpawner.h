// UITextSpawner.h: short texts that float up from a point of the world, such as the points for a hit.
#pragma once

#include "ui/framework/drawing/UIMaterial.h"
#include "ui/render/UIMeshSpawner.h"
#include "ui/render/text/UIFont.h"

class UITextSpawner final : public UIMeshSpawner
{
    REFLECTED_OBJECT(UITextSpawner)

public:
    static constexpr int frameOrder = 220; ///< after the game's camera has moved: that of markers in a mission

    Ref<UIFontStyle> fontStyle;
    bool materialOutline = true;

    /// The one that shows the game's messages, or null.
    static UITextSpawner* GetCurrent() { return *current; }

    /// Shows the particle's text, without markup. What makes up its mesh needn't be given.
    void SpawnText(ZubParticle particle);

    void WhenStarted() override;
    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFrameLate() override;

private:
    /// Also when the atlas was emptied.
    void InitTextSpawner();
    /// Makes the particle's mesh. False if there are no glyphs.
    bool GenerateFaces(ZubParticle& particle) const;

    static inline Global<Ref<UITextSpawner>> current;

    UIMaterial material;
};
