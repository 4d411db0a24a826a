/*
 * Forwards the program's log to the crash reporter while the service runs. `Initialize` creates an
 * empty subscription and starts `Start`, which fills it once the reporter is available. `Shutdown`
 * drops the subscription, which also tells a `Start` that is still waiting to give up.
 */
#include "game/diagnostics/CrashReportInitializer.h"

#include "base/Unhandled.h"
#include "engine/device/Log.h"
#include "engine/services/CrashReporter.h"

namespace game {

using engine::CrashReporter;
using engine::LogType;

namespace {

/// Called on any thread.
void OnLogMessageReceived(const engine::Log::Message& message) {
    CrashReporter& reporter = CrashReporter::Current();
    switch (message.Type) {
        case LogType::Error:
            return reporter.Log("[Error] " + message.Text);
        case LogType::Warning:
            return reporter.Log("[Warning] " + message.Text);
        case LogType::Exception: {
            // The message carries only text, so a new exception is made from it, with the stack
            // trace included to keep the origin visible.
            const std::string text = message.Text + "\n" + message.StackTrace;
            reporter.Log("[Exception] " + text);
            return reporter.RecordException(std::make_exception_ptr(base::Exception(text)));
        }
        default:
            return reporter.Log(message.Text);
    }
}

}  // namespace

void CrashReportInitializer::Initialize(engine::IGameServiceProvider&) {
    // Must come before `Start`, which takes its weak pointer from `_log` at once.
    _log = std::make_shared<base::Subscription>();
    base::FireAndForget(Start());
}

base::Task<> CrashReportInitializer::Start() {
    // A weak pointer lets the code after the wait notice a shutdown without touching `this`, which
    // may be gone by then.
    const std::weak_ptr wanted = _log;
    CrashReporter& reporter = CrashReporter::Current();
    if (!co_await reporter.IsAvailable()) {
        engine::Log::Error("Crash reports aren't available");
        co_return;
    }
    const auto log = wanted.lock();
    if (!log) co_return;
    reporter.SetReportUncaughtExceptionsAsFatal(true);
    *log = engine::Log::Listen(OnLogMessageReceived);
}

void CrashReportInitializer::Shutdown() { _log = nullptr; }

}  // namespace game
