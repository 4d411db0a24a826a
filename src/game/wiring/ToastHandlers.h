#pragma once

#include "base/DisposableCollection.h"

namespace platform {
class Root;
}
namespace ui {
class ToastService;
}

namespace game {

/// Which events of the platform's client become toasts, for as long as the subscriptions last:
/// notifications, invites to duels, requests of friends and completed objectives.
void ProduceToasts(platform::Root& root, base::DisposableCollection& subs);

/// What these toasts say and do. Once for each service.
void ConsumeToasts(ui::ToastService& service);

// Toasts are shown from the one to the other; meanwhile they wait.
void StartToasts();
void EndToasts();

}  // namespace game
