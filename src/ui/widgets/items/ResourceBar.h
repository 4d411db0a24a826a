#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/Operators.h"
#include "economy/brokerage/BrokerageEntry.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// How much the player has of something: the `TrovImage` "header-resource-item__icon" and the label
/// "header-resource-item__count".
class ResourceItem : public TrovVisualElement {
public:
    const std::string& ID() const { return _id; }
    /// Follows the count from now on.
    void SetData(const std::string& id, const std::string& icon,
                 const base::Observable<double>& count);
    /// What the player has of the thing that the entry names.
    void SetDataFromPlayer(const economy::BrokerageEntryPtr& entry);
    /// Whole, as the player's language writes it.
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

/// Shows in its `ResourceItem`s what the state names. What the inventory doesn't know is left out,
/// and what finds no place.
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
