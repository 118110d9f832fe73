// Material.h: a shader with the values it is drawn with.
#pragma once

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

    Shader* GetShader() const { return shader; }
    /// Values stay; those that only the new shader has are as it declares them.
    void SetShader(Shader* newShader);
    bool HasProperty(PropertyId property) const;

    const std::vector<std::string>& GetKeywords() const { return keywords; }
    void SetKeywords(std::vector<std::string> newKeywords) { keywords = std::move(newKeywords); }

    /// Lower queues are drawn first. The shader's own, until it is set.
    int GetQueue() const;
    void SetQueue(int newQueue) { queue = newQueue; }

    /// For files, as above. There a property that the shader doesn't have is an error.
    void FromJson(const JsonValue& json);

private:
    void ReadProperty(const std::string& property, const JsonValue& json);

    STORED Ref<Shader> shader;
    STORED std::vector<std::string> keywords;
    STORED std::optional<int> queue;
};
