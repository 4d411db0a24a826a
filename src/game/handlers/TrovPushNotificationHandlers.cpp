#include "base/MainThread.h"
#include "engine/device/Log.h"
#include "engine/services/PushMessaging.h"
#include "game/operators/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "game/platform/ZEK.h"
#include "platform/core/Root.h"
#include "platform/push/PushNotificationsManager.h"
#include "ui/core/messages/PushNotificationMessages.h"

namespace game {
namespace {

using platform::PushNotificationsManager;

base::Task<> SetToken(std::string token) {
    const auto root = ZEK::Instance().Root();
    if (!token.empty()) {
        co_await root->MustGetManagerOfType<PushNotificationsManager>().RegisterDevice(token);
    }
}

base::Task<> OnRequestToken(ui::TrovRequestDeviceToken) {
    try {
        const auto root = ZEK::Instance().Root();
        co_await root->MustGetManagerOfType<PushNotificationsManager>().RequestPermission();
        co_await SetToken(co_await engine::PushMessaging::Current().GetToken());
    } catch (...) {
        engine::Log::Exception(std::current_exception(), "Failed to request device token");
    }
}

base::Task<> OnSetMutedCategories(ui::TrovSetMutedNotificationCategoriesMessage message) {
    const auto root = ZEK::Instance().Root();
    co_await root->MustGetManagerOfType<PushNotificationsManager>().SetMutedCategories(
        message.MutedCategoryIds);
}

}  // namespace

void TrovPushNotificationHandlers(Operator& registry) {
    using Muted = ui::TrovSetMutedNotificationCategoriesMessage;
    registry.On<ui::TrovRequestDeviceToken>(OnRequestToken);
    registry.On<Muted>(OnSetMutedCategories, {.OnComplete =
                                                  [](const Muted& message) {
                                                      if (message.OnSaved) message.OnSaved(true);
                                                  },
                                              .OnError =
                                                  [](const Muted& message) {
                                                      if (message.OnSaved) message.OnSaved(false);
                                                  }});
    engine::PushMessaging::Current()
        .TokenReceived()
        .ObserveOnMainThread()
        .Subscribe([](const std::string& token) {
            if (ZEK::CurrentRoot()) base::FireAndForget(SetToken(token));
        })
        .Keep();
}

}  // namespace game
