/*
 * Fills a list with friends who have an external account and reports the one the player picks.
 * `Bind` hooks up the selection, creates the observers and then follows the friend list, whose
 * updates make `BuildRows` replace all rows at once.
 */
#include "screens/social/NewConversationModal.h"

#include "social/assets/lists/common/lists.pb.h"
#include "social/lists/ISocialListsManager.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemListView.h"
#include "ui/widgets/menus/FetchedContent.h"

namespace ui {

void NewConversationModal::Bind() {
    DialogWithCloseTemplate::Bind();
    Subs.Add(MustQ<ItemListView>(*this).SelectedItem().Subscribe([this](const SelectedItem& item) {
        const auto row = std::dynamic_pointer_cast<SocialPlayerListItemData>(item.Item);
        if (!row) return;
        if (const auto chosen = Data()->OnFriendChosen) chosen(row->SocialListMember);
        OnDialogClose();
    }));
    // `BuildRows` dereferences this, so it must exist before either path below calls it.
    _observers.emplace();
    const auto* const lists = GameUIManager::ManagerOfType<social::ISocialListsManager>();
    if (!lists) return BuildRows({});
    Subs.Add(lists->GetList(social::assets::lists::common::LIST_TYPE_UNIFIED_FRIENDS)
                 ->MembersObservable()
                 .Subscribe([this](const auto& members) { BuildRows(members); }));
}

void NewConversationModal::Dispose() {
    DialogWithCloseTemplate::Dispose();
    _observers.reset();
}

void NewConversationModal::BuildRows(const social::MemberList& members) {
    _observers->Clear();
    std::set<std::string> left = Data()->ExcludeMemberKeys;
    PlayerRows rows;
    for (const social::MemberPtr& member : members) {
        const auto account = member->ExternalAccount();
        // The set starts with the excluded IDs and takes in those already listed, so one failed
        // insert covers both exclusions and duplicates.
        if (!account || !left.insert(account->ExternalId()).second) continue;
        rows.push_back(_observers->Observe(member));
        // In this mode the row data turns off the action buttons and the context menu, which
        // leaves selection.
        rows.back()->SetUIMode(SocialListItemUIMode::PvPListMode);
    }
    MustQ<FetchedContent>(*this).SetState(rows.empty() ? ContentState::Empty : ContentState::Ready);
    MustQ<ItemListView>(*this).SetItemsSource(toolkit::MakeItems(std::move(rows)));
}

}  // namespace ui
