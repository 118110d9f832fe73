// Cards.h: reflected classes of every shape that describe.py has to understand.
#pragma once

#include "engine/Map.h"
#include "engine/Reflect.h"

namespace cards
{

// The gap between 0 and 5 shows whether a value is mixed up with its place in the list. Numbers
// between or beyond, such as 7, have no name.
enum class Suit : std::uint8_t { Hearts, Spades = 5 };

class Record
{
    REFLECTED(Record)

public:
    virtual ~Record() = default;
    const reflect::Type& GetType() const { return GetActualType(); }

    KEY("i") int id = 0;

private:
    // Answers for GetType, so a derived class has to override it, or its objects would pass for a
    // plain Record.
    virtual const reflect::Type& GetActualType() const { return reflectedType; }
};

// Has no content, as it serves only as the type named in a MARKED.
struct Secret {
};

// Stands between Card and Record without being reflected itself, and takes Card as an argument, so
// whoever looks for the reflected base of Card has to see through a template.
template<class T, int size>
class Numbered : public Record
{
public:
    static inline std::array<int, size> numbers{};
};

class Card : public Numbered<Card, 3>
{
    REFLECTED_OBJECT(Card)

public:
    struct Effect {
        REFLECTED(Effect)

        std::string kind;
        float seconds = 0;

        bool operator==(const Effect&) const = default;
    };

    CALLABLE static int Twice(int number) { return 2 * number; }
    CALLABLE int GetHealth() const { return health; }
    // Negative values become 0, so SetHealth(-5) leaves 0; there is no upper limit. Setting the
    // field directly would go round this.
    CALLABLE void SetHealth(int value) { health = std::max(value, 0); }
    // clang-format off: a declaration may take several lines.
    CALLABLE std::string Play(int times,
                              const std::string& player, Suit on)
    {
        // Play(2, "Ada", Suit::Spades) adds 2 to the cooldown and returns "Ada on spades". With
        // any other suit the name comes back alone.
        cooldown += static_cast<float>(times);
        return player + (on == Suit::Spades ? " on spades" : "");
    }

    static inline int made = 0;
    std::vector<Effect> effects{{"burn", 2}};
    std::map<std::string, std::vector<Suit>> suits;
    KEY("veryLongNameInFilesThatMakesTheLineTooLongForTheFormatterWhichThenBreaksIt")
    std::unordered_map<std::string, std::shared_ptr<Record>>
        linked;
    // clang-format on
    std::shared_ptr<Record> next;

private:
    // Two fields in one declaration share its mark, and each has its own default.
    STORED int health = 10, armour = 1;
    MARKED(cards::Secret) float cooldown = 0;
    // A shared_ptr may point to a type that is only declared. Nothing can be known of its fields,
    // so this one must do no harm to the description of the others.
    std::shared_ptr<struct NeverDefined> opaque;
};

/// Every kind of value.
struct Values {
    REFLECTED(Values)

    bool flag = false;
    std::int8_t tiny = 0;
    std::uint16_t port = 0;
    std::uint32_t mask = 0;
    std::int64_t large = 0;
    std::uint64_t hash = 0;
    float real = 0;
    double precise = 0;
    Suit suit = Suit::Hearts;
    std::string text;
    std::u16string units;
    std::vector<std::uint8_t> bytes;
    // A vector<bool> packs its elements into bits, so none of them has an address, and code that
    // reaches elements by pointer needs another way here.
    std::vector<bool> flags;
    std::array<int, 3> triple{};
    std::optional<int> maybe;
    Set<std::string> names;
    Map<std::string, int> counts;
    Map<int, Card::Effect> effects;
    std::vector<std::vector<int>> grid;
};

} // namespace cards
