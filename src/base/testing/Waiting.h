#pragma once

#include <functional>

#include "base/MainThread.h"
#include "base/Task.h"

namespace base {

/// Runs frames until `condition` is true, which is checked before each frame. Doesn't wait for jobs
/// between frames, so the result of a job may only become visible in the next frame. `frame`
/// replaces the main thread's own frames.
void RunFramesUntil(const std::function<bool()>& condition,
                    const std::function<void()>& frame = MainThread::RunFrame);

/// Runs frames until the task is done.
template <class T>
T Await(const Task<T>& task) {
    RunFramesUntil([&] { return task.IsDone(); });
    return task.Get();
}

}  // namespace base
