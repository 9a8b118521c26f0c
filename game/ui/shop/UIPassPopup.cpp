/*
 * Runs the season pass: a track of steps with a normal and a premium reward each, and the missions
 * that give experience for it. UIPassPopup keeps the running passes in `_passList`, and Renewal
 * draws the selected one from GameInfo, either its track or its missions. `_isRefreshScroll` marks
 * a fresh view, which resets the scroll and holds back the level-up effect; Renewal clears it at
 * the end. Claims check the season first, then send a request and show the rewards. The two popups
 * at the end sell the premium track and single levels.
 */
#include "game/ui/shop/UIPassPopup.h"

#include "game/base/Utility.h"
#include "game/requests/ProgressRequests.h"
#include "game/rules/Achievements.h"
#include "game/rules/Goods.h"
#include "game/rules/Pictures.h"
#include "game/rules/Store.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/mission/GoalSlots.h"

#include <numbers>

// The length of one pulse of the notice sprites. OnFrame wraps its clock here and divides by it,
// so the slots get a time from 0 to 1.
static constexpr float kReciveAnimMaxTime = 1.4f;

// `index` counts from 0, while the reward steps say how many rewards have been taken. At level 5
// with 3 normal rewards taken, indices 3 and 4 can be claimed; index 2 only if premium is open and
// at most 2 of its rewards are taken.
bool IsPassStepClaimable(const GameInfo& info, const PassData& pass, int index)
{
	return index < pass.GetPassLevel(info) &&
		(index >= pass.NormalRewardStep || (pass.IsPremiumOpen && index >= pass.PremiumRewardStep));
}

static bool IsRunning(const GameInfo& info, const PassData& pass)
{
	return pass.TableData && CheckTime(info, TimeParse_Min(pass.TableData->StartTime), pass.SeasonEndTime);
}

PassNotice GetPassNotice(const GameInfo& info, const PassData& pass)
{
	if (!IsRunning(info, pass))
		return {};
	const PassRow& row = *pass.TableData;
	// Capped at the length of the track, or a level beyond its end would point past the last
	// reward and keep the notice on after everything was taken.
	const int level = std::min(pass.GetPassLevel(info), static_cast<int>(info.GameTable->FindAllRandom(row.BaseRewardID).size()));
	// Looking at the highest reached step is enough. Rewards are taken from the bottom up, so if
	// that one is taken on a track, those below it are too.
	return { .hasStep = level > 0 && IsPassStepClaimable(info, pass, level - 1),
		.hasDailyMission = IsCheckAchieveGroupReward(info, info.GetAchieveGroupInfo(row.DailyAchieveID).get()),
		.hasSeasonMission = IsCheckAchieveGroupReward(info, info.GetAchieveGroupInfo(row.SeasonAchieveID).get()) };
}

bool IsShowPassNotice(const GameInfo& info)
{
	return std::ranges::any_of(info.PassList, [&info](const auto& pass) { return GetPassNotice(info, *pass).IsAny(); });
}

/// Whether the rewards of a track from `taken` up to `step` all fit. If not, the player has been told.
static bool HasRoomFor(const RandomRows& track, int taken, int step)
{
	// `taken` is also the index of the first reward not yet taken: with 3 taken and a claim up to
	// 5, rows 3 and 4 are checked. Steps past the end of the track are ignored.
	for (int i = std::max(taken, 0); i < std::min(step, static_cast<int>(track.size())); i++)
		if (const RandomRow& row = *track[static_cast<size_t>(i)];
			!IsCheckLimit(GameInfo::Instance(), row.ProductType, row.ProductIndex, row.ProductValue, true))
			return false;
	return true;
}

void UIPassListSlot::UpdateSlot(
	const PassData& pass, int index, const RandomRow& normal, const RandomRow& premium, const std::function<void()>& callBack)
{
	const GameInfo& info = GameInfo::Instance();
	const bool isReached = index < pass.GetPassLevel(info);
	kNumLabel->SetText(Format("{0:D2}", index + 1));
	kNumLabel->SetColor(GetHexColor(isReached ? "000000" : "FFFFFF"));
	kNumSpr->SetColor(isReached ? onColor : offColor);
	kNormalSlot->UpdateSlot_RandomTable(index, normal);
	kPremiumSlot->UpdateSlot_RandomTable(index, premium);
	kNormalGetObj->SetActive(index < pass.NormalRewardStep);
	kPremiumGetObj->SetActive(index < pass.PremiumRewardStep);
	kPremiumLockObj->SetActive(!pass.IsPremiumOpen);
	const bool isClaimable = IsPassStepClaimable(info, pass, index);
	::SetActive(kNoticeSpr, isClaimable);
	// Both reward slots start the same claim, which covers the two tracks. The callback is copied,
	// since the parameter is gone by the time of the click.
	if (isClaimable)
		for (UIItemListSlot* slot : { kNormalSlot, kPremiumSlot })
			slot->SetCallBack([callBack](UIItemListSlot&) { callBack(); });
}

void UIPassListSlot::SetAnimationTime(float time)
{
	// The alpha goes from 1 at time 0 to 0.5 at 0.5 and back to 1 at 1, so the pulse repeats
	// without a jump.
	kNoticeSpr->SetAlpha(0.75f + 0.25f * std::cos(2 * std::numbers::pi_v<float> * time));
}

// The screen ---------------------------------------------------------------------------------------------------------

void UIPassPopup::OnAwake()
{
	for (const auto& [tabs, clip] : { std::pair{ kMainTab, "TAP_PassPopup_Tab" }, { kMissionTab, "TAP_PassPopup_MissionTab" } })
		tabs->EventCallBack = [this, name = clip](int, SelectEvent cause) {
			// Only a click redraws. InitComponent sets the tabs with Enable, and must not cause a
			// draw before its own work is done.
			if (cause == SelectEvent::Click)
				ShowAnew(name);
			return true;
		};
	// Only the normal track is counted, yet both are read at the same index. Renewal makes sure
	// that their lengths agree.
	kPassFList->Connect([this] { return _normalList.size(); },
		[this](UIPassListSlot& slot, int index) {
			const auto at = static_cast<size_t>(index);
			// A claim names a number of steps, not an index: a tap on the row with index 4 claims
			// everything up to step 5.
			slot.UpdateSlot(
				*Pass(), index, *_normalList[at], *_premiumList[at], [this, index] { StartTask(ClaimSteps(index + 1)); });
		});
	kMissionFList->Connect([this] { return _missionDataList.size(); },
		[this](UIPassMissionListSlot& slot, int index) {
			slot.UpdateSlot(_missionDataList[static_cast<size_t>(index)],
				[this](const AchieveRow& row) { StartTask(ClaimMissions({ row.ID })); });
			// Daily missions end with the day, the others with the season.
			slot.UpdateTime(GetTimeLeft(IsDailyTab() ? GetTomorrowTime(GameInfo::Instance()) : Pass()->SeasonEndTime));
		});
}

void UIPassPopup::OnFrame()
{
	// One clock drives all the rows, so they pulse together even when a row comes into view later.
	_kReciveAnimTime = std::fmod(_kReciveAnimTime + GetWorld().FrameTime(), kReciveAnimMaxTime);
	for (int i = 0; i < kPassFList->TotalItemCount(); i++)
		if (const Object* row = kPassFList->FindRow(i))
			row->Find<UIPassListSlot>()->SetAnimationTime(_kReciveAnimTime / kReciveAnimMaxTime);
}

void UIPassPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	// The page works on its own list of running passes, so that `_selIndex` keeps its meaning
	// until the next set-up.
	_passList.clear();
	for (const auto& pass : info.PassList)
		if (IsRunning(info, *pass))
			_passList.push_back(pass);
	GrowRows(kIndicatorObjList, _passList.size(), [](Sprite&, size_t) {});
	kIndicatorGrid->Reposition();
	SetActive(kIndicatorGrid, _passList.size() > 1);
	kSelectIndicator->SetActive(_passList.size() > 1);
	kLVUPEff->SetActive(false);
	_selIndex = 0;
	kMainTab->SetTab(0, SelectEvent::Enable);
	kMissionTab->SetTab(0, SelectEvent::Enable);
	// Makes the next Renewal draw from the start, as after a turned page.
	_isRefreshScroll = true;
}

void UIPassPopup::ReEnable()
{
	FComponent::ReEnable();
	Renewal();
}

void UIPassPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	// A pass is over when GameInfo no longer holds the same ref. The clock is not asked here;
	// CheckSeason does that before a claim or a sale.
	const auto isOver = [&info](const PassRef& pass) { return std::ranges::count(info.PassList.Items(), pass) == 0; };
	if (std::ranges::any_of(_passList, isOver))
		InitComponent(); // a new season has begun while the page was open
	kBody->SetActive(!_passList.empty());
	kEmptyObj->SetActive(_passList.empty());
	// Everything below reads Pass(), which needs at least one running pass.
	if (_passList.empty())
		return;
	_normalList = info.GameTable->FindAllRandom(Pass()->TableData->BaseRewardID);
	_premiumList = info.GameTable->FindAllRandom(Pass()->TableData->PremiumRewardID);
	// With tracks of unequal length there would be steps without a partner, so the list stays
	// empty instead.
	if (_normalList.size() != _premiumList.size())
		_normalList.clear();
	// Must come before the flag is cleared below, because ShowHead, ShowTrack and ShowMissions all
	// read it.
	ShowHead();
	kPassRoot->SetActive(!IsMissionTab());
	kMissionRoot->SetActive(IsMissionTab());
	IsMissionTab() ? ShowMissions() : ShowTrack();
	_isRefreshScroll = false;
}

void UIPassPopup::ShowHead()
{
	const GameInfo& info = GameInfo::Instance();
	const PassData& pass = *Pass();
	const int level = pass.GetPassLevel(info), gap = info.GameConfig.PassLvExpGap;
	// Stores the new level and compares the old one with it. Going from 4 to 5 plays the effect,
	// but turning from a pass at level 2 to one at level 9 does not, as that is a fresh view.
	if (std::exchange(_beforePassLevel, level) < level && !_isRefreshScroll)
		for (const bool isOn : { false, true })
			kLVUPEff->SetActive(isOn);
	ShowTexture(kMainTex, GetPassTexture(pass.TableData->BGimg));
	kPassNameLabel->SetKey(pass.TableData->Name);
	ShowChip(kRemainTimeLabel, GetTimeLeft(pass.SeasonEndTime));
	kPrevArrow->SetActive(_selIndex > 0);
	kNextArrow->SetActive(_selIndex + 1 < std::ssize(_passList));
	kPassUpgradeObj->SetActive(!pass.IsPremiumOpen);
	// Takes its place from the indicator of the selected page, so InitComponent has to lay out the
	// row of indicators first.
	kSelectIndicator->SetPosition(kIndicatorObjList[static_cast<size_t>(_selIndex)]->Owner().Position());
	kLevelLabel->SetText(Format("{0:D2}", level));
	const bool isAtTop = pass.Exp >= pass.GetMaxExp(info);
	kLevelUpBtn->SetActive(!isAtTop);
	kTopLevelObj->SetActive(isAtTop);
	if (isAtTop)
		kExpGauge->InitGaugeUnit(1, Text("ArtifactsCreate_BtnCntMax"));
	else
		ShowProgress(*kExpGauge, gap == 0 ? 0 : pass.Exp % gap, gap);
	const PassNotice notice = GetPassNotice(info, pass);
	kAllGetBtn->SetEnabled(notice.IsAny());
	kPassNoticeObj->SetActive(notice.hasStep);
	kMissionNoticeObj->SetActive(notice.hasDailyMission || notice.hasSeasonMission);
	kDailyNoticeObj->SetActive(notice.hasDailyMission);
	kSeasonNoticeObj->SetActive(notice.hasSeasonMission);
}

void UIPassPopup::ShowTrack()
{
	const PassData& pass = *Pass();
	kPassPremiumLockObj->SetActive(!pass.IsPremiumOpen);
	// After a claim the list keeps its place, so that the player does not lose sight of the step.
	if (!_isRefreshScroll)
		return kPassFList->RefreshNotMoveAllItem();
	kPassFList->RefreshAllItem();
	// Starts at the last normal reward taken: with 5 taken that is index 4, and with none taken
	// the top.
	kPassFList->SpringSetFocus(std::max(pass.NormalRewardStep - 1, 0), 0, true);
}

void UIPassPopup::ShowMissions()
{
	const GameInfo& info = GameInfo::Instance();
	const PassRow& row = *Pass()->TableData;
	_missionDataList =
		info.GetAchieveGroupDataList(info.GetAchieveGroupInfo(IsDailyTab() ? row.DailyAchieveID : row.SeasonAchieveID).get());
	_isRefreshScroll ? kMissionFList->RefreshAllItem() : kMissionFList->RefreshNotMoveAllItem();
}

void UIPassPopup::ShowAnew(std::string_view clip)
{
	PlayAnimtion(clip);
	// Set before Renewal, which reads it and clears it.
	_isRefreshScroll = true;
	Renewal();
}

void UIPassPopup::TurnTo(int page)
{
	// Turning past the first or the last page does nothing.
	if (page < 0 || page >= std::ssize(_passList))
		return;
	_selIndex = page;
	ShowAnew("TAP_PassPopup");
}

bool UIPassPopup::CheckSeason() const
{
	const GameInfo& info = GameInfo::Instance();
	// Asks the server's clock, because a season may end while its page is still open.
	const bool isRunning = GetCurrentServerTime(info) < Pass()->SeasonEndTime;
	if (!isRunning)
		ShowTimeOutMessage(info);
	return isRunning;
}

bool UIPassPopup::HasRoomForSteps(int step) const
{
	const PassData& pass = *Pass();
	// A locked premium track gives nothing in this claim, so a full bag for its rewards must not
	// block the normal ones.
	return HasRoomFor(_normalList, pass.NormalRewardStep, step) &&
		(!pass.IsPremiumOpen || HasRoomFor(_premiumList, pass.PremiumRewardStep, step));
}

Task UIPassPopup::ClaimSteps(int step)
{
	// Room is checked for all the steps up to `step`, since a single request takes them together.
	if (!CheckSeason() || !HasRoomForSteps(step))
		co_return;
	const Reply reply = co_await Send_ReqPassRwdTake(*Pass(), step);
	if (reply)
		co_await ShowClaimedRewards();
}

Task UIPassPopup::ClaimMissions(std::vector<int> ids)
{
	// The list is empty when there is nothing to claim, and then no request is sent and no message
	// shown.
	if (ids.empty() || !CheckSeason())
		co_return;
	Task claim = ClaimAchieves(std::move(ids));
	co_await claim;
}

/// The missions of both tabs first: their experience reaches steps, whose rewards come with them.
Task UIPassPopup::ClaimAll()
{
	if (!CheckSeason())
		co_return;
	const GameInfo& info = GameInfo::Instance();
	std::vector<int> missions;
	// Collects from both groups whichever tab is open, so that one request takes them all.
	for (const int group : { Pass()->TableData->DailyAchieveID, Pass()->TableData->SeasonAchieveID })
	{
		const auto listed = info.GetAchieveGroupDataList(info.GetAchieveGroupInfo(group).get());
		const std::vector<int> done = GetClaimableIds(info, listed);
		missions.insert(missions.end(), done.begin(), done.end());
	}
	std::vector<RewardData> rewards;
	if (!missions.empty())
	{
		const Reply reply = co_await Send_ReqAchieveRwdTake(missions);
		if (!reply)
			co_return;
		// Taken out before the second request, whose rewards arrive in the same list.
		rewards = std::exchange(GameInfo::Notes().RewardList, {});
	}
	// The level is read after the missions' reply, so it includes the experience they gave. If the
	// steps don't fit or the request fails, the mission rewards are still shown.
	if (const int level = Pass()->GetPassLevel(info); GetPassNotice(info, *Pass()).hasStep && HasRoomForSteps(level))
		co_await Send_ReqPassRwdTake(*Pass(), level);
	std::vector<RewardData>& all = GameInfo::Notes().RewardList;
	// Put in front, so that the rewards appear in the order in which they were claimed.
	all.insert(all.begin(), rewards.begin(), rewards.end());
	co_await ShowClaimedRewards();
}

void UIPassPopup::OnClick_AllGet() { StartTask(ClaimAll()); }

void UIPassPopup::OnClick_PassUpgrade()
{
	const GameInfo& info = GameInfo::Instance();
	if (!CheckSeason())
		return;
	// In rows of the Pass type, StoreSubType holds the TableID of the pass that the product
	// unlocks.
	const StoreRow* product = info.GameTable->FindStore([this](const StoreRow& row) {
		return row.StoreMainType == eStoreMainType::Pass && static_cast<int>(row.StoreSubType) == Pass()->TableID;
	});
	if (!product)
		return ShowToast(Text("ReadyMsg"));
	// Opening premium makes steps already passed claimable again. At level 5 with all 5 normal
	// rewards taken and no premium ones, the purchase brings 5 rewards. The Ref guards against a
	// page that is gone by then.
	const auto claim = [self = Ref<UIPassPopup>(this)] { // what is waiting there is the best thanks
		if (self && GetPassNotice(GameInfo::Instance(), *self->Pass()).hasStep)
			self->OnClick_AllGet();
	};
	Manager().ShowUI<UIPassUpgradePopup>(
		[pass = Pass(), product, claim](UIPassUpgradePopup& popup) { popup.SetData(*pass, *product, claim); });
}

void UIPassPopup::OnClick_PassLevelUp()
{
	if (CheckSeason())
		Manager().ShowUI<UIPassLevelUpPopup>([pass = Pass()](UIPassLevelUpPopup& popup) { popup.SetData(pass); });
}

// What it sells ------------------------------------------------------------------------------------------------------

void UIPassUpgradePopup::SetData(const PassData& pass, const StoreRow& product, std::function<void()> callBack)
{
	// Only the reward group is kept, so the popup does not depend on the pass after this call.
	_rewardGroup = pass.TableData->PremiumRewardID;
	ProductPopup::SetData(product, std::move(callBack));
}

void UIPassUpgradePopup::Renewal()
{
	// The premium track is shown as if it were a package, which lists its rewards without their
	// steps.
	Refresh(kRewardFList->Set(GetContents(GameInfo::Instance(), RewardData(eREWARDTYPE::PACKAGE, _rewardGroup, 1))));
	ShowTerms();
}

void UIPassLevelUpPopup::SetData(PassRef pass)
{
	// Holds its own ref, so the data stays valid even if GameInfo replaces the pass.
	_passData = std::move(pass);
	_addLevel = 1;
}

void UIPassLevelUpPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	if (const PassRef current = info.PassList.Find(_passData->TableID))
		_passData = current; // a new season may have begun while the popup was open
	const int level = _passData->GetPassLevel(info), gap = info.GameConfig.PassLvExpGap;
	// With a top Exp of 5000, a gap of 100 and level 12, 50 - 12 = 38 levels can be bought. At the
	// top, or with a gap of 0, it is 0.
	_maxAddCount = gap == 0 ? 0 : std::max(_passData->GetMaxExp(info) / gap - level, 0);
	// The upper limit is applied last, so that at the top the choice becomes 0 and not 1.
	// OnClick_Buy relies on that to send nothing.
	_addLevel = std::min(std::max(_addLevel, 1), _maxAddCount);
	// Multiplied in 64 bits, so that a high price per level can't overflow.
	_price = int64_t{ info.GameConfig.PassLvPurchaseGemValue } * _addLevel;
	kLevelTitleLabel->SetText(Format("{0:D2}", level + _addLevel));
	kLevelDescLabel->SetText(Text("Pass_LvBuy_Msg", level + _addLevel));
	kBeforeLevelLabel->SetText(std::to_string(level));
	kAfterLevelLabel->SetText(std::to_string(level + _addLevel));
	// Keeps the handle from going below one level: with 38 levels the least value is 1/38.
	kSlider->SetLeast(Division(1, static_cast<float>(_maxAddCount)));
	kSlider->SetValue(Division(static_cast<float>(_addLevel), static_cast<float>(_maxAddCount)), true);
	kPriceUnit->UpdateSlot(eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::CASH), _price);
}

void UIPassLevelUpPopup::OnValueChange()
{
	// Cut down to whole levels: 0.52 of 38 is 19.76 and gives 19. Renewal then moves the handle to
	// 19/38, so it snaps to a level.
	_addLevel = static_cast<int>(kSlider->Value() * static_cast<float>(_maxAddCount));
	Renewal();
}

void UIPassLevelUpPopup::OnClick_Step(int step)
{
	// May leave the range for a moment; Renewal brings it back, so a step down from 1 stays at 1.
	_addLevel += step;
	Renewal();
}

Task UIPassLevelUpPopup::OnClick_Buy()
{
	const GameInfo& info = GameInfo::Instance();
	// Closes whether or not the purchase goes through.
	CloseUI();
	if (_addLevel < 1 || !IsCheckGoods(info, eGOODSTYPE::CASH, _price, true))
		co_return;
	// The server is asked for experience, not levels: 3 levels with a gap of 100 are 300. Progress
	// within the current level is kept that way.
	co_await Send_ReqPassExpUp(_passData->TableID, _addLevel * info.GameConfig.PassLvExpGap);
}
