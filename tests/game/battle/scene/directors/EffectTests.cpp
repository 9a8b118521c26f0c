// The pools of effects and the flights of projectiles, between the figures of a battle that waits for an order.
#include "StagedBattle.h"
#include "game/battle/scene/effects/EffectManager.h"
#include "game/battle/scene/effects/Projectile.h"

using enum eEffectTimingType;

// StagedBattle is a base, so its battle is up before the members are set. They are set in the
// order of their declaration: the turn of unit 7 is awaited first, then the enemy is looked up.
struct Effects : testing::Test, StagedBattle
{
	Effects() : StagedBattle(kFirstStage, "7"), ally(TurnOf(7)), enemy(Enemy()), effects(EffectManager::Instance())
	{
		// Time for earlier effects to run out before a test counts any.
		player.Wait(3);
	}

	// Gives the pooled effects that are switched on and whose name starts with the given one. It
	// filters a copy, so the manager's children stay as they are.
	std::vector<Object*> Showing(std::string_view name) const
	{
		std::vector<Object*> found = effects.Owner().Children();
		std::erase_if(found, [&](const Object* effect) { return !effect->IsActiveSelf() || !effect->Name().starts_with(name); });
		return found;
	}

	BattleUnit& ally;
	BattleUnit& enemy;
	EffectManager& effects;
};

// The first effect and nine overlapping ones make ten, which is the whole pool. That is why the
// ally is refused although she has none of her own. A second later they have gone back and the
// enemy can have one again.
TEST_F(Effects, APoolRunsDryAndFillsAgain)
{
	const int unknownType = 9999;
	EXPECT_GT(effects.Play(enemy, Attack, "Damage", unknownType), 0) << "the common row serves";
	EXPECT_EQ(effects.Play(enemy, Attack, "Damage", 0), 0) << "one on a unit at a time";
	for (int i = 1; i < 10; ++i)
	{
		EXPECT_GT(effects.Play(enemy, Attack, "Damage", 0, { .overlab = true }), 0);
	}
	EXPECT_EQ(effects.Play(ally, Attack, "Damage", 0), 0);
	player.Wait(1);
	EXPECT_TRUE(Showing("Hit").empty());
	EXPECT_GT(effects.Play(enemy, Attack, "Damage", 0), 0);
}

TEST_F(Effects, WhateverMovesABarIsSeenOnTheFigure)
{
	using enum eBattleActionType;
	// Sets one bit for each flag: flags numbered 0 and 3 would give 1 | 8 = 9.
	const auto bits = [](auto... flags) { return ((1 << static_cast<int>(flags)) | ...); };
	using Dmg = eBattleActionDmgType;
	const struct
	{
		const char* effect;
		eBattleActionType kind;
		eBuffType buff = eBuffType::NONE;
		int flags = 0;
	} cases[] = {
		{ "TickPoison", Damage, eBuffType::Poison, bits(Dmg::DotDmg, Dmg::DotDmg_Poison) },
		{ "TickBleeding", Damage, eBuffType::Bleeding, bits(Dmg::DotDmg, Dmg::DotDmg_Bleeding) },
		{ "TickBurn", Damage, eBuffType::Burn, bits(Dmg::DotDmg, Dmg::DotDmg_Burn) },
		{ "Heal", Recovery, eBuffType::HealTurn, bits(eBattleActionHealType::DotHeal) },
		{ "ShieldHit", ShieldDamage, eBuffType::Shield },
		{ "Block", DmgBlock, eBuffType::DmgBlockCount },
		{ "Hit", AllyProtected },
		{ "Hit", ReflectDamage },
		{ "BuffUp", TurnSPDUp },
		{ "BuffDown", TurnSPDDown },
	};
	for (const auto& test : cases)
	{
		SCOPED_TRACE(EnumName(test.kind));
		AppliedRecord applied{ .record = {}, .shownKind = test.kind, .after = UnitStatus(enemy.GetFighter()) };
		applied.record.ActionType = test.kind;
		applied.record.Value4 = test.flags;
		// The buff goes into the status after the action, where the event finds it.
		if (test.buff != eBuffType::NONE)
			applied.after.BuffMgr.AddBuff({ .buffID = 1, .buffType = test.buff, .buffTurn = 2, .buffValue = 50 });
		enemy.ShowActionDataEvent(&ally, applied, {});
		EXPECT_FALSE(Showing(test.effect).empty()) << test.effect;
		// Lets the effect vanish. Two cases in a row expect "Hit", and the second must not pass on
		// what the first has left.
		player.Wait(2);
	}
}

// Asking twice for the same loop gives one. While the ally's is hidden the enemy asks for his: he
// must get another copy and not the hidden one, so two show once the ally is visible again.
TEST_F(Effects, ABuffsLoopStaysWithItsUnitWhileThatIsHidden)
{
	effects.PlayBuffTypeEffect(ally, BuffType, "Stun", 7);
	effects.PlayBuffTypeEffect(ally, BuffType, "Stun", 7);
	ASSERT_EQ(Showing("Stars").size(), 1u);
	effects.VisibleBuffEffect(ally, false);
	effects.PlayBuffTypeEffect(enemy, BuffType, "Stun", 0);
	effects.VisibleBuffEffect(ally, true);
	player.Wait(3);
	ASSERT_EQ(Showing("Stars").size(), 2u);

	effects.StopBuffTypeEffect(enemy, BuffType, "Stun", 0);
	ASSERT_EQ(Showing("Stars").size(), 1u);
	EXPECT_LT(glm::distance(Showing("Stars")[0]->Position(), ally.HpBarGo->Position()), 0.01f);
}

// An Enemy_Rnd effect shows nothing on an ally, and one copy on an enemy even if played twice. The
// offset 0|1|0 puts it one unit above the hit position.
TEST_F(Effects, ATargetEffectKeepsToItsSide)
{
	effects.LoadTargetEffects("Effect/Skill/Rally.prefab,HitPos,0|1|0,0|0|0,Enemy_Rnd");
	effects.PlayTargetEffect("Rally", ally, ally);
	EXPECT_TRUE(Showing("Rally").empty());
	effects.PlayTargetEffect("Rally", ally, enemy);
	effects.PlayTargetEffect("Rally", ally, enemy);
	ASSERT_EQ(Showing("Rally").size(), 1u);
	EXPECT_LT(glm::distance(Showing("Rally")[0]->Position(), enemy.HitPosGo->Position() + kUp), 0.01f);

	ExpectError("needs an address");
	effects.LoadTargetEffects("Effect/Skill/Rally.prefab,HitPos,0|1");
}

TEST_F(Effects, EveryShotShowsItsHitOnceAndThePoolComesToRest)
{
	ExpectError("There is no effect 'Effect/Projectile/Lost.prefab'");
	for (const std::string name : { "Arrow", "Shot", "Caramel", "Spell", "Lost" })
	{
		SCOPED_TRACE(name);
		sProjectileInfo info;
		info.projectileName = name;
		effects.LoadProjectile("Effect/Projectile/" + name + ".prefab", 0);
		const int moreThanAnyPool = 25;
		int hits = 0;
		for (int i = 0; i < moreThanAnyPool; ++i)
			effects.PlayProjectile(info, ally, enemy, [&hits] { ++hits; });
		// "Shot" and "Lost" have reported all 25 hits by now, the first because it is a beam, the
		// second because there is nothing to fly. The others must still owe some.
		EXPECT_EQ(hits < moreThanAnyPool, name != "Shot" && name != "Lost") << "a beam hits at launch";

		const int hitsBeforePause = hits;
		Battle().SetPause(true);
		player.Wait(1);
		EXPECT_EQ(hits, hitsBeforePause);
		// IsShowProjectile is true when nothing is under way any more, whatever its name suggests:
		// for "Lost" at once, for the others after their flight.
		EXPECT_EQ(effects.IsShowProjectile(), name == "Lost");
		Battle().SetPause(false);
		player.Wait(1);
		EXPECT_EQ(hits, moreThanAnyPool);
		EXPECT_TRUE(effects.IsShowProjectile());
	}
}
