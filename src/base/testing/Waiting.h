#pragma once

#include <functional>

#include "base/MainThread.h"
#include "base/Task.h"

namespace base {

/// Runs frame after frame until `condition`, asked before each, holds. It doesn't wait for jobs in
/// between: what ends within a frame may show in the next one only. The main thread's own frames,
/// where `frame` isn't another kind.
void RunFramesUntil(const std::function<bool()>& condition,
                    const std::function<void()>& frame = MainThread::RunFrame);

/// Runs frames until the task is done.
template <class T>
T Await(const Task<T>& task) {
    RunFramesUntil([&] { return task.IsDone(); });
    return task.Get();
}

}  // namespace base
