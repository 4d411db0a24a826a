#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "base/Task.h"
#include "economy/brokerage/BrokerageEntry.h"
#include "platform/assets/StandardPresentables.h"
#include "zek/assets/utility/common/color.fwd.h"

namespace economy {

/// The style of a frame or a background. `ClassName` is a class from the style sheets.
struct StandardPresentationStyle {
    std::shared_ptr<const zek::assets::utility::common::Color> Color;
    std::string ClassName;
};

/// What the player sees of a brokerage entry. Presentables added to it affect only this
/// presentation, not the source entry.
class StandardPresentationEntry : public platform::WithPresentablesContainer {
public:
    using StylePtr = std::shared_ptr<const StandardPresentationStyle>;

    /// `source` may be null. `quantity` is truncated to a whole number.
    StandardPresentationEntry(BrokerageEntryPtr source, std::string icon, double quantity,
                              std::string title = "", std::string description = "",
                              StylePtr border = nullptr, StylePtr background = nullptr,
                              std::string quantityStringOverride = "");
    StandardPresentationEntry(BrokerageEntryPtr source, const platform::INameDescriptionIcon& shown,
                              double quantity, StylePtr border = nullptr,
                              StylePtr background = nullptr,
                              std::string quantityStringOverride = "");

    /// Returns a copy without the presentables and the index in the list.
    std::shared_ptr<StandardPresentationEntry> Copy() const;

    /// The strings that define what the entry looks like. Entries with equal looks are merged. The
    /// views refer to this entry's strings.
    using LookTexts = std::tuple<std::string_view, std::string_view, std::string_view,
                                 std::string_view, std::string_view, std::string_view>;
    LookTexts Look() const;

    /// Returns true if there is nothing to see: no icon, no title and no quantity.
    bool IsNotShowing() const { return Icon.empty() && Title.empty() && Quantity == 0; }

    /// The index of the source entry in the converted list, or -1.
    int IndexInBrokerageList = -1;
    BrokerageEntryPtr Source;
    std::string Lookup;
    std::string Icon;
    int32_t Quantity;
    std::string Title;
    std::string Description;
    StylePtr Border;
    StylePtr Background;
    /// Shown instead of the quantity unless empty.
    std::string QuantityStringOverride;

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override { return nullptr; }
};

using PresentationEntryPtr = std::shared_ptr<StandardPresentationEntry>;
using PresentationEntries = std::vector<PresentationEntryPtr>;

/// Merges entries that look the same into one and adds up their quantities.
PresentationEntries MergePresentationEntries(const PresentationEntries& entries);

/// Returns the first presentable of type `T` among the entries.
template <class T>
std::optional<T> TryGetPresentable(const PresentationEntries& entries) {
    for (const auto& entry : entries) {
        if (auto presentable = entry->TryGetPresentable<T>()) return presentable;
    }
    return std::nullopt;
}

/// Values on which a quantity may depend, such as the hero for whom the entry is shown. Maps short
/// names to ids.
using BrokerageContext = std::map<std::string, std::string>;

// Features implement the following interfaces for their types of entries and register them with the
// `BrokeragePresentationManager`. Registered objects must live as long as that manager.

class IBrokeragePresentationProvider {
public:
    virtual ~IBrokeragePresentationProvider() = default;
    /// Returns new presentation entries, or nullopt if this provider doesn't present the entry.
    virtual base::Task<std::optional<PresentationEntries>> TryGetPresentationEntry(
        BrokerageEntryPtr entry, double quantity) = 0;
};

class IBrokerageEntryPresentableEnricher {
public:
    virtual ~IBrokerageEntryPresentableEnricher() = default;
    /// Adds this feature's presentables for `entry` to `container`. Returns how many were added.
    virtual base::Task<int> AddPresentablesForEntry(
        std::shared_ptr<platform::WithPresentablesContainer> container,
        BrokerageEntryPtr entry) = 0;
};

class IBrokerageParameterProvider {
public:
    virtual ~IBrokerageParameterProvider() = default;
    /// Evaluates the entry's curve at the value named by `parameter`. Returns nullopt if that value
    /// is unknown.
    virtual std::optional<double> TryGetQuantity(const IBrokerageEntry& entry,
                                                 const BrokerageContext& context,
                                                 const std::string& parameter) = 0;
};

}  // namespace economy
