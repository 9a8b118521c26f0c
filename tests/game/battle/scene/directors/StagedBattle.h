/// A developer's battle in which the test gives the orders, with no skill ever cooling down.
#pragma once

#include "game/base/Application.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/units/UnitMoveIn.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>

#include <cstdlib>

struct StagedBattle
{
	static constexpr int kFirstStage = 101001, kBossStage = 501010;

	// The variables choose the battle and so have to be set before the scene loads. The final 1
	// replaces what an earlier test has set.
	StagedBattle(int stage, const std::string& team)
	{
		player.patience = 120;
		player.Resize(960, 540);
		setenv("DRAVIX_STAGE", std::to_string(stage).c_str(), 1);
		setenv("DRAVIX_TEAM", team.c_str(), 1);
		setenv("DRAVIX_LEVEL", "5", 1);
		Application::Instance().LoadScene(eSceneType::Lobby, "DravixTest");
		player.WaitUntil([] { return BattleManager::Find() && BattleManager::Find()->HasModel(); }, "the battle");
		// Comes before the switches, which have no effect outside QA.
		Application::Instance().IsQA = true;
		Battle().SetQASwitches({ .isEnableDmg = false, .isEnableSkillCoolTime = false });
	}

	static BattleManager& Battle() { return BattleManager::Instance(); }

	/// The others pass their turns until it is that unit's.
	BattleUnit& TurnOf(int tableId)
	{
		// The condition also acts: whenever another pupil is waiting for a choice, it passes that
		// turn.
		player.WaitUntil(
			[tableId] {
				if (Battle().IsWaitingForChoice() && Battle().CurrentUnit()->TableId != tableId)
					Battle().QATestPassPlayerTurn();
				return Battle().IsWaitingForChoice() && Battle().CurrentUnit()->TableId == tableId;
			},
			"the unit's turn");
		return *Battle().CurrentUnit();
	}
	// Bosses go to the front and the rest keep their order, so this is a living boss if there is
	// one and else the first living enemy. At least one has to be alive.
	static BattleUnit& Enemy()
	{
		UnitList units = Battle().Units().ActiveUnitList();
		std::ranges::stable_partition(units, &BattleUnit::IsBoss);
		return **std::ranges::find_if(units, [](const BattleUnit* unit) { return !unit->IsPlayer() && !unit->IsDead(); });
	}
	void Order(int tableId, eBattleAction action)
	{
		BattleUnit& unit = TurnOf(tableId);
		// The hit events of the animation tell whether the skill strikes: if none does, it is used
		// on the unit itself.
		const std::vector<sEvent>& events = *unit.GetAniEvent()->GetAniEventByStateName(EnumName(SkillAnimation(action)));
		const bool hurts =
			std::ranges::any_of(events, [](const sEvent& event) { return event.hitAniType != eAniEvent_HitAniType::Nothing; });
		// By way of the choice: it takes the reticle and the buttons away, and sets the camera.
		TargetPicker& picker = Battle().Picker();
		if (picker.PickingAction() != action)
			picker.ShowActionCursor(action, unit);
		picker.SetPickUnit(hurts ? Enemy() : unit);
	}
	template <class T>
	void WaitForActive()
	{
		player.WaitUntil([this] { return Active<T>() != nullptr; }, ClassInfo::Of<T>().Name());
	}
	// Looks at the first T in the world alone, and gives null if that one is switched off.
	template <class T>
	T* Active()
	{
		T* found = player.GetWorld().FindFirst<T>();
		return found != nullptr && found->IsActive() ? found : nullptr;
	}
	/// A row of pictures, "name-00" and on.
	void Film(const std::string& name, int pictures, float interval)
	{
		for (int i = 0; i < pictures; ++i)
		{
			// Shortened by two and a half frames, so the interval has to be longer than that.
			player.Wait(interval - 2.5f * Player::kFrame);
			player.TakePicture("directors/" + name + (i < 10 ? "-0" : "-") + std::to_string(i));
		}
	}

	Player player{ { .account = Account() } };
};
