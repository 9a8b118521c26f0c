/// User marks: the pictures and frames from which the player's icon is made.
#pragma once

#include "game/screens/PupilPictures.h"
#include "schema/ItemEnums.h"

#include <string>
#include <vector>

class GameInfo;
struct UserMarkRow;

/// What the editor lists of a group, UNIT for pictures or USERMARK for frames. Some of it may still be locked.
std::vector<const UserMarkRow*> GetVisibleUserMarks(const GameInfo& info, eREWARDTYPE group);
/// Why the mark cannot be chosen; empty if it can.
std::string GetUserMarkLockText(const GameInfo& info, const UserMarkRow& mark);
/// The full-length portrait of a picture mark, or of the default one if there is no such mark.
std::string GetUserMarkPortrait(const GameInfo& info, int markId, ePupilPose pose = ePupilPose::Rest);
std::string GetUserMarkFace(const GameInfo& info, int markId);
