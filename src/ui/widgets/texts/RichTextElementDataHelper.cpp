/*
 * Reads the display data of keywords and tags from the catalog of the game UI manager. Each call
 * looks the entry up again and returns copies of its texts, so a result doesn't follow later
 * changes of the catalog.
 */
#include "ui/widgets/texts/RichTextElementDataHelper.h"

#include "platform/catalogs/TagsManager.h"
#include "ui/core/store/GameUIManager.h"

namespace ui::RichTextElementDataHelper {

std::optional<RichTextElementKeywordData> GetKeywordData(const std::string& keywordId) {
    const auto* const tags = GameUIManager::ManagerOfType<platform::TagsManager>();
    // A missing manager is treated like an unknown keyword.
    const auto keyword = tags ? tags->KeywordMap().Find(keywordId) : nullptr;
    if (!keyword) return std::nullopt;
    const auto& shown = keyword->presentable();
    return RichTextElementKeywordData{keyword->text_class(), shown.icon(), Name(shown),
                                      Description(shown)};
}

std::optional<RichTextElementLattixTagsData> GetLattixTagData(const std::string& tagId) {
    const auto* const tags = GameUIManager::ManagerOfType<platform::TagsManager>();
    const auto tag = tags ? tags->TagMap().Find(tagId) : nullptr;
    if (!tag) return std::nullopt;
    // Only the name is filled in; the description stays empty.
    return RichTextElementLattixTagsData{.NamePrimary = tag->Name()};
}

}  // namespace ui::RichTextElementDataHelper
