/*
 * Turns a text into something that can be measured, drawn and clicked, in two stages. `Shaped`
 * parses and shapes the text and keeps the result until the text or a relevant style property
 * changes. Measuring and `Block` then apply a width to that result. Labels look up the link under
 * a click in the same kind of block that is drawn.
 */
#include "toolkit/controls/Label.h"

#include "toolkit/core/Attributes.h"
#include "toolkit/core/DrawContext.h"
#include "toolkit/look/TextBlock.h"

namespace toolkit {

void TextElement::SetText(const std::string& text) {
    if (text == _text) return;
    _text = text;
    // `Shaped` compares only style properties, so a changed text has to discard the old result
    // here.
    _shaped = nullptr;
    MarkForLayout();
    Repaint();
}

void TextElement::SetRichText(bool rich) {
    if (rich == _rich) return;
    _rich = rich;
    _shaped = nullptr;
    MarkForLayout();
    Repaint();
}

void TextElement::DeclareAttributes(Attributes& attributes) const {
    Element::DeclareAttributes(attributes);
    attributes.Add("text", &TextElement::SetText);
    attributes.Add("enable-rich-text", &TextElement::SetRichText);
}

const std::shared_ptr<const ShapedText>& TextElement::Shaped() const {
    const TextStyle& style = ResolvedStyle();
    // Only a change of these properties causes reshaping. The full style is passed in again for
    // each measurement and block.
    const Shaping wanted{style.FontFamily, style.FontWeight, style.FontStyle, style.TextTransform};
    if (!_shaped || wanted != _shapedWith) {
        // Tags are parsed before the text is converted to upper case, so they are read as written.
        const RichText text = RichText::Parse(_text, _rich);
        const bool upper = style.TextTransform == TextTransform::Uppercase;
        _shaped = std::make_shared<ShapedText>(upper ? text.ToUpper() : text, style);
        _shapedWith = wanted;
    }
    return _shaped;
}

Vector2 TextElement::Measure(Vector2 available) {
    return Shaped()->Measure(available.x, ResolvedStyle());
}

float TextElement::LeastWidth() { return Shaped()->LongestWord(ResolvedStyle()); }

std::shared_ptr<const TextBlock> TextElement::Block() const {
    return std::make_shared<TextBlock>(Shaped(), ContentRect().width, ResolvedStyle());
}

void TextElement::Draw(DrawContext& context) {
    const Resolved& style = ResolvedStyle();
    if (_text.empty()) return;
    context.Text(Block(), ContentRect(), style);
    if (style.OutlineWidth > 0 && style.OutlineColor.a > 0) context.Keep();
}

void Label::SetText(const std::string& text) {
    TextElement::SetText(text);
    // One handler serves all later texts. Adding another would send the event twice for one click.
    if (_followsLinks || text.find("<link") == std::string::npos) return;
    _followsLinks = true;
    On<ClickEvent>([this](ClickEvent& click) {
        // Rich text can be switched off after the handler was added.
        if (!IsRichText()) return;
        const Rect content = ContentRect();
        const auto block = Block();
        const TextSpan* span = block->SpanAt(click.LocalPosition() - content.Position(),
                                             content.Size(), ResolvedStyle().TextAlign);
        if (!span || span->Link.empty()) return;
        LinkUpEvent event;
        event.LinkId = span->Link;
        Send(event);
    }).Keep();
}

ElementPtr MakePlaceholder(const std::string& what) {
    auto placeholder = std::make_shared<Label>();
    // Shows the angle brackets literally instead of reading the name as a tag.
    placeholder->SetRichText(false);
    placeholder->SetText("<" + what + ">");
    placeholder->SetPicking(Picking::Ignore);
    Style& style = placeholder->InlineStyle();
    style.SetColor(Color{1, 0, 0.8f, 1});
    style.SetBorderColor(Color{1, 0, 0.8f, 1});
    style.SetBorderWidth(2);
    return placeholder;
}

}  // namespace toolkit
