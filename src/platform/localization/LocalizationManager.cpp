/*
 * Keeps the terms of the latest dataset in a map and formats texts with them. `Init` subscribes to
 * the term assets and offers the manager's formatter as the process-wide provider; `Shut` and the
 * destructor withdraw it. For each item of a text, the formatter first looks for a term with the
 * name given as the format, then goes by the type of the value. What neither step handles is left
 * to the general formatting.
 */
#include "platform/localization/LocalizationManager.h"

#include <algorithm>

#include "platform/assets/LocalizedFormatting.h"
#include "platform/localization/LocalizationUtil.h"
#include "zek/assets/localization/common/localization.pb.h"

namespace platform {

using namespace zek::assets::localization::common;

// The formatter captures a copy of the subject, which shares its latest value, instead of `this`,
// so code that still holds the provider doesn't depend on the manager's lifetime. `_terms` must
// stay declared before `_formatProvider`, because it is copied here.
LocalizationManager::LocalizationManager(platform::Root& root)
    : Manager(root, "localize"),
      _formatProvider(std::make_shared<const base::CustomFormatter>(
          [terms = _terms](std::string_view format, const base::FormatArg& arg) {
              return FormatItem(*terms.Latest(), format, arg);
          })) {}

LocalizationManager::~LocalizationManager() { LeaveFormatting(); }

void LocalizationManager::LeaveFormatting() {
    // Another manager's provider may be installed, and that one must stay. A second call finds no
    // match and does nothing.
    if (FormatProvider() == _formatProvider) SetFormatProvider(nullptr);
}

void LocalizationManager::Init() {
    _termAssets.emplace(*this);
    _termsSub = _termAssets->AllValues().Subscribe([this](const auto& assets) {
        // Each dataset gets a new map, so terms that it no longer contains disappear. Of two terms
        // with the same id, the later one wins.
        Terms terms;
        for (const auto& term : assets) terms[term->i_d()] = term;
        _terms.OnNext(std::move(terms));
    });
    // A provider that is already installed keeps its place. This manager's `Format` methods still
    // work then, since they pass their own provider.
    if (!FormatProvider()) SetFormatProvider(_formatProvider);
}

base::Task<> LocalizationManager::Shut() {
    _termsSub.End();
    LeaveFormatting();
    co_return;
}

std::optional<std::string> LocalizationManager::GetTerm(const std::string& id,
                                                        int32_t arguments) const {
    // A negative count would become a huge `size_t`. Here -1 becomes 0, which selects the default
    // text.
    return GetTerm(*_terms.Latest(), id, std::max(arguments, 0));
}

std::optional<std::string> LocalizationManager::GetTerm(const Terms& terms, std::string_view id,
                                                        size_t arguments) {
    const auto found = terms.find(id);
    if (found == terms.end()) return std::nullopt;
    const Term& term = *found->second;
    if (arguments > 0) {
        // The first variant with exactly this count wins. Without one, the default text is used,
        // for example for a list of one value if there is only a variant for 2.
        const auto variant = std::ranges::find(term.variants(), arguments, &TermVariant::arguments);
        if (variant != term.variants().end()) return variant->variant().translated();
    }
    return term.default_().translated();
}

std::optional<std::string> LocalizationManager::FormatItem(const Terms& terms,
                                                           std::string_view format,
                                                           const base::FormatArg& arg) {
    const auto* const list = std::get_if<std::vector<base::FormatArg>>(&arg.Variant());
    if (!format.empty()) {
        if (const auto term = GetTerm(terms, format, list ? list->size() : 0)) {
            // The elements of a list become the term's items, so the list 2, 3.5 turns "{0} to {1}
            // days" into "2 to 3.5 days". No provider is passed, so items inside a term can't
            // refer to other terms, and an id such as "ID_WIN" stays as it is.
            return base::FormatArgs(*term, list ? std::span(*list) : std::span(&arg, 1),
                                    base::Culture::Device());
        }
    }
    // From here on only the type of the value counts, not the format. A `double` matches none of
    // these types and ends in nullopt.
    if (const auto* const text = std::get_if<std::string_view>(&arg.Variant())) {
        return LocalizationUtil::GetString(std::string(*text));
    }
    if (const auto* const number = std::get_if<int32_t>(&arg.Variant())) {
        return FormatNumber(*number);
    }
    if (const auto* const number = std::get_if<float>(&arg.Variant())) {
        return FormatNumber(*number);
    }
    return std::nullopt;
}

std::string LocalizationManager::Format(const std::string& text,
                                        const std::vector<base::FormatArg>& args) const {
    return base::FormatArgs(text, args, base::Culture::Device(), *_formatProvider);
}

std::string LocalizationManager::Format(const std::string& text,
                                        const LocalizedFormatting& formatting) const {
    // The name must be qualified, because a plain `Format` would find only the members of this
    // class.
    return zek::assets::localization::common::Format(text, formatting, _formatProvider);
}

std::string LocalizationManager::FormatNumber(int32_t value) {
    return base::FormatOne(value, "N0", base::Culture::Device());
}

std::string LocalizationManager::FormatNumber(float value) {
    return base::FormatOne(value, "F", base::Culture::Device());
}

}  // namespace platform
