#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/CompositeFormat.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "zek/assets/localization/common/localization.fwd.h"

namespace platform {

/// Keeps the terms, phrases that texts with values name in their items: "{0:days}" shows the first
/// value as the term "days" has it, in the variant for as many values as there are. While the
/// manager runs, all such texts are filled through its provider, which also writes numbers in the
/// device's way and looks up the client's texts by their ids. The texts may be made on any thread.
class LocalizationManager : public Manager {
public:
    using Term = zek::assets::localization::common::Term;
    using LocalizedFormatting = zek::assets::localization::common::LocalizedFormatting;

    explicit LocalizationManager(platform::Root& root);
    ~LocalizationManager() override;

    void Init() override;
    base::Task<> Shut() override;

    /// None when there is no such term.
    std::optional<std::string> GetTerm(const std::string& id, int32_t arguments) const;

    std::shared_ptr<const base::CustomFormatter> GetFormatProvider() const {
        return _formatProvider;
    }

    /// `text` with the values in the places of its items. Throws a `FormatError` for an item
    /// without a value.
    std::string Format(const std::string& text, const std::vector<base::FormatArg>& args) const;
    std::string Format(const std::string& text, const LocalizedFormatting& formatting) const;

    /// The number as the player's device writes it: 1,234,567 and 1.50.
    static std::string FormatNumber(int32_t value);
    static std::string FormatNumber(float value);

private:
    void LeaveFormatting();

    using Terms = std::map<std::string, std::shared_ptr<const Term>, std::less<>>;

    static std::optional<std::string> GetTerm(const Terms& terms, std::string_view id,
                                              size_t arguments);
    static std::optional<std::string> FormatItem(const Terms& terms, std::string_view format,
                                                 const base::FormatArg& arg);

    const base::BehaviorSubject<Terms> _terms;
    const std::shared_ptr<const base::CustomFormatter> _formatProvider;
    std::optional<TypedAssetBehaviorSubject<Term>> _termAssets;
    base::Subscription _termsSub;
};

}  // namespace platform
