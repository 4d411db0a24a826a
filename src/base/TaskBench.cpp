#include "base/Bench.h"
#include "base/MainThread.h"
#include "base/Task.h"

namespace base {
namespace {

constexpr int kRounds = 100'000;

Task<> Hop(Task<> task) { co_await task; }

/// A coroutine that has to wait, gone through the main thread's queue, against a bare job in that
/// queue. That is one allocation against three, of two tasks and a frame, which each can be waited
/// for by any thread: 4 to 7 times the job, by the device.
void AwaitOnMain(benchmark::State& state) {
    for (auto _ : state) {
        const double bare = MedianSeconds(9, [] {
            for (int i = 0; i < kRounds; ++i) {
                MainThread::Post([] {});
                MainThread::Pump();
            }
        });
        const double await = MedianSeconds(9, [] {
            for (int i = 0; i < kRounds; ++i) {
                const TaskCompletionSource<> source;
                const Task<> hop = Hop(source.Task());
                source.SetResult();
                MainThread::Pump();
            }
        });
        Goal(state, await / bare, 8);
    }
}
BENCHMARK(AwaitOnMain)->Iterations(1);

}  // namespace
}  // namespace base
