#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/Operators.h"
#include "economy/brokerage/BrokerageEntry.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// Shows how much the player has of a resource, in the `TrovImage` "header-resource-item__icon" and
/// the label "header-resource-item__count".
class ResourceItem : public TrovVisualElement {
public:
    const std::string& ID() const { return _id; }
    /// Keeps the count up to date.
    void SetData(const std::string& id, const std::string& icon,
                 const base::Observable<double>& count);
    /// Shows how much the player currently has of the item that the entry names.
    void SetDataFromPlayer(const economy::BrokerageEntryPtr& entry);
    /// Shows a whole number in the format of the player's language.
    void SetCount(double count);

protected:
    void UpdateElement() override;
    void Dispose() override;

private:
    void SetIcon(const std::string& icon);

    std::string _id, _icon;
    base::Observable<double> _quantity;
    base::Subscription _following;
};

/// Shows the resources for its state, in its `ResourceItem`s. Resources that the inventory doesn't
/// know are left out, and so are those for which there is no `ResourceItem`.
class ResourceBar : public TrovVisualElement {
public:
    void SetState(ResourceBarState state);

protected:
    void UpdateElement() override;
    void Dispose() override;

private:
    std::optional<ResourceBarState> _currentState;
    base::Subscription _following;
};

}  // namespace ui
