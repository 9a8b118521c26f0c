/// Names and words of people whom the game makes up. They are texts, numbered from 1 on: "Club_Name_1", "Club_Name_2" and so on.
#pragma once

#include "engine/core/Random.h"

#include <string>
#include <string_view>
#include <vector>

class GameInfo;

std::string NumberedKey(std::string_view stem, int number);
int CountTexts(const GameInfo& info, std::string_view stem);
/// The numbers of all texts that begin so, shuffled.
std::vector<int> ShuffleTexts(const GameInfo& info, Random& random, std::string_view stem);
/// One of the numbered texts that begin so.
std::string DrawMadeUpText(const GameInfo& info, Random& random, std::string_view stem);
