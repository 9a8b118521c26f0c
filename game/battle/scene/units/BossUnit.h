/// The figure of a stage, raid or tactics boss, with its intro and death sequences.
#pragma once

#include "game/battle/scene/units/BattleUnit.h"

class BossUnit : public BattleUnit
{
public:
	using BattleUnit::BattleUnit;
	Task Init() override;
	void ShowDeath(float landingFrames) override;

	const BossRow& BossTableData() const { return *GetFighter().BossTableData; }

	/// False at once without an intro. The intro stays visible until HideIntro.
	TaskOf<bool> PlayIntro();
	void HideIntro() const;
	/// A boss with a death sequence ends its round with it: it staggers on the last hit and waits for PlayDie. Its battle has no
	/// final slow motion.
	bool HasDie() const { return static_cast<bool>(_diePath); }
	TaskOf<bool> PlayDie();
	void HideDie() const;

private:
	Task PlayPath(Object& path, eAnimation state);

	Ref<Object> _introPath;
	Ref<Object> _diePath;
};
