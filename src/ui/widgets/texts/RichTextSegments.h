#pragma once

#include "ui/widgets/texts/Explanation.h"

namespace ui {

/// One word of a rich text, or one "[text](tag:id)". Its document, one for each class, has the text
/// in a part named "label".
class IRichTextSegment : public VisualElementWithSubscriptions {
public:
    virtual void SetSegmentData(const std::string& id, const std::string& localizedText);
};

class RichTextSegmentPlaintext final : public IRichTextSegment {
public:
    void SetTextClass(const std::string& textClass);
};

/// Looks as the catalog of tags says, and explains itself by a tooltip. Its other parts are "icon"
/// and "rich-text-keyword__underline".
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

/// A word of the simulation's.
class RichTextSegmentLattixTag final : public IRichTextSegment {};

/// Says that something changes, and how: "oversurge" or "upgrade". Its other part is "icon".
class RichTextSegmentChange final : public IRichTextSegment {
public:
    void SetSegmentData(const std::string& id, const std::string& localizedText) override;
};

}  // namespace ui
