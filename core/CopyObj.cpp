#include "core/CopyObj.h"

namespace
{

class Copier
{
public:
    void CopyReferences(const reflect::Type& type, void* value)
    {
        if (type.kind == reflect::Kind::Reference) {
            if (const reflect::Pointee original = type.elements->getPointee(value); original.object)
                type.elements->setPointee(value, GetCopy(original));
        } else if (type.kind == reflect::Kind::Callback) {
            type.lifetime.destroy(value);
            type.lifetime.construct(value);
        } else if (type.kind == reflect::Kind::Class) {
            for (const reflect::Field* field : type.AllFields())
                CopyReferences(*field->type, field->In(value));
        } else if (type.elements && type.elements->visit && type.kind != reflect::Kind::Set) { // The order in a set hangs on its values.
            type.elements->ForEach(value, [&](const void*, void* element) { CopyReferences(*type.elements->value, element); });
        }
    }

private:
    std::shared_ptr<void> GetCopy(const reflect::Pointee& original)
    {
        if (const auto found = copies.find(original.object); found != copies.end())
            return found->second;
        std::shared_ptr<void> copy = original.type->Create();
        if (!original.type->lifetime.assign)
            throw std::invalid_argument(fmt::format("{} can't be copied.", original.type->name));
        original.type->lifetime.assign(copy.get(), original.object);
        copies.emplace(original.object, copy); // Before its fields, which may lead back to it.
        CopyReferences(*original.type, copy.get());
        return copy;
    }

    std::unordered_map<const void*, std::shared_ptr<void>> copies; ///< by their originals
};

} // namespace

void detail::CopyReferences(const reflect::Type& type, void* value)
{
    Copier().CopyReferences(type, value);
}
