/*
 * Tests the field descriptions that the macros generate: dumping, lookup by name, hashing and
 * creating objects by class name. The types form a small drawing that covers an abstract base, an
 * enumeration, an optional, a fixed array and a vector of owning pointers. MakeDrawing builds
 * equal content with a new circle at each call, which the hash test depends on.
 */
#include "base/Fields.h"

#include <gtest/gtest.h>

#include "base/FP.h"

namespace base {
namespace {

// The gap before 7 makes the numbers differ from the positions in the list of names.
enum class Colour : uint8_t { Red, Green = 7 };
ENUM_NAMES(Colour, Red, Green)

struct Flag {
    FIELDS(Flag)
};

struct Shape {
    virtual ~Shape() = default;
    virtual const TypeInfo& Class() const = 0;
    static std::unique_ptr<Shape> Make(std::string_view className);

    std::string Name;
    FIELDS(Shape, Name)
};

struct Circle : Shape {
    FP Radius;
    Colour Paint = Colour::Green;
    OBJECT_FIELDS(Circle, Shape, Radius, Paint)
    FORMER_FIELDS({"Size", "Radius"})
};

// A null result for an unknown name is what makes Make of the pointer's type return false below.
std::unique_ptr<Shape> Shape::Make(std::string_view className) {
    return className == "Circle" ? std::make_unique<Circle>() : nullptr;
}

struct Drawing {
    std::vector<std::unique_ptr<Shape>> Shapes;
    std::optional<int32_t> Scale;
    int8_t Corners[2] = {-1, 2};
    FIELDS(Drawing, Shapes, Scale, Corners)
};

Drawing MakeDrawing() {
    Drawing drawing;
    auto circle = std::make_unique<Circle>();
    circle->Name = "sun";
    circle->Radius = 1.5_fp;
    drawing.Shapes.push_back(std::move(circle));
    return drawing;
}

TEST(Fields, DumpsEveryKindOfField) {
    // The inherited Name comes before the circle's own fields, and the int8_t corners appear as
    // numbers, not as characters.
    EXPECT_EQ(
        TextOf(MakeDrawing()),
        "{Shapes: [Circle{Name: sun, Radius: 1.5, Paint: Green}], Scale: null, Corners: [-1, 2]}");
    EXPECT_EQ(TextOf(Flag()), "{}");
}

TEST(Fields, FindsInheritedFieldsAndFormerNames) {
    const TypeInfo& circle = *TypeOf<Circle>;
    EXPECT_STREQ(FindField(circle, "Size")->Name, "Radius");
    EXPECT_STREQ(FindField(circle, "Name")->Name, "Name");
    // Colour is the type of a field, not a field's name.
    EXPECT_EQ(FindField(circle, "Colour"), nullptr);
}

TEST(Fields, HashesContentNotAddresses) {
    const uint64_t hash = HashOf(MakeDrawing());
    EXPECT_EQ(HashOf(MakeDrawing()), hash);
    auto other = MakeDrawing();
    static_cast<Circle&>(*other.Shapes[0]).Radius = 1;
    EXPECT_NE(HashOf(other), hash);
    other = MakeDrawing();
    // A scale of zero must not hash like a missing one.
    other.Scale = 0;
    EXPECT_NE(HashOf(other), hash);
}

TEST(Fields, MakesObjectsByClassName) {
    std::unique_ptr<Shape> shape;
    const TypeInfo& pointer = *TypeOf<std::unique_ptr<Shape>>;
    EXPECT_FALSE(pointer.Make(&shape, "Square"));
    ASSERT_TRUE(pointer.Make(&shape, "Circle"));
    // Type descriptions are compared by address: the class found through the base pointer must be
    // the very object of Circle.
    EXPECT_EQ(&pointer.ClassOf(&shape), TypeOf<Circle>);
}

}  // namespace
}  // namespace base
