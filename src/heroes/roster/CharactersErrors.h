/*
 * Gives each reason its own type, so that callers can catch one of them alone or handle them
 * together as platform::CustomException. The types add no data and inherit the base's
 * constructors. CharactersManager registers a converter for each, which creates it from the
 * server's status message.
 */
#pragma once

#include "platform/core/Errors.h"

/// The reasons for which the characters service refuses an action.
namespace heroes {

class CharacterLockedException : public platform::CustomException {
public:
    using Base = CustomException;
    using CustomException::CustomException;
};

class SpecialMoveIsLockedException : public platform::CustomException {
public:
    using Base = CustomException;
    using CustomException::CustomException;
};

class SameSpecialMovesEquippedException : public platform::CustomException {
public:
    using Base = CustomException;
    using CustomException::CustomException;
};

class CharacterKillswitchedException : public platform::CustomException {
public:
    using Base = CustomException;
    using CustomException::CustomException;
};

class DuplicateCharacterNameException : public platform::CustomException {
public:
    using Base = CustomException;
    using CustomException::CustomException;
};

}  // namespace heroes
