#pragma once

#include <filesystem>
#include <string>

#include "zek/assets/client_strings/common/client_strings.fwd.h"
#include "zek/assets/data/common/chunker.fwd.h"

/// What the packing tool does to the texts and the config data of a content folder. All of these
/// name the place of a mistake in the `FormatError` that they throw.
namespace localserver {

/// One text a line, "ID_YES = Yes"; "\n" begins a new line in it, and lines with "#" are comments.
zek::assets::client_strings::common::StringForLookupBank ReadTexts(const std::string& file);

/// The assets of one system, by type and id:
///
///     {"zek.assets.localization.common.Term": {
///         "days": {"default": {"translated": "{0} days"}}}}
///
/// Fields have their names of the schema; "i_d" is the asset's id unless it is given. Where a
/// packed message is expected, "@type" stands among its fields: {"@type": "zek....", "name": "x"}.
/// Only types that are linked into the program are known.
zek::assets::data::common::Chunk ReadConfig(const std::string& file);

/// Makes chunks of `strings/<language>.txt`, below `out/embedded` and under the paths at which the
/// app looks for what is packed into it, and `out/server/languages`, a list of them. What a
/// language lacks is there in English.
void PackTexts(const std::filesystem::path& content, const std::filesystem::path& out);

/// Makes `out/server/config/<system>.chunk` of each `config/<system>.json`, and of those for which
/// `config/texts/<language>.txt` has texts, "Yes = Ja", another one in a folder named after the
/// language.
void PackConfig(const std::filesystem::path& content, const std::filesystem::path& out);

}  // namespace localserver
