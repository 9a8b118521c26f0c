/*
 * Fills the tower's windows from GameInfo and the tower rules. The ranking window works on its own
 * copy of the list, which the row callback reads by index, while the reward window's tabs only
 * switch between two scroll views. The floor window needs SetData before Renewal. The season
 * window needs SetData before InitComponent, which takes the pending rewards; its Renewal only
 * writes texts and can be repeated.
 */
#include "game/ui/tower/TowerPopups.h"

#include "engine/core/Text.h"
#include "game/rules/BattleOptions.h"
#include "game/rules/StageChoice.h"
#include "game/rules/StageLimits.h"
#include "game/rules/Tower.h"
#include "game/state/TowerData.h"
#include "game/ui/common/widgets/Fill.h"

static constexpr int kFirstDeckLimit = 100; // lower eStageLimitTypes hold for each unit

TaskHandle ShowTowerBattleInfo(int stageId)
{
	return FManager::Instance().ShowUI<UITowerBattleInfoPopup>(
		[stageId](UITowerBattleInfoPopup& popup) { popup.SetData(StageInfoData(GameInfo::Instance(), stageId)); });
}

void UITowerRankingPopup::OnAwake()
{
	kRankingFList->Connect([this] { return _rankingList.size(); },
		[this](UITowerRankingListSlot& row, int index) { row.UpdateSlot(index, _rankingList[static_cast<size_t>(index)]); });
}

void UITowerRankingPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	const std::vector<TowerRankingData>* ranking = info.TowerData->GetRankingList(info, 0);
	// A copy, so the row indexes stay in step with the list even if the tower data changes while
	// the window is open. A missing ranking becomes an empty list.
	_rankingList = ranking ? *ranking : std::vector<TowerRankingData>();
	// Starts the list at the player's own entry, found by comparing user ids.
	ShowFrom(
		IndexWhere(_rankingList, [&info](const TowerRankingData& entry) { return entry.UserInfo.UID == info.UserData.UUID; }));
}

// Season rewards -----------------------------------------------------------------------------------------------------------

void UITowerRewardUnit::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	// A bracket of ranks keeps the caption of its template. If both fields were set, floor would
	// win here and in the choice of rewards below.
	if (floor > 0)
		kCaptionLabel->SetText(Text("Option_TowerDesc", floor));
	const std::vector<RewardData> rewards = floor > 0 ? GetTowerRankRewardList(info, eContentIdx::Tower_Floor, floor)
													  : GetTowerRankRewardList(info, eContentIdx::Tower_Rank, rank);
	FillRows(kSlotList, rewards.size(),
		[&](UIItemListSlot& slot, size_t i) { slot.UpdateSlot_RewardData(static_cast<int>(i), rewards[i]); });
}

void UITowerRewardPopup::OnAwake()
{
	kTab->EventCallBack = [this](int index, SelectEvent) { return OnCallback_Tab(index); };
}

void UITowerRewardPopup::Renewal()
{
	for (UITowerRewardUnit* bracket : kRewardUnitList)
		bracket->Renewal();
}

bool UITowerRewardPopup::OnCallback_Tab(int index)
{
	SetActive(kRankRewardScroll, index == 0);
	SetActive(kFloorRewardScroll, index == 1);
	(index == 0 ? kRankRewardScroll : kFloorRewardScroll)->ResetPosition();
	return true;
}

// A floor's restrictions ---------------------------------------------------------------------------------------------------

static void AddOptionIds(std::vector<int>& ids, std::string_view list)
{
	// The pieces are views, so this edited copy has to live as long as the loop. With the spaces
	// gone, "101 / 205" yields 101 and 205; a piece that does not parse is skipped.
	std::string digits(list);
	std::erase(digits, ' ');
	for (const std::string_view each : Split(digits, '/'))
		if (int id = 0; TryParseInt(each, id))
			ids.push_back(id);
}

void UITowerBattleInfoPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	if (!_stageData || !_stageData->stageTable)
		throw std::runtime_error("There is no such floor.");
	const StageRow& stage = *_stageData->stageTable;
	kTitleLabel->SetText(Text("TowerName_Tag", stage.Section));
	// Takes the first limit whose key is 100 or more: of 3 and 101, that is 101. Limits with lower
	// keys are not described here.
	const auto limit =
		std::ranges::find_if(_stageData->LimitCheckDic, [](const auto& each) { return each.first >= kFirstDeckLimit; });
	const bool isLimited = limit != _stageData->LimitCheckDic.end();
	kRestDescLabel->SetText(
		isLimited ? GetStageLimitString(info, static_cast<eStageLimitType>(limit->first), limit->second) : "");
	ShowText(kTurnLimitLabel, stage.MaxTurn > 0 ? Text("Battle_TurnLimit_Value", stage.MaxTurn) : "");

	const std::vector<const ChallengeMissionRow*> conditions = GetChallengeSteps(info, stage);
	std::vector<int> optionIds;
	for (size_t i = 0; i < kBattleLimitSlotList.size(); i++)
	{
		const ChallengeMissionRow* condition = i < conditions.size() ? conditions[i] : nullptr;
		kBattleLimitSlotList[i]->UpdateSlot(condition);
		// The first slot also appears without a condition, to say that the floor has no
		// restriction. With no conditions, no deck limit and MaxTurn 0, slot 0 shows alone; with
		// MaxTurn 10, every slot is hidden.
		const bool saysThatThereIsNone = i == 0 && !isLimited && stage.MaxTurn <= 0;
		kBattleLimitSlotList[i]->SetActive(condition || saysThatThereIsNone);
		if (!condition)
			continue;
		// The ids for both sides go into one list, so the buff icons below cover allies and
		// enemies together.
		AddOptionIds(optionIds, condition->AddBOListAlly);
		AddOptionIds(optionIds, condition->AddBOListEnemy);
	}
	ShowBuffs(kBuffInfoList, GetSkillBuffTypeList(info, optionIds));
}

// A new season -------------------------------------------------------------------------------------------------------------

void UITowerNewSeasonPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	// Emptying the list also matters to UITowerPopup::CatchUp, which takes rewards still lying
	// there as a season not yet announced.
	std::vector<RewardData> rewards = std::exchange(GameInfo::Notes().RewardList, {});
	if (const std::optional<RewardData> mark = _rank > 0 ? GetTowerMarkReward(info, _rank) : std::nullopt)
		rewards.insert(rewards.begin(), *mark);
	GrowRows(kRewardSlotList, rewards.size(),
		[&](UIItemListSlot& slot, size_t i) { slot.UpdateSlot_RewardData(static_cast<int>(i), rewards[i]); });
	kRewardGrid->Reposition();

	// Without a rank the object at 0 is lit. Exactly one is lit as long as the position lies
	// within the list.
	const int bracket = _rank > 0 ? GetTowerReward(info, eContentIdx::Tower_Rank, _rank).position : 0;
	for (size_t i = 0; i < kRankObjList.size(); i++)
		kRankObjList[i]->SetActive(static_cast<int>(i) == bracket);
}

void UITowerNewSeasonPopup::Renewal()
{
	kScoreTitleLabel->SetText(Text(_rank > 0 ? "Tower_SeasonReward_Rank" : "Tower_SeasonReward_Floor"));
	kScoreLabel->SetText(_rank > 0 ? Text("ArenaRank_Num", _rank) : Text("Option_TowerDesc", _floor));
	// This is the floor in the new season, unlike _floor, which SetData brought from the old one.
	// With 12 floors already passed, the text names 13.
	const int passed = GameInfo::Instance().TowerData->Floor;
	ShowText(kStartLabel, passed > 0 ? Text("Tower_StartFloor", passed + 1) : "");
}
