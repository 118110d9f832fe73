// IAtlas.h: what elements do that show sprites of an atlas.
#pragma once

class IAtlas
{
public:
    virtual ~IAtlas() = default;
    /// Lets go of the atlas's material and texture, before they are unloaded. It takes them again when it's drawn anew.
    virtual void ReleaseAtlasReferences() = 0;
};
