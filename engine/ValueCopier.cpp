/*
 * Copies reflected objects so that the copies don't share what could be changed through the
 * originals. It works in two passes: values are first copied as they are, then whatever still
 * leads to an original is separated in place. A CopyPlan, made once for a type and kept there,
 * lists the fields for both passes. Separate walks through nested values, CopyOf copies what a
 * shared pointer leads to, and they call each other. Both rely on copies, which remembers the copy
 * made of each original.
 */
#include "engine/ValueCopier.h"

using reflect::CopyPlan;
using reflect::Kind;

namespace
{

/// Whether a copied value would still be tied to the original. The outer types are those that led here: a type may hold a list of itself.
bool IsTied(const reflect::Type& type, std::vector<const reflect::Type*> outer = {})
{
    if (type.kind == Kind::Object || type.kind == Kind::Callback)
        return true;
    // A const object can be shared by original and copy, so a pointer to one needs no separating.
    if (type.kind == Kind::Reference)
        return !type.elements->isConst;
    // The fields of this type are still being looked at further out, so false here decides
    // nothing.
    if (std::ranges::find(outer, &type) != outer.end())
        return false;
    outer.push_back(&type);
    if (type.elements)
        return IsTied(*type.elements->value, outer) || (type.elements->key && IsTied(*type.elements->key, outer));
    // Fields that aren't serialized count too, since Separate has to rebuild a value that was
    // copied with them.
    return std::ranges::any_of(type.AllFields(),
                               [&](const reflect::Field* field) { return !field->serialized || IsTied(*field->type, outer); });
}

CopyPlan MakePlan(const reflect::Type& type)
{
    CopyPlan plan;
    for (const reflect::Field* field : type.AllFields()) {
        const reflect::Type& value = *field->type;
        // Left out of the copy. Through isComplete, Separate learns that a value copied as a whole
        // carries more than the plan allows.
        if (!field->serialized || value.kind == Kind::Callback || !value.lifetime.assign) {
            plan.isComplete = false;
            continue;
        }
        // Trivial neighbours join into one range: 4 bytes at offset 8 and 4 at offset 12 become 8
        // bytes at 8. A gap between them starts a new range.
        if (!value.lifetime.isTrivial)
            plan.values.push_back(field);
        else if (!plan.bytes.empty() && plan.bytes.back().offset + plan.bytes.back().size == field->offset)
            plan.bytes.back().size += value.size;
        else
            plan.bytes.push_back({field->offset, value.size});
        // In addition to the above: the first pass copies these as they are, and the second has to
        // separate them.
        if (value.kind == Kind::Object)
            plan.references.push_back(field->offset);
        else if (IsTied(value))
            plan.holders.push_back(field);
    }
    return plan;
}

std::byte* At(void* object, std::uint32_t offset)
{
    return static_cast<std::byte*>(object) + offset;
}

} // namespace

const CopyPlan& CopyPlan::Of(const Type& type)
{
    if (!type.copyPlan)
        type.copyPlan = new CopyPlan(MakePlan(type)); // Types live as long as the program, and so do their plans.
    return *type.copyPlan;
}

void CopyPlan::CopyFields(const void* from, void* to) const
{
    for (const Range& range : bytes)
        std::memcpy(At(to, range.offset), static_cast<const std::byte*>(from) + range.offset, range.size);
    for (const Field* field : values)
        field->type->lifetime.assign(field->In(to), field->In(from));
}

void ValueCopier::SeparateFields(const CopyPlan& plan, void* object)
{
    for (const std::uint32_t offset : plan.references)
        Redirect(*reinterpret_cast<detail::RawRef*>(At(object, offset)));
    for (const reflect::Field* field : plan.holders)
        Separate(*field->type, field->In(object));
}

void ValueCopier::Separate(const reflect::Type& type, void* value)
{
    switch (type.kind) {
    case Kind::Object:
        Redirect(*static_cast<detail::RawRef*>(value));
        break;
    case Kind::Reference:
        if (const reflect::Pointee original = type.elements->getPointee(value); original.object && !type.elements->isConst)
            type.elements->setPointee(value, CopyOf(original));
        break;
    case Kind::Callback:
        // A callback isn't carried over; the copy gets a newly constructed one.
        type.lifetime.destroy(value);
        type.lifetime.construct(value);
        break;
    case Kind::Class: {
        const CopyPlan& plan = CopyPlan::Of(type);
        if (!plan.isComplete && type.lifetime.construct && !type.hooks.fromJson) {
            const auto whole = reflect::Value::CopyOf(type, value); // The value was copied with what should have been left out.
            type.lifetime.destroy(value);
            // The fields that the plan leaves out keep what this gives them.
            type.lifetime.construct(value);
            plan.CopyFields(whole.Data(), value);
        }
        SeparateFields(plan, value);
        break;
    }
    case Kind::Set:
        SeparateKeys(type, value);
        break;
    case Kind::Map:
        // Separating keys rebuilds the map, so it is done only if they are tied. The values follow
        // below either way.
        if (IsTied(*type.elements->key))
            SeparateKeys(type, value);
        [[fallthrough]];
    default:
        if (type.elements)
            type.elements->ForEach(value, [&](const void*, void* element) { Separate(*type.elements->value, element); });
    }
}

/// Keys can't change where they are.
void ValueCopier::SeparateKeys(const reflect::Type& container, void* value)
{
    const reflect::Elements& elements = *container.elements;
    const bool isSet = container.kind == Kind::Set;
    const reflect::Type& keyType = isSet ? *elements.value : *elements.key;
    std::vector<std::pair<reflect::Value, reflect::Value>> content;
    elements.ForEach(value, [&](const void* key, void* element) {
        content.emplace_back(reflect::Value::CopyOf(keyType, isSet ? element : key),
                             isSet ? reflect::Value() : reflect::Value::CopyOf(*elements.value, element));
    });
    // All must be copied by now, since the keys and elements visited above lie inside the
    // container.
    elements.clear(value);
    for (auto& [key, element] : content) {
        Separate(keyType, key.Data());
        void* const added = elements.add(value, key.Data());
        if (!isSet)
            elements.value->lifetime.assign(added, element.Data());
    }
}

std::shared_ptr<void> ValueCopier::CopyOf(const reflect::Pointee& original)
{
    std::shared_ptr<void>& copy = copies[original.object];
    if (copy)
        return copy;
    const reflect::Type& type = *original.type;
    // Entered in copies before the fields are followed: if A leads to B and B back to A, the
    // second visit finds this copy instead of recursing without end.
    copy = type.Create();
    if (type.kind == Kind::Class && !type.hooks.fromJson) {
        const CopyPlan& plan = CopyPlan::Of(type);
        plan.CopyFields(original.object, copy.get());
        SeparateFields(plan, copy.get());
    } else if (type.lifetime.assign) {
        type.lifetime.assign(copy.get(), original.object);
        Separate(type, copy.get());
    } else {
        throw std::invalid_argument(
            "An object can't be copied that a std::shared_ptr leads to. Make that TRANSIENT, or its class REFLECTED.");
    }
    return copy;
}
