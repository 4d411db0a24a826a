#pragma once

#include "base/Clock.h"

namespace base {

/// Measures the total time between all calls of `Start` and `Stop`.
class Stopwatch {
public:
    void Start() {
        if (!_running) _startedAt = Clock::Uptime();
        _running = true;
    }
    void Stop() {
        _elapsed = Elapsed();
        _running = false;
    }
    void Reset() { *this = Stopwatch(); }
    void Restart() {
        Reset();
        Start();
    }
    Ticks Elapsed() const {
        return _running ? _elapsed + (Clock::Uptime() - _startedAt) : _elapsed;
    }

private:
    bool _running = false;
    Ticks _startedAt{0};
    Ticks _elapsed{0};
};

}  // namespace base
