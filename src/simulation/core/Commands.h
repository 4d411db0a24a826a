#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "simulation/core/BitStream.h"

namespace simulation {

class Frame;

/// A request by a player, sent with the input of one tick. A command class lists its fields in the
/// order in which they are sent:
///
///     struct CommandTagIn : Command {
///         bool IsEnhanced = false;
///         OBJECT_FIELDS(CommandTagIn, Command, IsEnhanced)
///     };
class Command {
public:
    virtual ~Command() = default;
    virtual const base::TypeInfo& Class() const = 0;
    virtual void Serialize(BitStream& stream) { stream.Serialize(Class(), this); }
    FIELDS(Command)
};

/// Implemented by commands that carry themselves out instead of relying on a system.
struct ISelfExecutingCommand {
    virtual void Execute(Frame& f) const = 0;
};

/// The framework's own command for developers. It has no fields.
class DebugCommand : public Command {
public:
    OBJECT_FIELDS(DebugCommand, Command)
};

/// Several commands sent as one. It can't contain another compound command.
class CompoundCommand : public Command {
public:
    std::vector<std::shared_ptr<Command>> Commands;
    OBJECT_FIELDS(CompoundCommand, Command)

    void Serialize(BitStream& stream) override;
};

struct CommandClass {
    const base::TypeInfo* Type;
    std::unique_ptr<Command> (*Make)();
};
template <class C>
CommandClass CommandClassOf() {
    return {base::TypeOf<C>, []() -> std::unique_ptr<Command> { return std::make_unique<C>(); }};
}

/// The commands of a game. On the wire, each command is identified by a number: 1 is
/// `DebugCommand`, 2 is `CompoundCommand`, and the game's own follow in the order of the list.
class CommandTable {
public:
    CommandTable(std::initializer_list<CommandClass> commands);

    /// Throws if the command's class isn't in the table.
    std::vector<uint8_t> Write(const Command& command) const;
    /// Returns null if the bytes aren't a valid command, because a peer may send anything.
    std::shared_ptr<const Command> TryRead(std::span<const uint8_t> bytes) const;
    /// Returns null if the table has no class of that name.
    std::unique_ptr<Command> Make(std::string_view className) const;

    /// Writes or reads the command's number, followed by its fields.
    void Serialize(BitStream& stream, std::shared_ptr<Command>& command) const;

private:
    std::vector<CommandClass> _commands;  // at index number - 1
};

}  // namespace simulation
