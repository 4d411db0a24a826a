/*
 * Tests reading and cloning of templates, and the object pool. The template tests share a fixture
 * that registers one component class and knows a single asset. Two of them read the same JSON,
 * whose robots refer to each other, and check the tree as read and then its clone; the third
 * provokes errors. The pool test stands alone and compares a trace of its callbacks.
 */
#include "engine/core/Template.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "base/Json.h"
#include "engine/core/ObjectPool.h"
#include "engine/core/World.h"

namespace engine {
namespace {

struct Picture final : Object {};

struct Limb {
    std::string Label;
    Ref<Node> Joint;
    FIELDS(Limb, Label, Joint)
};

// Covers a number, a record, a list with references inside, and references to a component and an
// asset. `Unlisted` is missing from `OBJECT_FIELDS`, so it shows what a clone doesn't take over.
struct Robot final : Component {
    float Speed = 1;
    Vector3 Size;
    std::vector<Limb> Limbs;
    Ref<Robot> Friend;
    Ref<Picture> Face;
    int Unlisted = 0;
    int Loaded = 0;
    // Counts the limbs at the time of the hook: 0 means that it hasn't run, or ran before the
    // fields were set.
    void AfterLoad() override { Loaded = static_cast<int>(Limbs.size()); }
    OBJECT_FIELDS(Robot, Component, Speed, Size, Limbs, Friend, Face)
    FORMER_FIELDS({"Velocity", "Speed"})
};

// The root refers to its child and the child to the root, so no order of creation could resolve
// both in one pass. "Velocity" is the former name of `Speed`.
constexpr const char* RobotJson = R"({
    "name": "robot", "position": [1, 2, 3], "rotation": [0, 90, 0], "tag": "selector",
    "components": [{"class": "Robot", "Velocity": 3, "Size": [1, 1, 2], "Face": "faces/grin",
                    "Limbs": [{"Label": "left", "Joint": "arm"}], "Friend": "arm"}],
    "children": [{"name": "arm", "active": false,
                  "components": [{"class": "Robot", "Friend": "."}]}]})";

struct TemplateTest : testing::Test {
    TemplateTest() { ComponentClasses::Add<Robot>(); }

    std::unique_ptr<Node> Read(const std::string& json) {
        // The finder returns null for other addresses, which the test of errors relies on.
        return ReadTemplate(base::ParseJson(json), [&](std::string_view address) {
            return address == "faces/grin" ? &picture : nullptr;
        });
    }

    World world;
    Picture picture;
};

TEST_F(TemplateTest, ReadsATreeWithoutActivatingIt) {
    const auto tmpl = Read(RobotJson);
    const Robot& robot = *tmpl->GetComponent<Robot>();
    EXPECT_EQ(robot.Speed, 3);
    EXPECT_EQ(robot.Size, Vector3(1, 1, 2));
    EXPECT_EQ(robot.Limbs.at(0).Joint, tmpl->Find("arm"));
    EXPECT_EQ(robot.Friend, tmpl->Find("arm")->GetComponent<Robot>());
    EXPECT_EQ(robot.Friend->Friend, &robot);
    EXPECT_EQ(robot.Face, &picture);
    EXPECT_EQ(robot.Loaded, 0);
    // A turn of 90 degrees about the y axis takes forward to right.
    EXPECT_EQ(tmpl->Forward(), Vector3::Right);
    EXPECT_EQ(tmpl->GetComponentsInChildren<Robot>().size(), 1);  // the arm is inactive
}

TEST_F(TemplateTest, ReferencesInACloneReferToTheClone) {
    const auto tmpl = Read(RobotJson);
    tmpl->GetComponent<Robot>()->Unlisted = 5;
    Node& parent = Node::Create("parent");
    Node& clone = Instantiate(*tmpl, &parent);
    const Robot& robot = *clone.GetComponent<Robot>();
    EXPECT_EQ(clone.Name(), "robot(Clone)");
    EXPECT_EQ(clone.Tag, "selector");
    EXPECT_EQ(clone.Position(), Vector3(1, 2, 3));
    EXPECT_EQ(robot.Loaded, 1);
    EXPECT_EQ(robot.Speed, 3);
    // Not 5, as only listed fields are copied.
    EXPECT_EQ(robot.Unlisted, 0);
    EXPECT_EQ(robot.Limbs.at(0).Joint, clone.Find("arm"));
    EXPECT_EQ(robot.Friend->Friend, &robot);
    EXPECT_EQ(robot.Face, &picture);
    EXPECT_FALSE(clone.Find("arm")->ActiveInHierarchy());
    // A tree in a scene can be cloned too. References to objects outside it are kept.
    Node& arm = Instantiate(*clone.Find("arm"));
    EXPECT_EQ(arm.GetComponent<Robot>()->Friend, &robot);
}

TEST_F(TemplateTest, ReportsMissingMembersAndReferences) {
    // Pairs the JSON with a word that the error message has to contain.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"position": [0, 0, 0]})", "name"},
        {R"({"name": "a", "components": [{"class": "Ghost"}]})", "Ghost"},
        {R"({"name": "a", "components": [{"class": "Robot", "Friend": "leg"}]})", "leg"},
        {R"({"name": "a", "components": [{"class": "Robot", "Face": "faces/none"}]})",
         "faces/none"},
        {R"({"name": "a", "components": [{"class": "Robot", "Colour": 1}]})", "Colour"},
    };
    for (const auto& [json, named] : cases) {
        try {
            Read(json);
            ADD_FAILURE() << json;
        } catch (const base::FormatError& error) {
            EXPECT_NE(std::string(error.what()).find(named), std::string::npos) << error.what();
        }
    }
    // Isn't registered in `ComponentClasses`, so a copy can't be created by name.
    struct Nameless : Component {};
    Node& node = Node::Create("a");
    node.AddComponent<Nameless>();
    EXPECT_THROW(Instantiate(node), base::InvalidOperationError);
}

TEST(ObjectPool, ReusesUpToItsMaximum) {
    std::string trace;
    int last = 0;
    {
        ObjectPool<int> pool({.Create = [&] { return ++last; },
                              .Take = [&](int& i) { trace += "t" + std::to_string(i); },
                              .Return = [&](int& i) { trace += "r" + std::to_string(i); },
                              .Destroy = [&](int& i) { trace += "d" + std::to_string(i); }},
                             4, 1);
        const int a = pool.Take(), b = pool.Take();
        pool.Return(a);
        pool.Return(b);
        // The pool keeps one idle item: 1 takes that place, so 2 is destroyed on its return.
        EXPECT_EQ(pool.CountMade(), 1);
        // Hands out 1 again instead of creating 3.
        pool.Take();
        pool.Return(a);
    }
    // The last "d1" comes from the pool's destructor, which is why the pool has a scope of its
    // own.
    EXPECT_EQ(trace, "t1t2r1r2d2t1r1d1");
}

}  // namespace
}  // namespace engine
