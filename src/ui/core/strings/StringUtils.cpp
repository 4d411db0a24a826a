/*
 * Writes numbers and texts by the device's culture. The abbreviating functions form a chain:
 * numbers too small for millions go to the version for thousands, and those too small for that are
 * written in full.
 */
#include "ui/core/strings/StringUtils.h"

#include <cstdlib>

#include "base/NumberFormat.h"

namespace ui::StringUtils {
namespace {

const base::Culture& Here() { return base::Culture::Device(); }

/// The smallest integers have no absolute value. They count as small, so that they are written in
/// full.
bool IsBelow(int64_t limit, int64_t number) {
    // The comparisons come first because `std::abs(INT64_MIN)` is undefined, and `||` stops before
    // reaching it.
    return number == INT32_MIN || number == INT64_MIN || std::abs(number) < limit;
}

}  // namespace

std::string FormatNumber(int32_t number) { return base::FormatNumber(number, "N0", Here()); }
std::string FormatNumber(int64_t number) { return base::FormatNumber(number, "N0", Here()); }
std::string FormatNumber(float number) { return base::FormatNumber(number, "F", Here()); }
std::string FormatCurrency(int32_t number) { return base::FormatNumber(number, "C", Here()); }

std::string FormatNumberAbbreviated(int64_t number) {
    if (IsBelow(1'000'000, number)) return FormatNumberAbbreviatedThousands(number);
    // Whole division drops the digits before the format can round them: 1,999,999 / 10,000 is 199,
    // which gives 1.99 and not 2.
    const double millions = static_cast<double>(number / 10'000) / 100;
    return base::FormatNumber(millions, "#,0.##", Here()) + "M";
}

std::string FormatNumberAbbreviatedThousands(int64_t number) {
    if (IsBelow(1'000, number)) return FormatNumber(number);
    // Whole division cuts towards zero, so -1500 gives "-1K".
    return base::FormatNumber(number / 1000, "#,0", Here()) + "K";
}

std::string ToUpper(std::string_view text) { return base::ToUpper(text, Here().Locale); }
std::string FormatTitleCase(std::string_view text) { return base::ToTitle(text, Here().Locale); }

std::string_view TrimPrefix(std::string_view text, std::string_view prefix) {
    // The result is a view into `text`, whose characters must outlive it.
    return text.starts_with(prefix) ? text.substr(prefix.size()) : text;
}
std::string_view TrimSuffix(std::string_view text, std::string_view suffix) {
    return text.ends_with(suffix) ? text.substr(0, text.size() - suffix.size()) : text;
}

}  // namespace ui::StringUtils
