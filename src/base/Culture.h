#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace base {

/// How a language and region write numbers and dates.
struct Culture {
    std::string Locale = "en";  ///< whose names of months and halves of the day
    std::string DecimalSeparator = ".";
    std::string GroupSeparator = ",";
    std::string NegativeSign = "-";
    std::string PercentSuffix = "%";
    std::string CurrencyPrefix = "¤";
    std::string CurrencySuffix;
    int CurrencyDecimals = 2;
    int NumberDecimals = 2;
    int FirstGroup = 3;   ///< digits in the group next to the decimal separator; 0 for no groups
    int OtherGroups = 3;  ///< digits in each further group

    /// The same everywhere: for all that leaves the device or is read by a program.
    static const Culture& Invariant();

    /// The culture of a language tag such as "de-CH".
    static Culture Of(const std::string& languageTag);

    /// The culture that the device is set to.
    static const Culture& Device();
};

/// Into the order that readers in the culture expect: "a", "B", "ç", "d".
void SortTexts(std::vector<std::string>& texts, const Culture& culture = Culture::Device());

}  // namespace base
