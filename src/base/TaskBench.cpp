#include "base/Bench.h"
#include "base/MainThread.h"
#include "base/Task.h"

namespace base {
namespace {

constexpr int kRounds = 100'000;

Task<> Hop(Task<> task) { co_await task; }

/// Compares a coroutine that resumes through the main thread's queue with a plain job in the same
/// queue. The job needs one allocation, the coroutine three: two tasks, which any thread could wait
/// for, and a frame. It takes 4 to 7 times as long, depending on the device.
void AwaitOnMain(benchmark::State& state) {
    for (auto _ : state) {
        const double times = TimesOf(
            21,
            [] {
                for (int i = 0; i < kRounds; ++i) {
                    const TaskCompletionSource<> source;
                    const Task<> hop = Hop(source.Task());
                    source.SetResult();
                    MainThread::Pump();
                }
            },
            [] {
                for (int i = 0; i < kRounds; ++i) {
                    MainThread::Post([] {});
                    MainThread::Pump();
                }
            });
        Goal(state, times, 8);
    }
}
BENCHMARK(AwaitOnMain)->Iterations(1);

}  // namespace
}  // namespace base
