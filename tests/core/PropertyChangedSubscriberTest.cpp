#include "core/PropertyChangedSubscriber.h"

#include "engine/GlobalState.h"
#include "engine/World.h"

namespace
{

class Element : public Component
{
    REFLECTED_OBJECT(Element)

public:
    struct EventSet {
        void Add(int property, Callback<void(Element&)> listener) { events[property].Add(std::move(listener)); }
        void Remove(int property, const Callback<void(Element&)>& listener) { events[property].Remove(listener); }
        std::map<int, Event<void(Element&)>> events;
    };
    static inline Global<EventSet> PropertyChanged;

    void Change(int property) { PropertyChanged->events[property](*this); }
};
DESCRIBE(Element, Component){};

class Border : public Element
{
    REFLECTED_OBJECT(Border)
};
DESCRIBE(Border, Element){};

} // namespace

TEST(PropertyChangedSubscriberTest, HearsOfTheClassesLivingElementsUntilDisposed)
{
    World::Reset();
    auto& element = SceneObject::Create("element").AddComponent<Element>();
    auto& border = SceneObject::Create("border").AddComponent<Border>();
    std::string log;
    const auto record = [&log](const char* name) {
        return Bind([&log, name](const Element& source) { log += name + source.GetName() + " "; });
    };

    Zub::PropertyChangedSubscriber<Border>::Do(1, record("a:"));
    const auto ofAll = Zub::PropertyChangedSubscriber<Element>::Do(1, record("b:"));
    Zub::PropertyChangedSubscriber<Border>::DoOnce(2, Bind([&](Border& source) {
                                                       log += "once ";
                                                       source.Change(2);
                                                       World::DestroyImmediate(&source);
                                                   }));
    Zub::PropertyChangedSubscriber<Border>::Do(2, record("c:"));

    element.Change(1);
    border.Change(1);
    EXPECT_EQ(log, "b:element a:border b:border ");

    log.clear();
    ofAll->Dispose();
    element.Change(1);
    element.Change(2);
    border.Change(2);
    EXPECT_EQ(log, "once c:border ");
}
