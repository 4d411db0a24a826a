#pragma once

#include <optional>

#include "engagement/bulletins/BulletinWithState.h"
#include "ui/core/utils/CountdownLabelController.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// Shows a mail in full, and follows its changes. A link that leads out of the game is shown with
/// the text. Links within the game are left to the screen.
///
/// The `FetchedContent` "content" contains "title", "tag-icon", "tag-text", "image", "body",
/// "link", "reward-container" and "countdown". Elements for which the mail has no content are
/// hidden.
class InboxContent : public VisualElementWithSubscriptions {
public:
    /// Null shows the empty state.
    void SetMail(const engagement::BulletinPtr& mail);

    /// True if the URL leads out of the game.
    static bool IsUrlExternal(const std::string& url);

protected:
    void Bind() override;
    void Dispose() override;

private:
    void Show(const engagement::BulletinWithState& mail);
    void ShowRewardsOf(const engagement::BulletinWithState& mail);

    std::optional<CountdownLabelController> _countdown;
    engagement::BulletinPtr _mail;
    base::Subscription _changes, _rewards;
};

}  // namespace ui
