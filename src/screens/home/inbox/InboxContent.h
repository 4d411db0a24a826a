#pragma once

#include <optional>

#include "engagement/bulletins/BulletinWithState.h"
#include "ui/core/utils/CountdownLabelController.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// A mail in full, which it follows. A link out of the game stands in the text; who leads on within
/// the game is up to the screen.
///
/// Within the `FetchedContent` "content" it shows what the mail has of "title", "tag-icon",
/// "tag-text", "image", "body", "link", "reward-container" and "countdown".
class InboxContent : public VisualElementWithSubscriptions {
public:
    /// None shows the empty content.
    void SetMail(const engagement::BulletinPtr& mail);

    /// Whether it leads out of the game.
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
