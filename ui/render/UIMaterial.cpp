/*
 * Gives elements their materials and lets those of equal look share one. Take turns a look into a
 * Key, then keeps the entry it has, joins one from the pool, changes its own in place or makes a
 * new one. Users own an entry together through shared pointers, while the pool holds bare
 * pointers. That is why an entry leaves the pool in its destructor, before its material is
 * destroyed.
 */
#include "ui/render/UIMaterial.h"

#include <bit>
#include <unordered_map>

#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"

namespace
{

/// What a look consists of, as numbers that can always be compared.
struct Key {
    std::int32_t source, batchingGroup, texture, blendMode, variant;
    std::array<std::int32_t, 12> colors;

    // Every group below 0 becomes -1, so -1 and -5 give equal keys. Colours are compared by their
    // bits, so 0 and -0 count as different.
    explicit Key(const UIMaterial::Look& look)
        : source(look.source->GetInstanceId()), batchingGroup(std::max(look.batchingGroup, -1)),
          texture(look.texture ? look.texture->GetInstanceId() : 0), blendMode(look.blendMode ? int(*look.blendMode) : -1),
          variant(look.variant),
          colors(std::bit_cast<std::array<std::int32_t, 12>>(std::array{look.tint, look.otherColors[0], look.otherColors[1]}))
    {
    }
    bool operator==(const Key&) const = default;
    bool IsShared() const { return batchingGroup >= 0; }
};

struct KeyHash {
    std::size_t operator()(const Key& key) const
    {
        // Hashing the raw bytes works because the key is 17 integers of 4 bytes, 68 in all,
        // without padding. A field that brings padding would let equal keys have different hashes.
        return std::hash<std::string_view>()({reinterpret_cast<const char*>(&key), sizeof key});
    }
};

Material& CreateMaterial(Object& source)
{
    if (auto* shader = CastTo<Shader>(&source))
        return World::CreateAsset<Material>(*shader);
    // A source that is neither a shader nor a material makes this cast throw std::bad_cast.
    return World::CreateAsset<Material>(dynamic_cast<const Material&>(source));
}

void SetBlendMode(UIBlendModeType mode, Material& material)
{
    using enum BlendFactor;
    struct Factors {
        BlendFactor source, destination;
    };
    static constexpr Factors factors[] = {{SourceAlpha, OneMinusSourceAlpha}, {SourceAlpha, One},  {Zero, OneMinusSourceColor},
                                          {OneMinusDestinationColor, One},    {Zero, SourceColor}, {DestinationColor, SourceColor},
                                          {One, OneMinusSourceAlpha}};
    static const PropertyId source = "_SrcBlend", destination = "_DstBlend";
    const auto index = std::size_t(mode);
    // A mode outside the table, such as 7, uses the first pair.
    const Factors& chosen = factors[index < std::size(factors) ? index : 0];
    material.SetInt(source, int(chosen.source));
    material.SetInt(destination, int(chosen.destination));
}

/// Elements have colours in their vertices, and all colours at half strength.
void Apply(const UIMaterial::Look& look, Material& material)
{
    static const PropertyId mainTexture = "_MainTex", tint = "_TintColor";
    if (look.texture)
        material.SetTexture(mainTexture, look.texture);
    material.SetColor(tint, look.tint * 0.5f);
    if (look.blendMode)
        SetBlendMode(*look.blendMode, material);
    std::vector<std::string> keywords = material.GetKeywords();
    // A material can come here again with each new look, so the keyword is added only if it isn't
    // there yet.
    std::erase(keywords, "VERTEX_COLOUR_OFF");
    if (std::ranges::find(keywords, "VERTEX_COLOUR_ON") == keywords.end())
        keywords.emplace_back("VERTEX_COLOUR_ON");
    material.SetKeywords(std::move(keywords));
}

} // namespace

struct UIMaterial::Entry : std::enable_shared_from_this<Entry> {
    Entry(const Key& key, Material& material) : key(key), material(&material) {}
    ~Entry()
    {
        LeavePool();
        World::Destroy(material);
    }
    Entry(const Entry&) = delete;
    Entry& operator=(const Entry&) = delete;

    void LeavePool() const
    {
        // The slot may belong to another entry by now, since Take replaces one whose material is
        // gone. Only the entry's own slot may be erased.
        const auto found = pool->find(key);
        if (found != pool->end() && found->second == this)
            pool->erase(found);
    }

    Key key;
    Ref<Material> material;

    /// Those that others may join.
    static inline Global<std::unordered_map<Key, Entry*, KeyHash>> pool;
};

Material* UIMaterial::Take(const Look& look)
{
    if (!look.source) {
        Release();
        return nullptr;
    }
    const Key key(look);
    if (Get() && entry->key == key)
        return entry->material;
    if (const auto found = Entry::pool->find(key); key.IsShared() && found != Entry::pool->end() && found->second->material) {
        entry = found->second->shared_from_this();
        return entry->material;
    }
    const bool isOnlyUser = Get() && entry.use_count() == 1;
    // A sole user changes its material in place, so a tint that changes in every frame doesn't
    // make a material each time.
    if (isOnlyUser && entry->key.source == key.source && entry->key.batchingGroup == key.batchingGroup) {
        // This must come before the new key is set, because the pool is searched by the old one.
        // Otherwise the old slot would keep pointing to this entry, even after its end.
        entry->LeavePool();
        entry->key = key;
    } else {
        entry = std::make_shared<Entry>(key, CreateMaterial(*look.source));
    }
    if (key.IsShared())
        Entry::pool->insert_or_assign(key, entry.get());
    Apply(look, *entry->material);
    return entry->material;
}

Material* UIMaterial::Get() const
{
    return entry ? entry->material.Get() : nullptr;
}
