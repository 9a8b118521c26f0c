/// The square portrait of a unit, a monster or a boss. Template: Slot/CharListSlot, 96 x 96.
///
/// Every fill clears the marks and the callbacks: set them afterwards. A missing table row shows an empty place.
#pragma once

#include "game/screens/Widgets.h"
#include "game/state/DeckData.h"
#include "game/state/UnitData.h"
#include "game/ui/common/UIRareUnit.h"
#include "game/ui/slots/HoldableSlot.h"
#include "schema/StageEnums.h"

struct ArenaUnitInfoData;
struct BossRow;
struct StageMonsterRow;

/// The sprite behind a portrait.
std::string_view GetUnitBackSprName(eRarityType rarity);

class UICharListSlot : public HoldableSlot
{
	FIELDS(UICharListSlot, kCharBGSpr, kFrameSpr, kUnitIconTex, kAttributeTypeSpr, kDispositionSpr, kRareUnit, kLeaderSkillSpr,
		kLevelLb, kSelSpr, kBanObj, kNumberObj, kNumberLabel, kLockSpr, kWarningSpr, kDimdSpr, kNewSpr, kRecommendSpr)
	OPERATIONS(UICharListSlot, OnClick_CharListSlot)

public:
	using OnClickSlotCallBack = std::function<void(UICharListSlot&)>;

	// What the last fill showed
	int Index = 0;
	UnitRef Unit; // owned
	const UnitRow* TableData = nullptr;
	const BossRow* BossTableData = nullptr;
	const StageMonsterRow* StageMonsterTableData = nullptr;

	/// Without stars, level and leader mark.
	void UpdateSlot(int index, const UnitRow* row);
	void UpdateSlot_UnitData(int index, UnitRef data, eBattleType battleType = eBattleType::QUEST_NONE);
	// In these three, index 0 is the leader and shows its aura.
	void UpdateSlot_TID(int index, int unitTID, int lv, int grade, int evo);
	void UpdateSlot_Arena(int index, const ArenaUnitInfoData& unit);
	void UpdateSlot_StageMonster(int index, const StageMonsterRow& monster);
	void UpdateSlot_Boss(int index, const BossRow* boss);
	void UpdateNoneSlot(int index, bool isCanSelected);

	void SetGradeUnit(int grade, int evol);
	void SetLevel(int lv);
	/// In a battle the aura must be unlocked, and is crossed out where it does not work. QUEST_NONE shows any aura.
	void SetLeaderSkill(eBattleType battleType);
	void SetSelect(bool isOn) { kSelSpr->SetActive(isOn); }
	void SetLock(bool isOn) { kLockSpr->SetActive(isOn); }
	void SetWarning(bool isOn) { kWarningSpr->SetActive(isOn); }
	void SetDimd(bool isOn) { kDimdSpr->SetActive(isOn); }
	void SetNew(bool isOn) { kNewSpr->SetActive(isOn); }
	void SetRecommend(bool isOn) { kRecommendSpr->SetActive(isOn); }
	void SetBan(bool isOn) { kBanObj->SetActive(isOn); }
	void SetNumber(bool isActive, int num = 0);
	void SetDispositionColor(const Color& color) { kDispositionSpr->SetColor(color); }

	void SetCallBack(OnClickSlotCallBack callback);
	void SetPressCallBack(OnClickSlotCallBack callback);

private:
	void Init(int index);
	void OnClick_CharListSlot();

	Sprite *kCharBGSpr = nullptr, *kFrameSpr = nullptr, *kAttributeTypeSpr = nullptr, *kDispositionSpr = nullptr;
	Sprite* kLeaderSkillSpr = nullptr;
	Picture* kUnitIconTex = nullptr;
	UIRareUnit* kRareUnit = nullptr;
	Label *kLevelLb = nullptr, *kNumberLabel = nullptr;
	Object *kSelSpr = nullptr, *kBanObj = nullptr, *kNumberObj = nullptr, *kLockSpr = nullptr;
	Object *kWarningSpr = nullptr, *kDimdSpr = nullptr, *kNewSpr = nullptr, *kRecommendSpr = nullptr;
	OnClickSlotCallBack _clickCallback;
};
