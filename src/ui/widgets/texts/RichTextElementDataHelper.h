#pragma once

#include <optional>
#include <string>

namespace ui {

struct RichTextElementKeywordData {
    std::string TextColorHEX;  ///< without "#"
    std::string IconClass;     ///< the icon's picture; may be empty
    std::string NamePrimary, Description;
};

struct RichTextElementLattixTagsData {
    std::string NamePrimary, Description;
};

/// What the catalog of tags says of a rich text's tags; none where it doesn't know them.
namespace RichTextElementDataHelper {

std::optional<RichTextElementKeywordData> GetKeywordData(const std::string& keywordId);
std::optional<RichTextElementLattixTagsData> GetLattixTagData(const std::string& tagId);

}  // namespace RichTextElementDataHelper

}  // namespace ui
