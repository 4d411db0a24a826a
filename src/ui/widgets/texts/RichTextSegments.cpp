/*
 * Fills the parts of single rich text segments. Each kind writes its text into a label; a keyword
 * also takes its color, icon and explanation from the catalog, and a change derives style classes
 * from its id. A keyword does its lookup when it is attached, so its id has to be set before that.
 */
#include "ui/widgets/texts/RichTextSegments.h"

#include "engine/device/Log.h"
#include "toolkit/controls/Label.h"
#include "toolkit/look/ReadText.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/texts/RichTextElementDataHelper.h"

namespace ui {

namespace {
constexpr const char* DefaultColorClass = "rich-text--default-color";
}

void IRichTextSegment::SetSegmentData(const std::string&, const std::string& localizedText) {
    WriteText(*this, "label", localizedText);
}

void RichTextSegmentPlaintext::SetTextClass(const std::string& textClass) {
    auto* const label = Q<toolkit::Label>("label");
    if (label && !textClass.empty()) label->AddClass(textClass);
}

void RichTextSegmentKeyword::SetSegmentData(const std::string& id,
                                            const std::string& localizedText) {
    _id = id;
    IRichTextSegment::SetSegmentData(id, localizedText);
}

void RichTextSegmentKeyword::OnAttach() {
    if (_id.empty()) return;
    auto* const icon = Q<TrovImage>("icon");
    // Hidden until the catalog supplies an icon, so an unknown keyword, or one without an icon,
    // shows its text alone.
    if (icon) icon->AddClass("hidden");
    const auto keyword = RichTextElementDataHelper::GetKeywordData(_id);
    // The text was written earlier and stays visible, in its default look and without an
    // explanation.
    if (!keyword) {
        return engine::Log::Error("[RichTextSegmentKeyword] no data found for keyword '" + _id +
                                  "'");
    }
    if (icon && !keyword->IconClass.empty()) {
        icon->SetImage(keyword->IconClass);
        icon->RemoveClass("hidden");
    }
    SetColor(keyword->TextColorHEX);
    _explanation.Set("keyword_" + _id, keyword->NamePrimary, keyword->Description, UIPosition::Top);
}

void RichTextSegmentKeyword::SetColor(const std::string& hex) {
    toolkit::Color color;
    // A color that can't be parsed leaves the default color class in place. The catalog stores its
    // colors without the "#" that is added here.
    if (!toolkit::ParseColor("#" + hex, color)) return;
    RemoveClass(DefaultColorClass);
    if (auto* const icon = Q("icon")) icon->InlineStyle().SetBackgroundTint(color);
    if (auto* const label = Q("label")) label->InlineStyle().SetColor(color);
    if (auto* const line = Q("rich-text-keyword__underline")) {
        line->InlineStyle().SetBackgroundColor(color);
    }
}

void RichTextSegmentChange::SetSegmentData(const std::string& id,
                                           const std::string& localizedText) {
    IRichTextSegment::SetSegmentData(id, localizedText);
    // Other ids show just their text. The id "upgrade" gives the icon and the label the class
    // "upgrade-color", and the icon "upgrade-icon" as well.
    if (id != "oversurge" && id != "upgrade") return;
    for (const char* part : {"icon", "label"}) {
        if (auto* const element = Q(part)) element->AddClass(id + "-color");
    }
    if (auto* const icon = Q("icon")) icon->AddClass(id + "-icon");
}

}  // namespace ui
