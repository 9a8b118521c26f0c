/// Thrown for settings that a file gives wrongly: one line for each fault, with file, line and setting.
#pragma once

#include <stdexcept>

class SettingsError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};
