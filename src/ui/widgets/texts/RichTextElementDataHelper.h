#pragma once

#include <optional>
#include <string>

namespace ui {

struct RichTextElementKeywordData {
    std::string TextColorHEX;  ///< without "#"
    std::string IconClass;     ///< key of the icon; may be empty
    std::string NamePrimary, Description;
};

struct RichTextElementLattixTagsData {
    std::string NamePrimary, Description;
};

/// Look up the tags of rich texts in the tag catalog. They return nothing for unknown tags.
namespace RichTextElementDataHelper {

std::optional<RichTextElementKeywordData> GetKeywordData(const std::string& keywordId);
std::optional<RichTextElementLattixTagsData> GetLattixTagData(const std::string& tagId);

}  // namespace RichTextElementDataHelper

}  // namespace ui
