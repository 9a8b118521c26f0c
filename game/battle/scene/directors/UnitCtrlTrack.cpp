// The timeline track that makes a battle unit play a state. Each clip starts its state once in a play.
//
//	<unit name="Ally1"> <clip start="0.5" length="2" kPlayAnimType="Win"/> </unit>

#include "engine/animation/Timeline.h"
#include "game/battle/scene/units/BattleUnit.h"

namespace
{

struct UnitCtrlClip
{
	FIELDS(UnitCtrlClip, kPlayAnimType, isSilent)

	eAnimation kPlayAnimType = eAnimation::None;
	bool isSilent = false;
	bool bPlayFlag = false;
};

class UnitCtrlTrack : public TimelineTrackOf<UnitCtrlClip>
{
	void Mix(std::span<Input> inputs, float /*time*/, bool /*playing*/) override
	{
		if (BattleUnit* unit = Bound<BattleUnit>())
			for (Input& input : inputs)
				if (input.weight > 0 && !std::exchange(input.clip.bPlayFlag, true))
					unit->PlayAni(input.clip.kPlayAnimType, { .ignoreSnd = input.clip.isSilent, .ignoreEvent = true });
	}
};

[[maybe_unused]] const TimelineKind kKind = TimelineKind::Of<UnitCtrlTrack>("unit");

} // namespace
