/// Timelines that a battle background may carry: they bind allies and scenery to their tracks, play once and switch off.
/// Clips and buttons of the background start them, by their operations.
#pragma once

#include "engine/animation/TimelinePlayer.h"
#include "schema/AnimationEnums.h"

/// Binds by the names of objects.
class DravixDirector : public Component
{
public:
	struct cDirectorValue
	{
		FIELDS(cDirectorValue, TrackType, PlayableName, SceneObjPath)

		eDirectorTrackType TrackType = eDirectorTrackType::NONE;
		std::string PlayableName; // the track
		std::string SceneObjPath; // Char: the name of an ally's object; Background: a path below the background
	};
	FIELDS(DravixDirector, Infos)
	OPERATIONS(DravixDirector, Init, PlayDirector)

	/// Once, when the allies exist; leaves it inactive.
	void Init();
	void PlayDirector();

	std::vector<cDirectorValue> Infos;

private:
	bool _init = false;
	TaskSlot _play;
};

/// Binds allies by their standing position, for the start of a round.
class DravixRoundDirector : public Component
{
public:
	struct cRoundDirectorValue
	{
		FIELDS(cRoundDirectorValue, kRoundType, kPlayableName, kPosIndex)

		eRoundDirectorType kRoundType = eRoundDirectorType::NONE;
		std::string kPlayableName;
		int kPosIndex = 0;
	};
	FIELDS(DravixRoundDirector, kRoundInfos)
	OPERATIONS(DravixRoundDirector, PlayRoundDirector)

	/// Once, when the allies exist; leaves it inactive.
	void Init();
	/// Nothing before Init.
	void PlayRoundDirector();

	std::vector<cRoundDirectorValue> kRoundInfos;

private:
	bool _init = false;
	TaskSlot _playCr;
};
