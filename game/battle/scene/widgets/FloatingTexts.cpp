#include "game/battle/scene/widgets/FloatingTexts.h"

#include "engine/render/Camera.h"
#include "engine/scene/Tween.h"
#include "engine/widget/UIRoot.h"
#include "game/base/Formats.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/widgets/UIBuffIcon.h"
#include "game/battle/scene/widgets/WidgetHost.h"
#include "game/rules/BattleRules.h"
#include "game/rules/Pictures.h"
#include "game/screens/UIAssets.h"
#include "game/screens/Widgets.h"
#include "game/state/GameInfo.h"

#include <cfloat>

static constexpr float kUnderBossBar = 200; // and its row of skills, also when the text has risen

BattleUnit* FloatingText::Parent() const { return static_cast<BattleUnit*>(_parent.Get()); }

void FloatingText::ForceHide()
{
	_timer.Cancel();
	Clear();
}

void FloatingText::Begin(BattleUnit& parent, std::vector<Object*> shown, float delay)
{
	ForceHide();
	_parent = &parent;
	_shown = std::move(shown);
	OnLateFrame();
	if (Parent() != nullptr) // else its figure is hidden
		_timer.Start(Live(delay));
}

Task FloatingText::Live(float delay)
{
	if (delay > 0)
		co_await Seconds(delay);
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
	_parent = nullptr;
}

void FloatingText::OnLateFrame()
{
	const BattleUnit* parent = Parent();
	if (parent == nullptr)
		return;
	if (parent->IsOnLayer(eLayer::HideUnit)) // by the next turn's camera: the text would float over nobody
		ForceHide();
	else if (const std::optional<Vec3> point = Anchor(*parent))
		PutOver(*point, Shift());
}

void FloatingText::PutOver(const Vec3& point, const Vec2& shift)
{
	PlaceOverWorld(Owner(), point);
	const UIRoot* root = Owner().FindAbove<UIRoot>();
	const float highest = root != nullptr ? static_cast<float>(root->ActiveHeight()) / 2 - kUnderBossBar : FLT_MAX;
	const Vec3& place = Owner().LocalPosition();
	Vec2 shifted(place.x + shift.x, std::min(std::min(place.y, highest - _spread) + shift.y, highest));
	// The shift was found in the picture in which the blow fell. After a cut it must not lead out of the next one.
	constexpr float kToEdge = 70;
	const Vec2 edge = root != nullptr ? Vec2(root->ActiveWidth(), root->ActiveHeight()) / 2.0f - kToEdge : Vec2(FLT_MAX);
	if (std::abs(place.x) < edge.x && std::abs(place.y) < edge.y)
		shifted = glm::clamp(shifted, -edge, edge);
	Owner().SetLocalPosition({ shifted, 0 });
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
	if (type == DmgBlock || type == DmgBlockAllyProtected || type == DamageEVD || type == AddDebuff_RES)
		return { kDmgEVD };
	return { type == Recovery && damage >= 0 ? kRecoveryLb : kNormalLb };
}

void UIDamageText::Write(int damage, eBattleActionType dmgTextType)
{
	_look = LookOf(dmgTextType, damage);
	const bool isWord = _look.number == kDmgEVD;
	_damage = isWord ? 0 : damage;
	_isRecovery = dmgTextType == eBattleActionType::Recovery;
	_look.number->SetText(isWord ? Text(GetBattleActionStrID(dmgTextType)) : ToCount(damage, _look.number == kRecoveryLb));
	if (_look.word != nullptr)
		_look.word->SetText(Text(GetBattleActionStrID(dmgTextType)));
}

void UIDamageText::Show(BattleUnit& parent, const Vec2& shift)
{
	_shift = shift;
	std::vector shown{ &_look.number->Owner() };
	if (_look.word != nullptr)
		shown.push_back(&_look.word->Owner());
	Begin(parent, std::move(shown));
}

void UIDamageText::ShowAddDamage(int damage, eBattleActionType dmgTextType)
{
	if (BattleUnit* parent = Parent())
	{
		ForceHide(); // the sum may look different
		Write(_damage + damage, dmgTextType);
		Show(*parent, _shift);
	}
}

float UIDamageText::Risen() const { return _shown.empty() ? 0 : _shown.front()->LocalPosition().y; }

Vec2 UIDamageText::Place() const { return Vec2(Owner().LocalPosition()) + Vec2(0, Risen()); }

Rect UIDamageText::Room() const
{
	constexpr float kLetters = 0.72f; // share of a line's height
	const Vec2 number = _look.number->PrintedSize(), word = _look.word != nullptr ? _look.word->PrintedSize() : Vec2(0);
	const float width = std::max(number.x, word.x), height = number.y * kLetters;
	return { -width / 2, -height / 2, width, height + word.y * kLetters };
}

UIDamageText::Area UIDamageText::AreaOver(const BattleUnit& parent)
{
	const auto placeOf = [&](const Vec2& scatter) {
		if (const std::optional<Vec3> point = Point(parent, scatter))
			PlaceOverWorld(Owner(), *point);
		return Vec2(Owner().LocalPosition());
	};
	const Vec2 middle = placeOf(Vec2(0));
	Vec2 right = placeOf({ 1, 0 }) - middle, up = placeOf({ 0, 1 }) - middle;
	constexpr float kFarthest = 400;
	if (std::max(glm::length(right), glm::length(up)) > kFarthest) // out of view: the camera is about to turn to the unit
	{
		right = { 80, 0 };
		up = { 0, 50 };
	}
	if (const std::optional<Vec3> point = Anchor(parent))
		PutOver(*point, Vec2(0));
	return { Vec2(Owner().LocalPosition()), right, up };
}

/// Numbers are as large from afar as from close by, so they need more room there.
static float StretchOf(const Camera& camera, const Vec3& point)
{
	constexpr float kLeastUnit = 0.25f; // of the screen's height
	const float unit = std::abs(camera.WorldToViewport(point + kUp).y - camera.WorldToViewport(point).y);
	return std::clamp(kLeastUnit / std::max(unit, 0.01f), 1.0f, 3.0f);
}

std::optional<Vec3> UIDamageText::Point(const BattleUnit& parent, const Vec2& scatter) const
{
	const Camera* camera = Camera::FindMain(GetWorld());
	if (!parent.HitPosGo || camera == nullptr)
		return std::nullopt;
	const BattleConfig& config = GameInfo::Instance().BattleConfig;
	const Vec3 point = parent.HitPosGo->Position();
	const Vec2 gap = config.DamageTextRndGap * StretchOf(*camera, point);
	const Vec2 offset =
		(scatter * gap - Vec2(0, config.DamageTextPosY)) * (parent.IsPlayer() ? config.DamageTextPlayerGap : 1.0f);
	// Sideways is the camera's: the action view looks along the world's x axis.
	return point + camera->Owner().Right() * offset.x + kUp * offset.y;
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
	kBuffNameLb->SetText(Text(strID));
	Begin(parent, { &kBuffNameLb->Owner() }, delay);
}

std::optional<Vec3> UIBuffTextEffect::Anchor(const BattleUnit& parent) const
{
	if (!parent.HpBarGo)
		return std::nullopt;
	return parent.HpBarGo->Position() + kUp * (parent.IsPlayer() ? 0.1f : 0.3f);
}

void UISkillTextEffect::ShowSkillTextEffect(BattleUnit& parent, std::string_view texName, std::string_view skillNameId)
{
	kSkillNameLb->SetText(Text(skillNameId));
	kSkillIconTex->SetTexture(LoadTexture(GetSkillIconTexture(texName)));
	Begin(parent, { &kSkillIconTex->Owner() });
}

std::optional<Vec3> UISkillTextEffect::Anchor(const BattleUnit& parent) const
{
	return parent.HpBarGo ? std::optional(parent.HpBarGo->Position()) : std::nullopt;
}
