#pragma once

#include <map>

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

class IRichTextSegment;

/// Shows a short text. Its tags consist of a kind and an id, and have a look of their own:
///
///     Sets the enemy on [fire](keyword:burn) for 5 s.
///
/// The kinds are "keyword", "tag" and "changeIndicator". Tags of other kinds aren't shown. The
/// style tags of labels are supported too.
class RichTextElement final : public VisualElementWithSubscriptions {
public:
    /// Replaces the previous text. Text without a tag gets the style class.
    void SetRichText(const std::string& richText, const std::string& plainTextStyleClass = {});

private:
    std::shared_ptr<IRichTextSegment> MakeSegment(const std::string& kind);
    void Append(const toolkit::ElementPtr& segment, bool mayBeginLine);

    std::map<std::string, toolkit::TemplatePtr> _templates;  // by kind
};

}  // namespace ui
