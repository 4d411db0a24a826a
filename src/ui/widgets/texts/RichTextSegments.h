#pragma once

#include "ui/widgets/texts/Explanation.h"

namespace ui {

/// One word or one "[text](tag:id)" of a rich text. Each class has its own document, which shows
/// the text in its part "label".
class IRichTextSegment : public VisualElementWithSubscriptions {
public:
    virtual void SetSegmentData(const std::string& id, const std::string& localizedText);
};

class RichTextSegmentPlaintext final : public IRichTextSegment {
public:
    void SetTextClass(const std::string& textClass);
};

/// A keyword. Its look and the tooltip that explains it come from the tag catalog. Its other parts
/// are "icon" and "rich-text-keyword__underline".
class RichTextSegmentKeyword final : public IRichTextSegment {
public:
    void SetSegmentData(const std::string& id, const std::string& localizedText) override;

protected:
    void OnAttach() override;

private:
    void SetColor(const std::string& hex);

    std::string _id;
    Explanation _explanation{*this, false};
};

/// A tag of the fight simulation, such as "melee".
class RichTextSegmentLattixTag final : public IRichTextSegment {};

/// Marks a change; the id says which one: "oversurge" or "upgrade". Its other part is "icon".
class RichTextSegmentChange final : public IRichTextSegment {
public:
    void SetSegmentData(const std::string& id, const std::string& localizedText) override;
};

}  // namespace ui
