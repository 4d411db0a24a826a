/*
 * Builds the objects that describe a brokerage entry on screen and merges those that look alike.
 * The shorter constructor delegates to the longer one, which truncates the quantity and derives
 * the lookup key. Merging compares the texts from `Look` and works on copies, so the entries
 * passed in keep their quantities.
 */
#include "economy/brokerage/BrokeragePresentation.h"

namespace economy {

// Members are initialized in the order of their declaration: `Lookup` needs `Source` already set
// and must read `icon` before `Icon` moves it away. An entry of type "itm" with the id "axe" gets
// "brokerage_entry_itm_axe".
StandardPresentationEntry::StandardPresentationEntry(BrokerageEntryPtr source, std::string icon,
                                                     double quantity, std::string title,
                                                     std::string description, StylePtr border,
                                                     StylePtr background,
                                                     std::string quantityStringOverride)
    : Source(std::move(source)),
      Lookup("brokerage_entry_" + (Source ? Source->Type() + "_" + Source->ID() : icon)),
      Icon(std::move(icon)),
      Quantity(WholeQuantity(quantity)),
      Title(std::move(title)),
      Description(std::move(description)),
      Border(std::move(border)),
      Background(std::move(background)),
      QuantityStringOverride(std::move(quantityStringOverride)) {}

StandardPresentationEntry::StandardPresentationEntry(BrokerageEntryPtr source,
                                                     const platform::INameDescriptionIcon& shown,
                                                     double quantity, StylePtr border,
                                                     StylePtr background,
                                                     std::string quantityStringOverride)
    : StandardPresentationEntry(std::move(source), shown.Icon(), quantity, shown.Name(),
                                shown.Description(), std::move(border), std::move(background),
                                std::move(quantityStringOverride)) {}

PresentationEntryPtr StandardPresentationEntry::Copy() const {
    const auto copy = std::make_shared<StandardPresentationEntry>(
        Source, Icon, Quantity, Title, Description, Border, Background, QuantityStringOverride);
    // `Lookup` is public and may have been changed, so the value derived by the constructor is
    // overwritten.
    copy->Lookup = Lookup;
    return copy;
}

StandardPresentationEntry::LookTexts StandardPresentationEntry::Look() const {
    const auto className = [](const StylePtr& style) {
        return style ? std::string_view(style->ClassName) : "";
    };
    return {
        Icon, Title, Description, className(Border), className(Background), QuantityStringOverride};
}

PresentationEntries MergePresentationEntries(const PresentationEntries& entries) {
    PresentationEntries merged;
    std::map<StandardPresentationEntry::LookTexts, StandardPresentationEntry*> byLook;
    for (const auto& entry : entries) {
        // The key's views point into `entry`, which the caller's list keeps alive until the
        // function returns.
        const auto [same, isNew] = byLook.try_emplace(entry->Look());
        if (isNew) {
            merged.push_back(entry->Copy());
            same->second = merged.back().get();
        } else {
            auto& quantity = same->second->Quantity;
            // Adding as double avoids an int32 overflow: 2147483647 + 1 becomes 2147483648, which
            // `WholeQuantity` limits to 2147483647 again.
            quantity = WholeQuantity(double(quantity) + entry->Quantity);
        }
    }
    return merged;
}

}  // namespace economy
