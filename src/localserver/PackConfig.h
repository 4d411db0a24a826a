#pragma once

#include <filesystem>
#include <string>

#include "zek/assets/client_strings/common/client_strings.fwd.h"
#include "zek/assets/data/common/chunker.fwd.h"

/// The parts of the packing tool that process the texts and the config data of a content folder. If
/// there is a mistake, they throw a `FormatError` that names its location.
namespace localserver {

/// Reads texts, one per line, as in "ID_YES = Yes". "\n" stands for a line break, and lines that
/// start with "#" are comments.
zek::assets::client_strings::common::StringForLookupBank ReadTexts(const std::string& file);

/// Reads the assets of one system, by type and id:
///
///     {"zek.assets.localization.common.Term": {
///         "days": {"default": {"translated": "{0} days"}}}}
///
/// Fields are named as in the schema; "i_d" is set to the asset's id unless it is given.
/// Fixed-point fields contain ordinary numbers, such as 1.5. A packed message contains its type as
/// a field: {"@type": "zek....", "name": "x"}. Only types that are linked into the program are
/// known.
zek::assets::data::common::Chunk ReadConfig(const std::string& file);

/// Packs each `strings/<language>.txt` into chunks below `out/embedded`, at the paths where the app
/// looks for embedded data, and writes the list of languages to `out/server/languages`. Texts that
/// a language lacks are included in English.
void PackTexts(const std::filesystem::path& content, const std::filesystem::path& out);

/// Packs each `config/<system>.json` into `out/server/config/<system>.chunk`. If
/// `config/texts/<language>.txt` translates some of its texts, as in "Yes = Ja", the translated
/// chunk is written to a subfolder named after the language.
void PackConfig(const std::filesystem::path& content, const std::filesystem::path& out);

}  // namespace localserver
