#pragma once

#include <optional>

#include "engagement/bulletins/BulletinWithState.h"
#include "ui/core/utils/CountdownLabelController.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// Returns the mail's texts. A simple mail has only a title and a body. If the texts have no type,
/// the type of the mail is used.
engagement::CompoundBulletinPresentable TextsOf(const engagement::BulletinWithState& mail);

/// A mail in the inbox's list.
class InboxListItemData : public ItemVisualElementData {
public:
    explicit InboxListItemData(engagement::BulletinPtr bulletin) : Bulletin(std::move(bulletin)) {}

    const engagement::BulletinPtr Bulletin;
};

/// A row of the inbox's list, which follows its mail's changes. Its document contains the labels
/// "title" and "expiry", the `TrovImage` "icon" and a `NotificationBadge`.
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
