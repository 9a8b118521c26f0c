/*
 * Draws the rows for floors, floor buffs and ranking places. Each UpdateSlot also keeps what a
 * later tap needs: an index with its callback, a pointer to a table row, or a copy of the ranking
 * entry. The click handlers therefore rely on UpdateSlot having run first.
 */
#include "game/ui/tower/TowerSlots.h"

#include "game/base/Formats.h"
#include "game/rules/BattleStart.h"
#include "game/rules/Pictures.h"
#include "game/rules/StageChoice.h"
#include "game/rules/Tower.h"
#include "game/state/TowerData.h"
#include "game/ui/common/info/ItemInfoPopups.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/result/UIBattleViewConfirmPopup.h"

static constexpr float kLandingShift = 50;

// Null stands for a floor without an effect and gives an empty icon name.
static std::string IconOf(const TowerEffectRow* buff)
{
	return buff ? GetAccountBuffIconTexture(GameInfo::Instance().GameTable->FindAccountOption(buff->AOTID)) : "";
}

void UITowerFloorListSlot::UpdateSlot(
	int index, int selectedIndex, int topFloor, const StageRow& stage, std::function<void(int)> callback)
{
	const GameInfo& info = GameInfo::Instance();
	_index = index;
	_callBack = std::move(callback);
	const int floor = stage.Section;
	const bool isCleared = floor <= topFloor;
	// Odd rows stand 50 to the left, even rows 50 to the right. Row 0 has nothing above it and so
	// gets no stairs; it is even, so only the right side needs the index check.
	const bool isLeft = index % 2 == 1;
	kRootPos->Owner().SetLocalPosition({ isLeft ? -kLandingShift : kLandingShift, 0, 0 });
	const std::string_view stairs = isCleared ? "icoTowerStairsOn" : "icoTowerStairsOff";
	ShowSprite(kLeftStairSpr, isLeft ? stairs : "");
	ShowSprite(kRightStairSpr, !isLeft && index > 0 ? stairs : "");

	const bool isSpecial = floor == kTopFloor || std::ranges::count(info.GameConfig.TowerFloorRankList, floor) > 0;
	kRootPos->SetSprite(isSpecial ? "btnTowerFloor5F" : "btnTowerFloorBase");
	kFloorSpr->SetSprite(isSpecial ? (isCleared ? "icoTowerClear5F" : "icoTowerNotClear5F")
								   : (isCleared ? "icoTowerClearBase" : "icoTowerNotClearBase"));
	kFloorLabel->SetText(Text("Option_TowerDesc", floor));

	const std::vector<const RandomRow*> rewards = info.GameTable->FindAllRandom(stage.FirstDropID);
	kRewardSlot->SetActive(!rewards.empty());
	// Only the first of the possible drops is shown.
	if (!rewards.empty())
		kRewardSlot->UpdateSlot_RandomTable(0, *rewards.front());
	kGetSpr->SetActive(isCleared);
	kSelSpr->SetActive(index == selectedIndex);
	ShowTexture(
		kBuffTex, IconOf(info.GameTable->FindTowerEffect([floor](const TowerEffectRow& row) { return row.NeedFloor == floor; })));
	kLockObj->SetActive(!IsCheckTowerStageEnter(info, stage));
}

void UITowerFloorBuffSlot::UpdateSlot(const TowerEffectRow& buff, int topFloor)
{
	// Only the address is kept, so the table row must outlive this slot.
	_tableData = &buff;
	// The floor itself counts: a buff that needs floor 10 is earned once topFloor is 10.
	const bool isEarned = topFloor >= buff.NeedFloor;
	ShowTexture(kBuffTex, IconOf(&buff));
	kBuffTex->SetColor(GetHexColor(isEarned ? "FFFFFF" : "6A6A6A"));
	kFloorLabel->SetText(Text("Option_TowerDesc", buff.NeedFloor));
	kOnObj->SetActive(isEarned);
	kOffObj->SetActive(!isEarned);
}

void UITowerFloorBuffSlot::OnClick_Slot()
{
	// Captures the table pointer rather than the slot, so the popup does not depend on this row.
	FManager::Instance().ShowUI<UIItemSimpleInfoPopup>([buff = _tableData](UIItemSimpleInfoPopup& popup) {
		popup.SetData(eREWARDTYPE::ACCOUNTOPTION, buff->AOTID, buff->AOValue);
	});
}

void UITowerRankingListSlot::UpdateSlot(int index, const TowerRankingData& entry)
{
	_data = entry;
	// The index counts from 0 and places from 1; the replay check below needs the place too.
	ShowRank(index + 1, entry.UserInfo.UID);
	ShowPlayer(entry.UserInfo, entry.EnemyInfoList);
	kTurnLabel->SetText(ToCount(entry.ClearTurn));
	// The optional labels may be absent from the template, so they are passed on as pointers that
	// can be null.
	ShowText(kPowerLabel.Get(), ToCount(entry.MatchTeamPow));
	ShowText(kFloorLabel.Get(), ToCount(entry.TopFloor));
	ShowText(kViewCountLabel.Get(), ToCount(entry.ViewCount));
	if (kViewObj)
		kViewObj->SetActive(HasTowerReplay(GameInfo::Instance(), entry, index + 1));
}

void UITowerRankingListSlot::OnClick_BattleView()
{
	if (!GameInfo::Instance().NetFlag)
		return WatchTowerReplay(*this, _data, 0); // his own, which costs nothing
	// The entry is copied because this row may be filled with another one while the popup is open.
	FManager::Instance().ShowUI<UIBattleViewConfirmPopup>(
		[entry = _data](UIBattleViewConfirmPopup& popup) { popup.SetData(entry, 0); });
}
