/*
 * Fills the battle mode menu and routes its taps. Renewal works out the lock text, notice and
 * campaign badge for a mode and hands them to its card; the card reports a tap back with its mode,
 * and OnClickModeBtnCallback picks the screen to open. The enum value is the index into both the
 * screen table and the card list, so their orders must agree.
 */
#include "game/ui/stages/UIBattleModePopup.h"

#include "game/rules/Notices.h"
#include "game/rules/UnLock.h"
#include "game/ui/common/Messages.h"
#include "game/ui/lobby/LobbyEntry.h"

using enum eBattleModeType;

/// By eBattleModeType.
static constexpr eScreen kModeScreens[] = { eScreen::CampaignStageListPopup, eScreen::DungeonChapterPopup,
	eScreen::DispositionDungeonPopup, eScreen::TacticsAnalysisPopup, eScreen::TowerPopup, eScreen::None };

static eScreen ScreenOf(eBattleModeType mode) { return kModeScreens[static_cast<size_t>(mode)]; }

static std::string GetLockText(const GameInfo& info, eBattleModeType mode)
{
	if (mode == ROGUELITE)
		return Text("UnLock_OpenCond_Lock");
	// The lock is looked up by the name of the mode's screen. ROGUELITE has no screen of its own
	// in the table, so it has to be answered before this.
	return mode == CAMPAIGN ? "" : GetContentLockText(info, EnumName(ScreenOf(mode)));
}

static bool HasNotice(const GameInfo& info, eBattleModeType mode)
{
	switch (mode)
	{
	case CAMPAIGN:
		return IsShowCampaignNotice(info, 0);
	case DUNGEON:
		return IsShowDungeonNotice(info, 0);
	case DISPOSITION:
		return IsShowDispositionNotice(info);
	case TACTICS_ANALYSIS:
		return IsShowTacticsAnalysisNotice(info);
	case TOWER:
		return IsShowTowerNotice(info);
	case ROGUELITE:
		break;
	}
	return false;
}

void UIBattleModeBtnUnit::SetUnit(eBattleModeType mode, const Marks& marks, std::function<void(eBattleModeType)> callback)
{
	_modeType = mode;
	_callback = std::move(callback);
	kLockObj->SetActive(!marks.lock.empty());
	kLockLabel->SetText(marks.lock);
	kNoticeObj->SetActive(marks.isNotice);
	if (kNewEffObj)
		kNewEffObj->SetActive(marks.isNewStage);
}

void UIBattleModeBtnUnit::OnClickModeBtn() { Notify(_callback, _modeType); }

/// Without a server the night outing never opens. Then the tower has its place, and the card before them has both of theirs.
void UIBattleModePopup::FitLastRow()
{
	constexpr int kThird = 272, kStep = 280;
	const bool isServed = GameInfo::Instance().NetFlag;
	const auto card = [this](eBattleModeType mode) -> Object& { return kModeBtnList.at(static_cast<size_t>(mode))->Owner(); };
	Object &wide = card(TACTICS_ANALYSIS), &last = card(ROGUELITE);
	// The last card is the anchor and is never moved here, so running this again gives the same
	// layout.
	const Vec3 end = last.LocalPosition();
	last.SetActive(isServed);
	// With a server the tower stands one step to the left, at end.x - 280; without one it takes
	// end.x itself.
	card(TOWER).SetLocalPosition({ end.x - static_cast<float>(isServed ? kStep : 0), end.y, 0 });
	wide.Find<Widget>()->SetWidth(isServed ? kThird : kThird + kStep);
	// The wide card's width becomes 272 + 280 = 552, and its centre lies midway between the two
	// places it covers: (560 + 280) / 2 = 420, which is 1.5 steps.
	wide.SetLocalPosition({ end.x - kStep * (isServed ? 2 : 1.5f), end.y, 0 });
}

void UIBattleModePopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	FitLastRow();
	for (size_t i = 0; i < kModeBtnList.size(); i++)
	{
		const auto mode = static_cast<eBattleModeType>(i);
		kModeBtnList[i]->SetUnit(mode,
			{ GetLockText(info, mode), HasNotice(info, mode), mode == CAMPAIGN && info.GameConfig.IsNewCampaign },
			[this](eBattleModeType tapped) { OnClickModeBtnCallback(tapped); });
	}
	for (size_t i = 0; i < kCampaignList.size(); i++)
		kCampaignList[i]->SetStageUnit(static_cast<int>(i) + 1);
	if (IsFromStart())
		kScrollView->ResetPosition();
}

void UIBattleModePopup::ReEnable()
{
	FComponent::ReEnable();
	Renewal();
}

void UIBattleModePopup::OnClickModeBtnCallback(eBattleModeType mode)
{
	const GameInfo& info = GameInfo::Instance();
	// ROGUELITE stands for eScreen::None, so it must be caught before ScreenOf is used to open
	// anything. The campaign skips the check for open content, in line with its empty lock text.
	if (mode == ROGUELITE)
		ShowToast(Text("ReadyMsg"));
	else if (mode == TOWER)
		ShowTowerUI();
	else if (mode == CAMPAIGN || IsCheckContentOpen(info, EnumName(ScreenOf(mode)), true))
		Manager().ShowUI(ScreenOf(mode));
}
