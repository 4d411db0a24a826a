/*
 * Builds a rich text out of small elements. The parser splits the text into segments, each of them
 * becomes an instance of the document for its kind, and the instances are put into rows. A newline
 * starts a new row, and segments that must not be separated share a nested row.
 */
#include "ui/widgets/texts/RichTextElement.h"

#include "toolkit/controls/Documents.h"
#include "ui/foundation/UserInterface.h"
#include "ui/widgets/texts/RichTextParser.h"
#include "ui/widgets/texts/RichTextSegments.h"

namespace ui {

namespace {

constexpr const char *Plaintext = "plaintext", *LineClass = "rich-text__line",
                     *TogetherClass = "rich-text__together";

const std::map<std::string, std::string> Documents = {{Plaintext, "RichTextPlaintext"},
                                                      {"keyword", "RichTextKeyword"},
                                                      {"tag", "RichTextLattixTag"},
                                                      {"changeIndicator", "RichTextSegmentChange"}};

toolkit::ElementPtr MakeRow(const char* className) {
    const auto row = std::make_shared<toolkit::Element>();
    row->AddClass(className);
    row->SetPicking(toolkit::Picking::Ignore);
    return row;
}

}  // namespace

void RichTextElement::SetRichText(const std::string& richText,
                                  const std::string& plainTextStyleClass) {
    Clear();
    if (richText.empty()) return;
    Add(MakeRow(LineClass));
    for (RichTextTagSegment& segment : RichTextParser::Parse(richText)) {
        const bool isPlain = segment.Kind == SegmentKind::Plaintext;
        // The newline is cut off because the new row below takes its place. "one\n\ntwo" arrives
        // as "one\n", "\n" and "two" and gives three rows, the middle one with an empty label.
        const bool endsLine = isPlain && segment.Text.ends_with('\n');
        if (endsLine) segment.Text.pop_back();
        if (const auto element = MakeSegment(isPlain ? Plaintext : segment.Tag)) {
            // The data has to be set before Append, because a keyword looks up its id when it is
            // attached.
            element->SetSegmentData(segment.Id, segment.Text);
            if (auto* const plain = element->Q<RichTextSegmentPlaintext>()) {
                plain->SetTextClass(plainTextStyleClass);
            }
            Append(element, segment.MayBeginLine);
        }
        if (endsLine) Add(MakeRow(LineClass));
    }
}

std::shared_ptr<IRichTextSegment> RichTextElement::MakeSegment(const std::string& kind) {
    const auto document = Documents.find(kind);
    if (document == Documents.end()) return nullptr;
    // The reference points into the cache, so each layout is kept after its first request. An
    // empty result is requested again next time.
    toolkit::TemplatePtr& layout = _templates[kind];
    if (!layout) layout = UserInterface::Current().Documents().Layout(document->second);
    const auto instance = layout ? layout->Instantiate() : nullptr;
    if (!instance || !instance->ChildCount()) return nullptr;
    return std::dynamic_pointer_cast<IRichTextSegment>(instance->Children().front());
}

void RichTextElement::Append(const toolkit::ElementPtr& segment, bool mayBeginLine) {
    toolkit::Element& line = *Children().back();
    // The first segment of a row is added directly even if it may not begin a line, as there is
    // nothing to tie it to.
    if (mayBeginLine || !line.ChildCount()) return line.Add(segment);
    toolkit::ElementPtr last = line.Children().back();
    // In "([fire](keyword:burn))." the "(" moves into a new nested row and the keyword joins it
    // there. For ")." the last child already is that nested row, so it is only appended.
    if (!last->HasClass(TogetherClass)) {
        const auto together = MakeRow(TogetherClass);
        line.Add(together);
        together->Add(last);
        last = together;
    }
    last->Add(segment);
}

}  // namespace ui
