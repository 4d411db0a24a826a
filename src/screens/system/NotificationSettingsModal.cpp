/*
 * Lets the player mute categories of push notifications and save the result as a whole. Two maps
 * from category ID to muted state drive the modal: the state last received and the state with the
 * player's edits. Received categories set both and rebuild the rows, checkboxes change only the
 * pending map, and the save button is enabled by comparing the two. OnInit resets this state
 * before OnAttach subscribes.
 */
#include "screens/system/NotificationSettingsModal.h"

#include "base/Operators.h"
#include "platform/assets/StandardPresentables.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/PushNotificationMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SettingsStrings.h"
#include "ui/core/strings/SortByText.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/inputs/Choices.h"
#include "zek/assets/push_notifs/client/push_notifs.pb.h"

namespace ui {

using namespace SettingsStrings;

namespace {

std::string NameOf(const platform::PushNotifications::NotificationCategory& category) {
    const std::string name = Name(category.Asset->ndi());
    // A category without a display name is shown by its ID, so that no row is blank.
    return name.empty() ? category.Id() : name;
}

std::string DescriptionOf(const platform::PushNotifications::NotificationCategory& category) {
    return Description(category.Asset->ndi());
}

}  // namespace

void NotificationSettingsModal::OnInit() {
    ModalBase::OnInit();
    SetTitle(NotificationSettingsTitle);
    SetDescription(NotificationSettingsDescription);
    // No value means that no categories have arrived yet, which differs from having received an
    // empty list.
    _savedMuted.reset();
    _pendingMuted.clear();
    _saving = false;
    // Without a button row there is no save button either, which UpdateSaveButton allows for.
    if (!Buttons) return;
    Buttons->AddButton(StandardButtonStyle::Secondary, ActionButtonCancel, [this] { Close(); });
    _saveButton = Buttons->AddButton(StandardButtonStyle::Primary, ActionButtonSave,
                                     [this] { OnSavePressed(); });
    UpdateSaveButton();
}

void NotificationSettingsModal::OnAttach() {
    auto* const pushes = GameUIManager::ManagerOfType<platform::PushNotificationsManager>();
    if (!pushes) return SetStatus(NotificationSettingsUnavailable);
    // Shown until the first categories replace the text in BuildRows or an error does.
    SetStatus(NotificationSettingsLoading);
    Subs.Add(pushes->NotificationCategories().ObserveOnMainThread().Subscribe(
        [this](const std::vector<Category>& categories) { BuildRows(categories); },
        [this](const std::exception_ptr&) { SetStatus(NotificationSettingsUnavailable); }));
}

void NotificationSettingsModal::SetStatus(const std::string& text) {
    ShowText(*this, "notification-settings-modal__status", text);
}

void NotificationSettingsModal::BuildRows(std::vector<Category> categories) {
    std::map<std::string, bool> muted;
    for (const Category& category : categories) muted[category.Id()] = category.Muted;
    // The first delivery always passes, even an empty one, because an optional without a value
    // equals no map. Later ones pass only if a category was added, removed or changed its muted
    // state.
    if (muted == _savedMuted) return;  // keep the player's unsaved choices
    // From here on the received state wins, and edits not yet saved are dropped.
    _savedMuted = _pendingMuted = muted;

    MustQ(*this, "notification-settings-modal__list").Clear();
    // Sorts by the name shown in the row, including the ID where it stands in for a name.
    SortByText(categories, NameOf);
    for (const Category& category : categories) BuildRow(category);
    SetStatus(categories.empty() ? std::string(NotificationSettingsEmpty) : "");
    UpdateSaveButton();
}

void NotificationSettingsModal::BuildRow(const Category& category) {
    Element& row = AddInstance(MustQ(*this, "notification-settings-modal__list"),
                               "NotificationSettingsCategoryRow");
    MustQ<toolkit::Label>(row, "notification-category-row__name").SetText(NameOf(category));
    const std::string description = DescriptionOf(category);
    auto& info = MustQFromInstance<InfoButton>(row, "notification-category-row__info");
    SetVisible(&info, !description.empty());
    info.SetTooltipData("notification_category_" + category.Id(), NameOf(category), description,
                        UIPosition::Left);
    MustQFromInstance<Checkbox>(row, "notification-category-row__toggle")
        .SetData(!category.Muted, "", "", [this, id = category.Id()] {
            // Each tap flips the pending state, starting from the value that BuildRows stored.
            _pendingMuted[id] = !_pendingMuted[id];
            UpdateSaveButton();
        });
}

void NotificationSettingsModal::UpdateSaveButton() {
    if (!_saveButton) return;
    // Comparing whole maps means that muting a category and unmuting it again disables the button,
    // as nothing is left to save.
    _saveButton->GetOrCreateData()->SetIsEnabled(!_saving && _savedMuted &&
                                                 _pendingMuted != _savedMuted);
}

void NotificationSettingsModal::OnSavePressed() {
    // The flag blocks a second tap until the first save has been answered.
    if (std::exchange(_saving, true)) return;
    UpdateSaveButton();
    // Sends the complete set of muted categories rather than the changes. Any category not listed
    // is one the player wants to receive.
    std::vector<std::string> muted;
    for (const auto& [id, isMuted] : _pendingMuted) {
        if (isMuted) muted.push_back(id);
    }
    GameUIManager::SendUIMessage(TrovSetMutedNotificationCategoriesMessage(
        std::move(muted), WhileShown(*this, [this](bool succeeded) {
            // After a failure the modal stays open with the player's choices intact, and the
            // button is enabled for another try.
            if (succeeded) return Close();
            _saving = false;
            UpdateSaveButton();
        })));
}

}  // namespace ui
