/*
 * Gives bosses their own binding of the model and two staged sequences, an intro and a death,
 * whose prefabs are named in the monster row. Init loads them after the common battle parts;
 * PlayIntro and PlayDie put one at the boss's place, run it and wait for its length. With a death
 * sequence loaded, ShowDeath only staggers the boss and leaves the dying to PlayDie.
 */
#include "game/battle/scene/units/BossUnit.h"

#include "game/base/FLocalizeString.h"
#include "game/battle/scene/directors/BossIntroPath.h"
#include "game/state/GameInfo.h"

static Object* LoadPath(std::string folder, std::string_view name)
{
	const BossIntroPath* path = name.empty() ? nullptr : BossIntroPath::Load(folder.append(name).append(".prefab"));
	return path != nullptr ? &path->Owner() : nullptr;
}

static void StopPath(const Ref<Object>& path)
{
	if (path)
		path->Find<BossIntroPath>()->StopIntroPath();
}

Task BossUnit::Init()
{
	InitBoss(BossTableData(), true);
	SetShadow();
	co_await InitBattleParts();
	// Without a monster row both paths stay empty: PlayIntro and PlayDie return false, and
	// ShowDeath takes the ordinary way.
	if (const StageMonsterRow* row = GetFighter().MonsterTableData)
	{
		_introPath = LoadPath(GetBundleName() + "/SkillPath/IntroPath/", row->BossIntro);
		_diePath = LoadPath(GetBundleName() + "/SkillPath/DiePath/", row->BossDie);
	}
}

void BossUnit::ShowDeath(float landingFrames)
{
	if (UnitType != eBattleUnitType::Boss || !HasDie())
		return BattleUnit::ShowDeath(landingFrames);
	// Pending reactions are dropped first, so that none replaces the stagger.
	UnitResCtrl().Clear();
	UnitResCtrl().StopHitAni();
	PlayAni(eAnimation::Stun);
}

Task BossUnit::PlayPath(Object& path, eAnimation state)
{
	path.SetPosition(Position());
	path.SetRotation(Owner().Rotation());
	path.SetActive(true);
	const float seconds =
		path.Find<BossIntroPath>()->PlayIntroPath(*this, FLocalizeString::Instance().GetText(BossTableData().Name));
	PlayAni(state);
	co_await Seconds(seconds);
	Stage().RefeshTimeScale();
}

TaskOf<bool> BossUnit::PlayIntro()
{
	if (!_introPath)
		co_return false;
	co_await PlayPath(*_introPath, eAnimation::Appear);
	PlayIdleAni();
	co_return true;
}

void BossUnit::HideIntro() const { StopPath(_introPath); }

TaskOf<bool> BossUnit::PlayDie()
{
	if (!_diePath)
		co_return false;
	HideAllBuffEffect();
	co_await PlayPath(*_diePath, eAnimation::Die);
	// Unlike the intro, the death sequence is stopped as soon as it is over.
	HideDie();
	co_return true;
}

void BossUnit::HideDie() const { StopPath(_diePath); }
