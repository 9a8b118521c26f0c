/// Korean particles such as 을 and 를 follow the sound before them. A text that a name is filled into has both, "{0}을(를)",
/// and this leaves the one that the name asks for.
#pragma once

#include <string>

/// Pairs after something whose sound is unknown, such as a Chinese name, stay as they are.
std::string ChooseParticles(std::string text);
