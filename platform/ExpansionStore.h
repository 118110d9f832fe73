// ExpansionStore.h: the store from which the game was installed, which delivers large files of a version beside its package.
#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/GlobalState.h"
#include "engine/Task.h"

class ExpansionStore : public std::enable_shared_from_this<ExpansionStore>
{
public:
    virtual ~ExpansionStore() = default;

    /// Where it puts them. Empty if there is no such place.
    virtual std::filesystem::path GetFolder() const = 0;
    /// Under which it knows the game.
    virtual std::string GetPackageName() const = 0;
    /// Downloads that file into the folder, where it appears once it's whole. Ends also if nothing comes any more.
    virtual Task<Outcome> Fetch(std::filesystem::path file) = 0;

    /// Null where there is none. Set before the game boots.
    static inline Global<std::shared_ptr<ExpansionStore>> service;
};
