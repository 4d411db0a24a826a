#pragma once

#include <string>

/// What the game asks of the system around it.
namespace game::NorvuUtils {

void ExitApplication();

/// Opens a page of the phone's settings, by its action. False where there is no such page.
bool TryStartAndroidSettings(const std::string& action);
/// The page on storage, or the first one.
void GoToDeviceStorageSettings();

}  // namespace game::NorvuUtils
