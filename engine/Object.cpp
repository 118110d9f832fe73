#include "engine/Log.h"
#include "engine/ObjectTable.h"

namespace
{

struct Table {
    std::vector<Object*> objects;
    std::vector<std::int32_t> ids; ///< 0 for a free slot
    std::vector<std::uint32_t> freeSlots;
    std::int32_t lastId = 0;
    std::vector<Object*> destroyed;       ///< to be freed
    std::map<std::string_view, int> kept; ///< how many of each class are destroyed, but their memory has keepers
};

/// Never destructed: objects and callbacks in static variables end after main().
Table& GetTable()
{
    static Table& table = *new Table;
    return table;
}

struct FreeBlock {
    FreeBlock* next;
};
constexpr std::size_t blockStep = 16;
constexpr std::size_t largestBlock = 1024;

/// The memory of former objects whose sizes round up to the same; null for large ones.
FreeBlock** FreeBlocksOf(std::size_t size)
{
#if __has_feature(address_sanitizer)
    return nullptr; // It has to see each object freed.
#endif
    constinit static std::array<FreeBlock*, largestBlock / blockStep> lists{};
    return size <= largestBlock ? &lists[(size - 1) / blockStep] : nullptr;
}

bool HasCallbacks(const reflect::Type& type);

/// Lists stay as long as they are: a task that goes on may be going through one.
void ClearCallbacks(const reflect::Type& type, void* value)
{
    switch (type.kind) {
    case reflect::Kind::Callback:
        type.lifetime.destroy(value);
        type.lifetime.construct(value);
        break;
    case reflect::Kind::Class:
        for (const reflect::Field* field : type.AllFields())
            if (HasCallbacks(*field->type))
                ClearCallbacks(*field->type, field->In(value));
        break;
    default:
        type.elements->ForEach(value, [&](const void*, void* element) { ClearCallbacks(*type.elements->value, element); });
    }
}

bool HasCallbacks(const reflect::Type& type)
{
    using enum reflect::Kind;
    switch (type.kind) {
    case Callback:
        return true;
    case List:
    case Map:
    case Optional:
        return HasCallbacks(*type.elements->value);
    case Class: {
        static auto& known = *new std::unordered_map<const reflect::Type*, bool>; // Never destructed, as objects may end after main().
        const auto [found, isNew] = known.try_emplace(&type, false);              // A class may hold a list of its own kind.
        if (isNew)
            known[&type] = std::ranges::any_of(type.AllFields(), [](const reflect::Field* field) { return HasCallbacks(*field->type); });
        return known[&type];
    }
    default:
        return false;
    }
}

} // namespace

Object::Object()
{
    ObjectTable::Add(*this);
}

Object::~Object()
{
    if (ObjectTable::IsLiving(*this)) // The constructor of a derived class threw.
        ObjectTable::Remove(*this);
}

void* Object::operator new(std::size_t size)
{
    if (FreeBlock** list = FreeBlocksOf(size); list && *list)
        return std::exchange(*list, (*list)->next);
    return ::operator new((size + blockStep - 1) / blockStep * blockStep);
}

void Object::operator delete(void* memory, std::size_t size)
{
    if (FreeBlock** list = FreeBlocksOf(size))
        *list = new (memory) FreeBlock{*list};
    else
        ::operator delete(memory);
}

std::string_view detail::TypeNameIn(const char* prettyFunction)
{
    const std::string_view function = prettyFunction;
    const auto begin = function.find("T = ") + 4;
    return function.substr(begin, function.find_first_of(";]", begin) - begin);
}

void detail::ThrowDeadReference(const char* prettyFunction)
{
    throw std::logic_error(fmt::format("A {} was used that is missing or was destroyed.", TypeNameIn(prettyFunction)));
}

const std::vector<Object*>& ObjectTable::GetAll()
{
    return GetTable().objects;
}

void ObjectTable::Add(Object& object)
{
    Table& table = GetTable();
    if (table.freeSlots.empty()) {
        table.freeSlots.push_back(static_cast<std::uint32_t>(table.objects.size()));
        table.objects.push_back(nullptr);
        table.ids.push_back(0);
        detail::livingIds = table.ids.data();
    }
    object.key = {table.freeSlots.back(), ++table.lastId};
    table.freeSlots.pop_back();
    table.objects[object.key.slot] = &object;
    table.ids[object.key.slot] = object.key.id;
}

void ObjectTable::Remove(Object& object)
{
    Table& table = GetTable();
    table.objects[object.key.slot] = nullptr;
    table.ids[object.key.slot] = 0;
    table.freeSlots.push_back(object.key.slot);
}

Object& ObjectTable::Make(const reflect::Type& type)
{
    if (!type.lifetime.construct)
        throw std::invalid_argument(fmt::format("Objects of class {} can't be made by name.", type.name));
    void* memory = Object::operator new(type.size);
    try {
        type.lifetime.construct(memory);
    } catch (...) {
        Object::operator delete(memory, type.size);
        throw;
    }
    return *static_cast<Object*>(memory);
}

void ObjectTable::End(Object& object)
{
    Remove(object);
    object.LetGo();
    GetTable().destroyed.push_back(&object);
}

void ObjectTable::FreeDestroyed()
{
    // Freeing one object may release others that it kept, which then join the list.
    std::vector<Object*>& destroyed = GetTable().destroyed;
    while (!destroyed.empty()) {
        Object* object = destroyed.back();
        destroyed.pop_back();
        if (object->keepers == 0) {
            delete object;
        } else {
            object->awaitsKeepers = true;
            ++GetTable().kept[object->GetType().name];
            if (HasCallbacks(object->GetType()))
                ClearCallbacks(object->GetType(), object);
        }
    }
}

void ObjectTable::LogKept()
{
    for (const auto& [name, count] : std::exchange(GetTable().kept, {}))
        if (count > 0)
            Log::Warning(fmt::format("{} objects of the class {} are destroyed, but callbacks keep their memory: their own?", count, name));
}

MemoryKeeper::MemoryKeeper(Object& object) : object(&object)
{
    ++object.keepers;
}

MemoryKeeper::MemoryKeeper(const MemoryKeeper& other) : object(other.object)
{
    if (object)
        ++object->keepers;
}

MemoryKeeper::~MemoryKeeper()
{
    // The object may be running the very call that drops its last keeper, so its memory waits for the next FreeDestroyed.
    if (object && --object->keepers == 0 && object->awaitsKeepers) {
        object->awaitsKeepers = false;
        --GetTable().kept[object->GetType().name];
        GetTable().destroyed.push_back(object);
    }
}

#include "engine/Object.described.h"
