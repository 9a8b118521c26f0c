/// The battle's states NextRound and RoundDirection: the next wave enters, the allies walk in, the camera flies or the boss
/// makes its entrance, the banner shows, and the round starts.
#pragma once

#include "engine/task/Task.h"

#include <vector>

class BattleManager;
class BossUnit;

class RoundFlow
{
public:
	explicit RoundFlow(BattleManager& battle) : _battle(battle) {}

	Task NextRound();
	Task RoundDirection();

private:
	void BringInWave() const;
	void PlayStageBGM() const;
	Task PlayBossIntro(BossUnit& boss, bool& wasPlayed) const;
	/// Puts the living allies where their entry begins, and gives the entries to await.
	std::vector<Task> PlaceAllies() const;
	Task PlayCameraPath() const;
	void CutToActionView() const;
	void RoundDirectionEnded() const;
	Task StartRound() const;

	BattleManager& _battle;
};
