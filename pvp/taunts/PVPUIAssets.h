// PVPUIAssets.h: the templates of what shows taunts. They are loaded once, when the first match is open.
#pragma once

#include "core/GameResourceHolder.h"

class XUITauntIcon;

class PVPUIAssets final : public MonoSingleton<PVPUIAssets>
{
    REFLECTED_OBJECT(PVPUIAssets)

public:
    static void LoadAsync();

    std::vector<AssetKeyValuePair> tauntIcons; ///< of equal keys the last one counts

    /// For a key that isn't listed, as for a sprite, it's the template "tauntPicture". Throws std::out_of_range if that is missing.
    XUITauntIcon& InstantiateTauntIcon(std::string_view iconID, Transform& parent) const;
};
