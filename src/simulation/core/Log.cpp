/*
 * Filters messages by level and passes them to a replaceable target, which is never modified once
 * set, only swapped under the mutex.
 */
#include "simulation/core/Log.h"

#include <cstdio>
#include <memory>
#include <mutex>

namespace simulation::Log {

namespace {

struct Target {
    LogLevel Level = LogLevel::Info;
    Stream Write = [](LogLevel, std::string_view message) {
        std::fprintf(stderr, "%.*s\n", static_cast<int>(message.size()), message.data());
    };
};

std::mutex mutex;
std::shared_ptr<const Target> target = std::make_shared<Target>();

}  // namespace

void Init(LogLevel level, Stream stream) {
    auto next = std::make_shared<const Target>(level, std::move(stream));
    const std::lock_guard lock(mutex);
    // `next` now holds the old target and outlives the lock, so the old stream is never destroyed
    // under the mutex.
    target.swap(next);
}

void Write(LogLevel level, std::string_view message) {
    std::shared_ptr<const Target> current;
    {
        const std::lock_guard lock(mutex);
        current = target;
    }
    // Runs without the lock, so a stream may itself log or call `Init`.
    if (level >= current->Level && current->Write) current->Write(level, message);
}

}  // namespace simulation::Log
