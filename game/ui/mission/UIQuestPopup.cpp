/*
 * Shows the quests of the day with the card of milestones that their stamps fill, and claims from
 * both. Renewal reads the track, the spare stamps and the quests anew and derives buttons, texts
 * and scrolling from them. One quest is claimed through ListClaims, which keeps to the room on the
 * card; ClaimAll takes quests and milestones in turn and resets a finished card while that brings
 * something. Claims ask GetTrack and not _progressStepData, which may hold the values of the next
 * card for display. The reset popup starts a new track by a request or through a product.
 */
#include "game/ui/mission/UIQuestPopup.h"

#include "game/base/Utility.h"
#include "game/requests/ProgressRequests.h"
#include "game/rules/Achievements.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/event/UIEventPopup.h"
#include "game/ui/lobby/main/MainRules.h"
#include "game/ui/mission/GoalSlots.h"

static AchieveStepData GetTrack()
{
	return GameInfo::Instance().GetAchieveStepData(eAchieveType::Quest, eAchieveSubType::Quest_Progress);
}

void UIQuestAccrueRewardListSlot::SetSlot(const AchieveRow* previous, const AchieveRow* current, const AchieveStepData& progress,
	const std::function<void(const AchieveRow&)>& onReward)
{
	// Matters for the last segment, where `previous` is the final milestone: if that has slot 5,
	// the reset lights up from Step 6 on, when its reward has been taken.
	const bool isTrackDone = previous && progress.Step > previous->AchieveSlot;
	kResetRoot->SetActive(!current);
	kResetOnObj->SetActive(isTrackDone);
	kResetOffObj->SetActive(!isTrackDone);
	kMainRoot->SetActive(current != nullptr);
	if (!current)
		return;

	const int from = previous ? previous->ClearValue : 0;
	// Left unclamped, because the tests below need to know on which side the value lies. Between
	// milestones 10 and 20, a value of 15 gives 0.5, 25 gives 1.5 and 5 gives -0.5.
	const float share = Division(static_cast<float>(progress.Value - from), static_cast<float>(current->ClearValue - from));
	ShowText(kStartLabel, previous ? "" : "0");
	kEndLabel->SetText(std::to_string(current->ClearValue));
	kGaugeUnit->InitGaugeUnit(Clamp01(share));
	kStartOnObj->SetActive(share > 0);
	kEndOnObj->SetActive(share >= 1);

	const bool isReached = progress.Value >= current->ClearValue;
	// Step points at the next reward to take, so a reached milestone below it has been paid.
	const bool isReceived = isReached && current->AchieveSlot < progress.Step;
	kItemListSlot->UpdateSlot_RewardBox(current->RewardType, current->RewardIndex, current->RewardValue, 0, current->IconImage);
	kReceivedObj->SetActive(isReceived);
	kCanReceiveObj->SetActive(isReached && !isReceived);
	if (isReached && !isReceived)
		kItemListSlot->SetCallBack([onReward, current](UIItemListSlot&) { onReward(*current); });

	// Shows the number in one segment alone. A value of 10 belongs to the segment that ends at 10,
	// where the share is 1, and not to the one that starts there with 0; the first segment shows
	// its 0 too.
	ShowChip(kCurrentLabel, share <= 1 && (share > 0 || !previous) ? std::to_string(progress.Value) : "");
	Object& marker = *kCurrentLabel->Owner().Parent();
	const float top = kStartLabel->Owner().LocalPosition().y, bottom = kEndLabel->Owner().LocalPosition().y;
	// The marker slides between the heights of the two labels: with the start at 40 and the end at
	// -40, a share of 0.25 puts it at 20.
	marker.SetLocalPosition({ marker.LocalPosition().x, top + (bottom - top) * Clamp01(share), 0 });
}

static std::vector<AchieveGroupData> ListQuests(const GameInfo& info)
{
	return info.GetAchieveGroupDataList(info.GetAchieveGroupInfo(eAchieveType::Quest, eAchieveSubType::Quest_Daily).get());
}

static bool IsPaidOut(const std::vector<const AchieveRow*>& milestones)
{
	// A track without milestones is never paid out, so ClaimAll does not reset it.
	return !milestones.empty() && milestones.back()->AchieveSlot < GetTrack().Step;
}

/// The event's missions of the day are easily forgotten by whoever has done all quests.
static bool IsEventLeft(const GameInfo& info)
{
	// Counts missions whose reward has not been taken, whether or not their goal is reached.
	const auto event = FindRunningEvent(info);
	return event &&
		std::ranges::count(info.GetAchieveGroupDataList(info.GetAchieveGroupInfo(event->TableData->AchieveID1).get()), false,
			&AchieveGroupData::bReward) > 0;
}

void UIQuestPopup::OnAwake()
{
	_progressTableDataList =
		GameInfo::Instance().GameTable->FindAllAchieve(eAchieveType::Quest, static_cast<int>(eAchieveSubType::Quest_Progress));
	kDailyFList->Connect([this] { return _dailyDataList.size(); },
		[this](UIQuestListSlot& slot, int index) {
			// A copy, since Renewal replaces _dailyDataList and the callback may be used long
			// after this slot was filled.
			const AchieveGroupData quest = _dailyDataList[static_cast<size_t>(index)];
			slot.UpdateSlot(quest, [this, quest](const AchieveRow&) { OnClick_Quest(quest); });
		});
	// One slot more than there are milestones: with three of them, index 3 gets the third as
	// `previous` and no `current`, which makes it the reset segment.
	kProgressFList->Connect([this] { return _progressTableDataList.empty() ? 0 : _progressTableDataList.size() + 1; },
		[this](UIQuestAccrueRewardListSlot& slot, int index) {
			const auto at = static_cast<size_t>(index);
			slot.SetSlot(at > 0 ? _progressTableDataList[at - 1] : nullptr,
				at < _progressTableDataList.size() ? _progressTableDataList[at] : nullptr, _progressStepData,
				std::bind_front(&UIQuestPopup::OnCallBack_GetProgressReward, this));
		});
}

void UIQuestPopup::ReEnable()
{
	FComponent::ReEnable();
	Renewal();
}

void UIQuestPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const SpareStamps spare = CountSpareStamps(info);
	// The old value is the one last shown, perhaps that of a next card, so the comparison below
	// notices changes on the screen.
	const int stampsBefore = std::exchange(_progressStepData, GetTrack()).Value;
	if (spare.earnReward) // shows the next card, as the full one would seem to have nothing left
	{
		// With Step at the first slot, no milestone of the next card counts as received.
		_progressStepData.Step = _progressTableDataList.front()->AchieveSlot;
		_progressStepData.Value = spare.count;
	}
	_dailyDataList = ListQuests(info);
	kRemainTimeLabel->SetText(Text("DailyQuest_TimeLimit") + GetTimeLeft(GetTomorrowTime(info)));
	const bool isWaiting = std::ranges::any_of(_dailyDataList, IsClaimable) || LastReachedReward() || spare.earnReward;
	kAllGetBtn->SetEnabled(isWaiting);
	kReceiveObj->SetActive(isWaiting);
	kEmptyObj->SetActive(_dailyDataList.empty());
	// An empty list counts as done as well. The event button then takes the place of the claim
	// button if the event still has something to give.
	const bool isDone = !isWaiting && std::ranges::count(_dailyDataList, false, &AchieveGroupData::bReward) == 0;
	kEventBtn->SetActive(isDone && IsEventLeft(info));
	kAllGetBtn->Owner().SetActive(!kEventBtn->IsActiveSelf());
	// Full means paid out with no reward in reach of the spare stamps. Spare stamps that earn
	// nothing yet are then named by their number.
	const bool isFull = IsPaidOut(_progressTableDataList) && !spare.earnReward;
	kStampsLabel->SetText(isFull && spare.count > 0 ? Text("Quest_StampsLeft", spare.count)
													: Text(isFull ? "Quest_StampsGoOn" : "Quest_StampsStay"));
	// A claim sorts its quest to the end, and the open ones move up.
	const bool isNewStamp = stampsBefore != _progressStepData.Value;
	isNewStamp ? kDailyFList->RefreshAllItem() : kDailyFList->RefreshNotMoveAllItem();
	kProgressFList->RefreshNotMoveAllItem();
	// Keeps the segment before the current one in view: Step 5 focuses index 3, while steps up to
	// 3 stay at the top.
	if (isNewStamp || IsFromStart())
		kProgressFList->SpringSetFocus(_progressStepData.Step <= 3 ? 0 : _progressStepData.Step - 2, 0, true);
}

std::vector<int> UIQuestPopup::ListClaims(std::span<const AchieveGroupData> quests) const
{
	// Each quest is taken to fill one place: with the last milestone at 30 and 28 on the track,
	// two can be claimed. A full card has to return before the cast, which would turn a negative
	// room into a huge number.
	const int room = _progressTableDataList.empty() ? INT32_MAX : _progressTableDataList.back()->ClearValue - GetTrack().Value;
	return room < 1 ? std::vector<int>() : GetClaimableIds(GameInfo::Instance(), quests, static_cast<size_t>(room));
}

const AchieveRow* UIQuestPopup::LastReachedReward() const
{
	const AchieveStepData track = GetTrack();
	const AchieveRow* last = nullptr;
	// Runs on to the last match, so it needs the rows in ascending order. A match is reached but
	// not yet paid.
	for (const AchieveRow* row : _progressTableDataList)
		if (row->AchieveSlot >= track.Step && row->ClearValue <= track.Value)
			last = row;
	return last;
}

void UIQuestPopup::OnClick_Quest(const AchieveGroupData& quest)
{
	// On a full card ListClaims would return nothing and the tap would have no effect.
	if (!_progressTableDataList.empty() && GetTrack().Value >= _progressTableDataList.back()->ClearValue)
		StartTask(ClaimAll()); // which begins a fresh card
	else
		StartTask(ClaimAchieves(ListClaims({ &quest, 1 })));
}

/// The quests first: their stamps reach the milestones, whose rewards come with them. A card that is full and paid out makes
/// room for the rest of the day's quests, and for stamps that were too many for it.
Task UIQuestPopup::ClaimAll()
{
	const GameInfo& info = GameInfo::Instance();
	std::vector<RewardData> rewards;
	std::string news;
	for (bool goesOn = true; goesOn;)
	{
		// Listed anew in each round, because claims change the quests and a reset changes the
		// room.
		const std::vector<int> quests = ListClaims(ListQuests(info));
		if (!quests.empty())
		{
			const bool isPaid = co_await CollectAchieves(quests, rewards);
			if (!isPaid)
				break;
		}
		if (const AchieveRow* last = LastReachedReward())
			if (const std::vector<int> milestones = GetAchieveRewardIdList(info, last->GroupID); !milestones.empty())
			{
				const bool isPaid = co_await CollectAchieves(milestones, rewards);
				if (!isPaid)
					break;
			}
		// A reset is sent only when the card is paid out and the next one has something to take at
		// once. The new card then gets a round of its own, and a failed reset ends the loop.
		goesOn = IsPaidOut(_progressTableDataList) &&
			(std::ranges::any_of(ListQuests(info), IsClaimable) || CountSpareStamps(info).earnReward);
		if (goesOn)
		{
			const Reply reply = co_await Send_ReqAchieveReset(GetTrack().GroupID);
			goesOn = static_cast<bool>(reply);
			if (goesOn)
				news = "Quest_NextCard"; // which may look just like the full one did before
		}
	}
	// Set only after a reset; if the newest card is paid out again, the other line takes its
	// place.
	if (!news.empty() && IsPaidOut(_progressTableDataList))
		news = "Quest_NextCardFull";
	// Also reached after a failed claim, so that rewards already received are still shown.
	GameInfo::Notes().RewardList = std::move(rewards);
	co_await ShowClaimedRewards(news);
}

void UIQuestPopup::OnCallBack_GetProgressReward(const AchieveRow& row)
{
	StartTask(IsPaidOut(_progressTableDataList) ? ClaimAll() // which begins the card that is shown
												: ClaimAchieves(GetAchieveRewardIdList(GameInfo::Instance(), row.GroupID)));
}

void UIQuestPopup::OnClick_Event()
{
	if (const auto event = FindRunningEvent(GameInfo::Instance()))
		Manager().ShowUI<UIEventPopup>([event](UIEventPopup& hub) { hub.SetData(event, UIEventPopup::eTabType::Mission); });
	else
		Renewal(); // it has just ended
}

void UIQuestPopup::OnCallBack_ProgressReset()
{
	if (IsPaidOut(_progressTableDataList) && !CountSpareStamps(GameInfo::Instance()).earnReward) // else the next card is shown
		Manager().ShowUI<UIQuestProgressResetPopup>();
	else
		ShowToast(Text("OnAck_QuestResetFail"));
}

// The reset ----------------------------------------------------------------------------------------------------------

static void QuestResetDone(bool isPremium)
{
	// Both kinds of reset end here, but only the purchase looks for rewards to show.
	if (isPremium && !GameInfo::Instance().RewardList.empty())
		FManager::Instance().ShowUI<UIRewardGetPopup>();
	ShowToast(Text("OnAck_QuestReset"));
}

void UIQuestProgressResetPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const StoreRow* product = info.GameTable->FindStore(eStoreMainType::Etc, eStoreSubType::Etc_QuestProgressReset);
	kPremiumObj->SetActive(product != nullptr);
	if (!product)
		return;
	SetData(*product, [] { QuestResetDone(true); });
	std::vector<RewardData> rewards = GetContents(info, *product);
	// The ACHIEVEINIT entry is left out, so the strip lists just what comes on top of it.
	std::erase_if(rewards, [](const RewardData& reward) { return reward.Type == eREWARDTYPE::ACHIEVEINIT; });
	Refresh(kRewardFList->Set(std::move(rewards)));
	ShowTerms();
}

Task UIQuestProgressResetPopup::OnCallBack_Reset()
{
	const Reply reply = co_await Send_ReqAchieveReset(GetTrack().GroupID);
	// A failed request leaves the popup open, so the player can try again.
	if (!reply)
		co_return;
	CloseUI();
	QuestResetDone(false);
}
