/// Small widgets of the battle HUD: the skill name banner, the relation skill button and the hint bubble of the toggles.
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/scene/Tween.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/screens/FUnit.h"
#include "schema/BattleEnums.h"

#include <functional>

class BattleUnit;
class Fighter;

/// "[Lv.2] Slash" is " Slash".
std::string WithoutBracketedTags(std::string_view text);

struct SkillNameColor
{
	FIELDS(SkillNameColor, TopColor, BottomColor)

	Color TopColor;
	Color BottomColor;
};

/// Who uses which skill. It hides itself when its clip is over. Template: Battle/Hud/SkillName.
class UISkillNameUnit : public FUnit
{
	FIELDS(UISkillNameUnit, kUnitNameLabel, kSkillNameLabel, kGradationSpr, kRelationIconList, colorList, relationColor)

public:
	void Show(const BattleUnit& owner, eBattleAction action);
	void Hide();
	/// How far its faces reach to the left of its middle.
	float LeftHalf() const;

private:
	SkillNameColor ColorOf(const Fighter& unit) const;
	void SetMaskTexture(size_t index, const Fighter& unit) const;
	Task HideLater();

	Label *kUnitNameLabel = nullptr, *kSkillNameLabel = nullptr;
	Sprite* kGradationSpr = nullptr;
	std::vector<Picture*> kRelationIconList; // each is the child of its frame
	std::vector<SkillNameColor> colorList;   // by rarity; the last is the bosses'
	SkillNameColor relationColor;
	TaskSlot _hideCr;
};

/// The relation skill's button with its gauge. Template: Battle/Hud/RelationBtn.
class UIRelationSkillBtnUnit : public FUnit
{
	FIELDS(
		UIRelationSkillBtnUnit, kIconTex, kGaugeLabel, kGaugeCoolTimeSpr, kMaxGaugeObj, kSelectTweenScale, kDimdObj, kActiveEff)
	OPERATIONS(UIRelationSkillBtnUnit, OnClick_ActionBtn, OnPress_ing)

public:
	void Init(std::function<void()> press, std::function<void()> longPress);
	/// Dimmed while a partner is missing or cannot act.
	void SetSkillUnit(float curVal, const BattleUnit& ownerUnit);
	void SetGauge(float curVal);
	void SetSelect(bool isActive);
	void OnClick_ActionBtn();

private:
	void OnPress_ing();

	Picture* kIconTex = nullptr;
	Label* kGaugeLabel = nullptr;
	Sprite* kGaugeCoolTimeSpr = nullptr;
	TweenScale* kSelectTweenScale = nullptr;
	Object *kMaxGaugeObj = nullptr, *kDimdObj = nullptr, *kActiveEff = nullptr;
	Vec3 _originScale{ 1 };
	std::function<void()> _pressCallback, _longPressCallback;
	std::string _skillIcon;
};

/// Says what a toggle has just done.
class UIPlayBtnDescUnit : public FUnit
{
	FIELDS(UIPlayBtnDescUnit, kDescUnitAnim, kDescLabel)

public:
	void Show(std::string_view strKey);
	void Hide() { SetActive(false); }

private:
	Task HideLater();

	ClipPlayer* kDescUnitAnim = nullptr;
	Label* kDescLabel = nullptr;
	TaskSlot _hideCr;
};
