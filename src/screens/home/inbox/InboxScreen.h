#pragma once

#include <optional>

#include "screens/home/inbox/InboxListController.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

class StandardButtonRow;

class InboxScreenData : public ScreenData {
public:
    InboxScreenData();

    /// Reference ID of the mail to open; empty for none.
    std::string OpenToBulletinID;
};

/// The player's mails: a `SideMenu` of filters, the list "list-view" with its heading and actions,
/// and the selected mail in an `InboxContent` with its own actions. The screen never changes mails
/// itself: it sends messages to the game, and shows the result.
class InboxScreen : public Screen<InboxScreenData> {
protected:
    void OnInit() override;
    void Bind() override;

private:
    void SetFilter(int index);
    void Open(const engagement::BulletinPtr& mail);
    void ShowContentActions();
    /// Updates the heading, and enables the buttons that have something to do.
    void Update();
    /// Sends the message `T` about the mails with these IDs, if there are any. All buttons are
    /// disabled until the answer arrives.
    template <class T>
    void Ask(std::vector<std::string> ids);

    std::optional<InboxListController> _list;
    StandardButtonRow *_listActions = nullptr, *_contentActions = nullptr;
    int _questions = 0;  // requests without an answer yet
    engagement::BulletinPtr _mail;
    base::Subscription _actions;
};

}  // namespace ui
