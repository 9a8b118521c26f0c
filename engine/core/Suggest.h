#pragma once

#include <string>
#include <string_view>
#include <vector>

/// The cure in a message about an unknown name: "Did you mean 'title'? It has: icon, open, title."
/// The first part only where something is close enough.
std::string Suggest(std::string_view unknown, std::vector<std::string> known, std::string_view introduction = "It has: ");
