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
	/// Its delay is over.
	bool IsShown() const { return _isShown; }

	// Its place, which TextColumns chooses

	/// What it covers around its place, at full size.
	virtual Rect Room() const = 0;
	virtual bool IsNumber() const { return false; }
	/// For a place among many others: leaves out what its colour says already. False if it is not worth a place there.
	virtual bool Shorten() { return true; }
	/// How far its lower edge is above that of its column, at full size. Nothing until it has been given a place.
	std::optional<float> line;
	/// Puts the middle of its lower edge there, in the HUD's units.
	void Stand(const Vec2& place, float scale);

protected:
	/// Takes it for that unit, and plays the tweens of `shown` after the delay.
	void Begin(BattleUnit& parent, std::vector<Object*> shown, float delay = 0);

private:
	Task Live(float delay);
	void Clear();

	float kDuration = 1; // seconds of game time
	std::vector<Object*> _shown;
	bool _isShown = false;
	Ref<Component> _parent;
	TaskSlot _timer;
};

/// A number of damage or healing, or the word for a blow that did nothing. Template: UI/DamageText.
class UIDamageText : public FloatingText
{
	FIELDS(UIDamageText, kNormalLb, kCriticalLb, kWeakLb, kStrongLb, kRecoveryLb, kShieldLb, kDmgEVD, kDmgName_CriticalLb,
		kDmgName_Strong, kDmgName_WeakLb)

public:
	void Show(BattleUnit& parent, int damage, eBattleActionType dmgTextType);
	/// Adds a further blow to a number of its kind, and shows the sum anew. False if it is none. Whoever is hit has not been
	/// missed: a miss says nothing beside damage, and gives way to it.
	bool Add(int damage, eBattleActionType dmgTextType);
	/// Whether it shows a number of damage.
	bool IsDamage() const { return _damage > 0 && _type != eBattleActionType::Recovery; }
	bool IsNumber() const override { return _look.number != kDmgEVD; }
	bool Shorten() override;
	Rect Room() const override;

private:
	struct Look
	{
		Label* number;
		Label* word = nullptr;
	};

	Look LookOf(eBattleActionType type, int damage) const;

	Label *kNormalLb = nullptr, *kCriticalLb = nullptr, *kWeakLb = nullptr, *kStrongLb = nullptr;
	Label *kRecoveryLb = nullptr, *kShieldLb = nullptr, *kDmgEVD = nullptr;
	Label *kDmgName_CriticalLb = nullptr, *kDmgName_Strong = nullptr, *kDmgName_WeakLb = nullptr;
	Look _look{};
	int _damage = 0;
	eBattleActionType _type{};
};

/// A buff's icon and name, or the name of an event. Template: UI/BuffTextEffect.
class UIBuffTextEffect : public FloatingText
{
	FIELDS(UIBuffTextEffect, kBuffIconTex, kBuffNameLb)

public:
	void ShowBuffTextEffect(BattleUnit& parent, eBuffType buffType, float delay);
	void ShowBuffTextEffect(BattleUnit& parent, std::string_view strID, float delay);
	/// Whether it says that already.
	bool Says(const BattleUnit& parent, std::string_view strID) const { return Parent() == &parent && _strID == strID; }
	bool Shorten() override;
	Rect Room() const override;

private:
	std::string _strID;
	Picture* kBuffIconTex = nullptr;
	Label* kBuffNameLb = nullptr;
};

/// A skill's icon and name. Template: UI/SkillTextEffect.
class UISkillTextEffect : public FloatingText
{
	FIELDS(UISkillTextEffect, kSkillIconTex, kSkillNameLb)

public:
	void ShowSkillTextEffect(BattleUnit& parent, std::string_view texName, std::string_view skillNameId);
	Rect Room() const override;

private:
	Picture* kSkillIconTex = nullptr;
	Label* kSkillNameLb = nullptr;
};
