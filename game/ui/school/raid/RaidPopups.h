/// The school raid: the season's boss with the members' ranking and the reward ranks, and the change of seasons.
#pragma once

#include "game/characters/stage/LobbyUnitManager.h"
#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/state/SchoolData.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/common/skills/BuffIcons.h"
#include "game/ui/slots/UIItemListSlot.h"
#include "game/ui/slots/UISkillSlot.h"
#include "game/ui/slots/UIUserIconListSlot.h"

// A row gets its position and its record in one call and keeps neither as a member, so whatever
// shows must be set anew whenever the row is given other data.
class UIRaidDamageRankListSlot : public FSlot
{
	FIELDS(UIRaidDamageRankListSlot, kDamageRankLabel, kNameLabel, kDmgLabel, kUserIconSlot, kRankObjArr)

public:
	void UpdateSlot(int index, const SchoolRaidUserData& record);

private:
	Label *kDamageRankLabel = nullptr, *kNameLabel = nullptr, *kDmgLabel = nullptr;
	UIUserIconListSlot* kUserIconSlot = nullptr;
	// The order counts: the medals come first and the shared plate last, so an index past the
	// medals has to be brought down to the last entry.
	std::vector<Object*> kRankObjArr; // three medals, and the plate of all other ranks
};

class UISchoolRaidRewardListSlot : public FSlot
{
	FIELDS(UISchoolRaidRewardListSlot, kSelectMark, kLevelLabel, kRewardSlot)

public:
	// The current rank comes in beside the row, since a row of the table knows nothing of the
	// player; without it no slot could tell whether it is the one to mark.
	void UpdateSlot(const SchoolRaidRwdRow& row, int nowRank);

private:
	Object* kSelectMark = nullptr;
	Label* kLevelLabel = nullptr;
	UIItemListSlot* kRewardSlot = nullptr;
};

// Holds the data behind its four lists as members, because a list asks for its size and its rows
// when it draws, which can be long after the method that filled them has returned.
class UISchoolRaidInfoPopup : public FComponent
{
	// Each name here is also a member below and has to be spelled alike, kTotalDamgeGauge
	// included, so rename both together.
	FIELDS(UISchoolRaidInfoPopup, kSelectTab, kTimeLabel, kBossName, kBossDesc, kBossPower, kBossAttributeLabel,
		kBossDispositionLabel, kNowLevelLabel, kNextLevelLabel, kBossAttributeSpr, kBossDispositionSpr, kBossSkillFList,
		kWeakDebuffObj, kWeakDebuffFList, kBGTex, kFullRewardLabel, kBaseReward, kLobbyUnit, kRankingRoot, kEmptyObj, kRewardRoot,
		kRankingFList, kRewardFList, kTotalDamgeGauge, kStartBtn)
	OPERATIONS(UISchoolRaidInfoPopup, OnClick_StartBtn)

public:
	enum class eTabType
	{
		Rank,
		Reward,
	};

	Task WaitShowCheck() override;
	void InitComponent() override;
	void Renewal() override;
	void ReEnable() override;

protected:
	void OnAwake() override;
	void OnDeactivated() override;

private:
	void SetBossInfo(const BossRow& boss);
	void ShowLists();
	bool OnCallBack_MainTab(eTabType tab, SelectEvent cause);
	void OnClick_StartBtn();

	FTab* kSelectTab = nullptr;
	Label *kTimeLabel = nullptr, *kBossName = nullptr, *kBossDesc = nullptr, *kBossPower = nullptr;
	Label *kBossAttributeLabel = nullptr, *kBossDispositionLabel = nullptr, *kNowLevelLabel = nullptr, *kNextLevelLabel = nullptr;
	Label* kFullRewardLabel = nullptr;
	Sprite *kBossAttributeSpr = nullptr, *kBossDispositionSpr = nullptr;
	Picture* kBGTex = nullptr;
	Object* kWeakDebuffObj = nullptr;
	std::vector<UIItemListSlot*> kBaseReward;
	LobbyUnitController* kLobbyUnit = nullptr;
	Object *kRankingRoot = nullptr, *kEmptyObj = nullptr, *kRewardRoot = nullptr;
	FList *kBossSkillFList = nullptr, *kWeakDebuffFList = nullptr, *kRankingFList = nullptr, *kRewardFList = nullptr;
	Button* kStartBtn = nullptr;
	UIGaugeUnit* kTotalDamgeGauge = nullptr;

	eTabType _tabType = eTabType::Rank;
	std::vector<UnitSkillData> _bossSkills;
	std::vector<eBuffType> _bossWeaknesses;
	// Copies of the members' records, so they stay as they were until they are filled again.
	std::vector<SchoolRaidUserData> _raidRankingList;
	// Points at rows owned elsewhere, so those rows must outlive the popup's use of them.
	std::vector<const SchoolRaidRwdRow*> _rewardList; // the best first
	int _nowRewardRank = 0;
	DateTime _seasonEnd;          // when it was opened
	Ref<LobbyUnitManager> _stage; // while it holds the boss
};

/// Hands out last season's reward, and only then shows the new boss and lets itself be closed.
class UISchoolRaidNewSeasonPopup : public FComponent
{
	// As above, the names must match the members and methods below letter for letter, also the
	// small c in Onclick_GetReward.
	FIELDS(UISchoolRaidNewSeasonPopup, kPreviousSeasonRoot, kStartSeasonRoot, kLevelLabel, kScoreLabel, kBossTex, kBossName,
		kAttributeLabel, kDispositionLabel, kRewardSlot, kAttributeSpr, kDispositionSpr)
	OPERATIONS(UISchoolRaidNewSeasonPopup, Onclick_GetReward, OnClick_StartSeasonBtn)

public:
	// False picks last season's page, so the popup starts there each time it is initialised,
	// whatever page it was left on.
	void InitComponent() override { ShowPage(false); }
	void Renewal() override;
	// Reads the page's own switch instead of a separate flag, so the back button cannot disagree
	// with what is shown. The pointer must be bound before this is asked.
	bool IsBackButton() override { return kStartSeasonRoot->IsActiveSelf(); }
	void CloseUI() override;

private:
	void ShowPage(bool isNewSeason);
	void Onclick_GetReward();
	void SetStartSeasonAnimation();
	void OnClick_StartSeasonBtn();

	Object *kPreviousSeasonRoot = nullptr, *kStartSeasonRoot = nullptr;
	Label *kLevelLabel = nullptr, *kScoreLabel = nullptr, *kBossName = nullptr;
	Label *kAttributeLabel = nullptr, *kDispositionLabel = nullptr;
	Picture* kBossTex = nullptr;
	UIItemListSlot* kRewardSlot = nullptr;
	Sprite *kAttributeSpr = nullptr, *kDispositionSpr = nullptr;
};
