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

/// How a frame or a background looks. The class is one of the style sheets'.
struct StandardPresentationStyle {
    std::shared_ptr<const zek::assets::utility::common::Color> Color;
    std::string ClassName;
};

/// What the player sees of a brokerage entry. Whoever adds presentables to it adds them for this
/// one showing.
class StandardPresentationEntry : public platform::WithPresentablesContainer {
public:
    using StylePtr = std::shared_ptr<const StandardPresentationStyle>;

    /// `source` may be null. The quantity loses its fraction.
    StandardPresentationEntry(BrokerageEntryPtr source, std::string icon, double quantity,
                              std::string title = "", std::string description = "",
                              StylePtr border = nullptr, StylePtr background = nullptr,
                              std::string quantityStringOverride = "");
    StandardPresentationEntry(BrokerageEntryPtr source, const platform::INameDescriptionIcon& shown,
                              double quantity, StylePtr border = nullptr,
                              StylePtr background = nullptr,
                              std::string quantityStringOverride = "");

    /// A copy without the presentables and the place in a list.
    std::shared_ptr<StandardPresentationEntry> Copy() const;

    /// Entries that look the same are shown as one. Borrows the texts.
    using LookTexts = std::tuple<std::string_view, std::string_view, std::string_view,
                                 std::string_view, std::string_view, std::string_view>;
    LookTexts Look() const;

    /// Whether there is nothing to see: no icon, no title and no quantity.
    bool IsNotShowing() const { return Icon.empty() && Title.empty() && Quantity == 0; }

    /// The place in the converted list of the entry that this one shows.
    int IndexInBrokerageList = -1;
    BrokerageEntryPtr Source;
    std::string Lookup;
    std::string Icon;
    int32_t Quantity;
    std::string Title;
    std::string Description;
    StylePtr Border;
    StylePtr Background;
    /// Shown in the place of the quantity, unless it is empty.
    std::string QuantityStringOverride;

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override { return nullptr; }
};

using PresentationEntryPtr = std::shared_ptr<StandardPresentationEntry>;
using PresentationEntries = std::vector<PresentationEntryPtr>;

/// Makes one entry of all that look the same, with their quantities together.
PresentationEntries MergePresentationEntries(const PresentationEntries& entries);

/// The first presentable of the type `T` that one of the entries has.
template <class T>
std::optional<T> TryGetPresentable(const PresentationEntries& entries) {
    for (const auto& entry : entries) {
        if (auto presentable = entry->TryGetPresentable<T>()) return presentable;
    }
    return std::nullopt;
}

/// What a quantity may depend on, such as the hero that an entry is shown for: ids by short names.
using BrokerageContext = std::map<std::string, std::string>;

// What features implement for their types of entries and register with the
// `BrokeragePresentationManager`. They live as long as that does: managers, or what managers hold.

class IBrokeragePresentationProvider {
public:
    virtual ~IBrokeragePresentationProvider() = default;
    /// New presentation entries; none where this provider doesn't present the entry.
    virtual base::Task<std::optional<PresentationEntries>> TryGetPresentationEntry(
        BrokerageEntryPtr entry, double quantity) = 0;
};

class IBrokerageEntryPresentableEnricher {
public:
    virtual ~IBrokerageEntryPresentableEnricher() = default;
    /// Adds what this feature knows of the entry to what is shown of it. Returns how many it added.
    virtual base::Task<int> AddPresentablesForEntry(
        std::shared_ptr<platform::WithPresentablesContainer> container,
        BrokerageEntryPtr entry) = 0;
};

class IBrokerageParameterProvider {
public:
    virtual ~IBrokerageParameterProvider() = default;
    /// The entry's curve at the value that `parameter` names; none where that isn't known.
    virtual std::optional<double> TryGetQuantity(const IBrokerageEntry& entry,
                                                 const BrokerageContext& context,
                                                 const std::string& parameter) = 0;
};

}  // namespace economy
