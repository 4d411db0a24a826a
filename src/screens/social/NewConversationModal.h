#pragma once

#include <optional>
#include <set>

#include "screens/social/UserObservers.h"
#include "ui/modals/DialogWithCloseTemplate.h"

namespace ui {

struct NewConversationModalData : ScreenData {
    std::set<std::string> ExcludeMemberKeys;  ///< ids of accounts outside the game
    std::function<void(const social::MemberPtr& member)> OnFriendChosen;
};

/// The friends to whom the player can write, in a `FetchedContent` with an `ItemListView`. The
/// choice closes it.
class NewConversationModal final : public DialogWithCloseTemplate<NewConversationModalData> {
protected:
    void Bind() override;
    void Dispose() override;

private:
    void BuildRows(const social::MemberList& members);

    std::optional<UserObserversManager> _observers;
};

}  // namespace ui
