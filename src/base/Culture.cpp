/*
 * Fills `Culture` from ICU's number formats and sorts texts with ICU's collation rules. `Of` turns
 * a language tag into an ICU locale, opens three formats for it and copies their symbols, affixes
 * and group sizes. `Device` passes the system's language through `Of` once and keeps the result.
 * ICU reports errors as status codes: a text that can't be read becomes empty, and a format that
 * can't be opened leaves the default culture.
 */
#include "base/Culture.h"

#include <unicode/ucol.h>
#include <unicode/uloc.h>
#include <unicode/unum.h>
#include <unicode/ustring.h>

#include <algorithm>
#include <memory>
#include <string>

namespace base {

namespace {

std::string ToUtf8(const UChar* text, int32_t length) {
    // Callers pass at most 32 UTF-16 units, each of which takes up to 3 bytes in UTF-8, so 96
    // bytes are enough.
    char utf8[128];
    int32_t written = 0;
    UErrorCode status = U_ZERO_ERROR;
    u_strToUTF8(utf8, sizeof utf8, &written, text, length, &status);
    return U_SUCCESS(status) ? std::string(utf8, written) : std::string();
}

// Owns one ICU number format. It can't be copied, since two owners would close the same format.
// Test it with `operator bool` before reading from it, as opening may fail.
class Numbers {
public:
    Numbers(UNumberFormatStyle style, const char* locale) {
        UErrorCode status = U_ZERO_ERROR;
        _format = unum_open(style, nullptr, 0, locale, nullptr, &status);
    }
    ~Numbers() { unum_close(_format); }
    Numbers(const Numbers&) = delete;
    Numbers& operator=(const Numbers&) = delete;

    std::string Symbol(UNumberFormatSymbol symbol) const {
        UChar text[32];
        UErrorCode status = U_ZERO_ERROR;
        const int32_t length = unum_getSymbol(_format, symbol, text, 32, &status);
        return U_SUCCESS(status) ? ToUtf8(text, length) : std::string();
    }

    std::string Affix(UNumberFormatTextAttribute which) const {
        UChar text[32];
        UErrorCode status = U_ZERO_ERROR;
        const int32_t length = unum_getTextAttribute(_format, which, text, 32, &status);
        return U_SUCCESS(status) ? ToUtf8(text, length) : std::string();
    }

    int Attribute(UNumberFormatAttribute which) const { return unum_getAttribute(_format, which); }

    explicit operator bool() const { return _format != nullptr; }

private:
    UNumberFormat* _format;
};

}  // namespace

const Culture& Culture::Invariant() {
    static const Culture culture;
    return culture;
}

Culture Culture::Of(const std::string& languageTag) {
    char locale[ULOC_FULLNAME_CAPACITY] = "";
    UErrorCode status = U_ZERO_ERROR;
    uloc_forLanguageTag(languageTag.c_str(), locale, sizeof locale, nullptr, &status);
    const Numbers plain(UNUM_DECIMAL, locale);
    const Numbers percent(UNUM_PERCENT, locale);
    const Numbers currency(UNUM_CURRENCY, locale);
    Culture culture;
    // Nothing has been copied yet, so the caller gets the complete defaults, not a mixture.
    if (!plain || !percent || !currency) return culture;

    culture.Locale = locale;
    culture.DecimalSeparator = plain.Symbol(UNUM_DECIMAL_SEPARATOR_SYMBOL);
    culture.GroupSeparator = plain.Symbol(UNUM_GROUPING_SEPARATOR_SYMBOL);
    culture.NegativeSign = plain.Symbol(UNUM_MINUS_SIGN_SYMBOL);
    // The suffix is read instead of the percent symbol because it includes the space that some
    // languages put before the sign.
    culture.PercentSuffix = percent.Affix(UNUM_POSITIVE_SUFFIX);
    culture.CurrencyPrefix = currency.Affix(UNUM_POSITIVE_PREFIX);
    culture.CurrencySuffix = currency.Affix(UNUM_POSITIVE_SUFFIX);
    culture.CurrencyDecimals = currency.Attribute(UNUM_MIN_FRACTION_DIGITS);
    culture.FirstGroup =
        plain.Attribute(UNUM_GROUPING_USED) ? plain.Attribute(UNUM_GROUPING_SIZE) : 0;
    const int others = plain.Attribute(UNUM_SECONDARY_GROUPING_SIZE);
    // Without a secondary size the first one repeats. "en-IN" has 3 and 2, which gives 12,34,567,
    // whereas "en-US" gives 1,234,567.
    culture.OtherGroups = others > 0 ? others : culture.FirstGroup;
    return culture;
}

const Culture& Culture::Device() {
    // Evaluated at the first call only, so a later change of the device's language has no effect
    // while the program runs.
    static const Culture culture = [] {
        const std::string locale = uloc_getDefault();
        if (locale.ends_with("POSIX")) return Of("en-US");  // no language is set
        char tag[ULOC_FULLNAME_CAPACITY] = "";
        UErrorCode status = U_ZERO_ERROR;
        // ICU names locales like "de_CH", while `Of` expects a tag like "de-CH".
        uloc_toLanguageTag(locale.c_str(), tag, sizeof tag, false, &status);
        return Of(tag);
    }();
    return culture;
}

void SortTexts(std::vector<std::string>& texts, const Culture& culture) {
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<UCollator, decltype(&ucol_close)> collator(
        ucol_open(culture.Locale.c_str(), &status), &ucol_close);
    std::ranges::sort(texts, [&](const std::string& a, const std::string& b) {
        UErrorCode failure = U_ZERO_ERROR;
        const auto order =
            ucol_strcollUTF8(collator.get(), a.data(), static_cast<int32_t>(a.size()), b.data(),
                             static_cast<int32_t>(b.size()), &failure);
        // Different strings can be equal to the collator, such as "é" as one character or as "e"
        // with a combining accent. Comparing their bytes then keeps the order definite.
        return order != UCOL_EQUAL ? order == UCOL_LESS : a < b;
    });
}

}  // namespace base
