#include "game/battle/scene/widgets/FloatingTexts.h"

#include "engine/scene/Tween.h"
#include "game/base/Formats.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/widgets/UIBuffIcon.h"
#include "game/rules/BattleRules.h"
#include "game/rules/Pictures.h"
#include "game/screens/UIAssets.h"
#include "game/screens/Widgets.h"
#include "game/state/GameInfo.h"

static constexpr float kLetters = 0.72f; // share of a line's height

BattleUnit* FloatingText::Parent() const { return static_cast<BattleUnit*>(_parent.Get()); }

void FloatingText::ForceHide()
{
	_timer.Cancel();
	Clear();
}

void FloatingText::Begin(BattleUnit& parent, std::vector<Object*> shown, float delay)
{
	ForceHide();
	if (parent.IsOnLayer(eLayer::HideUnit)) // it would float over nobody
		return;
	_parent = &parent;
	_shown = std::move(shown);
	_timer.Start(Live(delay));
}

Task FloatingText::Live(float delay)
{
	if (delay > 0)
		co_await Seconds(delay);
	_isShown = true;
	for (Object* part : _shown)
	{
		part->SetActive(true);
		RestartTweens(*part);
	}
	co_await Seconds(kDuration);
	Clear();
}

void FloatingText::Clear()
{
	for (Object* part : _shown)
		part->SetActive(false);
	_shown.clear();
	_isShown = false;
	_parent = nullptr;
	line.reset();
}

void FloatingText::Stand(const Vec2& place, float scale)
{
	const Rect room = Room();
	Owner().SetLocalScale(Vec3(scale));
	Owner().SetLocalPosition({ place - Vec2(room.Center().x, room.y) * scale, 0 });
}

UIDamageText::Look UIDamageText::LookOf(eBattleActionType type, int damage) const
{
	using enum eBattleActionType;
	if (type == WeakDamage)
		return { kWeakLb, kDmgName_WeakLb };
	if (type == StrongDamage)
		return { kStrongLb, kDmgName_Strong };
	if (type == CriticalDamage)
		return { kCriticalLb, kDmgName_CriticalLb };
	if (type == ShieldDamage || type == AllyProtectedShield || type == ReflectShieldDamage)
		return { kShieldLb };
	if (type == DmgBlock || type == DmgBlockAllyProtected || type == DamageEVD)
		return { kDmgEVD };
	return { type == Recovery && damage >= 0 ? kRecoveryLb : kNormalLb };
}

void UIDamageText::Show(BattleUnit& parent, int damage, eBattleActionType dmgTextType)
{
	_type = dmgTextType;
	_look = LookOf(dmgTextType, damage);
	_damage = IsNumber() ? damage : 0;
	_look.number->SetText(IsNumber() ? ToCount(damage, _look.number == kRecoveryLb) : Text(GetBattleActionStrID(dmgTextType)));
	std::vector shown{ &_look.number->Owner() };
	if (_look.word != nullptr)
	{
		_look.word->SetText(Text(GetBattleActionStrID(dmgTextType)));
		shown.push_back(&_look.word->Owner());
	}
	Begin(parent, std::move(shown));
}

/// What a sum of several blows is called after is the most striking of them.
static int Rank(eBattleActionType type)
{
	using enum eBattleActionType;
	return type == CriticalDamage ? 3 : type == StrongDamage ? 2 : type == WeakDamage ? 1 : 0;
}

bool UIDamageText::Add(int damage, eBattleActionType dmgTextType)
{
	using enum eBattleActionType;
	if (dmgTextType == DamageEVD && IsDamage())
		return true;
	const bool hasMissed = _type == DamageEVD && damage > 0 && dmgTextType != Recovery;
	const Look look = LookOf(dmgTextType, damage);
	const auto isKind = [&](const Label* label) { return (look.number == label) == (_look.number == label); };
	const bool isWord = look.number == kDmgEVD;
	if (!hasMissed && (!isKind(kRecoveryLb) || !isKind(kShieldLb) || !isKind(kDmgEVD) || (isWord && dmgTextType != _type)))
		return false;
	BattleUnit& parent = *Parent();
	const std::optional<float> place = line;
	ForceHide(); // the sum may look different
	Show(parent, _damage + damage, Rank(dmgTextType) > Rank(_type) ? dmgTextType : _type);
	line = place;
	return true;
}

bool UIDamageText::Shorten()
{
	if (Label* word = std::exchange(_look.word, nullptr))
		word->Owner().SetActive(false);
	return true;
}

Rect UIDamageText::Room() const
{
	const Vec2 number = _look.number->PrintedSize() * Vec2(1, kLetters);
	Rect room{ -number.x / 2, -number.y / 2, number.x, number.y };
	if (_look.word != nullptr)
	{
		const Vec2 word = _look.word->PrintedSize() * Vec2(1, kLetters);
		room.width = std::max(number.x, word.x);
		room.x = -room.width / 2;
		room.height = _look.word->Owner().LocalPosition().y + word.y / 2 - room.y;
	}
	return room;
}

void UIBuffTextEffect::ShowBuffTextEffect(BattleUnit& parent, eBuffType buffType, float delay)
{
	ShowBuffTextEffect(parent, EnumText(buffType), delay);
	kBuffIconTex->SetTexture(LoadTexture(GetBuffIconTexture(buffType)));
	kBuffIconTex->Owner().SetLocalPosition({ -kBuffNameLb->PrintedSize().x / 2 - 4, 0, 0 });
	SetActive(kBuffIconTex, true);
}

void UIBuffTextEffect::ShowBuffTextEffect(BattleUnit& parent, std::string_view strID, float delay)
{
	SetActive(kBuffIconTex, false);
	_strID = strID;
	kBuffNameLb->SetText(Text(strID));
	Begin(parent, { &kBuffNameLb->Owner() }, delay);
}

bool UIBuffTextEffect::Shorten() { return _strID != GetBattleActionStrID(eBattleActionType::AddDebuff_RES); }

Rect UIBuffTextEffect::Room() const
{
	const Vec2 name = kBuffNameLb->PrintedSize();
	const float icon = kBuffIconTex->Owner().IsActiveSelf() ? kBuffIconTex->Size().x + 4 : 0;
	return { -name.x / 2 - icon, -name.y * kLetters / 2, name.x + icon, name.y * kLetters };
}

void UISkillTextEffect::ShowSkillTextEffect(BattleUnit& parent, std::string_view texName, std::string_view skillNameId)
{
	kSkillNameLb->SetText(Text(skillNameId));
	kSkillIconTex->SetTexture(LoadTexture(GetSkillIconTexture(texName)));
	Begin(parent, { &kSkillIconTex->Owner() });
}

Rect UISkillTextEffect::Room() const
{
	const Vec2 icon = kSkillIconTex->Size(), name = kSkillNameLb->PrintedSize();
	const float width = std::max(icon.x, name.x), below = -kSkillNameLb->Owner().LocalPosition().y + name.y / 2;
	return { -width / 2, -below, width, below + icon.y / 2 };
}
