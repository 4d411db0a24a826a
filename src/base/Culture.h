#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace base {

/// The number and date formats of a language and region.
struct Culture {
    std::string Locale = "en";  ///< the locale for the names of months and of AM and PM
    std::string DecimalSeparator = ".";
    std::string GroupSeparator = ",";
    std::string NegativeSign = "-";
    std::string PercentSuffix = "%";
    std::string CurrencyPrefix = "¤";
    std::string CurrencySuffix;
    int CurrencyDecimals = 2;
    int NumberDecimals = 2;
    int FirstGroup = 3;  ///< digits in the group next to the decimal separator; 0 disables grouping
    int OtherGroups = 3;  ///< digits in each further group

    /// The same on every device. For data that leaves the device or is read by programs.
    static const Culture& Invariant();

    /// Returns the culture of a language tag such as "de-CH".
    static Culture Of(const std::string& languageTag);

    /// Returns the culture selected in the device's settings.
    static const Culture& Device();
};

/// Sorts texts alphabetically according to the culture's rules: "a", "B", "ç", "d".
void SortTexts(std::vector<std::string>& texts, const Culture& culture = Culture::Device());

}  // namespace base
