/// The texts of the server's error numbers (`eZAVErr`).
#pragma once

#include <cstdint>
#include <string>

/// A number without a text of its own gets a general one that names it.
std::string GetServerErrorText(uint64_t errNum);
