/// Checks across files: that what tables, timelines and controllers name exists, and that every screen has class and template.
#pragma once

#include "tools/packer/Sheets.h"
#include "tools/packer/TemplateCheck.h"

#include <functional>

/// Changes with the list of screens and with the columns that name files.
std::string ChecksVersion();

void CheckFilesOfTables(const Sheets& sheets, const KnownContent& known, Faults& faults);

/// Holds eScreen against the classes of this program and the templates. Does nothing in a program without screens.
void CheckScreens(const KnownContent& known, Faults& faults);

/// Reads every clip file, controller and timeline as the game would. Which figure plays one is decided in the game, so a clip
/// that they name may be of any model or clip file. `readAsset` gives the packed bytes at an address.
void CheckAnimations(const KnownContent& known, const std::function<std::string(const std::string&)>& readAsset, Faults& faults);
