#pragma once

#include <memory>
#include <string>

#include "base/CompositeFormat.h"
#include "zek/assets/localization/common/localization.fwd.h"

namespace zek::assets::localization::common {

/// Returns the text for the player, with its items replaced by the values in `formatting`. Without
/// values, the text is returned unchanged. Throws a `FormatError` for an item without a value. If
/// `instanceProvider` is given, it is used instead of the process-wide provider.
std::string Format(const LocalizedString& text, const LocalizedFormatting& formatting,
                   const std::shared_ptr<const base::CustomFormatter>& instanceProvider = nullptr);
std::string Format(const std::string& text, const LocalizedFormatting& formatting,
                   const std::shared_ptr<const base::CustomFormatter>& instanceProvider = nullptr);

/// The returned arguments refer to strings owned by `formatting`.
std::vector<base::FormatArg> AsArgs(const LocalizedFormatting& formatting);

/// The process-wide provider, which `Format` asks first for the text of an item. Null at startup.
std::shared_ptr<const base::CustomFormatter> FormatProvider();
void SetFormatProvider(std::shared_ptr<const base::CustomFormatter> provider);

}  // namespace zek::assets::localization::common
