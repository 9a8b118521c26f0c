/// What characters and the camera rig ask of a running battle. The battle scene implements it: making one installs it for
/// as long as it lives. Outside a battle there is none, and events that need one do nothing.
#pragma once

#include "game/base/Port.h"

#include <string>

class DravixUnit;
class Object;
struct sEvent;

/// Places of the battlefield that an event's effect can name instead of a bone.
enum class eBattleAnchor
{
	EnemyCenter, // of the side that opposes the unit, in the current round
	AllyCenter,
	RoundCenter,
	MainTargetGround,
	MainTargetHitPos,
};

class BattlePort : public Port<BattlePort>
{
public:
	/// Shakes by the event's curve if it has one, else by its power.
	virtual void PlayCamShake(const sEvent& event) = 0;
	/// Null without a main target, or for a side's center when the unit takes no part in the battle.
	virtual Object* FindAnchor(eBattleAnchor anchor, const DravixUnit* unit) = 0;
	virtual void PlayMapTrigger(const std::string& sceneName, int index) = 0;
	/// The HUD's layer for full-screen effects; null while there is no HUD.
	virtual Object* ScreenEffectRoot() = 0;

	/// Fill the battle's pools while an event file is loaded.
	virtual void LoadProjectile(const std::string& path, int weaponTID) = 0;
	virtual void LoadTargetEffects(const std::string& itemText) = 0;

	/// Fields of view in degrees; the action view's before the screen's ratio is applied.
	virtual float RoundFOV() const = 0;
	virtual float ActionFOV() const = 0;

protected:
	BattlePort() { Install(); }
	~BattlePort() = default;
};
