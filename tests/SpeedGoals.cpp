// The program of all benchmarks.
#include "tests/SpeedGoals.h"

#include <benchmark/benchmark.h>
#include <fmt/core.h>

namespace
{

std::vector<SpeedGoal>& GetGoals()
{
    // Goals add themselves in their constructors, which may run before main, in an order that C++
    // leaves open between files. A static inside the function exists from the first call on,
    // whichever goal comes first.
    static std::vector<SpeedGoal> goals;
    return goals;
}

bool IsCalled(std::string_view run, std::string_view name)
{
    // "Sort" matches the runs "Sort" and "Sort/64", but not "SortAll".
    return run.starts_with(name) && (run.size() == name.size() || run[name.size()] == '/');
}

std::string FormatTime(double seconds)
{
    // 0.000025 seconds become "25 µs". Times of a second and more stay in milliseconds.
    const auto [factor, unit] = seconds < 1e-6 ? std::pair(1e9, "ns") : seconds < 1e-3 ? std::pair(1e6, "µs") : std::pair(1e3, "ms");
    return fmt::format("{:.3g} {}", seconds * factor, unit);
}

/// Shows the runs as usual, and remembers the quickest of each benchmark.
class Reporter final : public benchmark::ConsoleReporter
{
public:
    explicit Reporter(OutputOptions options) : ConsoleReporter(options) {}

    void ReportRuns(const std::vector<Run>& runs) override
    {
        ConsoleReporter::ReportRuns(runs);
        for (const Run& run : runs) {
            // With repetitions the library also reports means and medians, which are no runs of
            // their own.
            if (run.error_occurred || run.run_type != Run::RT_Iteration)
                continue;
            const std::string name = run.benchmark_name();
            // The library ends such names with "/real_time" or "/manual_time". Others go by the
            // time of the processor, which suffers less from other programs.
            const bool isByClock = name.ends_with("_time"); // Which it measures itself, or asks for.
            const double time = (isByClock ? run.real_accumulated_time : run.cpu_accumulated_time) / double(run.iterations);
            // If the name is known, emplace changes nothing and returns the old entry, which then
            // takes the lesser time. Disturbances mostly make runs slower, so the quickest tells
            // most.
            const auto [known, isNew] = quickest.emplace(name, time);
            if (!isNew)
                known->second = std::min(known->second, time);
        }
    }

    std::optional<double> Find(std::string_view benchmark) const
    {
        // With several arguments the first by name counts, not by size: "Sort/1024" comes before
        // "Sort/64".
        for (const auto& [name, time] : quickest)
            if (IsCalled(name, benchmark))
                return time;
        return std::nullopt;
    }

private:
    std::map<std::string, double> quickest; ///< in seconds
};

/// Those of which both benchmarks ran, or all. Returns whether they hold.
bool ReportGoals(const Reporter& reporter, bool areAllAsked)
{
    bool holds = true;
    for (const SpeedGoal& goal : GetGoals()) {
        const std::optional<double> time = reporter.Find(goal.benchmark);
        const std::optional<double> reference = reporter.Find(goal.reference);
        if (time && reference) {
            // A ratio depends less on the machine than a time does. 30 µs against 20 µs are 1.5
            // times, which holds if at most 2 is asked.
            const double times = *time / *reference;
            const bool isMet = times <= goal.atMost;
            holds = holds && isMet;
            fmt::print("{:6} {}: {}, {:.2f} times {} ({}). At most {:.3g} times is asked.\n", isMet ? "holds" : "MISSED", goal.what,
                       FormatTime(*time), times, goal.comparedWith, FormatTime(*reference), goal.atMost);
        } else if (areAllAsked) {
            // When goals are asked for, one without a measurement fails. Otherwise it is passed
            // over silently, as a filter may have left it out.
            holds = false;
            fmt::print("FAILED {}: it wasn't measured, as the errors above tell.\n", goal.what);
        }
    }
    return holds;
}

std::string MakeFilter()
{
    std::string filter;
    for (const SpeedGoal& goal : GetGoals())
        for (const std::string& name : {goal.benchmark, goal.reference})
            filter += fmt::format("{}^{}(/|$)", filter.empty() ? "" : "|", name);
    return filter;
}

} // namespace

SpeedGoal::SpeedGoal(std::string what, std::string benchmark, std::string comparedWith, std::string reference, double atMost)
    : what(std::move(what)), benchmark(std::move(benchmark)), comparedWith(std::move(comparedWith)), reference(std::move(reference)),
      atMost(atMost)
{
    // The list gets a copy, so the goal itself needn't live on.
    GetGoals().push_back(*this);
}

int main(int argc, char** argv)
{
    std::vector<std::string> arguments(argv, argv + argc);
    // Taken out here, since the library doesn't know it and would report it as unrecognized below.
    const bool isForGoals = std::erase(arguments, "--goals") > 0;
    if (isForGoals) // Whoever wants it otherwise says so after these.
        arguments.insert(arguments.begin() + 1, {"--benchmark_filter=" + MakeFilter(), "--benchmark_min_time=0.05",
                                                 "--benchmark_repetitions=3", "--benchmark_enable_random_interleaving=true"});
    // Initialize wants an argv that it can change. The pointers lead into the strings, so
    // arguments must stay as it is from here on.
    std::vector<char*> pointers;
    for (std::string& argument : arguments)
        pointers.push_back(argument.data());
    int count = int(pointers.size());
    // The closing null that argv has; count was taken before and leaves it out.
    pointers.push_back(nullptr);
    benchmark::Initialize(&count, pointers.data());
    if (benchmark::ReportUnrecognizedArguments(count, pointers.data()))
        return 1;
    Reporter reporter(isatty(STDOUT_FILENO) ? benchmark::ConsoleReporter::OO_ColorTabular : benchmark::ConsoleReporter::OO_Tabular);
    benchmark::RunSpecifiedBenchmarks(&reporter);
    benchmark::Shutdown();
    // ReportGoals stands first so that it prints in either case. Without --goals, a missed goal
    // doesn't make the program fail.
    return ReportGoals(reporter, isForGoals) || !isForGoals ? 0 : 1;
}
