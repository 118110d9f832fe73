#include "engine/ObjectTable.h"

namespace
{

struct Table {
    std::vector<Object*> objects;
    std::vector<std::int32_t> ids; ///< 0 for a free slot
    std::vector<std::uint32_t> freeSlots;
    std::int32_t lastId = 0;
    std::vector<Object*> destroyed; ///< to be freed
};

/// Never destructed: objects and callbacks in static variables end after main().
Table& GetTable()
{
    static Table& table = *new Table;
    return table;
}

void ClearCallbacks(Object& object)
{
    for (const reflect::Field* field : object.GetType().AllFields()) {
        if (field->type->kind != reflect::Kind::Callback)
            continue;
        field->type->lifetime.destroy(field->In(&object));
        field->type->lifetime.construct(field->In(&object));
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

detail::ObjectKey detail::KeyOf(const Object* object)
{
    return object ? object->key : ObjectKey{};
}

void detail::ThrowDeadReference(const char* prettyFunction)
{
    const std::string_view function = prettyFunction; // "... [T = Door]"
    const auto begin = function.find("T = ") + 4;
    const auto name = function.substr(begin, function.find_first_of(";]", begin) - begin);
    throw std::logic_error(fmt::format("A {} was used that is missing or was destroyed.", name));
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
    // As new T does it, so that delete fits.
    const bool isOveraligned = type.alignment > __STDCPP_DEFAULT_NEW_ALIGNMENT__;
    void* memory = isOveraligned ? ::operator new(type.size, std::align_val_t{type.alignment}) : ::operator new(type.size);
    try {
        type.lifetime.construct(memory);
    } catch (...) {
        isOveraligned ? ::operator delete(memory, std::align_val_t{type.alignment}) : ::operator delete(memory);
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
            ClearCallbacks(*object);
        }
    }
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
        GetTable().destroyed.push_back(object);
    }
}

#include "engine/Object.described.h"
