// XUIWeaponPartProgressBars.h: a block for each level of a weapon's part, and a sign at the level that a mission asks for.
#pragma once

#include "missions/play/WeaponCriteria.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class XUIWeaponPartProgressBars final : public Widget
{
    REFLECTED_OBJECT(XUIWeaponPartProgressBars)

public:
    struct Progress {
        int level = 0;                       ///< of the part
        bool highlightNext = false;          ///< the block of the next level has a colour of its own
        int indicatorLevel = -1;             ///< the column of the sign; below 0 there is none
        CriteriaPanelData::State state = {}; ///< that of the sign, which only shows what isn't good enough
        bool flashNext = false;              ///< the block of the next level blinks
    };
    /// Nothing moves any more.
    void Show(const Progress& newProgress);
    void SetState(CriteriaPanelData::State state);
    void Hide();
    void SetAlpha(float alpha) const;
    /// The next level is on its way: its block pulses.
    void ShowAnimating(bool enable);

    std::vector<Ref<UIBorder>> uiBorderBlocks;
    MARKED(SafeUIAttribute) std::vector<Ref<UIImage>> uiImageIndicators; ///< in a grid with a column for each level

    void EachFrame() override;

private:
    void Draw() const;
    /// That of the next level, or null if there is none.
    UIBorder* GetNextBlock() const;

    Progress progress;
    bool isAnimating = false;
};
