/*
 * Gets the device's push token to the server and saves which notification categories are muted. A
 * request runs from OnRequestToken, which asks for permission, to OnGetToken, which fetches the
 * token, to OnSetToken, which registers it. Tokens that arrive later come in as TrovSetDeviceToken
 * messages and so join at the last step. The token handlers log their errors and end normally,
 * whereas an error in saving the categories gets out and is reported to the sender.
 */
#include "engine/device/Log.h"
#include "engine/services/PushMessaging.h"
#include "game/client/ZEK.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "platform/push/PushNotificationsManager.h"
#include "ui/core/messages/PushNotificationMessages.h"
#include "ui/core/store/GameUIManager.h"

namespace game {
namespace {

using platform::PushNotificationsManager;

/// Logs the current exception. The player isn't informed, because the game works without
/// notifications.
void LogFailure(const char* action) {
    // Call this only inside a catch block, because std::current_exception() is null elsewhere.
    engine::Log::Exception(std::current_exception(), std::string("Failed to ") + action);
}

// A failed registration is logged here and doesn't reach the catch block of OnGetToken.
base::Task<> OnSetToken(ui::TrovSetDeviceToken message) {
    try {
        co_await ManagerOf<PushNotificationsManager>().RegisterDevice(message.Token);
    } catch (...) {
        LogFailure("set device token");
    }
}

/// Registers new tokens that the device receives later.
void FollowTokens() {
    // The subscription is created on the heap and never deleted, so no destructor runs for it at
    // exit. Later calls assign to this same object.
    static auto& tokens = *new base::Subscription;
    tokens = engine::PushMessaging::Current().TokenReceived().ObserveOnMainThread().Subscribe(
        [](const std::string& token) {
            ui::GameUIManager::SendUIMessage(ui::TrovSetDeviceToken(token));
        });
}

base::Task<> OnGetToken(ui::TrovGetDeviceToken) {
    // Subscribing before the fetch means that a token which arrives during the wait isn't missed.
    FollowTokens();
    try {
        co_await OnSetToken(
            ui::TrovSetDeviceToken(co_await engine::PushMessaging::Current().GetToken()));
    } catch (...) {
        LogFailure("get device token");
    }
}

base::Task<> OnRequestToken(ui::TrovRequestDeviceToken) {
    try {
        co_await ManagerOf<PushNotificationsManager>().RequestPermission();
        // Reached only if the request for permission didn't throw.
        co_await OnGetToken({});
    } catch (...) {
        LogFailure("request device token");
    }
}

base::Task<> OnSetMutedCategories(ui::TrovSetMutedNotificationCategoriesMessage message) {
    co_await ManagerOf<PushNotificationsManager>().SetMutedCategories(message.MutedCategoryIds);
}

}  // namespace

void TrovPushNotificationHandlers(Operator& registry) {
    using Muted = ui::TrovSetMutedNotificationCategoriesMessage;
    registry.On<ui::TrovSetDeviceToken>(OnSetToken, {.BesideQueue = true});
    registry.On<ui::TrovGetDeviceToken>(OnGetToken, {.BesideQueue = true});
    // The player may take a long time to answer the permission dialog.
    registry.On<ui::TrovRequestDeviceToken>(OnRequestToken, {.BesideQueue = true});
    // This handler doesn't catch errors itself, so OnSaved hears true or false from these two
    // options.
    registry.On<Muted>(OnSetMutedCategories, {.OnComplete =
                                                  [](const Muted& message) {
                                                      if (message.OnSaved) message.OnSaved(true);
                                                  },
                                              .OnError =
                                                  [](const Muted& message) {
                                                      if (message.OnSaved) message.OnSaved(false);
                                                  }});
}

}  // namespace game
