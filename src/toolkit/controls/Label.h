#pragma once

#include <memory>
#include <string>

#include "toolkit/core/Element.h"

namespace toolkit {

class ShapedText;
class TextBlock;

/// An element with a text: the base of labels and buttons. The text wraps in the width that the
/// layout gives it, and is as large as it needs where nothing else is said.
class TextElement : public Element {
public:
    TextElement() { MeasuresItself(); }

    const std::string& Text() const { return _text; }
    virtual void SetText(const std::string& text);
    /// Whether `<b>`, `<u>`, `<color=…>`, `<line-height=…>` and `<link=…>` are tags. They are by
    /// default.
    bool IsRichText() const { return _rich; }
    void SetRichText(bool rich);

    void DeclareAttributes(Attributes& attributes) const override;

protected:
    Vector2 Measure(Vector2 available) override;
    float LeastWidth() override;
    void Draw(DrawContext& context) override;
    /// The text as it is laid out now.
    std::shared_ptr<const TextBlock> Block() const;

private:
    const std::shared_ptr<const ShapedText>& Shaped() const;

    std::string _text;
    bool _rich = true;
    mutable std::shared_ptr<const ShapedText> _shaped;
    using Shaping = std::tuple<Atom, FontWeight, FontStyle, TextTransform>;
    mutable Shaping _shapedWith;
};

/// Shows a text. A tap on a link in it sends a `LinkUpEvent`.
class Label : public TextElement {
public:
    Label() = default;
    explicit Label(const std::string& text) { SetText(text); }

    void SetText(const std::string& text) override;

private:
    bool _followsLinks = false;
};

/// What stands where a document names an element that there isn't.
ElementPtr MakePlaceholder(const std::string& what);

}  // namespace toolkit
