/*
 * Checks that a command table writes commands to bytes and reads them back, and that malformed
 * input is refused. One test sends a compound through a full round trip and compares field texts.
 * The other feeds the reader shortened and broken byte sequences, which must give a null result,
 * not an exception.
 */
#include "simulation/core/Commands.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "simulation/core/Assets.h"

namespace simulation {
namespace {

struct CommandNote : Command {
    bool Loud = false;
    std::string Text;
    std::vector<FP> Numbers;
    AssetGuid Id;
    OBJECT_FIELDS(CommandNote, Command, Loud, Text, Numbers, Id)
};

// Lists just CommandNote, so the round trip below also requires the table to know CompoundCommand
// and DebugCommand without being told.
const CommandTable kTable{CommandClassOf<CommandNote>()};

TEST(CommandTable, SendsCompoundCommands) {
    auto note = std::make_shared<CommandNote>();
    note->Loud = true;
    note->Text = "hey";
    note->Numbers = {1, -0.5_fp};
    note->Id = {-5};
    CompoundCommand compound;
    compound.Commands = {note, std::make_shared<DebugCommand>()};

    const auto read = kTable.TryRead(kTable.Write(compound));
    const auto* both = dynamic_cast<const CompoundCommand*>(read.get());
    ASSERT_TRUE(both);
    ASSERT_EQ(both->Commands.size(), 2u);
    EXPECT_EQ(base::TextOf(both->Commands[0]->Class(), both->Commands[0].get()),
              base::TextOf(note->Class(), note.get()));
}

TEST(CommandTable, RejectsInvalidData) {
    CommandNote note;
    note.Text = "hello";
    const std::vector<uint8_t> good = kTable.Write(note);
    ASSERT_TRUE(kTable.TryRead(good));
    // Tries every strict prefix, from zero bytes to one byte short.
    for (size_t length = 0; length < good.size(); ++length) {
        EXPECT_FALSE(kTable.TryRead(std::span(good).first(length)));
    }
    std::vector<uint8_t> nested;
    for (int i = 0; i < 100; ++i) nested.insert(nested.end(), {2, 1, 0, 0, 0});
    nested.push_back(1);
    const std::vector<uint8_t> cases[] = {
        {0}, {4}, {255}, {3, 0xFE, 0xFF, 0xFF, 0xFF}, {2, 0xFF, 0xFF, 0xFF, 0x7F}, nested};
    for (const auto& bytes : cases) EXPECT_FALSE(kTable.TryRead(bytes));

    // A list length beyond the end of the data is refused before memory is allocated.
    std::vector<uint8_t> bytes(100'000);
    bytes[1] = 100;
    std::vector<FP> numbers;
    // The span ends after 800 of the 100,000 bytes, and the reader must respect that end, not the
    // vector's.
    EXPECT_THROW(BitStream(std::span<const uint8_t>(bytes).subspan(0, 800)).Serialize(numbers),
                 base::FormatError);
    EXPECT_EQ(numbers.capacity(), 0u);
    EXPECT_THROW(CommandTable({}).Write(note), base::ArgumentError);
}

}  // namespace
}  // namespace simulation
