#pragma once

#include <optional>

#include "screens/home/inbox/InboxListController.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

class StandardButtonRow;

class InboxScreenData : public ScreenData {
public:
    InboxScreenData();

    /// What the mail is about that is to be opened; empty for none.
    std::string OpenToBulletinID;
};

/// The player's mails: a `SideMenu` of filters, the list "list-view" with its heading and actions,
/// and the chosen mail in an `InboxContent`, with what can be done with it. It changes nothing by
/// itself: the game does what it asks for, and the inbox shows what came of it.
class InboxScreen : public Screen<InboxScreenData> {
protected:
    void OnInit() override;
    void Bind() override;

private:
    void SetFilter(int index);
    void Open(const engagement::BulletinPtr& mail);
    void ShowContentActions();
    /// The heading, and which buttons have something to do.
    void Update();
    /// Sends a message about those of the listed mails, if there are any. No button asks again
    /// before the answer.
    template <class T>
    void Ask(std::vector<std::string> ids);

    std::optional<InboxListController> _list;
    StandardButtonRow *_listActions = nullptr, *_contentActions = nullptr;
    int _questions = 0;  // without an answer yet
    engagement::BulletinPtr _mail;
    base::Subscription _actions;
};

}  // namespace ui
