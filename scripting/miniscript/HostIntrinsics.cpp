// What scripts can do with the game as a whole. Functions that reach a single feature stand in the folder of that feature.
#include "core/Singletons.h"
#include "core/StringHelper.h"
#include "engine/NumberText.h"
#include "engine/Utf8.h"
#include "scripting/miniscript/Interpreter.h"
#include "scripting/miniscript/MiniScriptSerializer.h"
#include "scripting/miniscript/ScriptOperations.h"

namespace
{

using reflect::Kind;

Global<Set<std::string>> unknownPaths; ///< each is told once

/// A value in the game's memory, which the members that a path names lead on to others.
class HostValue
{
public:
    HostValue(ScriptHeap& heap, const reflect::Type& type, void* data) : heap(heap), type(&type), data(data) {}

    /// Goes on to the field, the property, or the result of the method. False if there is none, or if the method takes another number
    /// of arguments.
    bool Enter(std::string_view name, std::span<const ScriptValue> arguments)
    {
        Follow();
        if (!data)
            return false;
        if (type->kind == Kind::String)
            return EnterText(name, arguments);
        if (type->kind == Kind::List || type->kind == Kind::Set || type->kind == Kind::Map)
            return EnterContainer(name, arguments);
        if (type->kind != Kind::Class)
            return false;
        if (const reflect::Field* field = type->FindField(name)) {
            data = field->In(data);
            type = field->type;
        } else if (const reflect::Property* property = type->FindProperty(name)) {
            Hold(property->get(data, nullptr));
        } else {
            const reflect::Method* const method = type->FindMethod(name);
            if (!method || IsOfAnyComponent(*method) ||
                (!method->parameterTypes.empty() && method->parameterTypes.size() != arguments.size()))
                return false;
            Hold(Call(*method, arguments));
        }
        return true;
    }

    bool IsThere() const { return data; }

    /// Objects are 1, and so are containers. Plain structures and enumerations are null.
    ScriptValue ToScript()
    {
        const bool isReference = Follow();
        if (!data)
            return {};
        switch (type->kind) {
        case Kind::Bool:
            return *static_cast<const bool*>(data);
        case Kind::Integer:
            return IntegerToScript();
        case Kind::Float:
            return *static_cast<const float*>(data);
        case Kind::Double:
            return *static_cast<const double*>(data);
        case Kind::String:
            return heap.NewString(*static_cast<const std::string*>(data));
        case Kind::Utf16String:
            return heap.NewString(ToUtf8(*static_cast<const std::u16string*>(data)));
        case Kind::Enum:
        case Kind::Callback:
        case Kind::Other:
            return {};
        default:
            return isReference || !type->lifetime.isTrivial ? ScriptValue(1) : ScriptValue();
        }
    }

private:
    /// A text has "Length", in UTF-16 units, and "Contains".
    bool EnterText(std::string_view name, std::span<const ScriptValue> arguments)
    {
        const auto& text = *static_cast<const std::string*>(data);
        if (name == "Length")
            Hold(Utf16Length(text));
        else if (name == "Contains" && arguments.size() == 1)
            Hold(text.find(TextOf(heap, arguments[0])->text) != text.npos);
        else
            return false;
        return true;
    }

    /// All have "Count", or "Length". A map has "ContainsKey", the others have "Contains". "Item" is the value of a key, or that at a place
    /// from 0 on, and null if there is none.
    bool EnterContainer(std::string_view name, std::span<const ScriptValue> arguments)
    {
        const reflect::Elements& elements = *type->elements;
        if (name == "Count" || name == "Length") {
            Hold(elements.size(data));
            return true;
        }
        const bool wantsItem = name == "Item";
        if (arguments.size() != 1 || !(wantsItem || name == (elements.key ? "ContainsKey" : "Contains")))
            return false;
        void* found = nullptr;
        std::size_t place = 0;
        elements.ForEach(data, [&](const void* key, void* value) {
            if (key         ? IsEqual(*elements.key, key, arguments[0])
                : wantsItem ? IsEqual(*reflect::TypeOf<std::size_t>(), &place, arguments[0])
                            : IsEqual(*elements.value, value, arguments[0]))
                found = value;
            ++place;
        });
        if (wantsItem) {
            type = elements.value;
            data = found;
        } else {
            Hold(found != nullptr);
        }
        return true;
    }

    /// Only texts, whole numbers and enumerations are equal to anything.
    static bool IsEqual(const reflect::Type& type, const void* data, ScriptValue value)
    {
        if (const auto* const text = value.As<ScriptString>())
            return type.kind == Kind::String && *static_cast<const std::string*>(data) == std::string_view(text->text);
        const bool isWhole = type.kind == Kind::Integer || type.kind == Kind::Enum;
        return isWhole && value.IsNumber() && static_cast<double>(reflect::GetInteger(type, data)) == value.AsNumber();
    }

    /// Such as SetEnabled, by which a script from the server could stop a part of the game.
    static bool IsOfAnyComponent(const reflect::Method& method) { return reflect::TypeOf<Component>()->FindMethod(method.name) == &method; }

    /// From a reference, or an optional value, to what is there: null if there is nothing. Returns whether it was one.
    bool Follow()
    {
        bool isReference = false;
        for (; data; isReference = true) {
            if (type->kind == Kind::Object) {
                Object* const object = type->elements->getObject(data);
                type = object ? &object->GetType() : type;
                data = object;
            } else if (type->kind == Kind::Reference) {
                const reflect::Pointee pointee = type->elements->getPointee(data);
                type = pointee.object ? pointee.type : type;
                data = pointee.object;
            } else if (type->kind == Kind::Optional) {
                void* content = nullptr;
                type->elements->ForEach(data, [&](const void*, void* value) { content = value; });
                type = type->elements->value;
                data = content;
            } else {
                break;
            }
        }
        return isReference;
    }

    /// What only points to a text becomes one.
    void Hold(reflect::Value value)
    {
        if (value.GetType() == reflect::TypeOf<std::string_view>()) {
            value = std::string(value.As<std::string_view>());
        } else if (value.GetType() == reflect::TypeOf<const std::string*>()) {
            const std::string* const text = value.As<const std::string*>();
            value = text ? reflect::Value(*text) : reflect::Value();
        }
        held = std::move(value);
        type = held.GetType();
        data = type ? held.Data() : nullptr;
    }

    reflect::Value Call(const reflect::Method& method, std::span<const ScriptValue> arguments)
    {
        std::array<std::shared_ptr<void>, reflect::MaximumParameters> values;
        std::array<void*, reflect::MaximumParameters> addresses{};
        for (std::size_t i = 0; i < method.parameterTypes.size(); ++i) {
            values[i] = method.parameterTypes[i]->Create();
            addresses[i] = values[i].get();
            SetArgument(heap, *method.parameterTypes[i], addresses[i], arguments[i]);
        }
        return method.call(data, addresses.data());
    }

    /// Parameters of types that scripts don't have keep their default value.
    static void SetArgument(ScriptHeap& heap, const reflect::Type& type, void* parameter, ScriptValue value)
    {
        const double number = value.IsNumber() ? value.AsNumber() : 0;
        if (type.kind == Kind::Bool)
            *static_cast<bool*>(parameter) = IsTrue(value);
        else if (type.kind == Kind::Integer && !reflect::SetInteger(type, parameter, ToInteger<std::int64_t>(number)))
            throw ScriptError(fmt::format("{} is out of range for a function of the game", number));
        else if (type.kind == Kind::Float)
            *static_cast<float*>(parameter) = static_cast<float>(number);
        else if (type.kind == Kind::Double)
            *static_cast<double*>(parameter) = number;
        else if (type.kind == Kind::String)
            *static_cast<std::string*>(parameter) = TextOf(heap, value)->text;
        else if (&type == reflect::TypeOf<std::string_view>()) // The heap frees nothing during an intrinsic.
            *static_cast<std::string_view*>(parameter) = TextOf(heap, value)->text;
    }

    double IntegerToScript() const
    {
        const std::int64_t number = reflect::GetInteger(*type, data);
        return type->isSigned ? static_cast<double>(number) : static_cast<double>(static_cast<std::uint64_t>(number));
    }

    ScriptHeap& heap;
    const reflect::Type* type;
    void* data;
    reflect::Value held; ///< what the last method returned, in which data may lie
};

/// "MissionManager.current.GetScore": a singleton and members of it. Reads all fields, also private ones, and calls what is CALLABLE,
/// but not what all components have. A TRANSIENT field that refers to something leads nowhere: a CALLABLE getter does.
ScriptValue ReadHostValue(IntrinsicCall& call)
{
    const std::string path = MiniScriptSerializer::EValStrict(call.arguments[0]);
    const std::vector<std::string_view> parts = StringHelper::Split(path, ".");
    if (parts.size() < 2)
        throw ScriptError("[MINI] Invalid host field name " + path);
    MonoSingletonBase* const root = SingletonGlobals::FindSingleton(parts[0]);
    if (!root)
        throw ScriptError(fmt::format("[MINI] Failed to find : {}", parts[0]));

    std::vector<ScriptValue> arguments(call.arguments.begin() + 1, call.arguments.end());
    std::erase_if(arguments, [](ScriptValue argument) { return argument.IsNull(); });
    HostValue value(call.heap, root->GetType(), root);
    for (std::size_t i = 1; i < parts.size(); ++i) {
        if (value.Enter(parts[i].substr(0, parts[i].find('(')), arguments))
            continue;
        if (value.IsThere() && unknownPaths->insert(path).second)
            Log::Warning(fmt::format("[MINI] {}: there is no {} for {} arguments.", path, parts[i], arguments.size()));
        return {};
    }
    return value.ToScript();
}

/// The number of "Suit.Hearts" or "Card+Suit.Hearts"; -1 if there is none.
ScriptValue EnumValue(IntrinsicCall& call)
{
    const auto* const argument = call.arguments[0].As<ScriptString>();
    const std::string_view name = argument ? std::string_view(argument->text) : "";
    const std::size_t point = std::min(name.rfind('.'), name.size());
    const reflect::Type* const type = reflect::Type::Find(name.substr(0, point));
    const reflect::Enumerator* const enumerator = type ? type->FindEnumerator(name.substr(std::min(point + 1, name.size()))) : nullptr;
    return enumerator ? static_cast<double>(enumerator->value) : -1;
}

/// Makes "func" the global function that "eventName" names. The compiler adds the call of it.
ScriptValue ProcessEvent(IntrinsicCall& call)
{
    const ScriptValue name = call.interpreter.FindVariable("eventName");
    if (name.IsUnset())
        throw ScriptError("There is no variable called eventName");
    ScriptMap& globals = call.interpreter.GetGlobals();
    const ScriptValue function = globals.Find(name);
    if (!name.IsNull())
        globals.Set(call.heap.Constant("func"), function.IsUnset() ? ScriptValue() : function);
    return {};
}

/// Scripts may run where they belong to an object with methods. In the game they belong to none.
ScriptValue CallHostMethod(IntrinsicCall& call)
{
    throw ScriptError(fmt::format("callHostMethod failed to call method: {}", TextOf(call.heap, call.arguments[0])->text));
}

const IntrinsicRegistration registrations[] = {
    IntrinsicRegistration({"processEvent", {}, ProcessEvent}),
    IntrinsicRegistration({"callHostMethod", {{"method"}, {"params"}}, CallHostMethod}),
    IntrinsicRegistration({"debug", {}, [](IntrinsicCall&) { return ScriptValue(); }}),
    IntrinsicRegistration({"hostValue", {{"vf"}, {"p1"}, {"p2"}, {"p3"}}, ReadHostValue}),
    IntrinsicRegistration({"enumValue", {{"enum"}}, EnumValue}),
};

} // namespace
