/*
 * Listens to the log and shows exceptions as toasts that stay. The listener only builds the text;
 * the rest is posted to the main thread, where `Behaviour` is read, so a later change of it still
 * counts.
 */
#include "game/diagnostics/ExceptionHandler.h"

#include <set>

#include "base/MainThread.h"
#include "engine/device/Log.h"
#include "ui/foundation/toasts/ToastrService.h"

namespace game::ExceptionHandler {
namespace {

/// Shows a toast, but only once for each text.
void ShowToast(const std::string& text) {
    // Used on the main thread only, so it needs no lock.
    static std::set<std::string> history;
    auto* const toasts = ui::ToastrService::Instance();
    // The service is checked first. Otherwise a text that couldn't be shown would be remembered
    // and never appear.
    if (!toasts || !history.insert(text).second) return;
    toasts->AddToast(text, {.Duration = ui::ToastrConfig::Indefinite, .Text = {}});
}

}  // namespace

void Init() {
    // Static, so the subscription lasts for the rest of the run and further calls don't add a
    // second listener.
    static const base::Subscription log =
        engine::Log::Listen([](const engine::Log::Message& message) {
            if (message.Type != engine::LogType::Exception) return;
            base::MainThread::Post([text = "[ERROR] " + message.Text + "\n" + message.StackTrace] {
                if (Behaviour == ExceptionHandlingBehaviour::ShowToast) ShowToast(text);
            });
        });
}

}  // namespace game::ExceptionHandler
