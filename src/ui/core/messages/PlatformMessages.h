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

/// What a toast says and does. Its link is followed when it is tapped.
struct TrovUIToastData {
    std::string Title, Description, ActionURL, IconKey;  ///< any may be empty
    TrovUIToastType TrovToastType = TrovUIToastType::Default;
    /// Completes the toast before it is shown.
    std::function<void(TrovToast& toast)> SetupAction = {};
};

/// The session has ended by an error.
struct TrovZEKLoggedOut : IUIMessage {
    explicit TrovZEKLoggedOut(std::exception_ptr exception) : Exception(std::move(exception)) {}
    std::exception_ptr Exception;
};

/// Asks the start of the game to log in.
struct TrovZEKLogin : IUIMessage {};

/// Renews the session.
struct TrovZEKRelogin : IUIMessage {};

/// A notification may have opened the app.
struct TrovZEKCheckOpenNotification : IUIMessage {};

/// Something else than a message has failed. The player reads of it in the same way.
struct TrovFailureMessage : IUIMessage {
    explicit TrovFailureMessage(std::exception_ptr error) : Error(std::move(error)) {}
    std::exception_ptr Error;
};

/// Follows a link, within the game or out of it.
struct TrovLinkMessage : IUIMessage {
    explicit TrovLinkMessage(std::string url) : URL(std::move(url)) {}
    std::string URL;
};

struct TrovToastMessage : IUIMessage {
    explicit TrovToastMessage(TrovUIToastData toastData) : UIToastData(std::move(toastData)) {}
    TrovUIToastData UIToastData;
};

/// Keeps toasts back, or lets them come again.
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

/// A notice of a developer's tool to the handler for its variant, which is an empty class.
template <class TVariant>
struct TrovDebugMessage : IUIMessage {
    explicit TrovDebugMessage(std::string message,
                              std::optional<std::map<std::string, std::string>> data = {})
        : Message(std::move(message)), Data(std::move(data)) {}
    std::string Message;
    std::optional<std::map<std::string, std::string>> Data;
};

}  // namespace ui
