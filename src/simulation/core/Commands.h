#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "simulation/core/BitStream.h"

namespace simulation {

class Frame;

/// A player's request, carried with the input of one tick. Its class lists its fields in the order
/// in which they are sent:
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

/// One that needs no system to carry it out.
struct ISelfExecutingCommand {
    virtual void Execute(Frame& f) const = 0;
};

/// The framework's own, for developers; it carries nothing.
class DebugCommand : public Command {
public:
    OBJECT_FIELDS(DebugCommand, Command)
};

/// Several commands in one. It can't contain another compound command.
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

/// The commands of a game. On the wire each has its number: 1 debug, 2 compound, then the list's.
class CommandTable {
public:
    CommandTable(std::initializer_list<CommandClass> commands);

    /// An error for a command that isn't in the table.
    std::vector<uint8_t> Write(const Command& command) const;
    /// Null for bytes that are no command: a peer may send anything.
    std::shared_ptr<const Command> TryRead(std::span<const uint8_t> bytes) const;
    /// Null if there is none of that class name.
    std::unique_ptr<Command> Make(std::string_view className) const;

    /// The number, then the fields.
    void Serialize(BitStream& stream, std::shared_ptr<Command>& command) const;

private:
    std::vector<CommandClass> _commands;  // by number - 1
};

}  // namespace simulation
