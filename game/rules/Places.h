/// Where things can be had.
#pragma once

#include "schema/ItemEnums.h"

#include <string>
#include <vector>

class GameInfo;
struct AcquisitionRow;
struct StageRow;

/// A line of "How to obtain".
struct AcquisitionPlace
{
	const AcquisitionRow* row;
	std::string name;
	const StageRow* lesson = nullptr;         // of the story, where the thing can be won
	bool isOneLesson = false;                 // or else the name is that of a chapter, or of the story
	const StageChapterRow* chapter = nullptr; // the class or storeroom that it is
};

/// The rows of a group in their order, for this thing. In place of the story stand the lessons or chapters that give the thing,
/// unless they are many. A lesson that gives it once is not listed after that. Other stalls that always sell it come last;
/// gates that favour it just now come first, and before the other rows the class or storeroom whose day it is.
std::vector<AcquisitionPlace> GetPlaces(const GameInfo& info, int group, eREWARDTYPE type, int index);

/// False for the gold stall, whose goods change every day, if it does not have this today or has sold it.
bool IsOfferedToday(const GameInfo& info, const AcquisitionRow& place, eREWARDTYPE type, int index);

/// The medal stall opens with the arena, the club stall with the clubs. `showFail` toasts when that will be.
bool IsStallOpen(const GameInfo& info, eStoreSubType stall, bool showFail = false);
/// Whether the player may go there yet.
bool IsPlaceOpen(const GameInfo& info, const AcquisitionPlace& place, bool showFail = false);
