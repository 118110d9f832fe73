/*
 * Checks how callbacks compare, run and keep their receivers, and how an event works through a
 * list of them. Bell writes its calls and its own end into a log, so that one string shows both
 * the order of calls and the moment its memory goes. A receiver that was ended can still be called
 * as long as a callback keeps its memory. Hoarder and Dialog hold callbacks to themselves, a
 * circle that has to be broken before their memory can go.
 */
#include "engine/Callback.h"

#include "engine/Log.h"
#include "engine/ObjectTable.h"
#include "engine/World.h"

namespace
{

struct Sounding {
    virtual void Sound(const std::string& note) = 0;

protected:
    // Not virtual and not public, so nobody can delete through this interface. A callback bound
    // through it has to find the whole object behind it to keep the memory.
    ~Sounding() = default;
};

/// Notes down what it is called with.
class Bell : public Object, public Sounding
{
public:
    Bell(std::string& log, std::string name) : log(log), ownName(std::move(name)) {}
    // Tells in the log when the memory is freed, which is later than ObjectTable::End if a
    // callback still keeps the bell.
    ~Bell() override { log += "~" + ownName; }

    void Sound(const std::string& note) override { log += ownName + note; }
    // Takes the note by value and returns an answer, yet it can stand in an event that passes a
    // const reference and wants no result.
    bool Answer(std::string note)
    {
        Sound(note);
        return note == "yes";
    }

    // The log must outlive the bell, whose destructor still writes to it.
    std::string& log;
    std::string ownName;
};

// No Object, but its shared_ptr can be found from the plain pointer, which is enough for a
// callback to keep it.
struct Plain : std::enable_shared_from_this<Plain> {
    REFLECTED(Plain)
    void Count() { ++count; }
    int count = 0;
};
DESCRIBE(Plain, std::enable_shared_from_this<Plain>){.fields = {FIELD(count)}};

/// Its memory ends whenever its owner wants.
struct Loose {
    void Count() {}
};
// The type Sounding doesn't show that nothing keeps this one, so Bind can refuse it only at run
// time, whereas Loose is refused by the compiler.
struct LooseSounding final : Sounding {
    void Sound(const std::string&) override {}
};

// Tries both forms of Bind. As either one satisfies it, its being false for Loose proves that both
// are refused.
template<class T>
concept CanBeBound = requires(T* receiver) { Bind<&T::Count>(receiver); } || requires(T* receiver) { Bind(receiver, [](T&) {}); };
static_assert(CanBeBound<Plain> && !CanBeBound<Loose>);

int calls = 0;
void CountCall()
{
    ++calls;
}

using Signal = Event<void(const std::string&)>;

} // namespace

TEST(CallbackTest, EqualsWhenReceiverAndOperationAreTheSame)
{
    std::string log;
    Bell a(log, "a");
    Bell b(log, "b");
    using Tone = Callback<void(const std::string&)>;
    const Tone ofA = Bind<&Bell::Sound>(&a);
    EXPECT_EQ(ofA, Bind<&Bell::Sound>(&a));
    EXPECT_NE(ofA, Bind<&Bell::Sound>(&b));
    EXPECT_NE(ofA, Bind<&Bell::Answer>(&a));
    // Turning what Bind returns into a Callback must not make it a different one.
    EXPECT_EQ(Callback<void()>(Bind(&CountCall)), Bind(&CountCall));

    const auto bindWithData = [&](std::string end) {
        return Bind(&a, [end](Bell& self, const std::string& note) { self.Sound(note + end); });
    };
    const Tone withData = bindWithData("!");
    const Tone copy = withData;
    EXPECT_EQ(copy, withData);
    // Data can't be compared, so two binds with equal data differ. Only copies of the same one are
    // equal, as above.
    EXPECT_NE(withData, bindWithData("!"));
    copy("x");
    EXPECT_EQ(log, "ax!");

    EXPECT_FALSE(Tone());
    EXPECT_THROW(Tone()("x"), std::bad_function_call);
}

TEST(CallbackTest, KeepsTheMemoryOfItsReceiver)
{
    std::string log;
    auto* bell = new Bell(log, "a");
    Callback<void(const std::string&)> direct = Bind<&Bell::Sound>(bell);
    Callback<void(const std::string&)> throughInterface = Bind<&Sounding::Sound>(static_cast<Sounding*>(bell));
    Callback<void()> withData = Bind(bell, [](Bell& self) { self.Sound("3"); });
    // From here on only the callbacks keep the bell. They are cleared one after the other, so each
    // later call shows that its own way of binding keeps the memory without help from the others.
    ObjectTable::End(*bell);
    ObjectTable::FreeDestroyed();
    direct("1");
    direct = nullptr;
    throughInterface("2");
    throughInterface = nullptr;
    withData();
    withData = nullptr;
    // The bell may go only now that the last callback is cleared, so its end stands last in the
    // log.
    ObjectTable::FreeDestroyed();
    EXPECT_EQ(log, "a1a2a3~a");

    auto plain = std::static_pointer_cast<Plain>(reflect::TypeOf<Plain>()->Create());
    const std::weak_ptr<Plain> memory = plain;
    Callback<void()> count = Bind<&Plain::Count>(plain.get());
    // The callback holds the only share from here on, so the count below is read from memory that
    // it alone keeps.
    plain = nullptr;
    count();
    EXPECT_EQ(memory.lock()->count, 1);
    count = nullptr;
    EXPECT_TRUE(memory.expired());
}

TEST(CallbackTest, RefusesAReceiverThatNothingKeeps)
{
    Plain onStack;
    // No shared_ptr owns an object on the stack, so there is no share to take. The type allows the
    // bind, and only the run can tell.
    EXPECT_THROW(Bind<&Plain::Count>(&onStack), std::logic_error);
    LooseSounding loose;
    EXPECT_THROW(Bind(static_cast<Sounding*>(&loose), [](Sounding&) {}), std::logic_error);
}

/// In a list, where nobody can clear them for it.
class Hoarder : public Object
{
public:
    void Call() {}

    // The callback keeps the memory of the object that holds it, so neither can go before the list
    // is cleared.
    std::vector<Callback<void()>> callbacks{Bind<&Hoarder::Call>(this)};
};

TEST(CallbackTest, AResetTellsWhoKeepsItself)
{
    World::Reset();
    auto& hoarder = World::CreateAsset<Hoarder>();
    const LogCapture log;
    World::Reset();
    // Hoarder is not reflected and so is counted under the class Object.
    EXPECT_TRUE(log.Has("1 objects of the class Object", LogLevel::Warning));
    // The reference is still valid after the reset only because the hoarder keeps itself. Once its
    // list is cleared, the next reset has nothing more to report.
    hoarder.callbacks.clear();
    World::Reset();
    EXPECT_EQ(log.lines.size(), 1);
}

/// A screen that listens to itself in every way.
class Dialog : public Component
{
    REFLECTED_OBJECT(Dialog)

public:
    struct Row {
        REFLECTED(Row)
        std::optional<Callback<void()>> clicked;
    };

    ~Dialog() override { ++freed; }
    void Close() {}

    // This field is not stored, but it is described like the rows, because its callbacks have to
    // be found as well when the dialog is destroyed.
    TRANSIENT std::vector<Callback<void()>> actions{Bind<&Dialog::Close>(this)};
    // The callback sits in an optional, in a struct, in a map, so clearing has to reach through
    // all three.
    std::map<int, Row> rows{{1, {Bind<&Dialog::Close>(this)}}};
    static inline int freed = 0;
};
DESCRIBE(Dialog::Row){.fields = {FIELD(clicked)}};
DESCRIBE(Dialog, Component){.fields = {TRANSIENT_FIELD(actions), FIELD(rows)}};

TEST(CallbackTest, ADestroyedObjectDoesNotKeepItself)
{
    World::Reset();
    Dialog::freed = 0;
    // Nobody clears the callbacks here, unlike with Hoarder. Two frames later the destructor must
    // have run all the same.
    World::Destroy(&SceneObject::Create("dialog").AddComponent<Dialog>().GetSceneObject());
    World::Frame(0);
    World::Frame(0);
    EXPECT_EQ(Dialog::freed, 1);
}

TEST(CallbackTest, MayReplaceItselfWhileItRuns)
{
    Callback<int()> callback;
    // The assignment inside drops the last callback that holds this closure while it runs. Reading
    // data afterwards works only if the call itself keeps the closure; the text is long enough to
    // need memory of its own.
    callback = Bind([&callback, data = std::string(100, 'x')] {
        callback = nullptr;
        return static_cast<int>(data.size());
    });
    EXPECT_EQ(callback(), 100);
    EXPECT_FALSE(callback);
}

TEST(EventTest, CallsInOrderAndRemovesTheLastOccurrence)
{
    std::string log;
    Bell a(log, "a");
    Bell b(log, "b");
    Signal signal;
    signal.Add(Bind<&Bell::Sound>(&a));
    signal.Add(Bind<&Bell::Sound>(&b));
    signal.Add(Bind<&Bell::Sound>(&a));
    signal.Add(nullptr);
    signal("1");
    // Of a, b, a the last is taken out, which leaves a, b. Removing Answer changes nothing, as it
    // was never added, and the null added above was left out of the list.
    signal.Remove(Bind<&Bell::Sound>(&a));
    signal.Remove(Bind<&Bell::Answer>(&a));
    signal("2");
    signal.Remove(Bind<&Bell::Sound>(&a));
    signal.Remove(Bind<&Bell::Sound>(&b));
    signal("3");
    EXPECT_EQ(log, "a1b1a1a2b2");
    EXPECT_TRUE(signal.IsEmpty());
}

TEST(EventTest, ARunningCallKeepsToTheListAsItWas)
{
    std::string log;
    Bell a(log, "a");
    auto signal = std::make_unique<Signal>();
    // It changes the list from within the call. The running call still goes on to the bell as it
    // stood in the old list, giving "!a1"; the next one finds the bell twice and no changeList,
    // giving "a2a2".
    const Callback<void(const std::string&)> changeList = Bind([&](const std::string&) {
        log += "!";
        signal->Remove(changeList);
        signal->Remove(Bind<&Bell::Sound>(&a));
        signal->Add(Bind<&Bell::Sound>(&a));
        signal->Add(Bind<&Bell::Sound>(&a));
    });
    signal->Add(changeList);
    signal->Add(Bind<&Bell::Sound>(&a));
    (*signal)("1");
    EXPECT_EQ(log, "!a1");
    (*signal)("2");
    EXPECT_EQ(log, "!a1a2a2");

    signal->Clear();
    // The listener deletes the event that is calling it. The bell after it must still be called,
    // so the call may not touch the event any more.
    signal->Add(Bind([&](const std::string&) { signal = nullptr; }));
    signal->Add(Bind<&Bell::Sound>(&a));
    (*signal)("3");
    EXPECT_EQ(log, "!a1a2a2a3") << "The event was destroyed by its own listener.";
}

TEST(EventTest, TellsOnceOfAListenerThatWasDestroyed)
{
    World::Reset();
    Signal signal;
    std::string log;
    auto* bell = new Bell(log, "a");
    signal.Add(Bind<&Bell::Sound>(bell));
    ObjectTable::End(*bell);
    const LogCapture warnings;
    // The bell has ended but its memory is kept, so it is still called both times; only the first
    // call warns.
    signal("1");
    signal("2");
    EXPECT_EQ(log, "a1a2");
    EXPECT_EQ(warnings.Count(LogLevel::Warning), 1u);
    // The signal was declared before the log and would outlive it. Both steps are needed here so
    // that the bell's destructor still finds the log.
    signal.Clear();
    ObjectTable::FreeDestroyed();
}

TEST(EventTest, GivesTheLastAnswerOrAll)
{
    std::string log;
    Bell a(log, "a");
    Event<bool(const std::string&)> question;
    // Without listeners the answer is a default value, here false.
    EXPECT_FALSE(question("yes"));
    question.Add(Bind([](const std::string&) { return false; }));
    question.Add(Bind<&Bell::Answer>(&a));
    EXPECT_TRUE(question("yes"));
    // AskAll keeps the answers in the order of the listeners, where a plain call gives only the
    // last.
    EXPECT_EQ(question.AskAll("yes"), (std::vector{false, true}));
}
