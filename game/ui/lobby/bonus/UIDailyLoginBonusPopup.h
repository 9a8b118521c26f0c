/// The login bonus calendar, by weeks. It stamps today's reward, and cannot be closed while it does.
#pragma once

#include "game/screens/FTab.h"
#include "game/ui/slots/UIItemListSlot.h"

#include <map>

struct LoginRewardRow;

/// One day of any login calendar. Template: Slot/LoginDaySlot.
class UIGuerrillaLoginSlot : public FSlot
{
	FIELDS(UIGuerrillaLoginSlot, kDayLabel, kItemSlot, kStampObj, kGetObj)

public:
	int LoginDay = 0;

	/// Today's stamp is left to ShowStamp unless `isEndStampAnim`.
	void UpdateSlot(bool isEndStampAnim, const RandomRow& reward, int day, int loginBonusCnt);
	void ShowStamp();

protected:
	void ShowDay(bool isEndStampAnim, const RewardData& reward, int day, int today);

private:
	Label* kDayLabel = nullptr;
	UIItemListSlot* kItemSlot = nullptr;
	Object* kStampObj = nullptr; // today's
	Object* kGetObj = nullptr;   // dims a day that was taken
};

/// A day of the daily bonus, in which today stands out, and the seventh day has a second reward.
class UILoginBonusSlot : public UIGuerrillaLoginSlot
{
	FIELDS(UILoginBonusSlot, kDaySpr, kBonusItemSlot, kBonusStampObj)

public:
	void UpdateSlot(bool isEndStampAnim, const LoginRewardRow& reward, const LoginRewardRow* bonus);
	bool HasBonus() const { return kBonusItemSlot && kBonusItemSlot->Owner().IsActiveSelf(); }
	void ShowBonusStamp();

private:
	Sprite* kDaySpr = nullptr;
	Optional<UIItemListSlot> kBonusItemSlot;
	Optional<Object> kBonusStampObj;
};

class UIDailyLoginBonusPopup : public FComponent
{
	FIELDS(UIDailyLoginBonusPopup, kWeekTab, kDescLabel, kLoginBonusSlotList)

public:
	void SetData(bool isShowStamp) { _isEndStampAnim = !isShowStamp; }

	void InitData() override { _isEndStampAnim = true; }
	void InitComponent() override;
	void Renewal() override;
	bool IsRevealing() const override { return _stamping.IsRunning(); }
	void OnOpenAniEnd() override { _stamping.Start(PlayStampAnimation()); }
	void CloseUI() override;

protected:
	void OnAwake() override;

private:
	Task PlayStampAnimation();

	FTab* kWeekTab = nullptr;
	Label* kDescLabel = nullptr;
	std::vector<UILoginBonusSlot*> kLoginBonusSlotList;
	std::map<int, std::vector<const LoginRewardRow*>> _rewardsByDay; // the day's own, then its bonus
	int _selWeek = 1;
	bool _isEndStampAnim = true;
	TaskSlot _stamping;
};
