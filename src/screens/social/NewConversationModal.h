#pragma once

#include <optional>
#include <set>

#include "screens/social/UserObservers.h"
#include "ui/modals/DialogWithCloseTemplate.h"

namespace ui {

struct NewConversationModalData : ScreenData {
    std::set<std::string> ExcludeMemberKeys;  ///< IDs of external accounts
    std::function<void(const social::MemberPtr& member)> OnFriendChosen;
};

/// Lists the friends whom the player can write to, in a `FetchedContent` with an `ItemListView`.
/// Choosing one closes the modal.
class NewConversationModal final : public DialogWithCloseTemplate<NewConversationModalData> {
protected:
    void Bind() override;
    void Dispose() override;

private:
    void BuildRows(const social::MemberList& members);

    std::optional<UserObserversManager> _observers;
};

}  // namespace ui
