// AtlasRelease.h: makes room in memory while the interface can't be seen.
#pragma once

class AtlasRelease
{
public:
    /// Unloads the pictures of all atlases. Elements let go of them.
    static void ReleaseAtlases(bool canRestore);
    /// Loads again what was released so, and draws the elements anew.
    static void RestoreAtlases();
};
