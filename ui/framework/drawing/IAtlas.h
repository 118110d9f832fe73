// IAtlas.h: what elements do that show sprites of an atlas.
#pragma once

class IAtlas
{
public:
    virtual ~IAtlas() = default;
    /// The atlas is about to be unloaded, or was loaded again: lets go of its material and texture, and asks to be measured and drawn anew.
    virtual void ReleaseAtlasReferences() = 0;
};
