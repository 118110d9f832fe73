// XUICharacterPvP.h: the board of a player in the lobby: who he is, his weapon, and after the match how many rounds he has won.
#pragma once

#include <string>

#include "server/MetaID.h"
#include "ui/framework/lookup/Widget.h"

class UIElement;
class UITextBlock;
class XUIPanelPlayerInfo;
class XUIPanelPlayerWeapon;
struct MetaPvPProfile;

class XUICharacterPvP final : public Widget
{
    REFLECTED_OBJECT(XUICharacterPvP)

public:
    /// The player of this game: what his template tracks by itself, and his weapon.
    void PopulateForPlayer(const std::string& weaponType);
    void Populate(const MetaPvPProfile& profile);
    void PopulateScore(std::int64_t score);
    void Show(bool showScore);
    void Hide();
    /// Not valid for the player himself.
    const MetaID& GetProfileID() const { return profileID; }

    Ref<XUIPanelPlayerInfo> infoUI;
    Ref<XUIPanelPlayerWeapon> weaponUI;
    Ref<UIElement> uiElementPvPScore;
    Ref<UITextBlock> uiTextBlockPvPScore;

private:
    MetaID profileID;
};
