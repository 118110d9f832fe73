// ProjectGlobals.h: what this game says of itself to the services below it.
#pragma once

class ProjectGlobals
{
public:
    /// Where downloads are kept: each version of the game has its own folders. To be called when the server's constants are read, and
    /// before anybody asks for the LocalStorageManager.
    static void NameStorageFolders();
};
