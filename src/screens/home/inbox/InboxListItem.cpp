/*
 * Turns a mail into texts for the inbox, and shows it in a row of the list. A row can be given one
 * mail after another: OnDataSourceChanged first drops what follows the old mail, then subscribes
 * to the new one and to its red dot. Title, icon and style classes are set by Show, which runs
 * from the subscription. Bind must come first, because the countdown it creates is used without a
 * check.
 */
#include "screens/home/inbox/InboxListItem.h"

#include "engagement/reddots/TrovRedDots.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/base/RedDotBadge.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

engagement::CompoundBulletinPresentable TextsOf(const engagement::BulletinWithState& mail) {
    engagement::CompoundBulletinPresentable texts;
    // Full texts are copied whole, a simple mail gives title and body, and a mail with neither
    // yields empty texts with just the mail's type.
    if (const auto* all = mail.TryGetPresentable<engagement::CompoundBulletinPresentable>()) {
        texts = *all;
    } else if (const auto* simple =
                   mail.TryGetPresentable<engagement::SimpleBulletinPresentable>()) {
        texts.Title = simple->Title;
        texts.Body = simple->Body;
    }
    if (texts.Type.empty()) texts.Type = mail.Type();
    return texts;
}

void InboxListItem::Bind() { _expiry.emplace(MustQ<toolkit::Label>(*this, "expiry")); }

void InboxListItem::Dispose() {
    _following.Clear();
    _expiry.reset();
    VisualElementWithSubscriptionsOf::Dispose();
}

bool InboxListItem::OnDataSourceChanged(InboxListItemData* data) {
    // Must happen for null data too, or the old mail would go on writing into a row that no longer
    // shows it.
    _following.Clear();
    _expiry->Stop();
    if (!data) return true;
    const engagement::BulletinWithState& mail = *data->Bulletin;
    if (const auto end = mail.ExpiresAt()) _expiry->Start(*end);
    _following.Add(mail.Changed().Subscribe(
        [this](const engagement::BulletinPtr& changed) { Show(*changed); }));

    auto* const badge = Q<NotificationBadge>();
    auto* const dots = GameUIManager::ManagerOfType<engagement::RedDotManager>();
    // Without a badge or a manager the row works the same, but shows no dot.
    if (badge && dots) {
        _following.Add(dots->ObserveItem(engagement::RedDotKeys::Inbox, mail.ID())
                           .Subscribe([badge](const engagement::RedDotItemState& item) {
                               ShowRedDot(*badge, item);
                           }));
    }
    return true;
}

void InboxListItem::Show(const engagement::BulletinWithState& mail) {
    const auto texts = TextsOf(mail);
    MustQ<toolkit::Label>(*this, "title").SetText(texts.Title);
    MustQ<TrovImage>(*this, "icon").SetImageIfThere(texts.Icon);
    EnableClass("inbox-item--read", mail.Read());
    EnableClass("inbox-item--unclaimed", mail.HasUnclaimedRewards());
}

}  // namespace ui
