/// The sounds that the AniSound table gives a battle unit's states: those of all units, then its own.
#pragma once

#include "game/characters/model/DravixUnit.h"

struct AniSoundRow;

class UnitSounds
{
public:
	explicit UnitSounds(DravixUnit& unit) : _unit(unit) {}

	void SetCommonSound();
	void PlayCommonSound(eAnimation aniType) const;

private:
	struct sUnitSound
	{
		eAnimation aniType;
		AudioClipPtr clip;
		eSndType sndType;
		bool change; // gives way to the state's own sound events, and to a later row with this mark
		float delay;
	};

	void AddCommonSoundClip(const AniSoundRow& row);

	DravixUnit& _unit;
	std::vector<sUnitSound> _commonSound;
};
