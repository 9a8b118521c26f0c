/// The pooled texts that float over a figure, follow it, and free themselves after a while. HUDResMgr hands them out.
#pragma once

#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "schema/BattleEnums.h"

class BattleUnit;

class FloatingText : public Component
{
	FIELDS(FloatingText, kDuration)

public:
	/// Whether it is free.
	bool IsHide() const { return !_timer.IsRunning(); }
	/// Null while it is free.
	BattleUnit* Parent() const;
	/// Frees it at once, also while it waits for its delay.
	void ForceHide();

protected:
	/// Takes it for that unit, and plays the tweens of `shown` after the delay.
	void Begin(BattleUnit& parent, std::vector<Object*> shown, float delay = 0);
	/// The point of the world over which it stands; none while the figure lacks the anchor.
	virtual std::optional<Vec3> Anchor(const BattleUnit& parent) const = 0;
	void OnLateFrame() override;

private:
	Task Live(float delay);
	void Clear();

	float kDuration = 1; // seconds of game time
	Ref<Component> _parent;
	std::vector<Object*> _shown;
	TaskSlot _timer;
};

/// A number of damage or healing, or the word for a blow that did nothing. Template: UI/DamageText.
class UIDamageText : public FloatingText
{
	FIELDS(UIDamageText, kNormalLb, kCriticalLb, kWeakLb, kStrongLb, kRecoveryLb, kShieldLb, kDmgEVD, kDmgName_CriticalLb,
		kDmgName_Strong, kDmgName_WeakLb)

public:
	/// `scatter` runs from -1 to 1 on both axes.
	void ShowDamage(BattleUnit& parent, int damage, eBattleActionType dmgTextType, const Vec2& scatter);
	/// Shows the sum anew, without scatter.
	void ShowAddDamage(int damage, eBattleActionType dmgTextType);

private:
	struct Look
	{
		Label* number;
		Label* word = nullptr;
	};

	Look LookOf(eBattleActionType type, int damage) const;
	std::optional<Vec3> Anchor(const BattleUnit& parent) const override;

	Label *kNormalLb = nullptr, *kCriticalLb = nullptr, *kWeakLb = nullptr, *kStrongLb = nullptr;
	Label *kRecoveryLb = nullptr, *kShieldLb = nullptr, *kDmgEVD = nullptr;
	Label *kDmgName_CriticalLb = nullptr, *kDmgName_Strong = nullptr, *kDmgName_WeakLb = nullptr;
	int _damage = 0;
	Vec2 _scatter{ 0 };
};

/// A buff's icon and name, or the name of an event. Template: UI/BuffTextEffect.
class UIBuffTextEffect : public FloatingText
{
	FIELDS(UIBuffTextEffect, kBuffIconTex, kBuffNameLb)

public:
	void ShowBuffTextEffect(BattleUnit& parent, eBuffType buffType, float delay);
	void ShowBuffTextEffect(BattleUnit& parent, std::string_view strID, float delay);

private:
	std::optional<Vec3> Anchor(const BattleUnit& parent) const override;
	void OnLateFrame() override;

	Picture* kBuffIconTex = nullptr;
	Label* kBuffNameLb = nullptr;
};

/// A skill's icon and name. Template: UI/SkillTextEffect.
class UISkillTextEffect : public FloatingText
{
	FIELDS(UISkillTextEffect, kSkillIconTex, kSkillNameLb)

public:
	void ShowSkillTextEffect(BattleUnit& parent, std::string_view texName, std::string_view skillNameId);

private:
	std::optional<Vec3> Anchor(const BattleUnit& parent) const override;

	Picture* kSkillIconTex = nullptr;
	Label* kSkillNameLb = nullptr;
};
