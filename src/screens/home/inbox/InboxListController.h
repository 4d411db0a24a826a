#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engagement/bulletins/BulletinWithState.h"

namespace ui {

class ItemListView;

enum class InboxListItemFilterKey { All, Notices, Rewards };

/// Fills the inbox's list with the mails that its filter lets through. What is selected is a mail,
/// wherever in the list it stands.
class InboxListController {
public:
    using Mails = std::vector<engagement::BulletinPtr>;

    using Selected = std::function<void(const engagement::BulletinPtr& mail)>;

    /// The list outlives it. `selected` gets the mail that was selected, or none once it has gone
    /// from the list. The first mail about `openTo` is selected as soon as there is one.
    InboxListController(ItemListView& list, std::string openTo, Selected selected);

    void SetMails(Mails mails);
    InboxListItemFilterKey ActiveFilterKey() const { return _filter; }
    void SetActiveFilterKey(InboxListItemFilterKey filter);

    /// What the list shows.
    const Mails& ListData() const { return _shown; }

private:
    void Populate();
    void Select(const engagement::BulletinPtr& mail);

    ItemListView& _list;
    std::string _openTo;  // a reference id; empty once it is open
    const Selected _onSelected;
    InboxListItemFilterKey _filter = InboxListItemFilterKey::All;
    Mails _mails, _shown;
    engagement::BulletinPtr _selected;
    base::Subscription _choices;
};

}  // namespace ui
