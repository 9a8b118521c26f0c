/*
 * Draws a unit's HP bar with its shield, speed, buff icons and a trail that runs down after a
 * loss. CreateFor gets or makes the bar, and Init binds it and picks the fill for its side.
 * Redraws then go through ShowStatus, which reads the unit's `shown` status, sets the fills and
 * starts the trail. Late frames keep a floating bar over its figure.
 */
#include "game/battle/scene/widgets/UIHpBar.h"

#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/widgets/UIBuffIcon.h"
#include "game/battle/scene/widgets/WidgetHost.h"
#include "game/rules/Pictures.h"
#include "game/screens/UIAssets.h"
#include "game/screens/Widgets.h"
#include "game/state/GameInfo.h"

static constexpr float kLowHp = 0.2f;
static constexpr float kTrailStep = 0.01f; // of the bar, each frame
static constexpr float kLift = 0.3f;
static constexpr Vec3 kOutOfPicture{ 4000, 4000, 0 };
static constexpr float kLeastFill = 0.03f; // of the living: less would look like nothing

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
	// The order matters: the later calls read the bound unit, and ShowStatus draws nothing before
	// a fill is chosen.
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
	// Makes the next ShowStatus load a texture for the fill now chosen.
	_hpTexturePath = nullptr;
}

void UIHpBar::UpdateBuffDebuff()
{
	const BattleUnit* unit = OwnerUnit();
	for (size_t i = 0; i < kBuffIconList.size(); i++)
	{
		// Buffs beyond the number of icons are left out.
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

// 1 of 1000 HP would fill 0.001 and is drawn as 0.03; 0 stays empty.
float UIHpBar::HpFill(float hp, float whole) { return hp > 0 ? std::max(hp / whole, kLeastFill) : 0; }

void UIHpBar::ShowStatus(const UnitStatus& status, bool isDead)
{
	if (_targetHpTex == nullptr)
		return;
	// While neither the caller nor the status says dead, at least 1 HP is drawn, so the bar does
	// not empty before the death.
	const float hp = isDead ? 0 : static_cast<float>(std::max(status.HP, status.IsDead ? 0 : 1));
	const auto maxHp = static_cast<float>(std::max(status.MaxHp, 1));
	ShowShield(ShieldTex.Get(), *_targetHpTex, hp, maxHp, isDead ? nullptr : status.BuffMgr.GetBuff(eBuffType::Shield));
	_targetHpTex->SetFillAmount(HpFill(hp, maxHp));
	PlayUnderHPAnim(_targetHpTex->FillAmount());
	if (SpdTex)
		SpdTex->SetFillAmount(SpeedFill(status));

	// The texture is loaded only when the bar crosses the low mark or its fill was chosen anew.
	// Comparing pointers will do, as the paths are HpTexturePath's own literals.
	const char* wanted = HpTexturePath(_targetHpTex->FillAmount() <= kLowHp);
	if (std::exchange(_hpTexturePath, wanted) != wanted)
		_targetHpTex->SetTexture(LoadTexture(wanted));
}

void UIHpBar::ShowShield(ImageWidget* piece, const Widget& hpFill, float hp, float whole, const BuffInfo* shield)
{
	SetActive(piece, shield != nullptr);
	if (piece == nullptr || shield == nullptr)
		return;
	// With 60 of 100 HP and a shield of 25 the total is 125: the piece fills 0.2 and is moved by
	// 0.48 of the width.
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
	// Without an order it is hidden too.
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
	// A new target during a trail, or an inactive bar, jumps straight there, and the trail started
	// below ends at once.
	if (_coUnderHPAnim.IsRunning() || !Owner().IsActive())
		UnderHpTex->SetFillAmount(target);
	_coUnderHPAnim.Start(TrailUnderHP());
}

Task UIHpBar::TrailUnderHP()
{
	// Only a loss trails: from 0.8 to 0.3 takes about 50 frames, while a rise skips the loop and
	// jumps.
	while (Owner().IsActive() && UnderHpTex->FillAmount() > _underHPToFillVal)
	{
		UnderHpTex->SetFillAmount(UnderHpTex->FillAmount() - kTrailStep);
		co_await NextFrame();
	}
	UnderHpTex->SetFillAmount(_underHPToFillVal);
}

void UIHpBar::OnLateFrame()
{
	const BattleUnit* unit = OwnerUnit();
	if (!IsFloating() || !unit || !unit->HpBarGo)
		return;
	// A bar out of sight is moved away, not switched off, since an inactive bar ends its trail.
	if (unit->IsDrawn())
		PlaceOverWorld(Owner(), unit->HpBarGo->Position() + kUp * kLift);
	else
		Owner().SetLocalPosition(kOutOfPicture);
}
