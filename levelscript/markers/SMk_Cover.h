// SMk_Cover.h: where figures take cover.
#pragma once

#include <vector>

#include "levelscript/markers/SMk_Base.h"

class SMk_Cover final : public SMk_Base
{
    REFLECTED_OBJECT(SMk_Cover)

public:
    enum class SMk_CoverType : std::int32_t {
        Undefined = 0,
        Crouch = 1,
        Stand = 2,
        Exit = 3,
        CrouchOrStand = 4,
        Action = 5,
        Exit_Multiple = 6,
        Interact = 7,
        CoverPath = 8, ///< leads on to other covers
        Melee = 9
    };

    struct CoverBehaviourFlags {
        static constexpr int FaceNodeDir = 1;
        static constexpr int FaceTargetDir = 2;
        static constexpr int MoveToNodeHeight = 4;
        static constexpr int MeleeNoAutoMove = 8;
        static constexpr int MeleeFacing = 16;
        static constexpr int HeightCheckDistance = 32;
        static constexpr int VagueStopPos = 64;
        static constexpr int Initialised = static_cast<int>(0x80000000u);
    };

    /// Whether a figure ends exactly on it.
    bool BlendToCover() const;
    bool BlendToFacing() const;
    bool FaceTargetDirection() const;
    bool Crouch() const { return coverType == SMk_CoverType::Crouch || coverType == SMk_CoverType::CrouchOrStand; }
    /// All of them.
    bool IsFlagSet(int flags) const { return (coverBehaviourFlags & flags) == flags; }
    bool AnyFlagsSet(int flags) const { return (coverBehaviourFlags & flags) != 0; }
    const std::string& GetNextWildCard() const { return nextCoverWildcard.empty() ? markupID : nextCoverWildcard; }
    /// One of those to which a cover path leads on, if possible a free one. Null at its end.
    std::shared_ptr<SMk_Cover> GetNextPathCover();

    void PrepFromLoad() override;
    /// Finds the covers to which a cover path leads on.
    void PostScenarioSetup() override;

    SMk_CoverType coverType = SMk_CoverType::Undefined;
    int coverBehaviourFlags = CoverBehaviourFlags::FaceTargetDir;
    std::string nextCoverWildcard;    ///< what the names of the next covers have in common; if empty, it's this one's name
    int nextCoverWildcardLength = -1; ///< how much longer these names may be than this one's; below 1 for any length

private:
    bool IsFollowedBy(const SMk_Cover& cover) const;

    std::vector<std::weak_ptr<SMk_Cover>> childCover; ///< two may lead to each other
};
