// XUIPanelLoadout_Characters.h: the player's figure with his weapon, and his partner, as they go to a type of mission.
//
//     void MenuMode_Hub::Begin(int prevMode)
//     {
//         ...
//         elements.characters->Populate("rifle", "rifle");
//     }
//     bool MenuMode_Hub::CanBeginTransitionIn() { return !elements.characters->IsLoading(); }
//     void MenuMode_Hub::End(int nextMode)
//     {
//         elements.characters->CleanUp(); // Figures are lent by name, and the next screen may need them.
//         ...
//     }
#pragma once

#include <array>

#include "engine/Task.h"
#include "frontend/loadout/LoadoutPanels.h"
#include "ui/framework/lookup/SafeUI.h"

class SpawnViewer;
struct MetaPvPProfile;

class XUIPanelLoadout_Characters final : public XUIPanelLoadoutBase
{
    REFLECTED_OBJECT(XUIPanelLoadout_Characters)

public:
    /// Loads both, and ends a load that still goes on. The player has to wait meanwhile. Who can't be loaded stays away.
    void Populate(std::string newMissionType, std::string newWeaponType);
    /// Only the player's figure changes, if that is another type than before.
    void PopulateForWeapon(const std::string& newWeaponType);
    bool IsLoading() const;
    /// They go, also while they load.
    void CleanUp();

    /// Who is to play against him in a match, as his seat says that he looks.
    void SpawnOpponent(const MetaPvPProfile& profile);
    void ReleaseOpponent();

    // ---- How they stand. Nothing happens for who isn't there.

    enum class Animation { Default = 0, Win = 1, Lose = 2 };
    void Animate_Partner(Animation animation) const { Animate(spawnViewerPartner, animation); }
    // These two also do so if they are still to come.
    void Animate_Player(Animation animation);
    void Animate_Opponent(Animation animation);

    /// VS leaves room for an opponent.
    enum class Location { Default = 0, VS = 1 };
    void Move(Location location) const;

    struct Place {
        REFLECTED(Place)

        float x = 0; ///< in metres, as the next two, from the viewer
        float y = 0;
        float z = 0;    ///< 0 leaves him as far away as he is
        float turn = 0; ///< in degrees about the vertical. At 180 he faces the camera
    };
    // Who has no place in the template stays away.
    MARKED(SafeUIAttribute) Ref<SpawnViewer> spawnViewerPlayer;
    MARKED(SafeUIAttribute) Ref<SpawnViewer> spawnViewerPartner;
    MARKED(SafeUIAttribute) Ref<SpawnViewer> spawnViewerOpponent;
    Ref<SceneObject> stage; ///< with all; only there while they are
    Place playerDefault{.x = -0.25f, .y = -1.45f, .turn = 180};
    Place playerVS{.x = -0.55f, .y = -1.35f, .turn = 130};
    Place partnerDefault{.x = 0.115f, .y = -1.45f, .turn = 180};
    Place partnerVS{.x = -0.415f, .y = -1.35f, .turn = 130};
    Place opponentDefault{.x = 0.6f, .y = -1.45f, .turn = 230};
    Place opponentVS{.x = 0.6f, .y = -1.35f, .turn = 230};
    bool isPartnerArmed = false; ///< with a weapon of his own

private:
    void Start(bool isPartner);
    void Release(bool isPartner);
    Task<> Load(bool isPartner);
    Task<> LoadOpponent(std::vector<std::string> looks, std::string weapon, std::string weaponSkin);
    static void Animate(const SpawnViewer* viewer, Animation animation);

    std::string weaponType;
    std::array<TaskHandle, 2> loads; ///< of the player and his partner
    TaskHandle opponentLoad;
    Animation playerAnimation = Animation::Default, opponentAnimation = Animation::Default;
};
