/*
 * Keeps the bindings in lists by the instance id of their element and moves values both ways.
 * EachFrame pushes from the sources to the elements. A property that changes reaches
 * PropertyChanged through the handler that Subscribe added for its name, and the bindings to it
 * then pull. Both work on a copy of the lists, since a getter or setter may bind and unbind.
 */
#include "ui/framework/binding/UIBindingManager.h"

#include "ui/framework/binding/UIValueBinding.h"

// ---- The bindings

void UIValueBinding::Unbind()
{
    const auto self = weak_from_this().lock(); // The manager may be the last who keeps it.
    // This must come before ForgetTarget: DeRegisterBinding finds the list through the element.
    if (auto* manager = UIBindingManager::NullableInstance())
        manager->DeRegisterBinding(*this);
    ForgetTarget();
}

// ---- The manager

void UIBindingManager::RegisterBinding(std::shared_ptr<UIValueBinding> valueBinding)
{
    const UIElement* element = valueBinding->GetElement();
    if (!element)
        return;
    Subscribe(valueBinding->GetTargetPropertyName());
    Bindings& ofElement = bindings[element->GetInstanceId()];
    if (std::ranges::find(ofElement, valueBinding) == ofElement.end())
        ofElement.push_back(std::move(valueBinding));
}

void UIBindingManager::DeRegisterBinding(const UIValueBinding& valueBinding)
{
    const UIElement* element = valueBinding.GetElement();
    Bindings* ofElement = element ? bindings.TryGet(element->GetInstanceId()) : nullptr;
    if (!ofElement)
        return;
    std::erase_if(*ofElement, [&](const auto& each) { return each.get() == &valueBinding; });
    // No empty list may stay in the map, as EachFrame calls front() on each.
    if (ofElement->empty())
        bindings.erase(element->GetInstanceId());
}

void UIBindingManager::Subscribe(std::string_view property)
{
    const reflect::Enumerator* told = reflect::TypeOf<UIProperty>()->FindEnumerator(property);
    if (!told || !subscribed->insert(std::string(property)).second) // Some elements don't tell when it changes.
        return;
    // The handler stays for good, so it looks up the manager at each call and takes the name from
    // the enumerator, not from the argument.
    UIElement::PropertyChanged->Add(int(told->value), Bind([name = told->name](const UIElement& element) {
                                        if (const auto* manager = NullableInstance())
                                            manager->PropertyChanged(element, name);
                                    }));
}

void UIBindingManager::PropertyChanged(const UIElement& element, std::string_view property) const
{
    const Bindings* found = bindings.TryGet(element.GetInstanceId());
    if (!found)
        return;
    const Bindings ofElement = *found; // Who gets a value may bind others.
    // A push changes the property too. Without the check for IsPushing the value would go straight
    // back to its source.
    for (const auto& binding : ofElement)
        if (binding->GetTargetPropertyName() == property && !binding->IsPushing())
            binding->PullValue();
}

void UIBindingManager::EachFrame()
{
    Bindings current;
    for (auto entry = bindings.begin(); entry != bindings.end();) {
        if (!entry->second.front()->GetElement()) {
            entry = bindings.erase(entry);
            continue;
        }
        current.insert(current.end(), entry->second.begin(), entry->second.end());
        ++entry;
    }
    // One binding that throws is logged and doesn't keep the others from their push.
    for (const auto& binding : current) {
        try {
            binding->PushValue();
        } catch (...) {
            Log::Exception("UIBindingManager");
        }
    }
}

#include "ui/framework/binding/UIBindingManager.described.h"
