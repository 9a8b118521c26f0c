// Whole battles in the real scene, of every mode, fought and then watched again. Whatever the player is shown when a turn comes
// must be what the model says.
#include "tests/support/game/BattlePlayer.h"

#include "engine/render/Renderer.h"
#include "engine/widget/UIEvents.h"
#include "game/battle/scene/directors/DravixSkillCutScene.h"
#include "game/battle/scene/widgets/FloatingTexts.h"
#include "game/requests/SchoolRequests.h"
#include "game/rules/Pictures.h"
#include "game/screens/UIAssets.h"
#include "game/state/TowerData.h"
#include "game/ui/battle/hud/HudHpBars.h"
#include "game/ui/battle/hud/UIDravixPlayPopup.h"

namespace
{
// One row of the table at the end. A stage of 0 also decides how the battle is watched again: the
// arena is replayed as an arena battle, whatever has another stage as a tower battle.
struct Watched
{
	const char* name;
	int stage; // 0: the arena
	// False ends the test after the first fight, so that WatchAgain is not called for that mode.
	bool hasReplay = true;
};

// Fights a battle by hand and compares the scene with the model as it goes. Two hooks do the work:
// OnStep compares the whole field when somebody is about to act, and the callback of FightToTheEnd
// looks at numbers, cut-scenes and buttons between the steps. Fight and WatchAgain share both
// through Watch, so a replay has to pass the same checks.
class Onlooker : public BattlePlayer
{
public:
	void Fight(const Watched& mode)
	{
		// Without auto play the battle stops for a choice, and that is when CompareButtons has
		// something to compare.
		Start(mode.stage, { .team = { 7, 21, 19, 2 }, .level = 34, .autoType = eBattleAutoType::NONE, .skipsCutScenes = true });
		Watch();
	}

	// Needs a battle that Fight has brought to its end, because the replay is taken from that
	// battle's model.
	void WatchAgain(const Watched& mode)
	{
		// The replay goes through bytes and back, so whatever the format loses shows up as another
		// verdict or another number of turns. The arena gets no data here and has to manage with
		// what the fight itself left behind.
		const bool isArena = mode.stage == 0;
		if (!isArena)
			Info().TowerReplayData = ReplayData::FromBytes(Info(), Battle().Model().GetTowerReplay().ToBytes());
		WaitForWhatFollows();
		WaitUntil([] { return !Application::Instance().IsLoadingScene(); }, "the last scene");
		// A campaign or dungeon fight is replayed under the tower's battle type, too, since its
		// record was put into TowerReplayData above.
		Info().BattleOrder = { .BattleType = isArena ? eBattleType::QUEST_ARENA_BATTLE : eBattleType::QUEST_ARENA_TOWER,
			.IsReplay = true };
		Enter();
		Watch();
	}

	int turns = 0;

private:
	void Watch()
	{
		// Both are compared between the fight and its replay. Left as they were, the turns would
		// add up over the two runs and an old verdict could pass for the new one.
		turns = 0;
		verdict = eBattleEndFlag::NONE;
		// The capture takes the handler that is there before the assignment replaces it, and calls
		// it first, so the log goes on.
		Battle().OnStep = [this, log = Battle().OnStep](eBOCheckTimingType timing, const BattleStep& step) {
			log(timing, step);
			// CompareField reads the first group without asking, so a step without groups must not
			// reach it. Such a step is not counted as a turn either.
			if (timing == eBOCheckTimingType::eBOTiming_ActionBefore && !step.groups.empty())
				CompareField(step);
		};
		FightToTheEnd([this] {
			LookForNumbers();
			LookForLeavers();
			if (!Battle().IsWaitingForChoice())
				return;
			CompareButtons();
			const BattleUnit& unit = *Battle().CurrentUnit();
			const eBattleAction action = GetUseAction(Battle().Model().Field(), unit.GetFighter());
			// Asking again before the second tap keeps it from falling into a later moment, if the
			// first one was enough.
			for (int taps = 0; taps < 2 && Battle().IsWaitingForChoice(); taps++) // the first only aims
				Screen<UIDravixPlayPopup>()->SetActionBtn(action);
		});
	}

	std::string Turn() const { return "Turn " + std::to_string(Battle().Model().Field().BattleTurn) + ", "; }

	/// Wherever the camera goes, whoever is struck or healed has to be seen with his number.
	void LookForNumbers()
	{
		const Vec2 screen = GetWorld().Get<Renderer>().ScreenSize();
		// The set holds the numbers now on show. Insertion succeeds just once per showing, so the
		// place is checked when the number appears and not while it drifts. Hiding erases it, so a
		// widget that is used again is checked again.
		for (const UIDamageText* text : GetWorld().FindAll<UIDamageText>())
			if (text->IsHide())
				_numbers.erase(text);
			else if (_numbers.insert(text).second)
			{
				const Widget& label = *text->Owner().FindAllInTree<Widget>().front();
				// The middle of the number counts: one that is cut off at the edge still passes as
				// long as its centre is inside.
				const Vec2 place = GetWorld().Get<UIEvents>().PixelsOf(label).Center();
				EXPECT_TRUE(place.x > 0 && place.y > 0 && place.x < screen.x && place.y < screen.y)
					<< Turn() << text->Parent()->Owner().Name() << "'s number is out of the picture";
				// A new number marks the moment of a blow, which is when the pupils have to be in
				// the picture.
				LookForPupils();
			}
	}

	/// Whoever is struck in a cut-scene keeps to the place that it gives her.
	void LookForLeavers() const
	{
		for (const BattleUnit* unit : Battle().Units().ActiveUnitList())
			if (unit->Owner().FindAbove<DravixSkillCutScene>() != nullptr)
			{
				// The position is relative to the parent, so the scene may stand anywhere. A shift
				// of 0.4 to either side passes, 0.5 does not.
				EXPECT_LT(std::abs(unit->Owner().LocalPosition().x), 0.5f)
					<< Turn() << unit->Owner().Name() << " leaves the cut-scene";
			}
	}

	/// While a pupil strikes, she and whoever else is in the picture are seen from head to feet, and not behind the HUD.
	void LookForPupils()
	{
		const BattleUnit* attacker = Battle().CurrentUnit();
		const BattleUnit* target = Battle().Playback().GetMainTargetUnit();
		// Healing and the enemies' turns are left out. The null checks must come before the
		// questions to attacker and target.
		if (attacker == nullptr || !attacker->IsPlayer() || target == nullptr || target->IsPlayer() || !attacker->IsActing())
			return;
		EXPECT_FALSE(attacker->IsOnLayer(eLayer::HideUnit)) << Turn() << attacker->Owner().Name() << " strikes unseen";
		// What may cover a pupil: the plates of the allies' bars and the frames of the turn order.
		// Both children must exist, as the loop below uses them without a check.
		std::vector<const Object*> panels;
		for (const UIAllyHpBar* bar : Screen<UIDravixPlayPopup>()->Owner().FindAllInTree<UIAllyHpBar>())
			panels.push_back(bar->Owner().FindBelow("Plate"));
		for (const UITurnUnit* next : Screen<UIDravixPlayPopup>()->Owner().FindAllInTree<UITurnUnit>())
			panels.push_back(next->Owner().FindBelow("kFrmSpr"));
		const Camera& camera = *Camera::FindMain(GetWorld());
		const Vec2 screen = GetWorld().Get<Renderer>().ScreenSize();
		// Two points stand for a pupil, her feet at 0 and her head at 1.5. The height starts from
		// StartPos, so a leap does not lift them, while x and z follow her.
		for (const BattleUnit* unit : Battle().Units().AllyUnitList())
			for (const float height : { 0.0f, 1.5f })
			{
				// Those who are dead or hidden cannot be covered. A hidden attacker has been
				// reported above.
				if (unit->IsDead() || unit->IsOnLayer(eLayer::HideUnit))
					continue;
				const Vec2 place(camera.WorldToScreen(Vec3(unit->Position().x, unit->StartPos.y + height, unit->Position().z)));
				EXPECT_TRUE(place.x > 0 && place.y > 0 && place.x < screen.x && place.y < screen.y)
					<< Turn() << unit->Owner().Name() << " is out of the picture";
				for (const Object* panel : panels)
				{
					EXPECT_FALSE(GetWorld().Get<UIEvents>().PixelsOf(*panel->Find<Widget>()).Contains(place))
						<< Turn() << unit->Owner().Name() << " stands behind " << panel->Parent()->Name();
				}
			}
	}

	/// When somebody acts. Who gains something by it is ahead of the picture already.
	void CompareField(const BattleStep& step)
	{
		// The first group's records are in the model before the picture shows them. Their
		// receivers are therefore not compared: if a turn begins by healing one pupil, her bar may
		// lag behind, but the others' must agree.
		turns++;
		std::set<int64_t> touched;
		for (const AppliedRecord& applied : step.groups[0].before)
			touched.insert(applied.record.ReceiverID);
		std::map<const BattleUnit*, const UIHpBar*> bars;
		// Inactive bars have to be found as well, since a dead enemy's bar is expected to be
		// switched off, not to be missing.
		for (const UIHpBar* bar : Screen<UIDravixPlayPopup>()->Owner().FindAllInTree<UIHpBar>(true))
			if (const BattleUnit* unit = bar->OwnerUnit())
			{
				EXPECT_TRUE(bars.emplace(unit, bar).second) << Turn() << unit->Owner().Name() << " has two bars";
			}
		for (const BattleUnit* unit : Battle().Units().ActiveUnitList())
			if (!touched.contains(unit->BattleUnitID))
			{
				// The index operator adds a null for a unit without a bar, which fails here before
				// it is dereferenced. The assertion leaves this method, not the test, so later
				// turns are still compared.
				ASSERT_TRUE(bars[unit]) << Turn() << unit->Owner().Name() << " has no bar";
				CompareUnit(*unit, *bars[unit]);
			}
		// A receiver may have died or changed places in the order, so it is compared just when
		// nobody was touched.
		if (touched.empty())
			CompareTurnOrder();
		EXPECT_FALSE(Sees("kActionBtnGrid")) << Turn() << "buttons stay after the choice";
		EXPECT_EQ(Sees("kAutoBtn"), !Battle().IsRePlay());
	}

	void CompareUnit(const BattleUnit& unit, const UIHpBar& bar) const
	{
		const Fighter& fighter = unit.GetFighter();
		const std::string who = Turn() + unit.Owner().Name();
		EXPECT_EQ(unit.IsDead(), fighter.IsDead) << who;
		EXPECT_EQ(unit.shown.HP, fighter.GetHP()) << who;
		EXPECT_EQ(unit.shown.BuffMgr, fighter.BuffMgr) << who;
		EXPECT_TRUE(fighter.IsDead || unit.IsActive()) << who << " has no figure";
		EXPECT_TRUE(fighter.IsDead || unit.Position() == unit.StartPos) << who << " has not come back";
		// A pupil keeps her bar when she is dead, an enemy loses his.
		EXPECT_EQ(bar.Owner().IsActive(), unit.IsPlayer() || !fighter.IsDead) << who << "'s bar";
		if (fighter.IsDead)
			return;
		if (!unit.IsPlayer() || &unit == Battle().CurrentUnit()) // pupils before the camera step aside
		{
			EXPECT_FALSE(unit.IsOnLayer(eLayer::HideUnit)) << who << " cannot be seen";
		}
		CompareBuffs(fighter, bar, who);
		if (unit.UnitType == eBattleUnitType::RaidBoss)
			return; // that bar runs up to the best rank
		// A bar may have either label or none. More text may follow the percentage, hence the
		// comparison of the beginning.
		for (const char* name : { "kHpNumLabel", "kHPPercentLabel" })
			if (const Object* label = bar.Owner().FindBelow(name))
			{
				const std::string percent = std::to_string(GetHpPercent(fighter.GetHP(), fighter.MaxHp)) + "%";
				EXPECT_TRUE(label->Find<Label>()->PlainText().starts_with(percent)) << who << " has " << percent;
			}
		// The first name that is found wins: kTexHp, or else the one for the unit's side.
		const Object* fill = nullptr;
		for (const char* name : { "kTexHp", unit.IsPlayer() ? "Hp" : "EnemyHp" })
			fill = fill ? fill : bar.Owner().FindBelow(name);
		ASSERT_TRUE(fill) << who;
		// The fill has a floor: 500 of 1000 HP give 0.5, but 10 of 1000 give 0.03 instead of 0.01,
		// so that a sliver remains.
		EXPECT_NEAR(fill->Find<ImageWidget>()->FillAmount(),
			std::max(static_cast<float>(fighter.GetHP()) / static_cast<float>(fighter.MaxHp), 0.03f), 0.001f)
			<< who;
	}

	static void CompareBuffs(const Fighter& fighter, const UIHpBar& bar, const std::string& who)
	{
		const auto& buffs = fighter.BuffMgr.BuffList();
		const size_t places = bar.Owner().FindAllInTree<UIBuffIcon>(true).size();
		const std::vector<UIBuffIcon*> icons = bar.Owner().FindAllInTree<UIBuffIcon>();
		// With eight buffs and five places the first five are shown. Equal sizes also keep the
		// index below within the buffs.
		ASSERT_EQ(icons.size(), std::min(buffs.size(), places)) << who << "'s buffs";
		for (size_t i = 0; i < icons.size(); i++)
		{
			EXPECT_EQ(icons[i]->Owner().FindBelow("kBuffIconTex")->Find<Picture>()->GetTexture(),
				LoadTexture(GetBuffIconTexture(buffs[i].buffType)))
				<< who << " has " << EnumText(buffs[i].buffType);
			EXPECT_EQ(icons[i]->Owner().FindBelow("kBuffTurnLb")->Find<Label>()->Text(), std::to_string(buffs[i].buffTurn))
				<< who << ", " << EnumText(buffs[i].buffType);
		}
	}

	/// A replay cannot know who comes next.
	void CompareTurnOrder()
	{
		const BattleField& field = Battle().Model().Field();
		ASSERT_EQ(Sees("kTurnOrder"), !Battle().IsRePlay()) << Turn();
		if (Battle().IsRePlay())
			return;
		std::vector<int64_t> expected{ field.CurrentUnit->BattleUnitID }, order;
		for (const Fighter* next : field.ActiveUnitList)
			if (!next->IsDead)
				expected.push_back(next->BattleUnitID);
		for (const UITurnUnit* slot : Find("kTurnOrder")->FindAllInTree<UITurnUnit>())
			order.push_back(slot->BattleUnitID());
		// A longer queue is cut to the slots on show: nine expected in five slots compares five.
		// More slots than living units still fail, because the order itself is not cut.
		expected.resize(std::min(expected.size(), order.size()));
		EXPECT_EQ(order, expected) << Turn();
	}

	/// When a pupil waits for a choice.
	void CompareButtons()
	{
		CompareTurnOrder();
		const Fighter& unit = *Battle().Model().Field().CurrentUnit;
		const Object& buttons = *Find("kActionBtnGrid");
		// The place of a button is the place of its skill in SkillParList.
		for (size_t i = 0; i < unit.SkillParList.size(); i++)
		{
			const BattleUnitSkillParameter& skill = unit.SkillParList[i];
			const std::string which = Turn() + "skill " + std::to_string(i + 1);
			EXPECT_EQ(buttons.Child(i).FindBelow("kActionIconTex")->Find<Picture>()->GetTexture(),
				LoadTexture(GetSkillIconTexture(skill.Skill_TableData->Icon)))
				<< which;
			const Object* coolTime = buttons.Child(i).FindBelow("kCoolTimeRoot");
			EXPECT_EQ(coolTime->IsActive(), !skill.IsReady()) << which;
			if (coolTime->IsActive())
			{
				EXPECT_EQ(coolTime->FindBelow("kCoolTimeLb")->Find<Label>()->Text(), std::to_string(skill.Skill_Cur_CoolTime))
					<< which;
			}
		}
		EXPECT_EQ(Sees("kRelationSkillBtnUnit"), unit.RelationTableID > 0) << Turn();
		// Without a gauge there is nothing to compare; whether the button belongs there was
		// checked above.
		if (const Object* gauge = Find("kRelationSkillBtnUnit/kGaugeCoolTimeSpr"))
		{
			EXPECT_NEAR(gauge->Find<Sprite>()->FillAmount(), unit.RelationGauge / Info().BattleConfig.RelationGauge, 0.001f)
				<< Turn();
		}
	}

	std::set<const UIDamageText*> _numbers; // that are shown
};
} // namespace

class EveryTurn : public testing::TestWithParam<Watched>
{
};

TEST_P(EveryTurn, ShowsWhatTheModelSays)
{
	Onlooker player;
	Send_ReqSchoolCreate({}, "Bell", "BL", eLANGUAGE::ENG, {}, 0, "", "");
	player.Fight(GetParam());
	// Guards against a battle that ends before anything worth comparing has happened.
	EXPECT_GT(player.turns, 2); // an arena opponent may be alone
	if (!GetParam().hasReplay)
		return;
	// Copied now, because WatchAgain resets both.
	const auto fought = std::pair(player.verdict, player.turns);
	player.WatchAgain(GetParam());
	EXPECT_EQ(std::pair(player.verdict, player.turns), fought);
}

INSTANTIATE_TEST_SUITE_P(Battle, EveryTurn,
	testing::Values(Watched{ "Campaign", 101006 }, Watched{ "Challenge", 603001 }, Watched{ "Dungeon", 201003 },
		Watched{ "Disposition", 301004 }, Watched{ "ChallengeDungeon", 701001 }, Watched{ "Arena", 0 },
		Watched{ "Tower", 501020 }, Watched{ "Tactics", 1000001, false }, Watched{ "Raid", 900001, false }),
	[](const auto& row) { return row.param.name; });
