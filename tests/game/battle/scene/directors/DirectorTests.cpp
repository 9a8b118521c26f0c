// However a timeline ends, the battle is as it was before.
#include "StagedBattle.h"
#include "engine/animation/VirtualCamera.h"
#include "engine/scene/Template.h"
#include "game/battle/scene/directors/DravixDirector.h"
#include "game/battle/scene/directors/DravixSkillCutScene.h"
#include "game/battle/scene/directors/SkillTimePath.h"
#include "game/battle/scene/directors/WinDirector.h"
#include "game/battle/scene/level/DravixBackground.h"
#include "game/battle/scene/units/UnitAction.h"
#include "game/battle/scene/units/UnitActionResponseCtrl.h"
#include "game/characters/model/AttachObject.h"

using enum eBattleAction;

// Table ids, as the team strings spell them: "19,54" is Lumi and Yoru.
static constexpr int kAkane = 7, kLumi = 19, kGin = 21, kYoru = 54;

// Passes when no VirtualCamera is active and the main camera is back on its rig. The local
// position measures the camera from its parent, so the rig itself may stand anywhere. The layer
// checks catch a cut-scene's culling mask that has been left in place.
static void ExpectTheBattlesOwnCamera(StagedBattle& staged)
{
	const Camera& camera = *staged.Battle().View().Rig().kMainCamera;
	EXPECT_EQ(staged.Active<VirtualCamera>(), nullptr);
	EXPECT_LT(glm::length(camera.Owner().LocalPosition()), 0.2f) << "off its rig by more than a shake";
	EXPECT_TRUE(camera.Draws(static_cast<int>(eLayer::Player)));
	EXPECT_FALSE(camera.Draws(static_cast<int>(eLayer::Director)));
}

// One battle serves all the cases, so each starts from what the one before has left. Each orders
// the same skill, interrupts its cut-scene, times it and then compares the boss, the speed and the
// camera with what they were.
TEST(CutScene, EveryWayOutPutsTargetsCameraAndSpeedBack)
{
	// The order matters: the last case toggles the cut-scene type and does not toggle it back.
	const struct
	{
		const char* name;
		std::function<void(StagedBattle&)> interrupt;
		float shortest, longest; // seconds of the play
	} cases[] = {
		{ "played out", [](StagedBattle&) {}, 3.5f, 6 },
		{ "tapped too early",
			[](StagedBattle& s) {
				// Taps as soon as the cut-scene is active. The bounds are those of a full play, so
				// this tap must be ignored.
				s.player.TapAt({ 0.5f, 0.5f });
			},
			3.5f, 6 },
		{ "tapped",
			[](StagedBattle& s) {
				// The comma operator finishes the wait before the tap. With 2 s as the upper
				// bound, the play has about 0.4 s to end once it is tapped.
				s.player.Wait(1.6f), s.player.TapAt({ 0.5f, 0.5f });
			},
			1.6f, 2 },
		{ "set to skip", [](StagedBattle& s) { s.Battle().ToggleCutSceneType(); }, 1.4f, 1.7f },
	};
	StagedBattle staged(StagedBattle::kBossStage, "21");
	for (const auto& test : cases)
	{
		SCOPED_TRACE(test.name);
		staged.TurnOf(kGin);
		staged.Battle().Speed().SetBattleTimeScale(1);
		BattleUnit& boss = staged.Enemy();
		// Taken before the order, because the cut-scene may hang its target under another parent.
		const Object* parent = boss.Owner().Parent();
		// isEnableDmg is not named here and takes its default, unlike in the StagedBattle
		// constructor, so that this order can cost the boss HP. Damage goes off again once the
		// cut-scene has begun.
		staged.Battle().SetQASwitches({ .isEnableSkillCoolTime = false });
		staged.Order(kGin, Skill_3);
		staged.WaitForActive<DravixSkillCutScene>();
		staged.Battle().SetQASwitches({ .isEnableDmg = false, .isEnableSkillCoolTime = false });
		EXPECT_TRUE(boss.IsOnLayer(eLayer::Director));

		// Real time keeps the bounds independent of the world's time scale, which is checked on
		// its own further down.
		const double start = staged.player.GetWorld().RealTime();
		test.interrupt(staged);
		staged.player.WaitUntil([&] { return !staged.Active<DravixSkillCutScene>(); }, "its end");
		const double seconds = staged.player.GetWorld().RealTime() - start;
		EXPECT_TRUE(seconds >= test.shortest && seconds <= test.longest) << seconds;

		staged.player.Wait(0.2f);
		EXPECT_EQ(boss.Owner().Parent(), parent);
		EXPECT_FALSE(boss.IsOnLayer(eLayer::Director));
		EXPECT_EQ(staged.player.GetWorld().TimeScale(), staged.Battle().Speed().GetBattleTimeScale());
		// By Gin's next turn the action and the turns of the others are over, so the boss has to
		// stand at his start again.
		staged.TurnOf(kGin);
		EXPECT_LT(glm::distance(boss.Position(), boss.StartPos), 0.05f);
		// The unit carries the HP that is shown, its fighter that of the model. A hit lost or
		// shown twice by an early end would set them apart.
		EXPECT_EQ(boss.GetHP(), boss.GetFighter().GetHP());
		ExpectTheBattlesOwnCamera(staged);
	}
	// Without a hit that landed, the comparison of HP in the loop would hold for two untouched
	// values and prove nothing.
	EXPECT_LT(staged.Enemy().GetHP(), staged.Enemy().GetMaxHp());
}

// Ends the battle in the middle of a cut-scene. The same animation is played before and after the
// end: its sound must be missing the first time and heard the second, which also proves that the
// animation has a sound at all.
TEST(CutScene, EndsWithABattleThatIsStopped)
{
	StagedBattle staged(StagedBattle::kFirstStage, "7");
	staged.Order(kAkane, Skill_3);
	staged.WaitForActive<DravixSkillCutScene>();
	staged.Enemy().PlayAni(eAnimation::DmgBlock);
	EXPECT_FALSE(staged.player.HasHeard("block")) << "the timeline has the sounds of its targets";
	staged.Battle().ForceBattleEnd();
	staged.player.Step();
	EXPECT_EQ(staged.Active<DravixSkillCutScene>(), nullptr);
	staged.Enemy().PlayAni(eAnimation::DmgBlock);
	EXPECT_TRUE(staged.player.HasHeard("block"));
	EXPECT_TRUE(staged.Enemy().Owner().IsActive());
	ExpectTheBattlesOwnCamera(staged);
}

// Runs two kinds of camera path one after the other, a skill's own and that of a joint skill.
// TurnOf serves as the wait: by Lumi's next turn the path must have given the camera back.
TEST(SkillCameras, HandTheCameraBack)
{
	StagedBattle staged(StagedBattle::kFirstStage, "19,54");
	staged.TurnOf(kYoru);
	staged.Battle().View().SetViewType(eDravixViewType::ActionView);
	staged.Order(kLumi, Skill_2);
	staged.WaitForActive<SkillTimePath>();
	staged.TurnOf(kLumi);
	ExpectTheBattlesOwnCamera(staged);

	const int partners[] = { kLumi, kYoru };
	// Sets the gauge of the pair by hand, so that Skill_Relation can be ordered at once.
	staged.Battle().SetUnitRelationSkillGauge(true, partners, kLumi, 1000);
	staged.Order(kLumi, Skill_Relation);
	staged.WaitForActive<RelationTimePath>();
	staged.TurnOf(kLumi);
	ExpectTheBattlesOwnCamera(staged);
}

// The two teams hold the same four units, with Lumi and Yoru first in one and last in the other,
// so that the picture is checked from both arrangements.
TEST(SkillCameras, WhoeverStaysInAJointAttackHidesNobody)
{
	for (const char* team : { "19,54,7,3", "7,3,19,54" })
	{
		StagedBattle staged(103001, team);
		staged.TurnOf(kLumi);
		staged.Battle().View().SetViewType(eDravixViewType::ActionView);
		const int partners[] = { kLumi, kYoru };
		staged.Battle().SetUnitRelationSkillGauge(true, partners, kLumi, 1000);
		staged.Order(kLumi, Skill_Relation);
		staged.WaitForActive<RelationTimePath>();
		const BattleUnit& lumi = *staged.Battle().CurrentUnit();
		// The camera path starts before the attack does. Waiting until Lumi has struck somebody,
		// and 0.6 s more, puts the check into the blow itself.
		staged.player.WaitUntil([&] { return !lumi.Action().Struck().empty(); }, "the attack itself");
		staged.player.Wait(0.6f);
		const Lens lens = Lens::Of(*staged.Battle().View().Rig().kMainCamera);
		for (const BattleUnit* other : staged.Battle().Units().ActiveUnitList())
		{
			// Yoru and the enemies count; the allies who only stand by may be covered. Lumi is in
			// the list too, but fails both conditions and so is not compared with herself.
			const bool isFighting = other->TableId == kYoru || !other->IsPlayer();
			EXPECT_FALSE(isFighting && Covers(lens, FigureOf(lumi), FigureOf(*other))) << team << ": " << other->TableId;
		}
	}
}

TEST(SkillCameras, KeepATallBossesHeadInView)
{
	StagedBattle staged(StagedBattle::kBossStage, "7,19");
	for (const auto& [pupil, action] : { std::pair(kAkane, Skill_2), std::pair(kLumi, Skill_2) })
	{
		staged.TurnOf(pupil);
		staged.Battle().View().SetViewType(eDravixViewType::ActionView);
		staged.Order(pupil, action);
		staged.WaitForActive<SkillTimePath>();
		staged.player.Wait(1.2f); // Lumi's begins with herself
		// If the path had already ended, the checks below would measure the battle's own camera.
		ASSERT_NE(staged.Active<SkillTimePath>(), nullptr);
		const BattleUnit& boss = staged.Enemy();
		// The head is reckoned from the start position and the height in the unit's table row, so
		// the pose of the moment does not matter.
		const Vec3 head =
			staged.Battle().View().Rig().kMainCamera->WorldToViewport(boss.StartPos + kUp * boss.UnitInfo()->Height);
		// The depth is checked as well, since a point behind the camera has no meaningful height
		// in the picture. In y, 1 is the upper edge, which leaves a margin of 0.03.
		EXPECT_GT(head.z, 0) << pupil;
		EXPECT_LT(head.y, 0.97f) << pupil;
	}
}

// Follows the attacker through the picture until her first blow lands, then compares her place
// with that of her target.
TEST(SkillCameras, ShowTheAttackerAllTheWayAndBesideHerTarget)
{
	StagedBattle staged(StagedBattle::kFirstStage, "7,54");
	staged.Battle().View().SetViewType(eDravixViewType::ActionView);
	for (const auto& [pupil, action] : { std::pair(kAkane, Skill_1), std::pair(kYoru, Skill_1), std::pair(kYoru, Skill_2) })
	{
		SCOPED_TRACE(std::to_string(pupil) + " " + EnumText(action));
		const BattleUnit& attacker = staged.TurnOf(pupil);
		BattleUnit& enemy = staged.Enemy();
		const auto seen = [&](const BattleUnit& unit) {
			return staged.Battle().View().Rig().kMainCamera->WorldToViewport(unit.HitPosGo->Position());
		};
		staged.Order(pupil, action);
		float leftmost = 1, lowest = 1;
		// The condition also takes the samples: each time it is asked, it lowers the two minima,
		// so they cover the whole way to the blow.
		staged.player.WaitUntil(
			[&] {
				const Vec3 place = seen(attacker);
				leftmost = std::min(leftmost, place.x);
				// Behind the camera counts as height 0, which fails the check below.
				lowest = std::min(lowest, place.z > 0 ? place.y : 0);
				return enemy.UnitResCtrl().IsHitAniPlaying();
			},
			"the first blow");
		EXPECT_GT(leftmost, 0.1f);
		EXPECT_GT(lowest, 0.2f) << "behind the team's cards";
		// The wait has ended on the blow, so both places are those of that moment. The enemy has
		// to be at least 0.08 of the picture's width to the right.
		EXPECT_GT(seen(enemy).x - seen(attacker).x, 0.08f) << "she hides whom she strikes";
	}
}

// The unit whose turn it is when the battle is won is the hero and takes root 0. The others fill
// the roots from 1 on, in the order of the list.
TEST(WinDirector, StandsEverybodyOnARootOfTheirOwn)
{
	StagedBattle staged(StagedBattle::kFirstStage, "7,19,21,54");
	BattleUnit& hero = staged.TurnOf(kGin);
	staged.Battle().WinLoseCheck(true);
	staged.WaitForActive<WinDirector>();
	const std::vector<Object*>& roots = staged.Active<WinDirector>()->kAllyRootTrList;
	std::size_t next = 1;
	for (const BattleUnit* ally : staged.Battle().Units().AllyUnitList())
	{
		// next advances for the others alone. With Gin as hero and a list of 7, 19, 21, 54, the
		// roots are 1, 2, 0, 3.
		EXPECT_LT(glm::distance(ally->Position(), roots[ally == &hero ? 0 : next++]->Position()), 0.01f) << ally->TableId;
	}
}

TEST(WinDirector, NoWeaponReachesOverANeighbour)
{
	StagedBattle staged(StagedBattle::kFirstStage, "7,19,21,12");
	staged.TurnOf(kLumi);
	staged.Battle().WinLoseCheck(true);
	staged.WaitForActive<WinDirector>();
	// The map sorts by the x of the viewport, so its first entry stands leftmost and its last
	// rightmost.
	std::map<float, int>
		row; // from the left of the picture, towards which Gin holds his broad blade, and Hana a fan to the right
	for (const BattleUnit* ally : staged.Battle().Units().AllyUnitList())
		row[staged.Battle().View().Rig().kMainCamera->WorldToViewport(ally->Position()).x] = ally->TableId;
	EXPECT_EQ(row.begin()->second, kGin);
	EXPECT_EQ(row.rbegin()->second, 12);
}

// Plays the same one-second timeline through two directors, one that finds Lumi by her place and
// one that finds her by name. Each also has an "Absent" entry, which must not stop the play.
TEST(BackgroundDirectors, BindAlliesByPlaceOrNameAndSwitchThemselvesOff)
{
	StagedBattle staged(StagedBattle::kFirstStage, "7,19");
	BattleUnit& lumi = staged.TurnOf(kLumi);
	const auto make = [&]() -> Object& {
		Object& root = staged.player.GetWorld().Create("Opening");
		root.SetActive(false);
		root.Add<TimelinePlayer>().SetTimeline(
			ReadTimeline("<timeline length='1'><activation name='Hero'><clip start='0.5' length='0.5'/></activation>"
						 "<unit name='Absent'><clip start='0' length='1' kPlayAnimType='Win'/></unit></timeline>"));
		return root;
	};
	// Samples at about 0.2, 0.7 and 1.2 s: before the clip that starts at 0.5, within it, and past
	// the end at 1. Lumi is switched on again at the end, because the next play needs her.
	const auto expectOnePlay = [&](const Object& root) {
		staged.player.Wait(0.2f);
		EXPECT_FALSE(lumi.Owner().IsActive());
		staged.player.Wait(0.5f);
		EXPECT_TRUE(lumi.Owner().IsActive());
		staged.player.Wait(0.5f);
		EXPECT_FALSE(root.IsActive());
		lumi.Owner().SetActive(true);
	};

	DravixRoundDirector& byPlace = make().Add<DravixRoundDirector>();
	byPlace.kRoundInfos = { { eRoundDirectorType::Unit_Transform, "Hero", lumi.PosIndex },
		{ eRoundDirectorType::Unit_Anim, "Absent", 3 } };
	byPlace.Init();
	byPlace.PlayRoundDirector();
	expectOnePlay(byPlace.Owner());

	DravixDirector& byName = make().Add<DravixDirector>();
	byName.Infos = { { eDirectorTrackType::Char, "Hero", lumi.Owner().Name() },
		{ eDirectorTrackType::Char, "Absent", "Nobody" } };
	// It has to hang under the background before Load runs, or it would not be among what Load
	// prepares.
	byName.Owner().SetParent(&staged.Battle().BackGroundObj()->Owner());
	const TaskHandle loading = staged.Battle().StartTask(staged.Battle().Directors().Load()); // prepares all that a place has
	// PlayDirector follows without a wait, so the loading must be done at once.
	EXPECT_FALSE(loading.IsRunning());
	byName.PlayDirector();
	expectOnePlay(byName.Owner());
}

// Builds each director from prefab text and calls its operation by name. The weapon in the socket
// must go, while a plain child beside it stays.
TEST(ItemDirectors, ClearTheirSockets)
{
	// Each start closes the root's tag and opens its field of sockets; the text below goes on with
	// the item and closes both.
	const std::pair<std::string, const char*> cases[] = {
		{ "class='ItemChangeDirector' m_beforeCardSockets='Frame' m_afterCardSockets='Card'><field name='m_afterCharSockets'>",
			"Eraser" },
		{ "class='ItemWakeUpDirector' kCardSockets='Card'><field name='kWeaponSockets'>", "DestroyItem" },
	};
	for (const auto& [start, operation] : cases)
	{
		const std::string text = "<object name='Show' " + start +
			"<item m_SocketR='Right' m_SocketL='Left'/></field>"
			"<object name='Right'><object name='Sword' class='AttachObject'/><object name='Glow'/></object><object name='Left'/>"
			"<object name='Frame'><object name='Card'/></object></object>";
		World world;
		// Serves "Show.prefab" and nothing else.
		Templates templates(
			[&](const std::string& address) { return address == "Show.prefab" ? std::optional(text) : std::nullopt; });
		Object& show = templates.Create("Show", world);
		Component& director = *show.Find<Component>();
		director.Class().FindOperation(operation)->call(director, {});
		EXPECT_EQ(show.FindInTree<AttachObject>(true), nullptr) << operation;
		EXPECT_NE(show.FindChild("Right/Glow"), nullptr) << operation;
		EXPECT_FALSE(show.FindChild("Frame")->IsActive()) << operation;
	}
}
