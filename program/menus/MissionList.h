// MissionList.h: the missions of all regions that the player has opened.
#pragma once

#include "engine/Component.h"
#include "engine/Ref.h"

struct MetaMissionData;

/// Fills the panel beside it with copies of a template, which has texts "Name" and "Details" and a button "Button: Play".
class MissionList final : public Component
{
    REFLECTED_OBJECT(MissionList)

public:
    Ref<SceneObject> row;

    /// As the player has them now.
    void Show();

private:
    Task<> LoadAndFill();
    void Fill();
    void AddRow(const std::string& region, const MetaMissionData& mission);

    std::vector<Ref<SceneObject>> rows;
};

/// Whether the player has done what comes before that mission.
bool IsMissionOpen(const std::string& region, const MetaMissionData& mission);
/// Leads the player from the menus into it. False if there is no such mission, or if nobody could win it.
bool PlayMission(const std::string& region, const std::string& set, const std::string& mission);
