/*
 * Keeps the inbox's list in step with the mails, the filter and the player's choice of a row. New
 * mails and a new filter both go through Populate, which rebuilds the rows only if the filtered
 * mails differ, carries the selection over and opens the mail asked for at construction. A changed
 * selection ends in Select, which stores the mail and reports it.
 */
#include "screens/home/inbox/InboxListController.h"

#include <algorithm>

#include "screens/home/inbox/InboxListItem.h"
#include "toolkit/controls/ListView.h"
#include "ui/foundation/items/ItemListView.h"

namespace ui {

using engagement::BulletinPtr;
using engagement::BulletinWithState;

namespace {

// A mail with rewards is listed under Rewards whatever its type: a "notice" with 5 coins fails
// Notices and passes Rewards. A mail of some other type without rewards shows up under All only.
bool Passes(InboxListItemFilterKey filter, const BulletinWithState& mail) {
    switch (filter) {
        case InboxListItemFilterKey::Notices:
            return !mail.HasRewards() && TextsOf(mail).Type == "notice";
        case InboxListItemFilterKey::Rewards:
            return mail.HasRewards() || TextsOf(mail).Type == "reward";
        default:
            return true;
    }
}

}  // namespace

InboxListController::InboxListController(ItemListView& list, std::string openTo, Selected selected)
    : _list(list), _openTo(std::move(openTo)), _onSelected(std::move(selected)) {
    _choices = list.SelectedItem().Subscribe([this](const SelectedItem& chosen) {
        const auto* const item = dynamic_cast<const InboxListItemData*>(chosen.Item.get());
        Select(item ? item->Bulletin : nullptr);
    });
}

void InboxListController::SetMails(Mails mails) {
    _mails = std::move(mails);
    Populate();
}

void InboxListController::SetActiveFilterKey(InboxListItemFilterKey filter) {
    _filter = filter;
    Populate();
}

void InboxListController::Populate() {
    Mails shown;
    std::ranges::copy_if(_mails, std::back_inserter(shown),
                         [this](const BulletinPtr& mail) { return Passes(_filter, *mail); });
    // A mail that merely changed is still the same object, so the rows stay and follow it
    // themselves.
    if (shown == _shown) return;
    _shown = std::move(shown);

    std::vector<std::shared_ptr<InboxListItemData>> items;
    for (const BulletinPtr& mail : _shown)
        items.push_back(std::make_shared<InboxListItemData>(mail));

    // Compare IDs: after another login, the same mails are new objects.
    BulletinPtr selected;
    if (_selected) {
        const auto at = std::ranges::find(_shown, _selected->ID(), &BulletinWithState::ID);
        if (at != _shown.end()) {
            selected = *at;
            items[at - _shown.begin()]->SetIsItemSelected(true);
        }
    }
    _list.SetItemsSource(toolkit::MakeItems(std::move(items)));
    // A mail that kept its object isn't reported again. A new object for the same ID is, and so is
    // null for a mail that has left the list.
    if (selected != _selected) Select(selected);

    const auto wanted = std::ranges::find(_shown, _openTo, &BulletinWithState::ReferenceID);
    // An empty _openTo could match a mail without a reference ID, hence the check.
    if (_openTo.empty() || wanted == _shown.end()) return;
    _openTo.clear();
    const int index = static_cast<int>(wanted - _shown.begin());
    _list.SetSelection(index);
    // The list can't scroll before its first layout.
    _list.Schedule([&list = _list, index](auto) { list.Q<toolkit::ListView>()->ScrollTo(index); });
}

void InboxListController::Select(const BulletinPtr& mail) {
    _selected = mail;
    _onSelected(mail);
}

}  // namespace ui
