/*
 * Reads XML documents into templates and builds element trees from them. Documents finds files by
 * key through its reader function and caches the results. MarkupReader turns the text into nodes,
 * and asks Documents again for the style sheets and documents that it includes.
 * Template::Instantiate then makes new elements from the nodes as often as needed, with the
 * registry supplying an element or binding for each tag. Errors in a document are logged with its
 * name and line, and the rest is still read and built.
 */
#include "toolkit/controls/Documents.h"

#include <algorithm>
#include <cassert>
#include <pugixml.hpp>

#include "base/Files.h"
#include "engine/device/Log.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"

namespace toolkit {

namespace {

// Documents may come from the server. Their nesting is limited, because they are read and built
// recursively.
constexpr size_t MaxIncludes = 16;
constexpr int MaxDepth = 100;

}  // namespace

void ElementRegistry::Add(Atom tag, std::function<ElementPtr()> make) {
    // A tag that is added twice keeps its first function. Where assertions are compiled out,
    // nothing reports the second one.
    [[maybe_unused]] const bool isNew = _elements.emplace(tag, std::move(make)).second;
    assert(isNew);
}

// Returns null for an unknown tag, which Template::Make replaces with a placeholder.
ElementPtr ElementRegistry::Make(Atom tag) const {
    const auto found = _elements.find(tag);
    return found == _elements.end() ? nullptr : found->second();
}

BindingPtr ElementRegistry::MakeBinding(Atom tag) const {
    const auto found = _bindings.find(tag);
    return found == _bindings.end() ? nullptr : found->second();
}

std::vector<Atom> ElementRegistry::Tags() const {
    std::vector<Atom> tags;
    for (const auto& [tag, make] : _elements) tags.push_back(tag);
    std::sort(tags.begin(), tags.end(), [](Atom a, Atom b) { return a.Text() < b.Text(); });
    return tags;
}

/// Converts a document's XML to a template.
class MarkupReader {
public:
    // Keeps references to all three arguments, so it must not outlive the call to Documents::Parse
    // that creates it.
    MarkupReader(Documents& documents, Template& into, const std::string& text)
        : _documents(documents), _into(into), _text(text) {}

    void Run() {
        pugi::xml_document xml;
        const pugi::xml_parse_result result = xml.load_buffer(_text.data(), _text.size());
        if (!result) {
            Complain(result.offset, result.description());
            // Leaves one node in place of the content, so that an instance shows a placeholder
            // instead of nothing, as long as no element is registered under this tag.
            _into._roots.push_back({"unreadable", LineOf(result.offset), {}, {}, nullptr});
            return;
        }
        const pugi::xml_node root = xml.document_element();
        if (root.name() != std::string_view("ui:Document")) {
            Complain(root.offset_debug(), "the outermost element must be \"ui:Document\"");
        }
        // Children are handled in their order, so a "ui:Template" has to come before the instances
        // that name it. Text and comments are skipped.
        for (const pugi::xml_node node : root.children()) {
            if (node.type() != pugi::node_element) continue;
            const std::string_view name = node.name();
            const std::string source = node.attribute("src").value();
            if (name == "ui:Style") {
                const StyleSheetPtr sheet = _documents.Sheet(source);
                if (sheet) {
                    _into._sheets.push_back(sheet);
                } else {
                    Complain(node.offset_debug(), "there is no style sheet \"" + source + "\"");
                }
            } else if (name == "ui:Template") {
                const TemplatePtr included = _documents.Layout(source);
                if (!included) {
                    Complain(node.offset_debug(), "there is no document \"" + source + "\"");
                }
                // Stored even if it is null. An instance that names it then finds an entry, and
                // the missing document isn't reported a second time as a missing name.
                _into._templates[node.attribute("name").value()] = included;
            } else {
                _into._roots.push_back(Read(node, 1));
            }
        }
    }

private:
    Template::Node Read(const pugi::xml_node& xml, int depth) {
        Template::Node node;
        node.Tag = xml.name();
        node.Line = LineOf(xml.offset_debug());
        for (const pugi::xml_attribute attribute : xml.attributes()) {
            // Only an instance gives this attribute a special meaning. On other elements it is
            // kept like the rest and reaches the element's class.
            if (attribute.name() == std::string_view("template") && node.Tag == "ui:Instance") {
                const auto found = _into._templates.find(attribute.value());
                if (found != _into._templates.end()) {
                    node.Instance = found->second;
                } else {
                    Complain(xml.offset_debug(), "no \"ui:Template\" is named \"" +
                                                     std::string(attribute.value()) + "\"");
                }
                continue;
            }
            node.Attributes.emplace_back(attribute.name(), attribute.value());
        }
        for (const pugi::xml_node child : xml.children()) {
            if (child.type() != pugi::node_element) continue;
            // The elements right below "ui:Document" have depth 1. Those at depth 100 are kept,
            // but their child elements are dropped with a single warning.
            if (depth == MaxDepth) {
                Complain(child.offset_debug(), "nested too deeply");
                break;
            }
            node.Children.push_back(Read(child, depth + 1));
        }
        return node;
    }

    int LineOf(ptrdiff_t offset) const {
        const auto end = _text.begin() + std::clamp<ptrdiff_t>(offset, 0, _text.size());
        return 1 + static_cast<int>(std::count(_text.begin(), end, '\n'));
    }
    void Complain(ptrdiff_t offset, const std::string& what) const {
        engine::Log::Warning(_into._document + ":" + std::to_string(LineOf(offset)) + ": " + what);
    }

    Documents& _documents;
    Template& _into;
    const std::string& _text;
};

TemplatePtr Documents::Parse(const std::string& text, const std::string& document) {
    auto result = std::make_shared<Template>();
    // The template keeps a plain pointer, so the registry has to live as long as templates are
    // instantiated. The name has to be set before Run, whose warnings contain it.
    result->_registry = &_registry;
    result->_document = document;
    MarkupReader(*this, *result, text).Run();
    return result;
}

TemplatePtr Documents::Layout(const std::string& key) {
    // The cache doesn't keep templates alive. A document is read again once nobody holds its
    // template any more.
    if (TemplatePtr known = _layouts[key].lock()) return known;
    // _reading holds the keys of the documents being read at the moment, from the outermost to the
    // innermost. If a includes b and b includes a, it is {a, b} when a is asked for again. The
    // cache can't catch this, because a is stored only after it was parsed.
    if (std::find(_reading.begin(), _reading.end(), key) != _reading.end()) {
        engine::Log::Warning(key + ".xml includes itself");
        return nullptr;
    }
    if (_reading.size() == MaxIncludes) {
        engine::Log::Warning(_reading.front() + ".xml nests too many documents");
        return nullptr;
    }
    const auto text = _read(key + ".xml");
    if (!text) return nullptr;
    _reading.push_back(key);
    // Removes the key however the function is left, even by an exception. A key left behind would
    // make the document seem to include itself from then on.
    struct Done {
        std::vector<std::string>& reading;
        ~Done() { reading.pop_back(); }
    } done{_reading};
    TemplatePtr result = Parse(*text, key + ".xml");
    _layouts[key] = result;
    return result;
}

// Lists the folder once but reads a file's content at each request. Changed files are noticed that
// way, new ones are not.
Documents::Reader Documents::ReadFolder(const std::string& folder) {
    std::unordered_map<std::string, std::filesystem::path> paths;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        const auto kind = entry.path().extension();
        if (kind != ".xml" && kind != ".css") continue;
        const std::string name = entry.path().filename();
        // Documents are found by file name without their folder, so names must be unique in the
        // whole tree. Of two equal names the one found first is used.
        if (!paths.emplace(name, entry.path()).second)
            engine::Log::Warning("duplicate file name " + name);
    }
    return [paths = std::move(paths)](const std::string& file) -> std::optional<std::string> {
        const auto path = paths.find(file);
        return path == paths.end() ? std::nullopt : std::optional(base::ReadFile(path->second));
    };
}

StyleSheetPtr Documents::Sheet(const std::string& key) {
    if (StyleSheetPtr known = _sheets[key].lock()) return known;
    const auto text = _read(key + ".css");
    if (!text) return nullptr;
    // The tokens are read with the first sheet that is found and then used for all later ones. A
    // missing "tokens.css" counts as an empty one.
    if (!_tokens) {
        const auto tokens = _read("tokens.css");
        _tokens = StyleSheet::Parse(tokens.value_or(""), "tokens.css")->Tokens();
    }
    StyleSheetPtr result = StyleSheet::Parse(*text, key + ".css", *_tokens);
    _sheets[key] = result;
    return result;
}

void Template::Complain(const Node& node, const std::string& what) const {
    engine::Log::Warning(_document + ":" + std::to_string(node.Line) + ": " + what);
}

std::shared_ptr<TemplateInstance> Template::Instantiate() const {
    auto instance = std::make_shared<TemplateInstance>();
    for (const StyleSheetPtr& sheet : _sheets) instance->AddStyleSheet(sheet);
    for (const Node& root : _roots) instance->Add(Make(root));
    return instance;
}

ElementPtr Template::Make(const Node& node) const {
    // An included document is instantiated in turn, so this recursion runs through all the
    // documents nested in each other.
    ElementPtr element = node.Instance ? node.Instance->Instantiate() : _registry->Make(node.Tag);
    if (!element) {
        Complain(node, "unknown element \"" + node.Tag.Text() + "\"");
        element = MakePlaceholder(node.Tag.Text());
    }
    // Has to come before the children are added, because SetAttributes counts the children of an
    // instance to find the single root of its document.
    SetAttributes(*element, node, node.Attributes);
    for (const Node& child : node.Children) {
        // A binding is written as a child but doesn't become one. It is attached to the element
        // around it.
        if (_registry->IsBinding(child.Tag)) {
            Bind(*element, child);
        } else {
            element->Add(Make(child));
        }
    }
    return element;
}

void Template::SetAttributes(Element& element, const Node& node, const NamedTexts& texts) const {
    // In the order of the class, so that the base classes' attributes are set first.
    const Attributes& attributes = Attributes::Of(element);
    // The outer loop runs over the class's attributes, so the order in the document doesn't
    // matter. A value that can't be set as text is tried as the name of an included template
    // before it is reported.
    for (const Attributes::Attribute& attribute : attributes.All()) {
        for (const auto& [name, value] : texts) {
            if (name != attribute.Name || attribute.Set(element, value)) continue;
            const auto document = _templates.find(value);
            if (document != _templates.end() && attribute.Set(element, document->second)) continue;
            Complain(node, "\"" + value + "\" isn't a valid value for \"" + name.Text() + "\"");
        }
    }
    NamedTexts others;
    for (const auto& text : texts) {
        if (!attributes.Find(text.first.Text())) others.push_back(text);
    }
    if (others.empty()) return;
    // Passes attributes that the instance doesn't know on to its document's root, if there is
    // exactly one. With a button as the root, a "text" on the instance becomes the button's text.
    // If that root is an instance itself, they are passed on again.
    if (dynamic_cast<const TemplateInstance*>(&element) && element.ChildCount() == 1) {
        return SetAttributes(*element.Children().front(), node, others);
    }
    for (const auto& [name, value] : others) {
        Complain(node, TypeOf(element).Text() + " has no attribute \"" + name.Text() + "\"");
    }
}

void Template::Bind(Element& element, const Node& node) const {
    // Isn't checked for null, so the caller has to make sure with IsBinding that the tag belongs
    // to a binding.
    const BindingPtr binding = _registry->MakeBinding(node.Tag);
    std::string property;
    for (const auto& [name, value] : node.Attributes) {
        if (name == "property") {
            property = value;
        } else if (name == "path" || name == "data-source-path") {
            binding->SourcePath = value;
        } else if (!binding->SetAttribute(name.Text(), value)) {
            Complain(node, node.Tag.Text() + " can't take \"" + value + "\" as its \"" +
                               name.Text() + "\"");
        }
    }
    // Attached only after the loop, when the property's name and the binding's attributes are
    // known in whatever order they were written.
    element.SetBinding(property, binding);
}

}  // namespace toolkit
