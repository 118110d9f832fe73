// MissionOrder.h: who comes before whom in the frames of a mission.
//
//     static constexpr int frameOrder = MissionOrder::brains;
#pragma once

/// For EachFrame and EachFrameLate alike. Menus, the session and the HUD are at 0, puppets at 10 (see PuppetController).
struct MissionOrder {
    static constexpr int controls = -50; ///< before the HUD asks for fingers and keys
    static constexpr int player = 100;   ///< late: body, arms and camera
    static constexpr int brains = 110;   ///< they see what was asked of them in the same frame; late, the player's arms are in place
    static constexpr int paths = 120;    ///< walk at the speed that the brain has just set
    static constexpr int weapons = 130;
    static constexpr int killCamera = 140; ///< before the shots, or the last bullet flies a frame too fast
    static constexpr int shots = 150;
    static constexpr int scenario = 160;
    static constexpr int cutscenes = 200;  ///< change the camera that the player has placed
    static constexpr int shakes = 210;     ///< come on top of any camera
    static constexpr int hudMarkers = 220; ///< late: move to where the camera now sees their figures
};
