/*
 * Hands errors that have no other receiver to one replaceable handler for the whole process, or
 * prints them to standard error while none is set. A mutex guards reading and replacing the
 * handler.
 */
#include "base/Unhandled.h"

#include <cstdio>
#include <mutex>
#include <utility>

namespace base {
namespace {

std::mutex mutex;

UnhandledHandler& Handler() {
    static UnhandledHandler handler;
    return handler;
}

}  // namespace

void ReportUnhandled(const std::exception_ptr& error, std::string_view where) noexcept {
    try {
        UnhandledHandler handler;
        {
            // Copies the handler under the lock but calls it after the lock is released. Otherwise
            // a handler that calls SetUnhandledHandler would deadlock on this mutex.
            std::lock_guard lock(mutex);
            handler = Handler();
        }
        if (handler) {
            handler(error, where);
        } else {
            std::fprintf(stderr, "Unhandled error in %.*s: %s\n", static_cast<int>(where.size()),
                         where.data(), MessageOf(error).c_str());
        }
    } catch (...) {
        // Also reached if the handler itself throws, which would otherwise end the process, as
        // this function is noexcept.
        std::fputs("An error could not be reported\n", stderr);
    }
}

UnhandledHandler SetUnhandledHandler(UnhandledHandler handler) {
    std::lock_guard lock(mutex);
    return std::exchange(Handler(), std::move(handler));
}

std::string MessageOf(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& e) {
        return e.what();
    } catch (...) {
        return "an error of unknown type";
    }
}

}  // namespace base
