#include <cmath>
#include <limits>

#include "core/Rand.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "levelscript/messages/CommandValues.h"
#include "levelscript/messages/Messager.h"
#include "levelscript/messages/MessagerAction.h"

namespace
{

/// Sends EXPIRE when its time is over, and others before. It also runs while the level is built.
class MessagerAction_Timer final : public MessagerAction
{
    REFLECTED_OBJECT(MessagerAction_Timer)

public:
    /// "10", or "10,Set_Repeat" for every ten seconds.
    void Command_Init(std::string_view parameters, SceneObject& /*source*/) override
    {
        Messager::Get(GetSceneObject()).messagerConditionMet = false;
        for (const std::string_view value : CommandValues(parameters))
            if (value.find("Set_") == std::string_view::npos)
                timer = timerValue = ReadNumber(value);
            else
                repeat |= value == "Set_Repeat";
    }

    void SetMarks(std::string_view parameters)
    {
        for (const std::string_view value : CommandValues(parameters))
            marks.push_back({.time = std::max(ReadNumber(value), GetMarksEnd()), .text = std::string(value)});
        timer = timerValue = GetMarksEnd();
    }

    void Trigger(std::string_view parameters)
    {
        const CommandValues values(parameters);
        const float shortest = values.Number(0), longest = values.Number(1, shortest);
        if (shortest > 0 && longest > 0)
            timer = timerValue = Rand::RandomFloat(shortest, longest);
    }

    void EachFrame() override
    {
        if (timer <= 0)
            return;
        timer -= Time::delta;
        const Ref<MessagerAction_Timer> self = this;
        for (std::size_t i = 0; self && i < marks.size(); ++i)
            if (!marks[i].isPassed && timer <= GetMarksEnd() - marks[i].time) {
                marks[i].isPassed = true;
                MessageSend("MSG@" + marks[i].text);
                if (self)
                    MessageSend(fmt::format("MSGI@{}", i));
            }
        if (!self || timer > 0)
            return;
        if (!repeat) {
            SetEvaluateTrue("EXPIRE");
            return;
        }
        timer = timerValue > 0 ? timerValue - std::fmod(-timer, timerValue) : 0; // A long frame may have passed several times.
        for (Mark& mark : marks)
            mark.isPassed = false;
        MessageSend("EXPIRE");
    }

private:
    struct Mark {
        float time; ///< in seconds since its beginning
        std::string text;
        bool isPassed = false;
    };

    float GetMarksEnd() const { return marks.empty() ? 0 : marks.back().time; }

    float timerValue = 5; ///< how long it runs, in seconds
    float timer = 0;      ///< what is left of that
    bool repeat = false;
    std::vector<Mark> marks;
};
DESCRIBE(MessagerAction_Timer, MessagerAction){};

/// Counts down. It sends COUNT@2 when 2 are left, and so on, and EXPIRE once none is.
class MessagerAction_Counter final : public MessagerAction
{
    REFLECTED_OBJECT(MessagerAction_Counter)

public:
    /// "3": where it begins.
    void Command_Init(std::string_view parameters, SceneObject& /*source*/) override
    {
        Messager::Get(GetSceneObject()).messagerConditionMet = false;
        counter = ReadInteger(parameters);
    }

    /// "-1": the step.
    void Command_Default(std::string_view parameters, SceneObject& /*source*/) override
    {
        if (parameters.empty() || counter < 1)
            return;
        const std::int64_t sum = std::int64_t{counter} + ReadInteger(parameters);
        counter = static_cast<int>(std::min<std::int64_t>(sum, std::numeric_limits<int>::max()));
        if (counter < 1)
            SetEvaluateTrue("EXPIRE");
        else
            MessageSend(fmt::format("COUNT@{}", counter));
    }

private:
    int counter = 1;
};
DESCRIBE(MessagerAction_Counter, MessagerAction){};

using Timer = MessagerAction_Timer;

const MessagerKeyword<Timer> timer("TIMER",
                                   {
                                       // "2,5" sends MSG@2 and MSGI@0 after two seconds, MSG@5, MSGI@1 and EXPIRE after five. A mark comes
                                       // no earlier than those before it.
                                       {"INITMSG@", [](Timer& timer, std::string_view marks, SceneObject&) { timer.SetMarks(marks); }},
                                       // "10" lets it run once more for ten seconds, "10,15" for any time between the two.
                                       {"TRIGGER", [](Timer& timer, std::string_view times, SceneObject&) { timer.Trigger(times); }},
                                   });
const MessagerKeyword<MessagerAction_Counter> counter("COUNTER");

} // namespace
