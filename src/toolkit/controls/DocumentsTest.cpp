/*
 * Feeds small markup documents through parsing, instantiation, binding and layout, and compares
 * the resulting elements and logged errors with expected text. The fixture serves files from a map
 * in memory and collects log messages in `faults`, so a test can check both results of one `Show`
 * call. `faults` accumulates within a test, so an expected error has to be cleared before the next
 * check.
 */
#include "toolkit/controls/Documents.h"

#include <gtest/gtest.h>

#include "engine/device/Log.h"
#include "toolkit/controls/Dump.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"
#include "toolkit/core/Panel.h"

using namespace toolkit;

namespace {

enum class Mode { Calm, Wild };
ENUM_NAMES(Mode, Calm, Wild)

/// Records the values of its attributes as classes.
class Gadget : public Element {
public:
    void SetSpeed(float speed) { UserNote("speed " + std::to_string(int(speed))); }
    void SetMode(Mode mode) { UserNote(mode == Mode::Wild ? "wild" : "calm"); }
    // The sum shows that both coordinates were parsed: '4, 5' gives "at 9".
    void SetPoint(Vector2 point) { UserNote("at " + std::to_string(int(point.x + point.y))); }
    void DeclareAttributes(Attributes& attributes) const override {
        Element::DeclareAttributes(attributes);
        attributes.Add("speed", &Gadget::SetSpeed);
        attributes.Add("mode", &Gadget::SetMode);
        attributes.Add("point", &Gadget::SetPoint);
    }

private:
    void UserNote(const std::string& what) { AddClass(what); }
};

struct Hero : DataSource {
    std::string name = "Ann";
    std::shared_ptr<Hero> rival;
    int64_t version = 0;
    // Bindings use this number to notice changes, so a test must raise `version` after it modifies
    // the hero.
    int64_t GetViewHashCode() const override { return version; }
    Value GetProperty(std::string_view property) const override {
        if (property == "Name") return name;
        if (property == "Rival") return std::static_pointer_cast<DataSource>(rival);
        if (property == "Known") return !name.empty();
        return {};
    }
};

class DocumentsTest : public testing::Test {
protected:
    DocumentsTest() {
        documents.Registry().Add<Gadget>();
        listening = engine::Log::Listen([this](const engine::Log::Message& message) {
            faults += (faults.empty() ? "" : "; ") + message.Text;
        });
    }

    std::string Show(const std::string& content) {
        const auto instance =
            documents.Parse("<ui:Document>\n" + content + "</ui:Document>", "test.xml")
                ->Instantiate();
        instance->SetDataSource(hero);
        panel.Root().Clear();
        panel.Root().Add(instance);
        panel.Tick(0);
        return DumpContent(*instance);
    }

    std::unordered_map<std::string, std::string> files{
        {"Icon.xml", "<ui:Document><ui:Style src='icon'/><ui:Element name='icon'/></ui:Document>"},
        {"icon.css", "#icon { width: 7px }"},
        {"Engine.xml", "<ui:Document><Gadget speed='1'/></ui:Document>"},
        {"Loop.xml", "<ui:Document><ui:Template name='Loop' src='Loop'/></ui:Document>"}};
    // Looks the file up when called, so a test can still add files, as the one with the Chain
    // documents does.
    Documents documents{[this](const std::string& file) -> std::optional<std::string> {
        const auto found = files.find(file);
        return found == files.end() ? std::nullopt : std::optional(found->second);
    }};
    std::shared_ptr<Hero> hero = std::make_shared<Hero>();
    Panel panel{{100, 100}};
    std::string faults;
    // Declared after `faults`, and so destroyed before it, because the callback writes to
    // `faults`.
    base::Subscription listening;
};

}  // namespace

TEST_F(DocumentsTest, CreatesTheElementTree) {
    // The name and class of an instance stay on the instance, while mode is passed on to the
    // Gadget in Engine.xml, which has already set its own speed. In the last case the hero has no
    // rival, so the label keeps "x".
    const std::pair<std::string, std::string> cases[] = {
        {"<Gadget mode='Wild' name='g' speed='3' point='4, 5' class='a b'/>",
         "  Gadget #g .a .b .speed 3 .wild .at 9\n"},
        {"<ui:Template name='I' src='Icon'/><ui:Instance template='I' name='one' class='c'/>",
         "  ui:TemplateInstance #one .c\n    ui:Element #icon\n"},
        {"<ui:Template name='E' src='Engine'/><ui:Instance template='E' class='c' mode='Wild'/>",
         "  ui:TemplateInstance .c\n    Gadget .speed 1 .wild\n"},
        {"<ui:Label><ui:Bind property='text' path='Name'/></ui:Label>", "  ui:Label \"Ann\"\n"},
        {"<ui:Label text='x'><ui:Bind property='display' path='Known'/></ui:Label>",
         "  ui:Label \"x\"\n"},
        {"<ui:Label text='x'><ui:Bind property='text' path='Rival.Name'/></ui:Label>",
         "  ui:Label \"x\"\n"},
    };
    for (const auto& [document, tree] : cases) {
        EXPECT_EQ(Show(document), "ui:TemplateInstance\n" + tree);
        EXPECT_EQ(faults, "");
    }
    // The loop has left its last case in the panel, so the Icon case is shown again.
    Show(cases[1].first);
    EXPECT_EQ(panel.Root().Q("icon")->Layout().width, 7)
        << "must use the inner document's own style sheet";
}

TEST_F(DocumentsTest, BindingsFollowTheirSource) {
    Show(
        "<ui:Label name='own'><ui:Bind property='text' path='Name'/></ui:Label>"
        "<ui:Label name='other'><ui:Bind property='text' path='Rival.Name'/></ui:Label>");
    hero->name = "Ben";
    hero->rival = std::make_shared<Hero>();
    panel.Tick(0);
    EXPECT_EQ(panel.Root().Q<Label>("own")->Text(), "Ann") << "the source hasn't reported a change";
    ++hero->version;
    panel.Tick(0);
    EXPECT_EQ(panel.Root().Q<Label>("own")->Text(), "Ben");
    // The new rival has the default name, so this label must now show "Ann", although its path led
    // nowhere before.
    EXPECT_EQ(panel.Root().Q<Label>("other")->Text(), "Ann");
}

TEST_F(DocumentsTest, LimitsTheNestingDepth) {
    std::string deep;
    for (int i = 0; i < 100'000; ++i) deep += "<ui:Element>";
    for (int i = 0; i < 100'000; ++i) deep += "</ui:Element>";
    const std::string tree = Show(deep);
    // One line is the instance itself and 100 are below it. The rest is dropped with a single
    // error.
    EXPECT_EQ(std::count(tree.begin(), tree.end(), '\n'), 1 + 100);
    EXPECT_EQ(std::exchange(faults, ""), "test.xml:2: nested too deeply");

    // Each document includes the next, so loading Chain0 loads the others recursively. The 16
    // documents from Chain0 to Chain15 are accepted and Chain16 is refused, which Chain15 reports
    // as a missing document. Chain0 itself still loads.
    for (int i = 0; i < 100'000; ++i) {
        const std::string next = "Chain" + std::to_string(i + 1);
        files["Chain" + std::to_string(i) + ".xml"] =
            "<ui:Document><ui:Template name='N' src='" + next + "'/></ui:Document>";
    }
    EXPECT_TRUE(documents.Layout("Chain0"));
    EXPECT_EQ(faults,
              "Chain0.xml nests too many documents; Chain15.xml:1: "
              "there is no document \"Chain16\"");
}

TEST_F(DocumentsTest, ReportsErrorsWithTheirLineAndKeepsTheRest) {
    const std::string rest = "<ui:Label text='rest'/>";
    // Each case has the content, the expected errors and the expected tree. Where `rest` follows
    // the faulty part, it must still appear. Markup that can't be parsed, as in the last case,
    // leaves only a placeholder.
    const std::tuple<std::string, std::string, std::string> cases[] = {
        {"<Nothing/>" + rest, "test.xml:2: unknown element \"Nothing\"",
         "  ui:Label \"<Nothing>\"\n  ui:Label \"rest\"\n"},
        {"\n<Gadget sped='1'/>" + rest, "test.xml:3: Gadget has no attribute \"sped\"",
         "  Gadget\n  ui:Label \"rest\"\n"},
        {"<ui:Element style='width: 9px; widht: 3px'/>" + rest,
         "\"widht: 3px\" isn't a valid style; test.xml:2: \"width: 9px; widht: 3px\" isn't a "
         "valid value for \"style\"",
         "  ui:Element\n  ui:Label \"rest\"\n"},
        {"<Gadget mode='Mild'/>", "test.xml:2: \"Mild\" isn't a valid value for \"mode\"",
         "  Gadget\n"},
        {"<ui:Style src='none'/>", "test.xml:2: there is no style sheet \"none\"", ""},
        {"<ui:Template name='A' src='none'/>" + rest, "test.xml:2: there is no document \"none\"",
         "  ui:Label \"rest\"\n"},
        {"<ui:Template name='L' src='Loop'/>",
         "Loop.xml includes itself; Loop.xml:1: there is no document \"Loop\"", ""},
        {"<ui:Label>\n<ui:Element></ui:Label>",
         "test.xml:3: Start-end tags mismatch; test.xml:3: unknown element \"unreadable\"",
         "  ui:Label \"<unreadable>\"\n"},
    };
    for (const auto& [document, fault, tree] : cases) {
        EXPECT_EQ(Show(document), "ui:TemplateInstance\n" + tree);
        EXPECT_EQ(std::exchange(faults, ""), fault);
    }
}
