/// Rules of the school: what its departments ask and give.
#pragma once

#include "game/state/DepartmentData.h"
#include "schema/SchoolEnums.h"
#include "schema/UnitEnums.h"

#include <vector>

class GameInfo;
struct SchoolDepartmentPlayRow;

/// What the units that cheer add to a statistic of every unit.
float GetDepartmentDeckOptStats(const GameInfo& info, eArtifactsOptType type);
std::vector<DepartmentConditionData> GetDepartmentCondiList(const SchoolDepartmentPlayRow& play);
/// A place without a record is locked.
eDepartmentState GetDepartmentState(const GameInfo& info, const DepartmentSlotData* slot);
