// Runs a module's benchmarks and prints a line for each result. Exits with 1 if a result misses its
// goal.

#include <benchmark/benchmark.h>

#include <cstdio>

namespace {

// Compares each result with the benchmark's "goal" counter, which is an upper limit. A "measured"
// counter takes the place of the running time.
class GoalReporter : public benchmark::BenchmarkReporter {
public:
    // Returning false would keep the benchmarks from running.
    bool ReportContext(const Context&) override { return true; }

    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs) {
            if (run.error_occurred) {
                std::printf("%-56s %s\n", run.run_name.function_name.c_str(),
                            run.error_message.c_str());
                // An error counts as a miss even if the benchmark has no goal.
                missed = true;
                continue;
            }
            const auto measured = run.counters.find("measured");
            const auto goal = run.counters.find("goal");
            // Without the counter this is the time per iteration in the benchmark's own time unit,
            // so a goal must use that unit.
            const double value =
                measured != run.counters.end() ? measured->second.value : run.GetAdjustedRealTime();
            if (goal == run.counters.end()) {
                std::printf("%-56s %10.4g\n", run.run_name.function_name.c_str(), value);
                continue;
            }
            // Reaching the goal exactly is enough: 5 passes for a goal of 5.
            const bool ok = value <= goal->second.value;
            missed |= !ok;
            std::printf("%-56s %10.4g  goal %8.4g  %s\n", run.run_name.function_name.c_str(), value,
                        goal->second.value, ok ? "ok" : "short");
        }
        // Shows finished results while later benchmarks are still running, even if the output is a
        // pipe.
        std::fflush(stdout);
    }

    bool missed = false;
};

}  // namespace

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    GoalReporter reporter;
    benchmark::RunSpecifiedBenchmarks(&reporter);
    return reporter.missed ? 1 : 0;
}
