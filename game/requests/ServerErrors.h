/// The texts of the server's error numbers (`eZAVErr`).
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// A number without a text of its own gets a general one, which may name it.
std::string GetServerErrorText(uint64_t errNum, std::string_view generalKey = "Msg_ServerError_Default");
