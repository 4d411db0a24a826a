/*
 * Writes each message to standard error and then passes it to the listeners while holding one
 * lock, so that they get messages one at a time. What a listener logs still reaches standard
 * error, but the flag `Calling` keeps it from the listeners. Listeners are kept by number, with
 * which a subscription removes its own again.
 */
#include "engine/device/Log.h"

#include <execinfo.h>

#include <array>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <mutex>

#include "base/Exception.h"

namespace engine::Log {
namespace {

// Indexed by `LogType`: errors, asserts and exceptions get a stack trace.
constexpr std::array<bool, 5> stackTraces{true, true, false, false, true};

struct Listeners {
    // Recursive, because a listener may log, subscribe or unsubscribe on the thread that already
    // holds the lock.
    std::recursive_mutex Mutex;
    std::map<int, Listener> ById;
    int LastId = 0;
    bool Calling = false;
};
Listeners& All() {
    // Never deleted, so that code that runs during the program's exit can still log.
    static auto& all = *new Listeners;
    return all;
}

std::string StackTrace() {
    void* frames[32];
    const int count = backtrace(frames, 32);
    std::string text;
    if (char** names = backtrace_symbols(frames, count)) {
        // Leaves out the two innermost frames, which belong to the logging itself.
        for (int i = 2; i < count; ++i) text.append(names[i]).append("\n");
        std::free(names);
    }
    return text;
}

std::string Describe(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const base::Exception& e) {
        // An error "load" caused by "no file" becomes "load ---> no file".
        return e.Inner() ? std::string(e.what()) + " ---> " + Describe(e.Inner()) : e.what();
    } catch (const std::exception& e) {
        return e.what();
    } catch (...) {
        return "an error of unknown type";
    }
}

}  // namespace

void Write(LogType type, std::string_view text) {
    static constexpr const char* Names[] = {"error", "assert", "warning", "info", "exception"};
    const auto index = static_cast<size_t>(type);
    std::fprintf(stderr, "[%s] %.*s\n", Names[index], static_cast<int>(text.size()), text.data());

    Listeners& all = All();
    const std::lock_guard lock(all.Mutex);
    if (all.Calling || all.ById.empty()) return;
    const Message message{type, std::string(text), stackTraces[index] ? StackTrace() : ""};
    all.Calling = true;
    // Copy the list, because a listener may unsubscribe while it is called.
    const auto listeners = all.ById;
    // A listener that is removed during this loop still gets the current message.
    for (const auto& [id, listener] : listeners) {
        try {
            listener(message);
        } catch (const std::exception& e) {
            std::fprintf(stderr, "[exception] Log listener: %s\n", e.what());
        }
    }
    all.Calling = false;
}

void Exception(const std::exception_ptr& error, std::string_view where) {
    std::string text = Describe(error);
    if (!where.empty()) text = std::string(where) + ": " + text;
    Write(LogType::Exception, text);
}

base::Subscription Listen(Listener listener) {
    Listeners& all = All();
    const std::lock_guard lock(all.Mutex);
    const int id = ++all.LastId;
    all.ById.emplace(id, std::move(listener));
    return base::Subscription([id] {
        Listeners& all = All();
        const std::lock_guard lock(all.Mutex);
        all.ById.erase(id);
    });
}

}  // namespace engine::Log
