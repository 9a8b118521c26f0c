#include "game/battle/scene/widgets/UIHpBar.h"

#include "engine/widget/UIRoot.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/widgets/UIBuffIcon.h"
#include "game/battle/scene/widgets/WidgetHost.h"
#include "game/core/ObjectTools.h"
#include "game/rules/Pictures.h"
#include "game/screens/UIAssets.h"
#include "game/screens/Widgets.h"
#include "game/state/GameInfo.h"

static constexpr float kLowHp = 0.2f;
static constexpr float kTrailStep = 0.01f; // of the bar, each frame
static constexpr float kLift = 0.3f;
static constexpr Vec3 kOutOfPicture{ 4000, 4000, 0 };
static constexpr float kOverTeam = 180;
static constexpr float kFarthestLift = 90;
static constexpr float kBarsUnderButtons = 92;
// What a boss's bar takes up with its skills and the counter of weak hits, from the middle of the screen's upper edge.
static constexpr float kBossBarLeft = -356, kBossBarRight = 320, kBossBarBottom = 148, kNextBossBar = 108;
static constexpr size_t kBuffsInRow = 5;
static constexpr float kBuffRow = 26; // above the bar
static constexpr Vec2 kHalfBar{ 52, 14 };

UIHpBar* UIHpBar::CreateFor(BattleUnit& unit)
{
	WidgetHost* host = WidgetHost::Find();
	if (host == nullptr)
		return nullptr;
	if (unit.GetFighter().IsBoss)
		return &host->TakeBossHpBar(unit);

	UIHpBar* bar = nullptr;
	if (unit.IsPlayer())
		bar = host->GetAllyHpBar(unit.PosIndex);
	else if (const Object* made = CreateWidget("UI/HpBar", host->HpBarRoot()))
		bar = made->Find<UIHpBar>();
	if (bar != nullptr)
		bar->Init(unit, !unit.IsPlayer());
	return bar;
}

BattleUnit* UIHpBar::OwnerUnit() const { return static_cast<BattleUnit*>(_ownerUnit.Get()); }

void UIHpBar::Bind(BattleUnit& unit)
{
	_ownerUnit = &unit;
	if (kAttriSpr)
		kAttriSpr->SetSprite(GetUnitAttributeTypeSprName_Slot(static_cast<int>(unit.GetFighter().UnitAttributeType)));
}

void UIHpBar::Init(BattleUnit& parent, bool isEnemy)
{
	Bind(parent);
	ChooseFill(isEnemy);
	SetActive(kNextTurnTex.Get(), false);
	SetSprHp(false);
	UpdateBuffDebuff();
}

void UIHpBar::ChooseFill(bool isEnemy)
{
	SetActive(HpTex.Get(), !isEnemy);
	SetActive(EnemyTex.Get(), isEnemy);
	_targetHpTex = isEnemy ? EnemyTex.Get() : HpTex.Get();
	_hpTexturePath = nullptr;
}

void UIHpBar::UpdateBuffDebuff()
{
	const BattleUnit* unit = OwnerUnit();
	for (size_t i = 0; i < kBuffIconList.size(); i++)
	{
		const bool isUsed = unit != nullptr && i < unit->shown.BuffMgr.BuffList().size();
		SetActive(kBuffIconList[i], isUsed);
		if (!isUsed)
			continue;
		const BuffInfo& buff = unit->shown.BuffMgr.BuffList()[i];
		kBuffIconList[i]->UpdateSlot(buff.buffType, buff.buffTurn);
	}
}

void UIHpBar::SetSprHp(bool deadHP)
{
	if (const BattleUnit* unit = OwnerUnit())
		ShowStatus(unit->shown, deadHP);
}

void UIHpBar::SetUnitHp(const BattleUnit& unit)
{
	ChooseFill(!unit.IsPlayer());
	ShowStatus(unit.shown, unit.IsDead());
}

void UIHpBar::ShowStatus(const UnitStatus& status, bool isDead)
{
	if (_targetHpTex == nullptr)
		return;
	const float hp = isDead ? 0 : static_cast<float>(std::max(status.HP, 0));
	const auto maxHp = static_cast<float>(std::max(status.MaxHp, 1));
	ShowShield(ShieldTex.Get(), *_targetHpTex, hp, maxHp, isDead ? nullptr : status.BuffMgr.GetBuff(eBuffType::Shield));
	_targetHpTex->SetFillAmount(hp / maxHp);
	PlayUnderHPAnim(_targetHpTex->FillAmount());
	if (SpdTex)
		SpdTex->SetFillAmount(SpeedFill(status));

	const char* wanted = HpTexturePath(_targetHpTex->FillAmount() <= kLowHp);
	if (std::exchange(_hpTexturePath, wanted) != wanted)
		_targetHpTex->SetTexture(LoadTexture(wanted));
}

void UIHpBar::ShowShield(ImageWidget* piece, const Widget& hpFill, float hp, float whole, const BuffInfo* shield)
{
	SetActive(piece, shield != nullptr);
	if (piece == nullptr || shield == nullptr)
		return;
	const float total = whole + shield->buffValue;
	piece->SetFillAmount(shield->buffValue / total);
	piece->Owner().SetLocalPosition(hpFill.Owner().LocalPosition() + Vec3(hp / total * hpFill.Size().x, 0, 0));
}

const char* UIHpBar::HpTexturePath(bool isLow) const
{
	if (_targetHpTex == EnemyTex.Get())
		return isLow ? "UI/UITexture/bar_hploss.png" : "UI/UITexture/bar_hp.png";
	return isLow ? "UI/UITexture/hud_hploss.png" : "UI/UITexture/hud_hp.png";
}

float UIHpBar::SpeedFill(const UnitStatus& status)
{
	return Clamp01(status.CurrentSpd / static_cast<float>(GameInfo::Instance().BattleConfig.TurnMaxGauge));
}

void UIHpBar::VisibleTurnRoot(std::optional<eBattleTurnOrder> turnOrder)
{
	SetActive(kNextTurnTex.Get(), turnOrder == eBattleTurnOrder::NEXT);
}

void UIHpBar::InitUnderHPAmount()
{
	if (UnderHpTex)
		UnderHpTex->SetFillAmount(1);
}

void UIHpBar::PlayUnderHPAnim(float target)
{
	// One blow redraws the bar several times, which must not cut its trail short.
	if (!UnderHpTex || (_coUnderHPAnim.IsRunning() && target == _underHPToFillVal))
		return;
	_underHPToFillVal = target;
	if (_coUnderHPAnim.IsRunning() || !Owner().IsActive())
		UnderHpTex->SetFillAmount(target);
	_coUnderHPAnim.Start(TrailUnderHP());
}

Task UIHpBar::TrailUnderHP()
{
	while (Owner().IsActive() && UnderHpTex->FillAmount() > _underHPToFillVal)
	{
		UnderHpTex->SetFillAmount(UnderHpTex->FillAmount() - kTrailStep);
		co_await NextFrame();
	}
	UnderHpTex->SetFillAmount(_underHPToFillVal);
}

float UIHpBar::BuffHeight() const
{
	const BattleUnit* unit = OwnerUnit();
	const size_t buffs = unit != nullptr ? std::min(unit->shown.BuffMgr.BuffList().size(), kBuffIconList.size()) : 0;
	return static_cast<float>((buffs + kBuffsInRow - 1) / kBuffsInRow) * kBuffRow;
}

std::optional<Rect> UIHpBar::Room() const
{
	const Vec3& place = Owner().LocalPosition();
	if (!Owner().IsActive() || place == kOutOfPicture)
		return std::nullopt;
	return Rect{ place.x - kHalfBar.x, place.y - kHalfBar.y, 2 * kHalfBar.x, 2 * kHalfBar.y + BuffHeight() };
}

/// Lifts a bar over the heads of pupils who stand in its place.
static float AboveHeads(const BattleUnit& unit, const Object& bar, const Vec3& place)
{
	std::vector<Rect> heads;
	for (const BattleUnit* pupil : unit.Stage().GetActiveUnits())
		if (const std::optional<Rect> head = HeadOnScreen(*pupil, bar))
			heads.push_back(*head);
	std::ranges::sort(heads, {}, &Rect::y);
	float height = place.y;
	for (const Rect& head : heads)
		if (head.Overlaps({ place.x - kHalfBar.x, height - kHalfBar.y, 2 * kHalfBar.x, 2 * kHalfBar.y }))
			height = head.Top() + kHalfBar.y;
	return height;
}

/// How far from the screen's upper edge a bar has to stay there.
static float CoveredAbove(const BattleUnit& unit, float x)
{
	const auto bosses = std::ranges::count_if(
		unit.Stage().GetActiveUnits(), [](const BattleUnit* other) { return other->IsBoss && !other->IsDead(); });
	const bool isBesideThem = x + kHalfBar.x < kBossBarLeft || x - kHalfBar.x > kBossBarRight;
	return bosses == 0 || isBesideThem ? kBarsUnderButtons : kBossBarBottom + kNextBossBar * static_cast<float>(bosses - 1);
}

/// A bar that finds no place near its enemy is out of the picture.
void UIHpBar::OnLateFrame()
{
	const BattleUnit* unit = OwnerUnit();
	const UIRoot* root = Owner().FindAbove<UIRoot>();
	if (!IsFloating() || !unit || !unit->HpBarGo || !root)
		return;
	PlaceOverWorld(Owner(), unit->HpBarGo->Position() + kUp * kLift);
	Vec3 place = Owner().LocalPosition();
	const auto top = static_cast<float>(root->ActiveHeight()) / 2;
	const float lowest = kOverTeam - top;
	if (!unit->IsDrawn() || place.y < lowest)
		return Owner().SetLocalPosition(kOutOfPicture);
	// Those in the last row would lie behind the battle's buttons or a boss's bar.
	const float highest = top - CoveredAbove(*unit, place.x) - BuffHeight();
	place.y = std::min(place.y, highest);
	const float free = AboveHeads(*unit, Owner(), place);
	const bool hasPlace = free <= highest && free - place.y < kFarthestLift;
	Owner().SetLocalPosition(hasPlace ? Vec3(place.x, free, 0) : kOutOfPicture);
}
