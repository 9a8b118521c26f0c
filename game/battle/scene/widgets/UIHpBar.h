/// A unit's HP bar: HP with a trailing loss, shield, turn gauge, attribute and buff icons, all from the unit's `shown` status.
/// This class is the bar that floats over an enemy (template UI/HpBar); the HUD's ally and boss bars derive from it.
#pragma once

#include "engine/widget/Image.h"
#include "game/battle/model/BattleStep.h"
#include "game/battle/scene/widgets/UIBuffIcon.h"
#include "schema/BattleEnums.h"

class BattleUnit;

class UIHpBar : public Component
{
	FIELDS(UIHpBar, HpTex, UnderHpTex, EnemyTex, ShieldTex, SpdTex, kAttriSpr, kBuffIconList, kNextTurnTex)

public:
	/// The bar that belongs to the unit, bound to it: an ally's or the boss's place in the HUD, for other enemies a new
	/// floating one. Only an ally's is shown already. Null without a HUD.
	static UIHpBar* CreateFor(BattleUnit& unit);

	virtual void Init(BattleUnit& parent, bool isEnemy);
	/// Null until it is bound.
	BattleUnit* OwnerUnit() const;
	void Show(bool show) { Owner().SetActive(show); }

	void UpdateBuffDebuff();
	/// Redraws all but the buff icons.
	virtual void SetSprHp(bool deadHP);
	/// Shows a unit that it is not bound to.
	void SetUnitHp(const BattleUnit& unit);
	virtual void VisibleTurnRoot(std::optional<eBattleTurnOrder> turnOrder);
	void InitUnderHPAmount();

protected:
	void Bind(BattleUnit& unit);
	void ChooseFill(bool isEnemy);
	void ShowStatus(const UnitStatus& status, bool isDead);
	/// Lets the trailing fill run down to that share. One that is still running jumps there.
	void PlayUnderHPAnim(float target);
	void StopUnderHPAnim() { _coUnderHPAnim.Cancel(); }
	/// The piece starts where the HP would end on a bar that also holds the shield. Both have their pivot at the left.
	static void ShowShield(ImageWidget* piece, const Widget& hpFill, float hp, float whole, const BuffInfo* shield);
	static float SpeedFill(const UnitStatus& status);
	/// That share, but enough of it to be seen while anything is left.
	static float HpFill(float hp, float whole);

	void OnLateFrame() override;
	/// False for the bars that stand in the HUD's layout.
	virtual bool IsFloating() const { return true; }

	// The boss bars have fills of their own and leave these out.
	Optional<Picture> HpTex, EnemyTex;
	Optional<ImageWidget> UnderHpTex, ShieldTex, SpdTex;
	Optional<Sprite> kAttriSpr;
	Optional<Widget> kNextTurnTex;
	std::vector<UIBuffIcon*> kBuffIconList;
	Picture* _targetHpTex = nullptr;

private:
	const char* HpTexturePath(bool isLow) const;
	Task TrailUnderHP();

	Ref<Component> _ownerUnit;
	const char* _hpTexturePath = nullptr;
	float _underHPToFillVal = 0;
	TaskSlot _coUnderHPAnim;
};
