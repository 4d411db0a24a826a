#pragma once

#include "base/DisposableCollection.h"

namespace platform {
class Root;
}
namespace ui {
class ToastService;
}

namespace game {

/// Produces toasts for events of the platform's client: notifications, duel invites, friend
/// requests, chat messages and completed objectives. `subs` receives the subscriptions, which
/// determine how long that lasts.
void ProduceToasts(platform::Root& root, base::DisposableCollection& subs);

/// Registers the handlers that display these toasts. Call it once for each service.
void ConsumeToasts(ui::ToastService& service);

// Toasts are displayed between `StartToasts` and `EndToasts`. At other times they are queued.
void StartToasts();
void EndToasts();

}  // namespace game
