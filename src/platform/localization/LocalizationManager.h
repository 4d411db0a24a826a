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

/// Provides terms, which are phrases that texts refer to by name: "{0:days}" is replaced by the
/// term "days", formatted with the first value. If that value is a list, the term's variant for the
/// length of the list is used. While the manager runs, all such texts are formatted by its
/// provider, which also formats numbers in the device's locale and looks up client strings by id.
/// Texts may be formatted on any thread.
class LocalizationManager : public Manager {
public:
    using Term = zek::assets::localization::common::Term;
    using LocalizedFormatting = zek::assets::localization::common::LocalizedFormatting;

    explicit LocalizationManager(platform::Root& root);
    ~LocalizationManager() override;

    void Init() override;
    base::Task<> Shut() override;

    /// Returns the term in the variant for this number of arguments, or nullopt if there is no such
    /// term.
    std::optional<std::string> GetTerm(const std::string& id, int32_t arguments) const;

    std::shared_ptr<const base::CustomFormatter> GetFormatProvider() const {
        return _formatProvider;
    }

    /// Returns `text` with its items replaced by the values. Throws a `FormatError` for an item
    /// without a value.
    std::string Format(const std::string& text, const std::vector<base::FormatArg>& args) const;
    std::string Format(const std::string& text, const LocalizedFormatting& formatting) const;

    /// Formats a number in the device's locale, for example 1,234,567 or 1.50.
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
