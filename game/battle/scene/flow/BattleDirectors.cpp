#include "game/battle/scene/flow/BattleDirectors.h"

#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/services/ResourceMgr.h"

// TODO(effects): load and play them
Task BattleDirectors::Load() { co_return; }

SkillTimePath* BattleDirectors::GetBossOnlySkillPath(const std::string&) const { return nullptr; }

std::shared_ptr<void> BattleDirectors::PlayRelationPath(int, const UnitList&) const { return {}; }

bool BattleDirectors::HasWinDirector(const BattleUnit&) const { return !_battle.HasModel(); }

Task BattleDirectors::PlayWinDirector(BattleUnit&) const { co_return; }
