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
	/// Puts it there, `shift` away on the screen, and below a boss's bar.
	void PutOver(const Vec3& point, const Vec2& shift);
	/// In the HUD's units.
	virtual Vec2 Shift() const { return Vec2(0); }
	void OnLateFrame() override;

	std::vector<Object*> _shown;
	float _spread = 0; // how far apart texts over one figure may stand; a boss's bar must not press them together

private:
	Task Live(float delay);
	void Clear();

	float kDuration = 1; // seconds of game time
	Ref<Component> _parent;
	TaskSlot _timer;
};

/// A number of damage or healing, or the word for a blow that did nothing. Template: UI/DamageText.
class UIDamageText : public FloatingText
{
	FIELDS(UIDamageText, kNormalLb, kCriticalLb, kWeakLb, kStrongLb, kRecoveryLb, kShieldLb, kDmgEVD, kDmgName_CriticalLb,
		kDmgName_Strong, kDmgName_WeakLb)

public:
	UIDamageText() { _spread = 70; }

	/// Sets the text, which FindPlace needs to know, and after which Show follows.
	void Write(int damage, eBattleActionType dmgTextType);
	/// Keeps the `shift` on the screen however the camera moves, so numbers that were apart stay apart.
	void Show(BattleUnit& parent, const Vec2& shift);
	/// Whether it shows a number that more damage may be added to.
	bool IsDamage() const { return _damage > 0 && !_isRecovery; }
	/// Shows the sum anew, in the same place.
	void ShowAddDamage(int damage, eBattleActionType dmgTextType);
	/// Where it floats on the screen, in the HUD's units.
	Vec2 Place() const;
	Vec2 Shift() const override { return _shift; }
	/// How far it has risen since it appeared.
	float Risen() const;
	/// What the number and its word cover, around its place.
	Rect Room() const;

	/// Where it would float over that unit without a shift, and how far from there a number scatters to the right and upwards.
	struct Area
	{
		Vec2 origin, right, up;
	};
	Area AreaOver(const BattleUnit& parent);

private:
	struct Look
	{
		Label* number;
		Label* word = nullptr;
	};

	Look LookOf(eBattleActionType type, int damage) const;
	std::optional<Vec3> Point(const BattleUnit& parent, const Vec2& scatter) const;
	std::optional<Vec3> Anchor(const BattleUnit& parent) const override { return Point(parent, Vec2(0)); }

	Label *kNormalLb = nullptr, *kCriticalLb = nullptr, *kWeakLb = nullptr, *kStrongLb = nullptr;
	Label *kRecoveryLb = nullptr, *kShieldLb = nullptr, *kDmgEVD = nullptr;
	Label *kDmgName_CriticalLb = nullptr, *kDmgName_Strong = nullptr, *kDmgName_WeakLb = nullptr;
	Look _look{};
	int _damage = 0;
	bool _isRecovery = false;
	Vec2 _shift{ 0 };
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
