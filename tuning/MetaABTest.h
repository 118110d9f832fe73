// MetaABTest.h: constants of which the server tries out several variants, to learn which one players like best.
//
//     if (MetaConstsManager::metaConsts->gachaShowChance) ...
//     if (MetaConstsManager::metaConsts->exp25Data.Value() == "descending") ...
#pragma once

#include <vector>

#include "server/ServerTime.h"

struct MetaExperiments;

/// The first variant is what everybody has without, and before, the constant's experiment. While that runs, and afterwards, a player may
/// have another one.
class MetaABTest
{
public:
    /// From now on the player has the variants that this experiment gives him; without one, always the first.
    void Init(const MetaExperiments* experiment);
    /// Does so with all those of a record of constants, by the experiments that name them.
    static void InitAll(const reflect::Type& type, void* record);

    /// Which variant the player has now, by the server's clock. -1 if there is none.
    std::int32_t Index() const;

protected:
    std::int32_t variantCount = 0;

private:
    struct Trial {
        ServerTime start;
        ServerTime end;
        std::int32_t during = 0; ///< the player's variant between these times
        std::int32_t after = 0;
    };
    std::optional<Trial> trial; ///< nothing if it changes nothing for this player
};

template<class T>
class MetaABTestOf : public MetaABTest
{
    REFLECTED_TEMPLATE(MetaABTestOf)

public:
    using Reference = typename std::vector<T>::const_reference;

    MetaABTestOf() = default;
    explicit MetaABTestOf(const JsonValue& json) { FromJson(json); }

    /// For this player, now. Without any variant it is 0, false or empty.
    Reference Value() const
    {
        static const std::vector<T> none(1);
        return variantCount == 0 ? none[0] : data[static_cast<std::size_t>(Index())];
    }
    operator Reference() const { return Value(); }
    /// Of the value, as in "True" or "0.5".
    std::string ToString() const;

    /// A text has all variants, with "?" between them; a number or a flag is the only one. Throws JsonError for anything else.
    void FromJson(const JsonValue& json);

private:
    std::vector<T> data;
};

using MetaABTestInt = MetaABTestOf<std::int32_t>;
using MetaABTestBool = MetaABTestOf<bool>;
using MetaABTestFloat = MetaABTestOf<float>;
using MetaABTestString = MetaABTestOf<std::string>;
