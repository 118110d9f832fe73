/*
 * Lets elements that want the same look draw with one material. Take turns the look into a Key,
 * then keeps the current entry, joins one from the pool, changes the entry that this element alone
 * uses, or creates another. The pool holds plain pointers, while the elements' shared pointers own
 * the entries. So an entry takes itself out of the pool and destroys its material when its last
 * user lets go.
 */
#include "ui/framework/drawing/UIMaterial.h"

#include <bit>
#include <unordered_map>

#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"

namespace
{

/// What a look consists of, as numbers that can always be compared.
struct Key {
    // All members consist of 32-bit integers, which leaves no padding between them. KeyHash reads
    // the raw bytes, and a gap with random content would give equal keys different hashes.
    std::int32_t source, batchingGroup, texture, blendMode, variant;
    std::array<std::int32_t, 2> textureScale;
    std::array<std::int32_t, 12> colors;

    // The source must not be null, which Take and Has check before they build a key. Groups below
    // 0 all become -1, so -5 and -1 compare equal. A missing blend mode becomes -1, which is none
    // of the modes, and a missing texture 0.
    explicit Key(const UIMaterial::Look& look)
        : source(look.source->GetInstanceId()), batchingGroup(std::max(look.batchingGroup, -1)),
          texture(look.texture ? look.texture->GetInstanceId() : 0), blendMode(look.blendMode ? int(*look.blendMode) : -1),
          variant(look.variant), textureScale(std::bit_cast<std::array<std::int32_t, 2>>(look.textureScale.value_or(Vector2{}))),
          colors(std::bit_cast<std::array<std::int32_t, 12>>(std::array{look.tint, look.otherColors[0], look.otherColors[1]}))
    {
    }
    bool operator==(const Key&) const = default;
    bool IsShared() const { return batchingGroup >= 0; }
    /// Whether a material with this look can take on the other one: it must replace all that this one has put into the copy.
    bool CanBecome(const Key& other) const
    {
        // Apply leaves alone what a look doesn't give. A copy that already shows a texture
        // therefore can't take on a look without one: it would go on showing the old texture
        // instead of the source's. The tint needs no check, since it's set each time.
        return source == other.source && batchingGroup == other.batchingGroup && (!texture || other.texture) &&
               (blendMode < 0 || other.blendMode >= 0) && (textureScale == none || other.textureScale != none);
    }

private:
    static constexpr std::array<std::int32_t, 2> none{};
};

struct KeyHash {
    std::size_t operator()(const Key& key) const
    {
        return std::hash<std::string_view>()({reinterpret_cast<const char*>(&key), sizeof key});
    }
};

// Either way the result is a new material, so what Apply sets never reaches the source. A source
// that is neither a shader nor a material makes the cast throw.
Material& CreateMaterial(Object& source)
{
    if (auto* shader = CastTo<Shader>(&source))
        return World::CreateAsset<Material>(*shader);
    return World::CreateAsset<Material>(dynamic_cast<const Material&>(source));
}

void SetBlendMode(UIBlendModeType mode, Material& material)
{
    using enum BlendFactor;
    struct Factors {
        BlendFactor source, destination;
    };
    // Indexed by UIBlendModeType, so the rows must keep the order of that enum: Additive is 1 and
    // finds SourceAlpha and One.
    static constexpr Factors factors[] = {{SourceAlpha, OneMinusSourceAlpha}, {SourceAlpha, One},  {Zero, OneMinusSourceColor},
                                          {OneMinusDestinationColor, One},    {Zero, SourceColor}, {DestinationColor, SourceColor},
                                          {One, OneMinusSourceAlpha}};
    static const PropertyId source = "_SrcBlend", destination = "_DstBlend";
    const auto index = std::size_t(mode);
    // A mode of 7 or more falls back to row 0, Transparent, instead of reading past the table.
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
    if (look.textureScale)
        material.SetTextureScale(mainTexture, *look.textureScale);
    material.SetColor(tint, look.tint * 0.5f);
    if (look.blendMode)
        SetBlendMode(*look.blendMode, material);
    material.SetKeyword("VERTEX_COLOUR_OFF", false);
    material.SetKeyword("VERTEX_COLOUR_ON", true);
}

} // namespace

// Ties a material to the key under which others find it. It can't be copied, because the pool
// knows it by its address and its destructor destroys the material.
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
        // The place under this key may be empty, as for those that share with nobody, or belong to
        // an entry that replaced this one; that one must stay.
        const auto found = pool->find(key);
        if (found != pool->end() && found->second == this)
            pool->erase(found);
    }
    /// In the pool, too. That takes no memory, as texts that fade have another look in each frame.
    void SetKey(const Key& newKey)
    {
        // The node has to be taken out before the key changes, as it can only be found under the
        // old one.
        const auto found = pool->find(key);
        auto place = found != pool->end() && found->second == this ? pool->extract(found) : Pool::node_type();
        key = newKey;
        if (place) {
            place.key() = newKey;
            // If another entry already stands under the new key, insert leaves it there; Take then
            // puts this one in its place.
            pool->insert(std::move(place));
        }
    }

    Key key;
    Ref<Material> material;

    /// Those that others may join.
    using Pool = std::unordered_map<Key, Entry*, KeyHash>;
    static inline Global<Pool> pool;
};

Material* UIMaterial::Take(const Look& look)
{
    if (!look.source) {
        Release();
        return nullptr;
    }
    if (Has(look))
        return entry->material;
    const Key key(look);
    // An entry whose material was destroyed elsewhere isn't joined, but replaced further down.
    if (const auto found = Entry::pool->find(key); key.IsShared() && found != Entry::pool->end() && found->second->material) {
        entry = found->second->shared_from_this();
        return entry->material;
    }
    // Changing a material that others use would change their look, too. If one element alone fades
    // from alpha 1 to 0.9, it keeps its material; if two share it, the one that fades gets a new
    // one and the other keeps the old.
    const bool isOnlyUser = Get() && entry.use_count() == 1;
    if (isOnlyUser && entry->key.CanBecome(key)) {
        entry->SetKey(key);
    } else {
        entry = std::make_shared<Entry>(key, CreateMaterial(*look.source));
    }
    if (key.IsShared())
        Entry::pool->insert_or_assign(key, entry.get());
    Apply(look, *entry->material);
    return entry->material;
}

bool UIMaterial::Has(const Look& look) const
{
    // An entry whose material is gone counts as none, so that Take provides another even for the
    // same look.
    return look.source && Get() && entry->key == Key(look);
}

Material* UIMaterial::Get() const
{
    return entry ? entry->material.Get() : nullptr;
}

std::string ColourToString(Color colour)
{
    // Cuts off the fraction instead of rounding: 0.5 becomes 127.5 and then 7F. Channels outside 0
    // to 1 are clamped first, so 1.2 gives FF.
    const auto part = [](float channel) { return int(std::clamp(channel, 0.f, 1.f) * 255); };
    return fmt::format("0x{:02X}{:02X}{:02X}{:02X}", part(colour.r), part(colour.g), part(colour.b), part(colour.a));
}
