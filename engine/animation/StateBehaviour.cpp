/*
 * Makes state behaviours from JSON, where reflection finds the class by its name, and copies a
 * list of them for another owner.
 */
#include "engine/animation/StateBehaviour.h"

#include "engine/Assets.h"
#include "engine/Json.h"
#include "engine/ValueCopier.h"

namespace
{

struct BehaviourCopier final : ValueCopier {
    void Redirect(detail::RawRef& /*reference*/) const override {}
};

} // namespace

void StateBehaviours::FromJson(const JsonValue& json)
{
    all.clear();
    for (const auto& [name, fields] : json.As<Map<std::string, JsonValue>>()) {
        const reflect::Type* type = reflect::Type::Find(name);
        // IsA is what makes the static cast below valid, and without makeShared Create isn't tried
        // at all.
        if (!type || !type->IsA(*reflect::TypeOf<StateBehaviour>()) || !type->makeShared)
            throw std::runtime_error(fmt::format("there is no state behaviour {}", name));
        const auto add = [&, &className = name](const JsonValue& of) {
            const std::shared_ptr<void> made = type->Create();
            if (!made)
                throw std::runtime_error(fmt::format("no {} can be made", className));
            of.Read(*type, made.get(), {.handWritten = true, .readReference = Assets::ReadReference});
            all.push_back(std::static_pointer_cast<StateBehaviour>(made));
        };
        // A list of two objects under one class name makes two behaviours, a single object makes
        // one.
        if (const auto* list = fields.TryGet<JsonValue::List>())
            std::ranges::for_each(*list, add);
        else
            add(fields);
    }
}

std::vector<std::shared_ptr<StateBehaviour>> StateBehaviours::Copy() const
{
    // This copies the pointers alone, so both lists still share their objects until Separate has
    // run.
    std::vector<std::shared_ptr<StateBehaviour>> copies = all;
    BehaviourCopier().Separate(*reflect::TypeOf<decltype(copies)>(), &copies);
    return copies;
}

#include "engine/animation/StateBehaviour.described.h"
