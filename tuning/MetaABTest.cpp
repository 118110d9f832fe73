/*
 * Reads a constant's variants from the server's file and picks the one that this player gets at
 * the moment. FromJson fills the list without a trial; InitAll then walks a record by reflection
 * and looks up each constant's experiment by its field's name. Index compares the trial's times
 * with the server's clock on every call, so a value can change between two reads without a new
 * load.
 */
#include "tuning/MetaABTest.h"

#include "engine/Json.h"
#include "engine/NumberText.h"
#include "tuning/MetaExperiments.h"

namespace
{

/// Null if the value is no such constant.
MetaABTest* FindTest(const reflect::Type& type, void* value)
{
    const auto isOne = [&](const reflect::Type* kind) { return kind == &type; };
    const bool isTest = isOne(reflect::TypeOf<MetaABTestInt>()) || isOne(reflect::TypeOf<MetaABTestBool>()) ||
                        isOne(reflect::TypeOf<MetaABTestFloat>()) || isOne(reflect::TypeOf<MetaABTestString>());
    // The cast needs MetaABTest to lie at the very start of all four types.
    return isTest ? static_cast<MetaABTest*>(value) : nullptr;
}

} // namespace

void MetaABTest::Init(const MetaExperiments* experiment)
{
    trial.reset();
    if (!experiment || variantCount == 0)
        return;
    const std::int32_t during = experiment->GetIndexDuring(variantCount);
    const std::int32_t after = experiment->GetIndexAfter(variantCount);
    // Value uses the index unchecked, so both must be below variantCount.
    if (during != 0 || after != 0)
        trial = {experiment->startDT, experiment->endDT, during, after};
}

void MetaABTest::InitAll(const reflect::Type& type, void* record)
{
    for (const reflect::Field* field : type.AllFields()) {
        void* value = field->In(record);
        if (MetaABTest* test = FindTest(*field->type, value))
            test->Init(MetaExperimentsManager::FindField(field->name));
        else if (field->type->kind == reflect::Kind::List)
            field->type->elements->ForEach(value, [&](const void*, void* element) {
                // A list's elements share the experiment of the list's field.
                if (MetaABTest* each = FindTest(*field->type->elements->value, element))
                    each->Init(MetaExperimentsManager::FindField(field->name));
            });
    }
}

std::int32_t MetaABTest::Index() const
{
    if (variantCount == 0)
        return -1;
    if (!trial || trial->start.IsInTheFuture())
        return 0;
    return trial->end.IsInTheFuture() ? trial->during : trial->after;
}

template<class T>
std::string MetaABTestOf<T>::ToString() const
{
    if constexpr (std::same_as<T, std::string>)
        return Value();
    else
        return ToText(T(Value()));
}

template<class T>
void MetaABTestOf<T>::FromJson(const JsonValue& json)
{
    std::vector<T> variants;
    if (const auto* text = json.TryGet<std::string>()) {
        // "10?20" gives "10", then start is 3, find returns npos, min makes that 5, and "20"
        // follows. A "?" at the end adds an empty variant.
        for (std::size_t start = 0; start <= text->size();) {
            const std::size_t end = std::min(text->find('?', start), text->size());
            const std::string variant = text->substr(start, end - start);
            if constexpr (std::same_as<T, std::string>)
                variants.push_back(variant);
            else if (const std::optional<T> value = FromText<T>(variant))
                variants.push_back(*value);
            else
                throw JsonError(fmt::format("\"{}\" is no variant of such a constant", variant));
            start = end + 1;
        }
    } else {
        variants.push_back(json.As<T>());
    }
    *this = MetaABTestOf();
    // Reached only when all has been read, so a throw leaves the old variants as they were.
    data = std::move(variants);
    variantCount = static_cast<std::int32_t>(data.size());
}

// Another type needs a line here for the linker, and one in FindTest, or InitAll passes over it.
template class MetaABTestOf<std::int32_t>;
template class MetaABTestOf<bool>;
template class MetaABTestOf<float>;
template class MetaABTestOf<std::string>;
