// BossStrandHelper.h: the missions of a region as the map shows them: a few pins, and behind each a strand, one mission after the other.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct MetaMissionData;

enum class CampaignPinType : std::int32_t { Boss = 0, Cash = 1, Generic = 2 };

/// A mission of a strand.
struct CarouselItem {
    std::string title, objective, story; ///< in the player's language
    std::string regionID, setID, missionID;
    int starsCompleted = 0; ///< of its objectives
    bool isPlayable = false;
    bool isCompleted = false;
    bool isLocked = false;
    bool showAsEliminated = false; ///< a boss who is beaten
};

/// A region that isn't loaded has no missions.
struct BossStrandHelper {
    using Strand = std::vector<CarouselItem>;

    /// Whether the player is one of those who play the first region's rifle missions in another order.
    static bool IsUsingZ1RifleFlow();

    struct Pin {
        CampaignPinType type = CampaignPinType::Generic;
        std::string setID;
    };
    /// As far as the player has come.
    static std::vector<Pin> GetAllBossMissions2p1(std::string_view regionID);
    /// Of the chosen region.
    static std::vector<Pin> GetAllBossMissions2p1();
    /// Their sets. Bosses are among them although their lesson may still be to come.
    static std::vector<std::string> GetAllBossMissions2();

    /// What the player has won comes first, and one more can be played. Of a set such as "mdeRifle:2", only the part before the colon
    /// counts. Without the names, which take their time, the three texts are "????".
    static Strand GetBossStrand2(std::string_view regionID, std::string_view setID, bool getResolvedNames);
    /// In the chosen region.
    static Strand GetBossStrand2(std::string_view setID, bool getResolvedNames);

    struct Place {
        std::string setID; ///< of the pin
        int index = 0;     ///< in its strand
    };
    /// Of a mission such as "mdePistol:2" of the chosen region.
    static std::optional<Place> GetBossStrandFromNonBossMissionID2(std::string_view missionID);

    static int GetCompletedObjectiveCount(const MetaMissionData& mission);
    struct Stars {
        int collected = 0;
        int total = 0;
    };
    /// Of the campaign's missions that end: neither those for cash nor matches nor events.
    static Stars CountCampaignStars(std::string_view regionID);
    /// Up to the first that isn't.
    static int GetCompletedMissionCount(const Strand& strand);

    struct NextCashMission {
        int index = 0;        ///< the first of those that were won least often
        int displayIndex = 0; ///< goes on to grow when the strand begins anew
    };
    static NextCashMission GetNextCashMissionIndex(const Strand& strand);

    struct GrindTexts {
        std::string species, wanted;
    };
    /// Of a cash mission's story, see MetaMissionData::ResolvedMapStory.
    static GrindTexts ExtractGrindTexts(std::string story);
};
