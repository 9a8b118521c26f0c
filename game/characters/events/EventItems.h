/// The items of a model's frame events: loads, places, plays and re-arms their effects, sounds, screen effects and map
/// triggers. AniEvent decides when.
#pragma once

#include "game/characters/events/EventFile.h"
#include "schema/AppEnums.h"

class AniEvent;

enum class eEventStop
{
	StateEnds, // kept effects play on
	Loop,      // also those marked `once` stay spent
	Clear,     // every effect goes
};

class EventItems
{
public:
	explicit EventItems(AniEvent& model) : _model(model) {}

	/// Makes the object "EffRoot", under which effects wait.
	void Init();
	/// Instantiates effects and registers sounds. Without `loadEffect` only sounds, screen effects and triggers remain.
	void Load(EventTable& table, int weaponTID, bool loadEffect);
	void Destroy(EventTable& table);

	void PlayEventParticles(std::vector<sEffect>& effects);
	void PlaySound(eSndType type, std::vector<sSndEffect>& sounds) const;
	void PlayScreenEffects(std::vector<sScreenEffect>& effects, float frame, float frameRate) const;
	void PlayMapTriggers(std::vector<sMapTrigger>& triggers) const;
	/// Re-arms the events and puts their effects away.
	void StopEvent(std::vector<sEvent>& events, eEventStop how) const;

private:
	void LoadEffects(sEvent& event, int weaponTID);
	void LoadScreenEffects(sEvent& event);
	void LoadSounds(const std::vector<sSndEffect>& sounds) const;
	Object* Create(const std::string& path, Object& parent);
	void Place(const sEffect& effect) const;
	void SetParticlePos(const sEffect& effect, const Object* bone) const;
	Task UpdateParticlePos(const sEffect& effect) const;
	Object* BoneOf(const sEffect& effect) const;
	void PutAway(sEffect& effect) const;

	AniEvent& _model;
	Ref<Object> _effRoot;
	std::vector<std::string> _missing; // reported once, however many events name them
};
