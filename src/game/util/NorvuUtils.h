#pragma once

#include <string>

/// Functions of the operating system.
namespace game::NorvuUtils {

void ExitApplication();

/// Opens a page of the phone's settings, given by its intent action. Returns false if there is no
/// such page.
bool TryStartAndroidSettings(const std::string& action);
/// Opens the storage settings, or the main settings page if there are none.
void GoToDeviceStorageSettings();

}  // namespace game::NorvuUtils
