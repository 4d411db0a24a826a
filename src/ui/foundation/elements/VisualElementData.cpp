/*
 * Implements change notification and lookup by name for view-models. Handlers run before the
 * version is incremented, so during a notification from a setter they read the new property value
 * but still the old ViewVersion.
 */
#include "ui/foundation/elements/VisualElementData.h"

#include <cassert>

#include "base/MainThread.h"

namespace ui {

base::Subscription VisualElementData::OnPropertyChanged(
    std::function<void(DataSource&, std::string_view)> handler) {
    return _propertyChanged.Subscribe(
        [this, handler = std::move(handler)](std::string_view name) { handler(*this, name); });
}

toolkit::Value VisualElementData::GetProperty(std::string_view name) const {
    // Starts at the property declared last, so a derived class's property hides one of the same
    // name in a base class.
    for (const Row* row = _rows; row; row = row->Previous) {
        if (row->Name == name) return row->Get(*this);
    }
    return {};
}

void VisualElementData::Notify(std::string_view property) {
    assert(base::MainThread::IsCurrent());
    _propertyChanged.OnNext(property);
    if (PublishAfterNotify) Publish();
}

void VisualElementData::NotifyAndPublish(std::string_view property) {
    assert(base::MainThread::IsCurrent());
    _propertyChanged.OnNext(property);
    Publish();
}

}  // namespace ui
