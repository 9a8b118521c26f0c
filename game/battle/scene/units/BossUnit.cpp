#include "game/battle/scene/units/BossUnit.h"

#include "game/state/GameInfo.h"

Task BossUnit::Init()
{
	InitBoss(BossTableData(), true);
	SetShadow();
	co_await InitBattleParts();
}

void BossUnit::ShowDeath(float landingFrames)
{
	if (UnitType != eBattleUnitType::Boss || !HasDie())
		return BattleUnit::ShowDeath(landingFrames);
	UnitResCtrl().Clear();
	UnitResCtrl().StopHitAni();
	PlayAni(eAnimation::Stun);
}

TaskOf<bool> BossUnit::PlayIntro() { co_return false; }
void BossUnit::HideIntro() const {}
TaskOf<bool> BossUnit::PlayDie() { co_return false; }
void BossUnit::HideDie() const {}
