// Figures on a bare field, without the flow: actions, reactions, moves and deaths.
#include "game/battle/model/FighterFactory.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/units/UnitAction.h"
#include "game/battle/scene/units/UnitAniMatCtrl.h"
#include "game/battle/scene/units/UnitMotion.h"
#include "game/battle/scene/units/UnitSpawn.h"
#include "game/characters/camera/DravixCamera.h"
#include "game/characters/model/FaceController.h"
#include "tests/support/model/FigureWorld.h"

#include <gtest/gtest.h>

#include <deque>
#include <numeric>

using enum eBattleAction;
using HitType = eAniEvent_HitAniType;

// The fixture is itself the stage on which its units act. They call back into it to find each
// other, to ask for hits and to report damage; it writes down what was asked and leaves out camera
// moves and effects, so a test can compare the requests with the group it handed over. Run is
// named explicitly because testing::Test has a member of that name too.
struct BattleUnits : testing::Test, FigureWorld, UnitStage
{
	using FigureWorld::Run;
	static constexpr int kKai = 1, kPudding = 901;

	BattleUnits()
	{
		// The sides stand six units apart on the z axis and face each other, so an ally starts at
		// z = -3.
		allyMark.SetPosition({ 0, 0, -3 });
		enemyMark.SetPosition({ 0, 0, 3 });
		enemyMark.SetForward(-kForward);
		Object& rig = world.Create("Rig");
		// The camera is there to be returned by GetDravixCamera; its rig stays switched off.
		rig.SetActive(false);
		camera = &rig.Add<DravixCamera>();
		camera->ViewType = eDravixViewType::TopView;
	}

	Task Load(const Fighter& fighter) { units.push_back(co_await CreateBattleUnitAsync(fighter, *this)); }
	// Builds the table row and the fighter, loads the figure to the end and puts it on its side's
	// mark. Units of one side share the same place. The reference stays usable after further
	// spawns, as units holds pointers.
	BattleUnit& Spawn(const UnitRow& row, eBattleUnitType side)
	{
		StageMonsterRow& monster = monsters.emplace_back();
		monster.MonKeyID = static_cast<int>(monsters.size());
		monster.Level = monster.Grade = 1;
		monster.Evol = 5;
		Fighter& fighter = fighters.emplace_back(MakeMonster(info, monster, row));
		// Allies are made by the monster factory as well and change sides here, before the figure
		// is loaded.
		fighter.UnitType = side;
		// Cut scenes are switched off so that an action plays as a plain clip on this stage.
		for (BattleUnitSkillParameter& skill : fighter.SkillParList)
			skill.Skill_CutScene = false;
		Await(tasks.Start(Load(fighter)));
		// Load appended the new unit before Await returned, so it is the last one.
		BattleUnit& unit = *units.back();
		unit.SetStartPos(GetRoundCenterPos(side).Position());
		unit.LookAtOpponents();
		return unit;
	}
	BattleUnit& Ally(int id) { return Spawn(Row(id), eBattleUnitType::Player); }
	BattleUnit& Enemy() { return Spawn(Row(kPudding), eBattleUnitType::Monster); }

	// Makes one record as the model would report it. Death is carried by actionLast and
	// after.IsDead, not by the hit points, which stay at 1 even for a killing blow.
	static AppliedRecord Blow(const BattleUnit& from, const BattleUnit& to, int hit, bool kills = false)
	{
		AppliedRecord blow{ .record = { hit, hit, from.BattleUnitID, to.BattleUnitID, eBOCheckTimingType::eBOTiming_Action,
								eBattleActionType::Damage },
			.shownKind = eBattleActionType::Damage,
			.toHp = 1,
			.actionLast = kills,
			.after = to.shown };
		blow.after.IsDead = kills;
		return blow;
	}
	// Each record goes into both lists of the group, so hit number n means the same blow in either
	// of them.
	static AppliedGroup Attack(const BattleUnit& from, const BattleUnit& to, eBattleAction action, int hits)
	{
		AppliedGroup group;
		group.data.CurActionUnitID = from.BattleUnitID;
		group.data.MainTargetID = to.BattleUnitID;
		group.data.BattleAction = action;
		for (int hit = 0; hit < hits; hit++)
			group.data.QuestUnitActionList.push_back(group.hits.emplace_back(Blow(from, to, hit)).record);
		return group;
	}
	void Finish(Task task)
	{
		const TaskHandle running = tasks.Start(std::move(task));
		// The limit turns an action that never ends into a failed assertion instead of a hanging
		// test.
		for (int frame = 0; frame < 1000 && running.IsRunning(); frame++)
			world.Step(kFrame);
		ASSERT_EQ(running.End(), eTaskEnd::Done);
	}
	static std::vector<int> Count(int hits)
	{
		std::vector<int> numbers(static_cast<size_t>(hits));
		std::iota(numbers.begin(), numbers.end(), 0);
		return numbers;
	}

	BattleUnit* GetActiveUnit(int64_t id) const override
	{
		const auto found = std::ranges::find(units, id, &BattleUnit::BattleUnitID);
		return found != units.end() ? *found : nullptr;
	}
	std::vector<BattleUnit*> GetActiveUnits() const override { return units; }
	const Object& GetRoundCenterPos(eBattleUnitType side) const override
	{
		return side == eBattleUnitType::Player ? allyMark : enemyMark;
	}
	Vec3 GetRoundCenter() const override { return Vec3(0); }
	void ShowActionData(const AppliedGroup& group, int hit, const HitLook& look) override
	{
		// Written down before the range check, so a request beyond the last hit still shows up in
		// the comparison.
		asked.push_back(hit);
		if (hit >= std::ssize(group.hits))
			return;
		BattleUnit* actor = GetActiveUnit(group.data.CurActionUnitID);
		BattleUnit* target = GetActiveUnit(group.data.MainTargetID);
		// Once false it stays false: one hit asked for outside a skill clip spoils the whole test.
		// The comparison relies on the skill clips following the other animations in the enum.
		wereInClip = wereInClip && actor->CurrentAni() >= eAnimation::QuestSkill1;
		target->ShowActionDataEvent(actor, group.hits[static_cast<size_t>(hit)], look);
	}
	void ShowProjectile(const AppliedGroup&, int hit, BattleUnit&, const sProjectileInfo&, const sEvent&) override
	{
		// A projectile counts as asked for when it is launched; nothing flies and nobody is
		// struck.
		asked.push_back(hit);
	}
	void ShowProjectileSingle(const AppliedGroup&, int hit, BattleUnit&, const sProjectileInfo&, const sEvent&) override
	{
		asked.push_back(hit);
	}
	void ShowTargetEffect(const AppliedGroup&, int, const std::string&) override {}
	void ShowTotalDamage(int damage) override { totalDamage += damage; }
	void OnRecordShown(BattleUnit&, BattleUnit*, const AppliedRecord&, const HitLook&) override {}
	DravixCamera& GetDravixCamera() const override { return *camera; }
	void PlayCamShake(eCameraShakeType, float, float) override {}
	float PlaySkillCameraEffect(BattleUnit*, const Vec3&, eSkillCameraType, float, bool, int) override { return 0; }
	Task SetCameraActionUnit(Ref<BattleUnit>, bool) override { co_return; }
	Task SetCameraEnemy(Ref<BattleUnit>, Ref<BattleUnit>) override { co_return; }
	SkillTimePath* GetBossOnlySkillPath(const std::string&) const override { return nullptr; }
	void SetSkillCutScene(bool) override {}
	void RefeshTimeScale() override {}

	// World belongs to a base class and is therefore ready before these members are initialised.
	Object& allyMark = world.Create("Allies");
	Object& enemyMark = world.Create("Enemies");
	DravixCamera* camera = nullptr;
	// A deque does not move its elements when it grows at the end, so references to earlier rows
	// and fighters survive each new spawn.
	std::deque<StageMonsterRow> monsters;
	std::deque<Fighter> fighters;
	std::vector<BattleUnit*> units;
	std::vector<int> asked;
	bool wereInClip = true;
	int totalDamage = 0;
	// Declared last and so destroyed first, while the fighters and lists that its tasks may use
	// still exist.
	TaskScope tasks;
};

TEST_F(BattleUnits, EveryPupilsClipsAskForEachHitOnceAndEndAtHome)
{
	BattleUnit& target = Enemy();
	for (const int id : { 1, 2, 3, 7, 12, 13, 15, 18, 19, 21, 49, 54 })
	{
		BattleUnit& pupil = Ally(id);
		EXPECT_NE(pupil.GetAniEvent()->AniFace(), nullptr);
		for (const BattleUnitSkillParameter& skill : pupil.GetFighter().SkillParList)
		{
			if (skill.Skill_BtnType != eActionBtnType::Active)
				continue;
			SCOPED_TRACE(skill.Skill_ID);
			asked.clear();
			const AppliedGroup group = Attack(pupil, target, skill.ActionType, skill.Skill_AttackCount);
			Finish(pupil.BO_Action(group, true, true));
			// Equal to 0, 1, 2 and so on up to the count in the table: no hit is missing, doubled
			// or out of order.
			EXPECT_EQ(asked, Count(skill.Skill_AttackCount));
			EXPECT_TRUE(wereInClip);
			EXPECT_EQ(pupil.Position(), pupil.StartPos);
			EXPECT_EQ(pupil.CurrentAni(), eAnimation::Idle01);
		}
		// The next pupil is put on the same spot.
		pupil.SetActive(false);
	}
}

TEST_F(BattleUnits, HitsWithoutEventsAreStillAskedFor)
{
	BattleUnit& target = Enemy();
	BattleUnit& whole = Ally(kKai);
	BattleUnit& eventless = Ally(kKai);
	// Without events no clip asks for a hit, so the action has to make up for all five by itself.
	eventless.GetAniEvent()->SetEvents({}, 0, false);
	BattleUnit& hanging = Ally(kKai);
	// This actor is already in the air when its action begins, and still has to strike and come
	// home.
	hanging.UnitResCtrl().StartAirBorne(1, 0, 0, eAnimation::AirBorneStart, eAnimation::AirBorneIdle);
	for (BattleUnit* actor : { &whole, &eventless, &hanging })
	{
		asked.clear();
		const AppliedGroup group = Attack(*actor, target, Skill_1, 5);
		Finish(actor->BO_Action(group, true, true));
		EXPECT_EQ(asked, Count(5));
		EXPECT_EQ(actor->Position(), actor->StartPos);
	}
}

TEST_F(BattleUnits, AnActionEndsWithWhoeverAwaitsIt)
{
	BattleUnit& target = Enemy();
	BattleUnit& kai = Ally(kKai);
	// Held by pointer so that the test can destroy the group while its clip would still have been
	// running.
	auto group = std::make_unique<AppliedGroup>(Attack(kai, target, Skill_1, 1));
	const TaskHandle action = tasks.Start(kai.BO_Action(*group, true, true));
	for (int frame = 0; frame < 500 && kai.CurrentAni() != eAnimation::QuestSkill1; frame++)
		world.Step(kFrame);
	// The order matters: after the stop nothing may touch the group any more, and the frames that
	// follow would expose an event that still did.
	action.Stop();
	group.reset();
	Run(3);
	EXPECT_FALSE(kai.IsActing());
	EXPECT_TRUE(asked.empty());
}

TEST_F(BattleUnits, ALaunchedUnitIsJuggledLandsAndWalksBack)
{
	BattleUnit& target = Enemy();
	BattleUnit& kai = Ally(kKai);
	sEvent launch;
	launch.behaviour = eBehaviour::AirBorneStart;
	launch.height = 1;
	launch.distance = -1;
	launch.endFrame = 6;
	const AppliedGroup group = Attack(kai, target, Skill_1, 2);
	// The launch event finds whom to throw through the group, so the group must be set first. It
	// is a local variable and is taken away again at the end of the test.
	kai.Action().Events().SetGroup(&group);
	kai.Action().Events().OnAniEvent(launch);
	Run(0.3f);
	EXPECT_TRUE(target.UnitResCtrl().IsAirBorne());
	target.ShowActionDataEvent(&kai, group.hits[0], { .type = HitType::HitS, .pause = 3, .height = 0.5f });
	Run(0.2f);
	// Launched to 1 and lifted by another 0.5.
	EXPECT_NEAR(target.Position().y, 1.5f, 0.12f);
	target.ShowActionDataEvent(&kai, group.hits[1], { .type = HitType::AirBorneEnd });
	Run(3);
	EXPECT_FALSE(target.UnitResCtrl().IsHitAniPlaying() || target.UnitResCtrl().IsPlayMoveEvt());
	EXPECT_EQ(target.Position(), target.StartPos);
	EXPECT_EQ(target.CurrentAni(), eAnimation::Idle01);
	kai.Action().Events().SetGroup(nullptr);
}

TEST_F(BattleUnits, WhoeverIsCheeredOnTheWayBackComesBackAllTheSame)
{
	BattleUnit& target = Enemy();
	UnitActionResponseCtrl& reactions = target.UnitResCtrl();
	reactions.StartKnockBack(-1, 6, eAnimation::KnockBackStart, eAnimation::KnockBackIdle);
	Run(0.5f);
	reactions.EndKnockBack(0, eAnimation::KnockBackEnd, eAnimation::Idle01);
	Run(0.1f);
	// Comes 0.1 s into the way back, while the unit is still away from its place. The new reaction
	// may replace the clip but not the return.
	reactions.PlayHitAni(eAnimation::BuffResponse);
	EXPECT_NE(target.Position(), target.StartPos);
	EXPECT_TRUE(reactions.IsPlayMoveEvt()) << "Nobody acts before.";
	Run(3);
	EXPECT_EQ(target.Position(), target.StartPos);
}

TEST_F(BattleUnits, OnlyBlowsCountTowardsTheTotalDamage)
{
	BattleUnit& kai = Ally(kKai);
	BattleUnit& target = Enemy();
	AppliedRecord blow = Blow(kai, target, 0);
	blow.record.Value3 = 30;
	target.ShowActionDataEvent(&kai, blow);
	EXPECT_EQ(totalDamage, 30);
	// Value4 is a set of bits indexed by damage type. The same 30 points now count as damage over
	// time, and the total stays where it was.
	blow.record.Value4 = 1 << static_cast<int>(eBattleActionDmgType::DotDmg); // as poison at a turn's start
	target.ShowActionDataEvent(&kai, blow);
	EXPECT_EQ(totalDamage, 30);
}

TEST_F(BattleUnits, NothingButARevivalCutsADeathOff)
{
	const struct
	{
		const char* name;
		void (*meddle)(BattleUnit&);
	} cases[] = {
		{ "left alone", [](BattleUnit&) {} },
		{ "cleared", [](BattleUnit& unit) { unit.UnitResCtrl().Clear(); } },
		{ "told to idle", [](BattleUnit& unit) { unit.PlayIdleAni(); } },
		{ "struck", [](BattleUnit& unit) { unit.UnitResCtrl().PlayHitAni(eAnimation::Down); } },
	};
	BattleUnit& kai = Ally(kKai);
	BattleUnit& target = Enemy();
	// Four kinds of meddling, each on the ground and in the air, make eight deaths.
	for (const bool inTheAir : { false, true })
		for (const auto& test : cases)
		{
			SCOPED_TRACE(test.name);
			if (inTheAir)
				target.UnitResCtrl().StartAirBorne(1, 0, 0, eAnimation::AirBorneStart, eAnimation::AirBorneIdle);
			target.ShowActionDataEvent(&kai, Blow(kai, target, 0, true));
			test.meddle(target);
			EXPECT_TRUE(target.IsDissolveEff());
			Run(3);
			EXPECT_FALSE(target.IsDissolveEff() || target.IsActive());
			EXPECT_EQ(target.Position().y, 0);
			// Brings the unit back to life for the next case.
			target.SyncStatus();
		}

	target.ShowActionDataEvent(&kai, Blow(kai, target, 0, true));
	Run(1.6f); // it is dissolving
	target.SyncStatus();
	Run(3);
	EXPECT_TRUE(target.IsActive());
	// A revival in the middle of dissolving must also reset the material, or the unit would return
	// half invisible.
	EXPECT_EQ(target.GetAniEvent()->ListMtrl().front()->GetFloat("_DissolveThreshold"), 0);
}

TEST_F(BattleUnits, WhatFloatsOverASleeperSitsDownWithHimAndDoesNotNod)
{
	BattleUnit& kai = Ally(kKai);
	Run(0.5f);
	const Vec3 bar = kai.HpBarGo->Position(), aim = kai.HitPosGo->Position();
	kai.PlayAni(eAnimation::Sleep);
	Run(4); // once through the nodding
	const float asleep = kai.HpBarGo->Position().y;
	EXPECT_LT(asleep, bar.y - 0.4f);
	EXPECT_GT(asleep, kai.GetAniEvent()->kNeckBoneTr->Position().y + 0.3f) << "It lies over his face.";
	EXPECT_LT(kai.HitPosGo->Position().y, kai.GetAniEvent()->kNeckBoneTr->Position().y);
	// Samples another 4 s of sleep. The comparison is exact, so the bar may not follow the head
	// even slightly.
	for (int i = 0; i < 20; i++)
	{
		Run(0.2f);
		EXPECT_EQ(kai.HpBarGo->Position().y, asleep);
	}
	kai.PlayAni(eAnimation::Idle01);
	Run(1);
	EXPECT_EQ(kai.HpBarGo->Position(), bar);
	EXPECT_EQ(kai.HitPosGo->Position(), aim);
}

TEST_F(BattleUnits, EveryKindOfMoveEnds)
{
	using enum eMovementType;
	// The moves start at z = -3 and are given z = 2 as their target. A speed of 0 must still
	// arrive. Move_Forward ignores the target: at speed 5 its six frames take 0.2 s at 30 a
	// second, which is one unit, from -3 to -2.
	const struct
	{
		eMovementType kind;
		float speed;
		bool isCutFrame;
		float z;
	} cases[] = { { Move_Target, 10, false, 2 }, { Move_Target, 0, false, 2 }, { Move_Back, 1, true, 2 },
		{ Tel_Back, 1, false, 2 }, { Move_Forward, 5, false, -2 }, { Stop_Fix, 1, false, -3 } };
	BattleUnit& kai = Ally(kKai);
	UnitMovement& move = kai.Owner().Add<UnitMovement>();
	move.kPlayAni = eAnimation::Dash;
	move.kEndFrame = 6;
	for (const auto& test : cases)
	{
		SCOPED_TRACE(EnumName(test.kind));
		kai.SetPosition(kai.StartPos);
		move.kMovementType = test.kind;
		move.kSpeed = test.speed;
		move.kIsCutFrame = test.isCutFrame;
		Finish(kai.Motion().PlayMovement(move, { 0, 0, 2 }, nullptr));
		EXPECT_NEAR(kai.Position().z, test.z, 1e-4f);
	}
}

TEST_F(BattleUnits, ATimedMoveCallsBackOnceOnArrival)
{
	BattleUnit& kai = Ally(kKai);
	int calls = 0;
	// From x = 0 to 4 in one second, so half a second later he should be near 2.
	kai.Motion().MoveUnit({ 4, 0, -3 }, 1, [&] { calls++; });
	Run(0.5f);
	EXPECT_NEAR(kai.Position().x, 2, 0.2f);
	EXPECT_EQ(calls, 0);
	Run(1);
	EXPECT_EQ(kai.Position().x, 4);
	kai.Motion().StopMove();
	EXPECT_EQ(kai.CurrentAni(), eAnimation::RunStop);
	Run(2);
	EXPECT_EQ(kai.CurrentAni(), eAnimation::Idle01);

	kai.SetActive(false);
	kai.Motion().MoveUnit(Vec3(0), 0, [&] { calls++; });
	EXPECT_EQ(kai.Position().x, 4);
	// The one call dates from the first move. On an inactive unit a move neither shifts it nor
	// calls back, even with no time to wait.
	EXPECT_EQ(calls, 1);
}

TEST_F(BattleUnits, TurnsCountFramesAndALookLastsUntilItIsStopped)
{
	BattleUnit& kai = Ally(kKai);
	BattleUnit& enemy = Enemy();
	UnitMotion& motion = kai.Motion();
	const auto faces = [&](const Vec3& point) {
		// A dot product above 0.9999 allows less than one degree of error.
		return dot(kai.Owner().Forward(), Normalized(point - kai.Position())) > 0.9999f;
	};

	enemy.SetPosition({ 5, 2, -3 });
	const TaskHandle turn = tasks.Start(motion.LookAtTargetUnitWithTime(enemy, 0.1f));
	// One step of 0.3 s is already longer than the turn of 0.1 s, yet it takes five of them: a
	// long frame does not cut the turn short.
	for (int frame = 0; frame < 5; frame++)
	{
		EXPECT_TRUE(turn.IsRunning());
		world.Step(0.3f);
	}
	EXPECT_TRUE(faces(enemy.Position()));
	world.Step(kFrame);
	EXPECT_EQ(turn.End(), eTaskEnd::Done);

	// Computed before both units move. The look keeps to the point where the head was when it
	// began and does not follow the enemy.
	const Vec3 head = enemy.Position() + kUp * kai.UnitInfo()->Height;
	tasks.Start(motion.LookAtTarget(enemy));
	kai.SetPosition({ 9, 0, 0 });
	enemy.SetPosition(Vec3(0));
	world.Step(kFrame);
	EXPECT_TRUE(faces(head));
	// Ends the look, which would otherwise keep turning him back to the old point.
	kai.BattleEnd();
	motion.ReturnPosition(kForward);
	world.Step(kFrame);
	EXPECT_TRUE(faces({ 9, 0, 1 }));

	motion.SetNeckTarget(&enemy);
	EXPECT_EQ(motion.NeckTarget(), &enemy);
	// A unit cannot look at itself, so this clears the target.
	motion.SetNeckTarget(&kai);
	EXPECT_EQ(motion.NeckTarget(), nullptr);
}

TEST_F(BattleUnits, AMaterialCurveRunsOverItsStateAndRestarts)
{
	BattleUnit& kai = Ally(kKai);
	const MaterialPtr material = kai.GetAniEvent()->ListMtrl().front();
	cAniCurveInfo curve;
	curve.TargetMatName = material->BaseName();
	curve.TargetProperty = "_DissolveThreshold";
	curve.EndValue = 1;
	UnitAniMatCtrl& curves = kai.Owner().Add<UnitAniMatCtrl>();
	curves.kAniMatList.push_back({ eAnimation::Win, { curve } });
	// The second round starts with the property at about 0.5 and must read 0.5 again after half a
	// second, which proves that the curve began anew.
	for (int play = 0; play < 2; play++)
	{
		curves.PlayAni(*kai.GetAniEvent(), eAnimation::Win, 1);
		Run(0.5f);
		EXPECT_NEAR(material->GetFloat("_DissolveThreshold"), 0.5f, 0.05f);
	}
	// 1.1 s in all, past the length of 1 s: the end value stays.
	Run(0.6f);
	EXPECT_EQ(material->GetFloat("_DissolveThreshold"), 1);
}
