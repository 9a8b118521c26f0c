/// Limited-time offers: the campaigns and hot-time missions that run, and a campaign's login calendar.
#pragma once

#include "game/screens/FList.h"
#include "game/state/AchieveData.h"
#include "game/state/ServerData.h"
#include "game/ui/lobby/bonus/UIDailyLoginBonusPopup.h"

/// Those that run or are to come.
std::vector<const GuerrillaCampRow*> GetListedCampaigns(const GameInfo& info);
/// Of each group, the first that runs and has not been claimed.
std::vector<HotTimeData> GetOpenHotTimeMissions(const GameInfo& info);

class UIGuerrillaEventPopup : public FComponent
{
	FIELDS(UIGuerrillaEventPopup, kMainTab, kNoneLabel, kCampaignFList, kMissionFList, kMissionNoticeObj, kHotTimeNoticeObj)

public:
	enum class eTabType
	{
		Campaign,
		Mission
	};

	Task WaitShowCheck() override;
	void InitComponent() override { kMainTab->SetTab(static_cast<int>(eTabType::Campaign)); }
	void Renewal() override;
	void ReEnable() override;

protected:
	void OnAwake() override;
	void OnDeactivated() override { _timer.Cancel(); }

private:
	Task TimerTask();

	FTab* kMainTab = nullptr;
	Label* kNoneLabel = nullptr;
	FList *kCampaignFList = nullptr, *kMissionFList = nullptr;
	Object *kMissionNoticeObj = nullptr, *kHotTimeNoticeObj = nullptr;
	eTabType _tabType = eTabType::Campaign;
	std::vector<const GuerrillaCampRow*> _campsList;
	std::vector<HotTimeData> _hotTimeList;
	TaskSlot _timer;
};

/// The layout of a calendar with so many days: a grid that holds one cell to copy.
class DayUI : public FUnit
{
public:
	FIELDS(DayUI, DayType, kLoginBonusSlotList)

	int DayType = 7;
	std::vector<UIGuerrillaLoginSlot*> kLoginBonusSlotList;
};

/// Stamps today's reward, and cannot be closed while it does.
class UIGuerrillaLoginPopup : public FComponent
{
	FIELDS(UIGuerrillaLoginPopup, kBGTex, kRemainLabel, kLoginCaptionObj, kDayList)

public:
	/// The data needs its row. `onClose` runs in place of closing, once: the next calendar may follow.
	void SetData(const GuerrillaLoginData& data, bool isShowStamp, std::function<void()> onClose = {});

	void Renewal() override;
	bool IsRevealing() const override { return _stamping.IsRunning(); }
	void OnOpenAniEnd() override { _stamping.Start(PlayStampAnimation()); }
	void CloseUI() override;

private:
	Task PlayStampAnimation();

	Picture* kBGTex = nullptr;
	Label* kRemainLabel = nullptr;
	Object* kLoginCaptionObj = nullptr;
	std::vector<DayUI*> kDayList;

	const GuerrillaLoginRow* _tableData = nullptr;
	std::vector<const RandomRow*> _loginBonusDataList;
	int _loginBonusCnt = 0; // today
	bool _isEndStampAnim = true;
	Ref<UIGuerrillaLoginSlot> _today;
	std::function<void()> _callBack;
	TaskSlot _stamping;
};
