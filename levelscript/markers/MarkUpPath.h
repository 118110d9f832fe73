// MarkUpPath.h: what all ways of a level have in common.
#pragma once

#include <vector>

#include "core/ScratchList.h"
#include "engine/AnimationCurve.h"
#include "levelscript/markers/SMk_Base.h"

class SplinePath;

/// Its nodes, and which of them follows which. They are counted from 0.
class MarkUpPath : public SMk_Base
{
    REFLECTED(MarkUpPath)

public:
    enum class PathType : std::int32_t {
        Loop = 0,
        PingPong = 1, ///< who walks on it turns back by himself
        Web = 2,      ///< to any other
        OneWay = 3,
        Destination = 4,
        Spline = 5, ///< a SplineFollower rides on it, as on the next two
        SplineLoop = 6,
        Flight = 7,
        WebOnce = 8 ///< to each one once
    };

    /// The same node where the type leads to no other.
    virtual int GetNextPathNodeIndex(int nodeIndex);

    /// Lays a curve through the nodes as their markers stand now. An open one goes on for a metre behind the last. Nothing happens without
    /// a marker of its own.
    void SetupSplinePath(bool isLooping);
    /// How far along the curve each node lies, in metres.
    std::vector<float> GetNodeDistances() const;

    /// As its marker is turned, or was when it was stored.
    static Quaternion GetNodeRotation(const SMk_Base& node);
    /// Whether GetRotation knows how the nodes are turned.
    bool okToRotate() const;
    /// Between those of the nodes around that place, in metres along the curve.
    Quaternion GetRotation(float distance) const;

    std::string pathID;
    PathType pathType = PathType::Loop;
    bool useCurveFacing = false; ///< who rides on the curve turns as the nodes do
    bool usePitchFacing = false;
    float tangentSmooth = 0; ///< how smoothly, see AnimationCurve::SmoothTangents

    TRANSIENT Ref<SplinePath> splinePath; ///< on its marker, or null

protected:
    virtual ScratchList<SMk_Base*> GetNodes() const = 0;
    /// Whether the curve has a sharp corner there.
    virtual bool IsCorner(int /*node*/) const { return false; }
    /// Any but the node itself and the one before it, if there are as many.
    static int GetRandomNext(int nodeIndex, int count);

private:
    void SetupRotationCurves();

    TRANSIENT std::vector<int> nodeSegments; ///< of the curve, which begin at the nodes
    // The parts of the nodes' rotations, by metres along the curve. They begin a whole length before it and end one behind it.
    TRANSIENT AnimationCurve rotCurveX;
    TRANSIENT AnimationCurve rotCurveY;
    TRANSIENT AnimationCurve rotCurveZ;
    TRANSIENT AnimationCurve rotCurveW;
};
