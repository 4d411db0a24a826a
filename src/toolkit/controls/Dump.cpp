/*
 * Walks an element tree from the top down and writes one line for each displayed element, indented
 * by two spaces per level, with `Dump` and `DumpContent` differing only in whether positions and
 * sizes are written.
 */
#include "toolkit/controls/Dump.h"

#include "toolkit/controls/Label.h"

namespace toolkit {

namespace {

void Write(const Element& e, bool places, int depth, std::string& into) {
    // Returning here also leaves out everything below the element, whatever its own style.
    if (e.ResolvedStyle().Display == Display::None) return;
    into.append(depth * 2, ' ').append(TypeOf(e).Text());
    if (!e.Name().empty()) into.append(" #").append(e.Name());
    for (const Atom name : e.Classes()) into.append(" .").append(name.Text());
    if (places) {
        char text[80];
        const Rect& r = e.Layout();
        // Numbers are rounded to four significant digits: 33.3333 becomes 33.33.
        std::snprintf(text, sizeof text, " %.4g,%.4g %.4gx%.4g", r.x, r.y, r.width, r.height);
        into += text;
    }
    if (const auto* text = dynamic_cast<const TextElement*>(&e); text && !text->Text().empty()) {
        into.append(" \"").append(text->Text()).append("\"");
    }
    into += '\n';
    for (const ElementPtr& part : e.Parts()) Write(*part, places, depth + 1, into);
}

}  // namespace

std::string Dump(const Element& element) {
    std::string text;
    Write(element, true, 0, text);
    return text;
}

std::string DumpContent(const Element& element) {
    std::string text;
    Write(element, false, 0, text);
    return text;
}

}  // namespace toolkit
