// ShaderVariantCollection.h: shaders that are compiled before they are needed, so that no frame has to wait for them.
#pragma once

#include "engine/Object.h"

/// {"class": "ShaderVariantCollection", "variants": [{"shader": "Lit", "keywords": ["FOG"]}]}
class ShaderVariantCollection final : public Object
{
    REFLECTED_OBJECT(ShaderVariantCollection)

public:
    struct Variant {
        REFLECTED(Variant)

        std::string shader;                ///< its name
        std::vector<std::string> keywords; ///< with "BONES" for what is bent by them
    };
    std::vector<Variant> variants;

    /// Without a window there is nothing to do.
    void WarmUp() const;
};
