// UIColourScheme.h: colours for elements by name, so that a screen can change its looks without a new template.
#pragma once

#include "core/Promise.h"
#include "engine/Map.h"
#include "engine/Math.h"

class UIRoot;

/// A data file:  {"scheme": "Night", "entries": [{"binding": "Title", "colours": [[1, 1, 1, 1], [0, 0, 0, 1]]}]}
struct UIColourScheme {
    REFLECTED(UIColourScheme)

    struct Entry {
        REFLECTED(Entry)

        std::string binding;        ///< the name by which a UIBinding makes elements known
        std::vector<Color> colours; ///< texts have up to three, borders and images one
    };

    std::string scheme;
    std::vector<Entry> entries;

    void Apply(const UIRoot& root) const;
};

/// Keeps the schemes that were loaded. Their names are the same in upper and lower case, and "None" is none.
class UIColourSchemeManager
{
public:
    using Scheme = std::shared_ptr<const UIColourScheme>;

    /// Null if none of that name was loaded yet.
    static Scheme Get(std::string_view scheme);
    /// Null if there is none of that name, which is remembered, too.
    static Task<Scheme> Load(std::string scheme);
    /// As Load, for callbacks. It's never rejected.
    static Zub::Promise<Scheme> LoadViaPromise(const std::string& scheme);

private:
    static Task<Scheme> Read(std::string name);

    static inline Global<Map<std::string, Scheme>> colourSchemes; ///< by their names in lower case
};
