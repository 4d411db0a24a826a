/*
 * Checks the lookup of attachment points, including missing parents and cycles, and the placing of
 * objects, on small trees of nodes.
 */
#include "fight/figures/AttachmentTransforms.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/device/Log.h"

namespace fight {
namespace {

using engine::Node;

TEST(AttachmentTransforms, FindsPointsByIdAndReferenceNode) {
    engine::World world;
    Node& model = Node::Create("Model");
    Node& arm = Node::Create("arm", &model);
    Node& hand = Node::Create("hand", &arm);
    auto& points = model.AddComponent<AttachmentTransforms>();
    const auto add = [&](const char* id, const char* relativeTo, const char* path) {
        auto& point = points.Transforms.emplace_back();
        point.ID = id;
        point.RelativeToTransformID = relativeTo;
        point.Path = path;
    };
    // Listed before its parent, so finding it requires resolving "Arm" on the way.
    add("LeftHand", "Arm", "hand");
    add("Arm", "", "arm");
    add("Lost", "Arm", "sword");
    // The parent is unknown, so the path is searched from the model itself.
    add("Orphan", "Nowhere", "arm");
    add("A", "B", "arm");
    add("B", "A", "arm");
    points.AfterLoad();

    std::string errors;
    const auto listening =
        engine::Log::Listen([&](const engine::Log::Message& message) { errors += message.Text; });
    // IDs are indexed as written and in lower case, which is why "LEFTHAND" isn't found.
    const std::pair<const char*, Node*> cases[] = {
        {"LeftHand", &hand}, {"lefthand", &hand}, {"LEFTHAND", nullptr}, {"Root", &model},
        {"Lost", nullptr},   {"Orphan", &arm},    {"Unknown", nullptr}};
    for (const auto& [id, node] : cases) EXPECT_EQ(points.GetTransform(id), node) << id;
    EXPECT_EQ(errors, "");
    // The chain is A, B and again A. The message lists it from the newest entry.
    points.GetTransform("A");
    EXPECT_EQ(errors, "Circular dependency detected at 'A'; dependencies = B, A");
}

TEST(AttachmentUtils, PlacesObjectsAtTheCurrentPositionOfAPoint) {
    engine::World world;
    Node& body = Node::Create("Body");
    body.SetPosition({2, 0, 0});
    body.SetRotation(engine::Quaternion::Euler(0, 90, 0));
    Node& hand = Node::Create("Hand", &body);
    hand.SetLocalPosition({0, 1, 3});
    Node& spark = Node::Create("Spark");
    AttachmentUtils::PlaceObject(spark, hand, body, {0, 0.5f, 0}, {});
    // The quarter turn takes the hand's local (0, 1, 3) to (3, 1, 0). The body's 2 and the offset
    // of 0.5 are added to that.
    EXPECT_EQ(spark.Position(), engine::Vector3(5, 1.5f, 0));
    hand.SetLocalPosition({});
    body.SetPosition({3, 0, 0});
    // The spark is a child of the body, so it follows the body but not the hand.
    EXPECT_EQ(spark.Position(), engine::Vector3(6, 1.5f, 0));
    EXPECT_EQ(AttachmentUtils::ClampToMinScale({-1, 0, 0.5f}, 0.001f),
              engine::Vector3(-1, 0.001f, 0.5f));
}

}  // namespace
}  // namespace fight
