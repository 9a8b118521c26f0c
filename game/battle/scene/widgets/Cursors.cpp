#include "game/battle/scene/widgets/Cursors.h"

#include "engine/scene/Tween.h"
#include "engine/widget/UIEvents.h"
#include "engine/widget/UIRoot.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/widgets/WidgetHost.h"

static constexpr float kCursorLift = 0.5f;
static constexpr size_t kBuffsPerRow = 5;
// Design units by which the cursor makes room for one and for two rows of buff icons.
static constexpr float kOverOneRow = 26;
static constexpr float kOverTwoRows = 52;
// Design units from the top of the screen: the boss's bar, its skills, and the cursor itself.
static constexpr float kUnderBossBar = 180;
static constexpr float kBesideHead = 78;
static constexpr float kUnderButtons = 108;
static constexpr float kUnderBar = 162;
static constexpr float kUnderItself = 92; // and so under a bar that has not been lowered
static constexpr float kBesideSmallHead = 46;
static constexpr float kBossBelly = 0.7f; // of the height at which blows land
static constexpr float kRingLift = 0.05f;

template <class T>
static T* CreateBound(const char* address, Object& parent, BattleUnit& unit)
{
	Object* made = CreateWidget(address, parent);
	if (made == nullptr)
		return nullptr;
	T* widget = made->Find<T>();
	widget->Init(unit);
	made->SetActive(true);
	return widget;
}

UIActionCursor* UIActionCursor::CreateFor(BattleUnit& unit)
{
	WidgetHost* host = WidgetHost::Find();
	return host ? CreateBound<UIActionCursor>("UI/ActionCursor", host->CursorRoot(), unit) : nullptr;
}

void UIActionCursor::Init(BattleUnit& parent)
{
	_owner = &parent;
	Show(false, eBattleActionType::NONE);
}

void UIActionCursor::Show(bool show, eBattleActionType dmgText)
{
	const bool isNormal = dmgText == eBattleActionType::Damage;
	const bool isWeak = dmgText == eBattleActionType::WeakDamage;
	kNormalCursor->SetActive(show && isNormal);
	kWeakCursor->SetActive(show && isWeak);
	kStrongCursor->SetActive(show && !isNormal && !isWeak);
}

bool UIActionCursor::IsShow() const
{
	return kNormalCursor->IsActiveSelf() || kWeakCursor->IsActiveSelf() || kStrongCursor->IsActiveSelf();
}

void UIActionCursor::OnLateFrame()
{
	const auto* unit = static_cast<const BattleUnit*>(_owner.Get());
	if (!IsShow() || unit == nullptr || !unit->IsActive() || !unit->HpBarGo)
		return;
	if (unit->GetFighter().IsBoss) // it has no bar over its head
	{
		PlaceOverWorld(Owner(), unit->HpBarGo->Position());
		return StayUnder(kUnderBossBar);
	}
	const size_t buffs = unit->shown.BuffMgr.BuffList().size();
	const float raise = buffs == 0 ? 0 : buffs <= kBuffsPerRow ? kOverOneRow : kOverTwoRows;
	PlaceOverWorld(Owner(), unit->HpBarGo->Position() + kUp * kCursorLift, { 0, raise });
	// Behind the battle's buttons it would not be seen: then it, too, hangs beside the face, below the bar.
	const UIRoot* root = Owner().FindAbove<UIRoot>();
	const Vec3& place = Owner().LocalPosition();
	const float top = root ? static_cast<float>(root->ActiveHeight()) / 2 : place.y;
	if (place.y > top - kUnderButtons && place.y < top)
		Owner().SetLocalPosition({ place.x - kBesideSmallHead, std::min(top - kUnderBar, place.y - raise - kUnderItself), 0 });
}

/// A boss is so tall that its head may lie behind its bar, which covers the cursors. Then its cursor hangs beside the face.
void UIActionCursor::StayUnder(float top)
{
	const UIRoot* root = Owner().FindAbove<UIRoot>();
	const Vec3& place = Owner().LocalPosition();
	const float highest = root ? static_cast<float>(root->ActiveHeight()) / 2 - top : place.y;
	const float lowered = std::max(place.y - highest, 0.0f);
	Owner().SetLocalPosition({ place.x + std::min(lowered * 2, kBesideHead), place.y - lowered, 0 });
}

UIActionMarker* UIActionMarker::CreateFor(BattleUnit& unit)
{
	WidgetHost* host = WidgetHost::Find();
	return host ? CreateBound<UIActionMarker>("UI/ActionMaker", host->MarkerRoot(), unit) : nullptr;
}

BattleUnit* UIActionMarker::OwnerUnit() const { return static_cast<BattleUnit*>(_ownerUnit.Get()); }

void UIActionMarker::Init(BattleUnit& owner)
{
	_ownerUnit = &owner;
	Hide();
}

void UIActionMarker::Show(eBattleUnitType unitType)
{
	const bool isAlly = unitType == eBattleUnitType::Player;
	kAllyTex->SetActive(isAlly);
	kEnemyTex->SetActive(!isAlly);
	RestartTweens(isAlly ? *kAllyTex : *kEnemyTex);
	if (const BattleUnit* unit = OwnerUnit())
		unit->SetUnitLayer(unit->IsPlayer() ? eLayer::TargetPlayer : eLayer::TargetEnemy);
	_isShow = true;
}

void UIActionMarker::Hide()
{
	kAllyTex->SetActive(false);
	kEnemyTex->SetActive(false);
	_isShow = false;
}

bool UIActionMarker::Surrounds(const Vec2& pixel) const
{
	constexpr float kRadius = 74;
	return _isShow && glm::length(GetWorld().Get<UIEvents>().PointOn(Owner(), pixel)) < kRadius;
}

void UIActionMarker::OnLateFrame()
{
	const BattleUnit* unit = OwnerUnit();
	if (!_isShow || !unit || !unit->HitPosGo)
		return;
	Vec3 place = unit->HitPosGo->Position();
	if (unit->GetFighter().IsBoss) // with its face above the reticle
		place.y = Blend(unit->Owner().Position().y, place.y, kBossBelly);
	PlaceOverWorld(Owner(), place);
}

void UITargetCursor::Show(BattleUnit& owner)
{
	_owner = &owner;
	OnLateFrame();
	if (kCursorEff)
		kCursorEff->SetActive(true);
}

void UITargetCursor::Hide()
{
	_owner = nullptr;
	if (kCursorEff)
		kCursorEff->SetActive(false);
}

void UITargetCursor::OnLateFrame()
{
	const auto* unit = static_cast<const BattleUnit*>(_owner.Get());
	if (!kCursorEff || !unit || !unit->GetAniEvent())
		return;
	const Vec3 place = unit->GetAniEvent()->Owner().Position();
	kCursorEff->SetPosition({ place.x, unit->StartPos.y + kRingLift, place.z }); // a blow may throw its owner into the air
}
