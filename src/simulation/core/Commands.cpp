/*
 * Turns commands into bytes and back, using a table that maps each class to a number.
 * `CommandTable::Serialize` handles the number, creates the object when reading, and lets the
 * command handle its own fields. A compound command calls back into the table for each of its
 * parts, and finds that table through the stream.
 */
#include "simulation/core/Commands.h"

#include <algorithm>

#include "base/Exception.h"

namespace simulation {

void CompoundCommand::Serialize(BitStream& stream) {
    // The stream has no table while the parts are handled, so a nested compound command finds null
    // and throws. The table is put back at the end for whatever follows.
    const CommandTable* table = std::exchange(stream.Commands, nullptr);
    if (!table) throw base::FormatError("A compound command contains another");
    auto count = static_cast<int32_t>(Commands.size());
    // Each part takes at least 8 bits, the size of its number.
    stream.SerializeCount(count, 8);
    Commands.resize(count);
    for (auto& command : Commands) table->Serialize(stream, command);
    stream.Commands = table;
}

CommandTable::CommandTable(std::initializer_list<CommandClass> commands)
    : _commands{CommandClassOf<DebugCommand>(), CommandClassOf<CompoundCommand>()} {
    _commands.insert(_commands.end(), commands);
}

void CommandTable::Serialize(BitStream& stream, std::shared_ptr<Command>& command) const {
    uint8_t number = 0;
    if (stream.IsWriting()) {
        // Classes are matched by the address of their type description, not by name.
        const auto found = std::ranges::find(_commands, &command->Class(), &CommandClass::Type);
        if (found == _commands.end()) {
            throw base::ArgumentError(std::string(command->Class().Name) +
                                      " isn't in the table of commands");
        }
        number = static_cast<uint8_t>(found - _commands.begin() + 1);
    }
    stream.Serialize(number);
    if (!stream.IsWriting()) {
        if (number < 1 || number > _commands.size()) {
            throw base::FormatError("There is no command " + std::to_string(number));
        }
        command = _commands[number - 1].Make();
    }
    command->Serialize(stream);
}

// The `shared_ptr` made here has an empty owner, so it lends the caller's command to `Serialize`
// without ever deleting it.
std::vector<uint8_t> CommandTable::Write(const Command& command) const {
    BitStream stream(this);
    // `Serialize` needs a non-const command for reading. Writing doesn't change it.
    std::shared_ptr<Command> borrowed(std::shared_ptr<void>(), const_cast<Command*>(&command));
    Serialize(stream, borrowed);
    return stream.Bytes();
}

std::shared_ptr<const Command> CommandTable::TryRead(std::span<const uint8_t> bytes) const {
    try {
        BitStream stream(bytes, this);
        std::shared_ptr<Command> command;
        Serialize(stream, command);
        return command;
    } catch (const base::FormatError&) {
        // Only format errors become null; other exceptions reach the caller.
        return nullptr;
    }
}

std::unique_ptr<Command> CommandTable::Make(std::string_view className) const {
    for (const CommandClass& each : _commands) {
        if (className == each.Type->Name) return each.Make();
    }
    return nullptr;
}

}  // namespace simulation
