// Material.h: a shader with the values it is drawn with.
#pragma once

#include <algorithm>

#include "engine/Object.h"
#include "engine/graphics/Shader.h"

/// Setting a value that the shader has no property for is harmless: it waits for a shader that has.
///
///     {"class": "Material", "shader": "Lit", "_Color": [0.6, 0.4, 0.2], "_MainTex": "textures/Wood.png"}
class Material final : public Object, public ShaderValues
{
    REFLECTED_OBJECT(Material)

public:
    Material() = default;
    /// Goes by the name of the shader.
    explicit Material(Shader& shader);
    /// A copy has everything of the original, with its name.
    Material(const Material& original);
    /// Takes over everything but the name.
    void CopyFrom(const Material& original);

    Shader* GetShader() const { return shader; }
    /// Values stay; those that only the new shader has are as it declares them.
    void SetShader(Shader* newShader);
    bool HasProperty(PropertyId property) const;

    const std::vector<std::string>& GetKeywords() const { return keywords; }
    void SetKeywords(std::vector<std::string> newKeywords) { keywords = std::move(newKeywords); }
    void SetKeyword(std::string_view keyword, bool on);

    /// Those passes of the shader that have a name can be left out. At first all are drawn.
    void SetPassEnabled(std::string_view pass, bool on);
    bool IsPassEnabled(std::string_view pass) const { return std::ranges::find(disabledPasses, pass) == disabledPasses.end(); }

    /// Lower queues are drawn first. The shader's own, until it is set.
    int GetQueue() const;
    void SetQueue(int newQueue) { queue = newQueue; }

    /// For files, as above. There a property that the shader doesn't have is an error.
    void FromJson(const JsonValue& json);

private:
    void ReadProperty(const std::string& property, const JsonValue& json);

    STORED Ref<Shader> shader;
    STORED std::vector<std::string> keywords;
    STORED std::vector<std::string> disabledPasses;
    STORED std::optional<int> queue;
};
