/*
 * Plays a boss's entrance as a timeline that is bound to the battle's background and to the boss,
 * with the name warning and the dissolve as timed tasks beside it. Load creates it ahead of time,
 * PlayIntroPath binds, resets and starts it and returns its length, and StopIntroPath ends it;
 * deactivation hands the camera back.
 */
#include "game/battle/scene/directors/BossIntroPath.h"

#include "engine/core/Log.h"
#include "game/battle/scene/directors/DirectorAssets.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/level/DravixBackground.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/screens/director/Director.h"

BossIntroPath* BossIntroPath::Load(const std::string& address)
{
	BossIntroPath* path = CreateDirector<BossIntroPath>(address);
	if (path == nullptr)
		Log::Error("There is no boss timeline '" + address + "'.");
	else if (path->Player() != nullptr)
		BindAudioTracks(*path->Player()); // reads the file now, not in mid-battle
	return path;
}

void BossIntroPath::Init() const
{
	const DravixBackground* background = BattleManager::Instance().BackGroundObj();
	// Actors of other backgrounds, and those whose object is not found, are left unbound.
	for (const BossIntroActorData& actor : ActorList)
		if (background != nullptr && background->Owner().Name() == actor.SceneName)
			if (Object* object = background->Owner().FindChild("DirectorObjs/" + actor.ObjName))
				Player()->Bind(actor.ActorName, *object);
	BindAudioTracks(*Player());
}

float BossIntroPath::PlayIntroPath(BattleUnit& boss, const std::string& bossName)
{
	if (Player() == nullptr)
		return 0;
	Init();
	ClearIntroPath();
	// Fits the path to the boss: authored for height 2, it is scaled by 1.5 for a boss of height
	// 3.
	if (const UnitCustomInfo* info = boss.UnitInfo(); info != nullptr && authoredHeight > 0)
		Owner().SetLocalScale(Vec3(info->Height / authoredHeight));
	BattleManager::Instance().Speed().OverrideTimeScale(1);
	Player()->Bind("Boss", boss);
	Player()->Stop();
	Player()->Play();
	if (kShowBossName && !bossName.empty())
		_name.Start(ShowName(bossName));
	if (kPlayDissolve)
		_dissolve.Start(Dissolve(&boss));
	return Player()->Duration();
}

Task BossIntroPath::ShowName(std::string name) const
{
	co_await Seconds(kStartSecond);
	BattleHud::Tell(&BattleHud::ShowBossWarning, name);
	co_await Seconds(kEndSecond - kStartSecond);
	BattleHud::Tell(&BattleHud::HideBossWarning, true);
}

Task BossIntroPath::Dissolve(Ref<BattleUnit> boss) const
{
	co_await Seconds(kPlayDissolveTime);
	// The boss may have gone or been switched off during the wait.
	if (boss && boss->IsActive())
		boss->PlayUnitDissolve(kPlayDissolveDuration);
}

void BossIntroPath::ClearIntroPath()
{
	_name.Cancel();
	_dissolve.Cancel();
	// Needed because a cancelled ShowName never reaches its own hiding step.
	BattleHud::Tell(&BattleHud::HideBossWarning, false);
}

void BossIntroPath::StopIntroPath()
{
	ClearIntroPath();
	Owner().SetActive(false);
}

void BossIntroPath::OnDeactivated()
{
	if (!GetWorld().IsChangingScene() && !GetWorld().IsQuitting())
		ReturnCameraToRig();
}

bool BossIntroPath::IsPlaying() const { return Player() == nullptr || Player()->Time() + 0.01f >= Player()->Duration(); }
