#include "core/CopyObj.h"

#include "engine/ValueCopier.h"

namespace
{

class PlainCopier final : public ValueCopier
{
    void Redirect(detail::RawRef&) const override {} // Objects of the world are not copied.
};

} // namespace

void detail::SeparateReference(const reflect::Type& type, void* reference)
{
    PlainCopier().Separate(type, reference);
}
