// XUICharacterArena.h: somebody who takes part in a match of the arena: before it, and with his place after it.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class XUIPanelPlayerInfo;
class XUIPanelPlayerWeapon;
class XUIProfileIcon;
struct MetaArenaScores;

class XUICharacterArena final : public Widget
{
    REFLECTED_OBJECT(XUICharacterArena)

public:
    void Show();
    /// His place stays free.
    void Hide();

    /// The player himself, with his weapon of that type for the arena.
    void PopulateForPlayer(const std::string& weaponType);
    void Populate(const MetaArenaScores& opponent);

    void SetScoreBackground(Color colour);
    /// "1st" for 0. Empty for none.
    void ShowScore(int rank);
    void ShowScoreBlank() { ShowScore(-1); }
    void ShowPoints(int points);

    Ref<XUIPanelPlayerInfo> infoUI;
    MARKED(SafeUIAttribute) Ref<XUIPanelPlayerWeapon> weaponUI;
    Ref<XUIProfileIcon> profileIconUI;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderArenaScore;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockArenaScore;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockPoints;

protected:
    void WhenBound() override;
};

/// A large text, perhaps with something behind it.
class XUIGlowText final : public Widget
{
    REFLECTED_OBJECT(XUIGlowText)

public:
    void Show(std::int64_t value, Color colour);
    void Show(const std::string& value, Color colour);
    void ShowBorder(bool show);
    void Hide();

    Ref<UITextBlock> uiTextBlockText;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderGround;

protected:
    void WhenBound() override { Hide(); }
};
