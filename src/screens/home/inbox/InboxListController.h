#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engagement/bulletins/BulletinWithState.h"

namespace ui {

class ItemListView;

enum class InboxListItemFilterKey { All, Notices, Rewards };

/// Fills the inbox's list with the mails that pass its filter. The selection stays with a mail even
/// if its position in the list changes.
class InboxListController {
public:
    using Mails = std::vector<engagement::BulletinPtr>;

    using Selected = std::function<void(const engagement::BulletinPtr& mail)>;

    /// `list` must outlive the controller. `selected` is called with the selected mail, or with
    /// null once that mail has left the list. The first mail with the reference ID `openTo` is
    /// selected as soon as it is in the list.
    InboxListController(ItemListView& list, std::string openTo, Selected selected);

    void SetMails(Mails mails);
    InboxListItemFilterKey ActiveFilterKey() const { return _filter; }
    void SetActiveFilterKey(InboxListItemFilterKey filter);

    /// Returns the mails that the list shows.
    const Mails& ListData() const { return _shown; }

private:
    void Populate();
    void Select(const engagement::BulletinPtr& mail);

    ItemListView& _list;
    std::string _openTo;  // reference ID of the mail to open; empty once it is open
    const Selected _onSelected;
    InboxListItemFilterKey _filter = InboxListItemFilterKey::All;
    Mails _mails, _shown;
    engagement::BulletinPtr _selected;
    base::Subscription _choices;
};

}  // namespace ui
