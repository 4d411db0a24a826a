#pragma once

#include <optional>

#include "engagement/bulletins/BulletinWithState.h"
#include "ui/core/utils/CountdownLabelController.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// All that a mail says. Simple ones have a title and a body; what has no category has its kind as
/// the type.
engagement::CompoundBulletinPresentable TextsOf(const engagement::BulletinWithState& mail);

/// A mail among the others in the inbox.
class InboxListItemData : public ItemVisualElementData {
public:
    explicit InboxListItemData(engagement::BulletinPtr bulletin) : Bulletin(std::move(bulletin)) {}

    const engagement::BulletinPtr Bulletin;
};

/// A row of the inbox, which follows its mail: the labels "title" and "expiry", the `TrovImage`
/// "icon" and a `NotificationBadge`.
class InboxListItem : public VisualElementWithSubscriptionsOf<InboxListItemData> {
protected:
    void Bind() override;
    void Dispose() override;
    bool OnDataSourceChanged(InboxListItemData* data) override;

private:
    void Show(const engagement::BulletinWithState& mail);

    std::optional<CountdownLabelController> _expiry;
    base::DisposableCollection _following;
};

}  // namespace ui
