/*
 * Drives frames from within the main thread's pump, testing the condition before each one and
 * yielding to other threads after it.
 */
#include "base/testing/Waiting.h"

#include <thread>

namespace base {

void RunFramesUntil(const std::function<bool()>& condition, const std::function<void()>& frame) {
    MainThread::PumpUntil([&] {
        if (condition()) return true;
        frame();
        std::this_thread::yield();
        MainThread::Post([] {});  // makes `PumpUntil` continue immediately
        return false;
    });
}

}  // namespace base
