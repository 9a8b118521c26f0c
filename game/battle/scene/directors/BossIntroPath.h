/// A boss's entrance or death timeline. It binds tracks to objects of the background, shows the warning banner with the
/// boss's name, and can start the boss's dissolve. The boss places and activates it, and waits for its length. A track
/// named "Boss" is bound to the boss.
#pragma once

#include "engine/animation/TimelinePlayer.h"

class BattleUnit;

struct BossIntroActorData
{
	FIELDS(BossIntroActorData, SceneName, ObjName, ActorName)

	std::string SceneName; // of the background for which this entry counts
	std::string ObjName;   // path below its "DirectorObjs"
	std::string ActorName; // the track
};

class BossIntroPath : public Component
{
public:
	FIELDS(BossIntroPath, kShowBossName, kStartSecond, kEndSecond, ActorList, kPlayDissolve, kPlayDissolveTime,
		kPlayDissolveDuration, authoredHeight)

	/// Inactive. A table names it, so a missing one is a logged error.
	static BossIntroPath* Load(const std::string& address);
	/// At normal speed, whatever the battle's; gives its seconds.
	float PlayIntroPath(BattleUnit& boss, const std::string& bossName);
	/// Drops the pending banner and dissolve, and closes the banner at once.
	void ClearIntroPath();
	void StopIntroPath();
	/// Despite its name: true once the timeline has reached its end.
	bool IsPlaying() const;

	bool kShowBossName = false;
	float kStartSecond = 0;
	float kEndSecond = 0;
	std::vector<BossIntroActorData> ActorList;
	bool kPlayDissolve = false;
	float kPlayDissolveTime = 0;
	float kPlayDissolveDuration = 0;
	float authoredHeight = 0; // above 0: the cameras were set for a boss of this height, and are scaled to the real one

protected:
	void OnDeactivated() override;

private:
	TimelinePlayer* Player() const { return Owner().Find<TimelinePlayer>(); }
	void Init() const;
	Task ShowName(std::string name) const;
	Task Dissolve(Ref<BattleUnit> boss) const;

	TaskSlot _name;
	TaskSlot _dissolve;
};
