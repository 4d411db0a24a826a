#pragma once

#include <exception>
#include <functional>
#include <map>
#include <optional>
#include <string>

#include "ui/foundation/screens/IUIMessage.h"

namespace ui {

class TrovToast;

enum class TrovUIToastType : int32_t { Default };

/// The content of a toast. `ActionURL` is opened when the toast is tapped.
struct TrovUIToastData {
    std::string Title, Description, ActionURL, IconKey;  ///< any may be empty
    TrovUIToastType TrovToastType = TrovUIToastType::Default;
    /// If this returns true by the time the toast would appear, it isn't shown.
    std::function<bool()> IsOutdated = {};
    /// Called before the toast is shown, to finish its setup.
    std::function<void(TrovToast& toast)> SetupAction = {};
};

/// Sent when an error has ended the session.
struct TrovZEKLoggedOut : IUIMessage {
    explicit TrovZEKLoggedOut(std::exception_ptr exception) : Exception(std::move(exception)) {}
    std::exception_ptr Exception;
};

/// Launches the game again, which logs the player in.
struct TrovZEKLogin : IUIMessage {};

/// Renews the session.
struct TrovZEKRelogin : IUIMessage {};

/// Checks whether a notification has opened the app.
struct TrovZEKCheckOpenNotification : IUIMessage {};

/// Reports the failure of something other than a message. The player is told in the same way.
struct TrovFailureMessage : IUIMessage {
    explicit TrovFailureMessage(std::exception_ptr error) : Error(std::move(error)) {}
    std::exception_ptr Error;
};

/// Opens a link, inside or outside of the game.
struct TrovLinkMessage : IUIMessage {
    explicit TrovLinkMessage(std::string url) : URL(std::move(url)) {}
    std::string URL;
};

struct TrovToastMessage : IUIMessage {
    explicit TrovToastMessage(TrovUIToastData toastData) : UIToastData(std::move(toastData)) {}
    TrovUIToastData UIToastData;
};

/// Holds back toasts, or shows them again.
struct TrovToastSilenceMessage : IUIMessage {
    explicit TrovToastSilenceMessage(bool silent) : Silent(silent) {}
    bool Silent;
};

struct AppReviewTriggeredMessage : IUIMessage {
    enum class UserResponseType : int32_t { Accept, Decline };
    using ResponseCallback = std::function<void(UserResponseType, const std::string&)>;
    AppReviewTriggeredMessage(std::string imageKey, ResponseCallback userResponseCallback)
        : ImageKey(std::move(imageKey)), UserResponseCallback(std::move(userResponseCallback)) {}
    std::string ImageKey;
    ResponseCallback UserResponseCallback;
};

/// Sends a message from a debugging tool to the handler for `TVariant`, an empty class.
template <class TVariant>
struct TrovDebugMessage : IUIMessage {
    explicit TrovDebugMessage(std::string message,
                              std::optional<std::map<std::string, std::string>> data = {})
        : Message(std::move(message)), Data(std::move(data)) {}
    std::string Message;
    std::optional<std::map<std::string, std::string>> Data;
};

}  // namespace ui
