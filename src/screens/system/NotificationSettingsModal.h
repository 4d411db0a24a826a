#pragma once

#include <map>

#include "platform/push/PushNotificationsManager.h"
#include "ui/modals/ModalBase.h"

namespace ui {

class StandardButton;

/// Where the player chooses which kinds of notifications to receive: a line for each in
/// "notification-settings-modal__list", or in "notification-settings-modal__status" why there are
/// none.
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
    /// Whether each category is muted; none before that is known.
    std::optional<std::map<std::string, bool>> _savedMuted;
    std::map<std::string, bool> _pendingMuted;  ///< what the player has chosen
    bool _saving = false;
};

}  // namespace ui
