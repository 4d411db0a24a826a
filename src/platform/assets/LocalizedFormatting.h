#pragma once

#include <memory>
#include <string>

#include "base/CompositeFormat.h"
#include "zek/assets/localization/common/localization.fwd.h"

namespace zek::assets::localization::common {

/// The text for the player, with the formatting's values in the places of its items; unchanged when
/// there are no values. Throws a `FormatError` for an item without a value. `instanceProvider` is
/// asked in place of the process's provider.
std::string Format(const LocalizedString& text, const LocalizedFormatting& formatting,
                   const std::shared_ptr<const base::CustomFormatter>& instanceProvider = nullptr);
std::string Format(const std::string& text, const LocalizedFormatting& formatting,
                   const std::shared_ptr<const base::CustomFormatter>& instanceProvider = nullptr);

/// Texts are borrowed from the formatting.
std::vector<base::FormatArg> AsArgs(const LocalizedFormatting& formatting);

/// What `Format` asks first for the text of an item, in the whole process; none at the start.
std::shared_ptr<const base::CustomFormatter> FormatProvider();
void SetFormatProvider(std::shared_ptr<const base::CustomFormatter> provider);

}  // namespace zek::assets::localization::common
