#pragma once

#include <map>

#include "platform/push/PushNotificationsManager.h"
#include "ui/modals/ModalBase.h"

namespace ui {

class StandardButton;

/// Lets the player choose which categories of notifications to receive. Each has a row in
/// "notification-settings-modal__list". If there are none, "notification-settings-modal__status"
/// says why.
class NotificationSettingsModal final : public ModalBase {
protected:
    void OnInit() override;
    void OnAttach() override;

private:
    using Category = platform::PushNotifications::NotificationCategory;

    void SetStatus(const std::string& text);
    void BuildRows(std::vector<Category> categories);
    void BuildRow(const Category& category);
    void UpdateSaveButton();
    void OnSavePressed();

    StandardButton* _saveButton = nullptr;
    /// Whether each category is muted on the server; empty until that is known.
    std::optional<std::map<std::string, bool>> _savedMuted;
    std::map<std::string, bool> _pendingMuted;  ///< the player's choices, which may be unsaved
    bool _saving = false;
};

}  // namespace ui
