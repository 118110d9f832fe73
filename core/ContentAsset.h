// ContentAsset.h: how scenes, layouts and links get what lies in content packs. Whoever loads those packs supplies it; without that, all
// assets are files of the package.
#pragma once

#include "core/ZubYieldInstruction.h"
#include "engine/Hook.h"

class Object;

/// Waits while it loads. Its pack stays open until the asset was given back as often as it was loaded.
class ContentAsset : public ZubYieldInstruction
{
public:
    using ZubYieldInstruction::ZubYieldInstruction;

    /// Null until it's loaded, or if that failed.
    virtual Object* Asset() const = 0;
    /// Whether the load has failed.
    virtual bool Error() const = 0;
    /// Gives it back. True if nobody uses it any more.
    virtual bool UnloadAsset() = 0;

    /// Begins to load what the path names. Null if no pack has it.
    static inline Hook<std::shared_ptr<ContentAsset>(const std::string& path)> load{
        [](const std::string&) { return std::shared_ptr<ContentAsset>(); }};
    /// What somebody has loaded already, or null.
    static inline Hook<std::shared_ptr<ContentAsset>(const std::string& path)> find{
        [](const std::string&) { return std::shared_ptr<ContentAsset>(); }};
};
