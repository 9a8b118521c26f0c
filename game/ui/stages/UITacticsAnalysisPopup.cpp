/*
 * Shows the season's boss and the player's standing in the reward ranks, and starts the battle
 * while the season lasts. The stage id kept when the screen opened is compared with the server
 * data, both in Renewal and at the ready button, to notice that the season has changed. ShowRank
 * finds the player's rank among the rows loaded by OnAwake, and the list then marks the row at
 * _rankIndex.
 */
#include "game/ui/stages/UITacticsAnalysisPopup.h"

#include "game/base/Formats.h"
#include "game/rules/Notices.h"
#include "game/rules/Pictures.h"
#include "game/rules/School.h"
#include "game/rules/StageChoice.h"
#include "game/rules/StageDrops.h"
#include "game/rules/Store.h"
#include "game/rules/TimeTexts.h"
#include "game/rules/UnitSkills.h"
#include "game/state/ServerTime.h"
#include "game/state/TowerData.h"
#include "game/ui/common/rewards/UIRewardListPopup.h"
#include "game/ui/common/widgets/Fill.h"

static void ShowSeasonDrops()
{
	FManager::Instance().ShowUI<UIRewardListPopup>(
		[](UIRewardListPopup& popup) { popup.SetStageData(GameInfo::Instance().ServerData.TacticsAnalysisStageTableID); });
}

void UITacticsRankRewardListSlot::UpdateSlot(const TacticsRewardRow& rank, bool isSelected)
{
	const GameInfo& info = GameInfo::Instance();
	kSelectSpr->SetActive(isSelected);
	kRankSpr->SetSprite(GetTacticsRankBSpr(rank.RwdRank));
	// The limit can exceed the row's own RwdMaxCnt and then turns green. With RwdMaxCnt 10 and a
	// limit of 12, the reached rank reads 4/12 after 4 have come, and another rank reads X 12.
	const int limit = GetTacticsRewardLimit(info, rank);
	const std::string most =
		limit > rank.RwdMaxCnt ? info.Texts.GetColoredText(eTextColor::Text_Green, ToCount(limit)) : ToCount(limit);
	// Each battle brings a part of them, so the reached rank also counts what has come already.
	kRewardValueLabel->SetText(isSelected ? ToCount(info.TacticsAnalysisData->RwdCnt) + "/" + most : "X " + most);
}

void UITacticsRankRewardListSlot::OnClick_RewardBtn() { ShowSeasonDrops(); }

void UITacticsProgressRankSlot::SetSlot(int rank, bool isPast, bool isCurrent)
{
	kPastObj->SetActive(isPast);
	kCurObj->SetActive(isCurrent);
	// SetSlot is also given isPast for the current rank, so that mark has both objects on, but its
	// sprite name stays empty.
	ShowSprite(kRankSpr, isPast && !isCurrent ? GetTacticsRankSSpr(rank) : "");
}

void UITacticsAnalysisPopup::OnAwake()
{
	_rankList = GameInfo::Instance().GameTable->FindAllTacticsReward([](const TacticsRewardRow&) { return true; });
	// Puts the highest rank at the top, which relies on the table listing the lowest first.
	std::ranges::reverse(_rankList);
	kRankRewardFList->Connect([this] { return _rankList.size(); },
		[this](UITacticsRankRewardListSlot& row, int index) {
			row.UpdateSlot(*_rankList[static_cast<size_t>(index)], index == _rankIndex);
		});
}

void UITacticsAnalysisPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const bool isOver = info.ServerData.TacticsAnalysisStageTableID != _curTableID; // and the next one has begun
	// Once the next season has begun, the server's end time belongs to that one. An empty time
	// keeps its remaining days from being shown beside the old boss.
	const DateTime end = isOver ? DateTime() : info.ServerData.TacticsAnalysisEndTime;
	kRemainTimeLabel->SetText(Text("Tactics_RemainingTime", GetRemainTime(info, eTimeFormatStyle::MaxMinute, end, true)));
	const BossRow* boss = GetStageBoss(info, info.GameTable->FindStage(_curTableID));
	kBossInfo->Show(boss);
	ShowBoss(boss, { .light = LightStatus::TacticsAnalysis });
	if (boss)
		ShowRecommendation(*boss);
	kReadyNoticeObj->SetActive(IsShowTacticsAnalysisNotice(info)); // a battle brings the boxes that are left
	ShowRank();
}

void UITacticsAnalysisPopup::ShowRecommendation(const BossRow& boss)
{
	// The value is an index into both colour lists, so they need an entry for 0 as well; at()
	// throws if one is missing. Zero also takes the sprite for all attributes.
	const auto attribute = static_cast<size_t>(GetWeakAttributeType(boss.AttributeType));
	kRecTypeLabel->SetColor(kRecLabelColor.at(attribute));
	ShowSprite(kRecTypeSpr, attribute > 0 ? GetUnitAttributeTypeSprName2(static_cast<int>(attribute)) : "UnitDisPosition_All");
	kRecEffectSpr->SetColor(kRecEffectColor.at(attribute));
	kRecRingEffectSpr->SetColor(kRecEffectColor.at(attribute));
}

void UITacticsAnalysisPopup::ShowRank()
{
	const GameInfo& info = GameInfo::Instance();
	// After a reset the record may still hold the old season's rank, so it counts as 0.
	const int best = info.TacticsAnalysisData->IsReset(info) ? 0 : info.TacticsAnalysisData->MaxRank;
	_rankIndex = IndexWhere(
		_rankList, [best](const TacticsRewardRow* row) { return row->RwdRank == best; }, -1);
	ShowSprite(kCurRankSpr, _rankIndex >= 0 ? GetTacticsRankBSpr(best) : "");
	SetActive(kNoneRankSpr, _rankIndex < 0);
	// The ladder runs the other way from _rankList: with 5 rows, mark 0 takes row 4 and mark 4
	// takes row 0. With a best rank of 3, ranks 1 to 3 are passed and 3 is also current.
	FillRows(kProgressList, _rankList.size(), [&](UITacticsProgressRankSlot& mark, size_t i) {
		const int rank = _rankList[_rankList.size() - 1 - i]->RwdRank;
		mark.SetSlot(rank, rank <= best, rank == best);
	});
	// The rows compare their index with _rankIndex, so it must be set before this.
	Refresh(*kRankRewardFList);
	// Scrolls to the reached rank on opening, or to the top without one. Later renewals leave the
	// player's scrolling alone.
	if (IsFromStart())
		kRankRewardFList->SpringSetFocus(std::max(_rankIndex, 0), 0, true);
}

void UITacticsAnalysisPopup::OnClick_ReadyBtn()
{
	const GameInfo& info = GameInfo::Instance();
	// The screen can stay open past the season's end, so this is checked at the tap. The time
	// alone is not enough: after a change of season it is the new end time, and only the stage id
	// tells.
	if (GetCurrentServerTime(info) > info.ServerData.TacticsAnalysisEndTime ||
		info.ServerData.TacticsAnalysisStageTableID != _curTableID)
		ShowTimeOutMessage(info);
	else
		PrepareStage(_curTableID);
}

void UITacticsAnalysisPopup::OnClick_RewardBtn() { ShowSeasonDrops(); }
