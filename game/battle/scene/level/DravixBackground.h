/// The scenery of a battle map: its sky, post effects, map triggers, the tower's floor display, and what changes from round
/// to round. The battle loads it beside its own scene.
#pragma once

#include "engine/render/Light.h"
#include "game/battle/scene/level/BackgroundTrigger.h"
#include "game/core/Scenery.h"

class GameInfo;

/// Fires the trigger "AniTrigger" of its object's AnimationController when a round opens.
class BattleAniTrigger : public Component
{
	COMPONENT(BattleAniTrigger)

public:
	void SetAniTrigger() const;
};

struct DravixRoundObj
{
	FIELDS(DravixRoundObj, Round, DisableObjs, EnableObjs)

	int Round = 0; // from 1
	std::vector<Ref<Object>> DisableObjs;
	std::vector<Ref<Object>> EnableObjs;
};

struct DravixRoundEffect
{
	FIELDS(DravixRoundEffect, Delay, Round, AniTriggerList)

	float Delay = 0;
	int Round = 0; // from 1
	std::vector<Ref<BattleAniTrigger>> AniTriggerList;
};

struct DravixArenaTowerObj
{
	FIELDS(DravixArenaTowerObj, MinFloor, MaxFloor, IsBoosFloor, EnableObjs)

	int MinFloor = 0;
	int MaxFloor = 0;
	bool IsBoosFloor = false;
	std::vector<Ref<Object>> EnableObjs;
};

class DravixBackground : public Scenery
{
public:
	FIELDS(DravixBackground, kMainLight, RoundEffects, MapTriggers, GameStartActiveObjs, RoundObjs, FloorTxMesh, FloorSkyObj,
		ArenaTowerObjs)

	/// `towerFloor` is 0 outside the tower.
	void Init(const GameInfo& info, int towerFloor);

	void ActiveGameStartObjectList() const;
	/// Fires that round's cues, waits their delay, and switches the scenery of the round after it.
	Task PlayRoundEffects(int round);
	/// Switches the entries of RoundObjs whose Round is `round` + 1.
	void UpdateRoundObject(int round) const;
	void SetVisiblePostprocess(bool visible) const;
	void SetActiveFog(bool active) const;

	/// A record was shown on a unit that stands at `target`.
	void PlayMapTrigger(
		const Vec3& target, std::string_view keyword, eBattleActionType actionType, eAniEvent_HitAniType hitType) const;
	void PlayMapTrigger(std::string_view sceneName, int index) const;

	Optional<Light> kMainLight;
	std::vector<DravixRoundEffect> RoundEffects;
	std::vector<Ref<AnimationController>> MapTriggers; // bound to the map's rows in order
	std::vector<Ref<Object>> GameStartActiveObjs;      // on a map with triggers, hidden until the first round opens
	std::vector<DravixRoundObj> RoundObjs;
	std::vector<Ref<Object>> FloorTxMesh; // labels that show the tower's floor
	std::vector<Ref<Object>> FloorSkyObj; // one for every ten floors
	std::vector<DravixArenaTowerObj> ArenaTowerObjs;

private:
	void OnTeardown() override { RestoreSky(); }
	void ShowFloor(int floor) const;
	const DravixArenaTowerObj* GetFloorObj(const GameInfo& info, int floor) const;
	void BindTriggers(const GameInfo& info);

	Ref<Object> _postProcessObj;
	std::string _mapName; // its object's name without "(Clone)" and blanks, as the table MapTrigger has it
	std::vector<Ref<BackgroundTrigger>> _mapTriggerList;
};
